/*
 * Frames one star room: it builds the tabs and arrows, and shows one page at a time in the body. A
 * page is made when its tab is first shown and updated each time it is shown. A slide changes the
 * room id, drops the pages and shows the same tab for the new room.
 */
#include "app/scenes/UI/MainCity/StarFace/StarFaceLayer.h"

#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Toolkit.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "app/scenes/UI/MainCity/StarFace/StarFaceExchangeNode.h"
#include "app/scenes/UI/MainCity/StarFace/StarFaceHeroNode.h"
#include "app/scenes/UI/MainCity/StarFace/StarFaceNode.h"
#include "app/scenes/UI/MainCity/StarFace/StarRooms.h"

CLayerBase* FromCity::starRoom(Node& city, const std::string& roomId) {
    return &open<StarFaceLayer>(city, roomId);
}

void StarFaceLayer::initUI() {
    constexpr float bob = 10;
    loadCsbFile("CSB/MainCity/StarFace/StarFaceLayer.csb");
    ComFunc::shrinkInFlatWindow(ui_.get("front"));
    leavesBy(ui_.button("btnBack", {.picture = "IMGUI/HeroSys/HeroInfo/fhbq.png", .sound = Click::close},
                        [this] { dismiss(); }));
    for (const int way : {-1, 1}) {
        Node& holder = ui_.get(way < 0 ? "left" : "right");
        // One arrow picture serves both sides: way -1 gives a scale of 1, way 1 gives -1 and
        // mirrors it.
        holder.scaleX = float(-way);
        ui_.button(holder.name, {"IMGUI/Common/arrow1.png"}, [this, way] { cbSlide(way); })
            .run(forever(seq(moveBy(0.35, {-bob, 0}), moveBy(0.35, {bob, 0}))));
    }
    addTabs();
}

void StarFaceLayer::addTabs() {
    constexpr float pitch = 136;
    const auto tab = [&](Tab tag, const char* picture) {
        const auto file = [&](const char* state) {
            // Each tab has two pictures: "starFace" becomes starFace_on.png and starFace_off.png.
            return formatText("IMGUI/MainCityRes/StarFaceRes/%s_%s.png", picture, state);
        };
        // Tags start at 1, so the tabs stand at 0, -136 and -272.
        return BtnListNode::Item{.spOn = file("on"),
                                 .spOff = file("off"),
                                 .itag = tag,
                                 .pt = {0, -pitch * float(tag - 1)},
                                 .fucb = [this](int chosen) { showTab(chosen); }};
    };
    tabs_ = &ui_.get("tabs").add<BtnListNode>(
        BtnListNode::Items{tab(boss, "starFace"), tab(pieces, "heroStar"), tab(exchange, "exchange")});
    tabs_->setState(boss);
}

void StarFaceLayer::showTab(int tab) {
    tab_ = tab;
    ui_.picture("sky", formatText("IMGUI/MainCityRes/StarFaceRes/newStarRes/sky%d.jpg", StarRooms::numberOf(roomId_)));
    // Pages stay in the body when another is chosen, so all are hidden before one is shown.
    for (const auto& page : ui_.get("body").drawOrder()) page->visible = false;
    // Remembered so that letsTouchBelow can ask whether this page is waiting for a fight.
    if (tab == boss) bossPage_ = showPage<StarFaceNode>();
    if (tab == pieces) showPage<StarFaceHeroNode>();
    if (tab == exchange) showPage<StarFaceExchangeNode>();
    // The arrows stand close together around the boss and far apart beside the lists.
    ui_.get("left").pos = {tab == boss ? 648.f : 154.f, 420};
    ui_.get("right").pos = {tab == boss ? 966.f : 1292.f, 420};
}

template <class Page>
Page& StarFaceLayer::showPage() {
    // The room id counts only when the page is made. A page that exists keeps its old one, which
    // is why a slide has to remove it.
    auto& page = ui_.keep<Page>("body", roomId_);
    page.visible = true;
    page.updateUI();
    return page;
}

// Whoever left in the middle of a fight would not see what it has brought.
bool StarFaceLayer::letsTouchBelow(const Touch& finger) {
    return !(bossPage_ && bossPage_->isSending(Req::StarDungeonEnd)) && CLayerBase::letsTouchBelow(finger);
}

// All pages are of the old room. Only the one that shows is built anew at once.
void StarFaceLayer::cbSlide(int steps) {
    const std::string next = StarRooms::beside(roomId_, steps);
    // `sliding_` is tested first, so a tap within the half second does not even try to enter the
    // next room.
    if (sliding_ || !StarRooms::enter(next)) return;
    sliding_ = true;
    after(0.5, [this] { sliding_ = false; });
    // The new id must be set before showTab, which hands it to the page it makes.
    roomId_ = next;
    ui_.get("body").removeChildren();
    showTab(tab_);
}
