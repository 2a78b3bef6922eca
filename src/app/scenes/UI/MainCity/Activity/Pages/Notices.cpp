/*
 * Fills three event pages from the entry that the hub hands them. The notice page turns the
 * entry's `kind` into a jump target when its button is tapped, and passes along a callback that
 * closes the hub. The top-up page leaves the hub before it jumps, and the followers' page draws
 * two short rows of award icons.
 */
#include "app/scenes/UI/MainCity/Activity/Pages/Notices.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Prompts/JumpFunction.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Rules/Awards.h"
#include "app/Openers/City.h"

namespace {

// Where a notice leads. The first three choose something there by themselves, by the whole word.
struct Place {
    std::string_view part, jump;
};
// The first match wins and a part may stand anywhere in `kind`, so "pvp_more" has to come before
// "pvp_", which it contains.
constexpr Place placesWithKinds[]{
    {"pvp_more", "warlords"}, {"pvp_", "pvp"}, {"guild_", "guild"}, {"god_wep_room", "god_wep_room"}};

}  // namespace

void GoToWhereLayer::showEntry() {
    const Json& notice = entry_.value;
    std::string text = notice["text"].toText("???");
    // The text holds a backslash and an "n" as two characters. Each pass turns one such pair into
    // a real line break, until none is left.
    for (size_t at; (at = text.find("\\n")) != std::string::npos;) text.replace(at, 2, "\n");
    ui_.text("titleText", notice["title"].toText("???"));
    ui_.text("tip1",
             getLanText("activeTimeTip") + ": " + notice["start_date"].toText() + "~\n" + notice["end_date"].toText());
    ui_.text("tip2", text);
    ui_.picture("myPanel", "IMGUI/Card/Body/" + notice["logo"].toText("20_card") + ".png");
    ui_.button("goToNode", {anniu(2), getLanText("gotoNow"), 30}, [this] { goToWhere(); });
}

void GoToWhereLayer::goToWhere() {
    const std::string kind = entry_.value["kind"].toText();
    const auto place = std::ranges::find_if(
        placesWithKinds, [&](const Place& candidate) { return kind.find(candidate.part) != std::string::npos; });
    const Callback<> leave = whileAlive([this] { host_.closeHub(); });
    // A kind without a match is itself the jump target. Otherwise the target is `jump`, and the
    // whole kind goes along as a third argument.
    if (place == std::end(placesWithKinds)) return ComFunc::jumpFunction(kind, leave);
    ComFunc::jumpFunction(place->jump, leave, kind);
}

void BackChargeLayer::initUI() {
    // The tap works through `hub`, not through the page, so nothing after leave() touches this
    // page.
    ui_.button("btnGo", {anniu(2), getLanText("ActivityTip5"), 26}, [&hub = host_] {
        hub.leave();
        checkJumpWithType("goToCharge");
    });
}

void ConcernGiftLayer::showEntry() {
    ui_.picture("ground", "IMGUI/MainCityRes/ActivityRes/" + entry_.myId + "_bg.jpg");
    showGifts("insGifts", entry_.value["ins_award"]);
    showGifts("wxGifts", entry_.value["wx_award"]);
}

void ConcernGiftLayer::showGifts(std::string_view path, const Json& award) {
    constexpr size_t most = 3;
    constexpr float pitch = 105;
    std::vector<StuffInfo> gifts = ComFunc::NotCloneTidyAwardData(award, AwardOrder::bestFirst);
    // The list is sorted best first before it is cut, so five awards leave the best three, at x 0,
    // 105 and 210. The min keeps resize() from adding blank ones to a shorter list.
    gifts.resize(std::min(gifts.size(), most));
    Node& holder = ui_.get(path);
    holder.removeChildren();
    for (size_t place = 0; place < gifts.size(); ++place) {
        auto& icon = holder.add<ComStuffHead>(gifts[place]);
        icon.pos.x = pitch * float(place);
        icon.setScale(0.8f);
        icon.showNum().showName().addLongCall();
    }
}
