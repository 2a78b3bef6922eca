/*
 * Shows a story page that fades in, waits for a touch, fades out and deletes itself. `initUI`
 * picks the text from the room's or the floor's row and may put a card with the floor's name
 * before it. Both classes go through `appear`, so each layout needs the nodes "page" and
 * "touchTip". Touches have no effect until `appear` sets `takesTouch_`.
 */
#include "app/Common/Story/ComDungeonInterlude.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"

namespace {

constexpr double fade = 0.5;  // seconds

std::string withCommonForms(std::string text) {
    constexpr std::string_view rare = "惇";
    // Each round replaces one occurrence and searches again from the start. It ends because the
    // replacement does not contain the character searched for.
    for (size_t at; (at = text.find(rare)) != text.npos;) text.replace(at, rare.size(), "敦");
    return text;
}

}  // namespace

void ComDungeonInterlude::initUI() {
    loadCsbFile("CSB/Common/ComDungeonInterlude.csb");
    auto& text = ui_.get<Label>("story");
    text.setText(story());
    text.setAlign(text.lineCount() > 1 ? Align::left : Align::center);
    // Read after `setText`, so that the background grows with the number of lines.
    ui_.get("storyBg").size.height = text.size.height + 90;
    if (page_.roomId.empty() && !page_.isEnd) return showFloorName();
    appear();
}

std::string ComDungeonInterlude::story() const {
    const DICT& dict = the<DICT>();
    // An empty floor means a room's page, so `roomId` counts only then.
    const bool ofRoom = page_.floor.empty();
    const Json row = ofRoom ? dict.serverRoomCfg[page_.roomId] : dict.serverDungeonWorldCfg[page_.floor];
    if (!page_.isEnd) return row["content"].toText();
    return ofRoom ? withCommonForms(row["contentend"].toText()) : row["contentend"].toText();
}

void ComDungeonInterlude::showFloorName() {
    const Json floor = the<DICT>().serverDungeonWorldCfg[page_.floor];
    ui_.text("floorName", floor["name"]);
    ui_.text("floorDesc", floor["desc"]);
    Node& card = ui_.get("nameCard");
    card.visible = true;
    // The card fades in for 0.5 seconds and stays for 1. It is hidden only once the page has faded
    // in over it, 2 seconds after the start.
    card.run(seq(fadeIn(fade), delay(1), call([this] { appear([this] { ui_.show("nameCard", false); }); })));
}

void ComDungeonInterlude::appear(std::function<void()> then) {
    // Set before the fade-in starts, so an impatient touch can already close the page.
    takesTouch_ = true;
    ui_.get("touchTip").run(forever(seq(fadeIn(fade), fadeOut(fade))));
    appearing_ = ui_.get("page").run(seq(fadeIn(fade), call([then = Callback<>(then)] { then(); })));
}

bool ComDungeonInterlude::touchBegan(const Touch&) {
    // Only the first touch closes: the exchange clears the flag, so further touches during the
    // fade-out do not start a second one.
    if (!std::exchange(takesTouch_, false)) return true;
    // Stops the fade-in, which would otherwise work against the fade-out. Its `then` is dropped
    // with it if it has not run yet.
    appearing_.stop();
    ui_.root().run(seq(fadeOut(fade), call([this] { deleteMe(); })));
    return true;
}

void ComDungeonInterludeOne::initUI() {
    loadCsbFile("CSB/Common/ComDungeonInterludeOne.csb");
    // Set 1 opens the floor; set 2 serves its end.
    const int set = page_.roomId.empty() && !page_.isEnd ? 1 : 2;
    ui_.picture("picture", formatText("IMGUI/BattleField/Mission/firstInterBg%d.jpg", set));
    ui_.picture("caption", formatText("IMGUI/BattleField/Mission/firstInterLb%d.png", set));
    appear([this] { ui_.show("touchTip"); });
}

ComDungeonInterlude& openInterlude(Interlude page, Callback<> func, Callback<> nextPageFunc) {
    Scene& scene = the<Director>().running();
    ComDungeonInterlude& opened =
        page.floor == "1" ? open<ComDungeonInterludeOne>(scene, page) : open<ComDungeonInterlude>(scene, page);
    opened.onClose = [func, nextPageFunc](Changed) {
        func();
        nextPageFunc();
    };
    return opened;
}
