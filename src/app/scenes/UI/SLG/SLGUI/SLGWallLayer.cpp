/*
 * Builds the wall's screen: a row of tabs over a body that holds the chosen page. Choosing a tab
 * runs callBack, which puts a new page into the body, keeps it in changeNode_ and fills it. A
 * timer then drives that page's myUpdate once a second and brings the red marks on the tabs up to
 * date from SLGData.
 */
#include "app/scenes/UI/SLG/SLGUI/SLGWallLayer.h"

#include "app/Common/Toolkit.h"
#include "app/Data/WorldMap/SLGData.h"
#include "app/scenes/UI/SLG/MapFeatures.h"
#include "app/scenes/UI/SLG/SLGUI/WallPages.h"

namespace {

// Counts from 1 in the order of looks, so a tab's entry there, and its button in setRedTip, is at
// tab - 1. The wall, 3, takes looks[2] and stands at x = 428.
enum Tab { decks = 1, troops, wall, enemies };

constexpr std::pair<const char*, const char*> looks[]{
    {"wallbufang", "SLGDefence"}, {"wjunqing", "SLGMarches"}, {"wwall", "SLGWall"}, {"wdiqing", "SLGEnemies"}};

}  // namespace

CLayerBase* FromMap::wall(Node& screen) {
    return &open<SLGWallLayer>(screen);
}

void SLGWallLayer::initUI() {
    loadDialog("CSB/SLG/SLGWallLayer.csb");
    BtnListNode::Items tabs;
    for (int tab = decks; tab <= enemies; ++tab) {
        const auto [file, text] = looks[tab - 1];
        const std::string picture = std::string("IMGUI/SLGRes/WallRes/") + file;
        tabs.push_back({.spOn = picture + "on.png",
                        .spOff = picture + "off.png",
                        .itag = tab,
                        .pt = {float(tab - 1) * 214, 0},
                        .text = getLanText(text),
                        .fontsiz = 26,
                        .fucb = [this](int chosen) { callBack(chosen); }});
    }
    btnListNode_ = &ui_.get("tabs").add<BtnListNode>(tabs);
    // The timer below uses changeNode_ unchecked, so a page has to be in place before its first
    // tick.
    btnListNode_->setState(decks);
    every(1, [this] {
        changeNode_->myUpdate();
        setRedTip();
    });
}

void SLGWallLayer::callBack(int tab) {
    switch (tab) {
    case decks: changeNode_ = &ui_.put<SLGWallBuZhenNode>("body"); break;
    case troops: changeNode_ = &ui_.put<SLGWallJQNode>("body"); break;
    case wall: changeNode_ = &ui_.put<SLGWallWallNode>("body"); break;
    case enemies: changeNode_ = &ui_.put<SLGWallDQNode>("body"); break;
    }
    changeNode_->updateUI();
    setRedTip();
}

void SLGWallLayer::setRedTip() {
    const SLGData& map = the<SLGData>();
    const std::pair<Tab, bool> tips[]{{decks, map.getSLGBloodRed()},
                                      {wall, map.getSLGWallRed() || map.getSLGCollectResRed()},
                                      {enemies, map.getSLGDQRed()}};
    // The troops tab has no entry in tips and so gets no mark; the wall has two reasons for one.
    for (const auto& [tab, red] : tips) UIRedTipEx::extend(*btnListNode_->myBtnList()[size_t(tab - 1)], {92, 22}, red);
}
