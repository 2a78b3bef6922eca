/*
 * Shows the player's troops as a grid, one cell per troop with its state, goal, time left, heroes
 * and one button. updateUI copies the troops from SLGData into troops_, and the grid draws its
 * cells from that copy through showTroop. myUpdate redraws the times and fetches the troops anew
 * once one of them has run out of time. initUI has to come first, since it creates the grid that
 * both use.
 */
#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Icons/ComHeroHead.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/GameTime.h"
#include "app/Network/ServerClock.h"
#include "app/scenes/UI/SLG/MapActions.h"
#include "app/scenes/UI/SLG/SLGScene.h"
#include "app/scenes/UI/SLG/SLGUI/WallPages.h"

namespace {

using Kind = EventLine::Kind;

constexpr Color marching{0, 200, 255}, returning{255, 0, 0}, resting{0, 255, 0};

// Goes negative once the end has passed: an endTime of 100 at server time 103 gives -3.
int64_t secondsLeft(const EventLine& troop) {
    return troop.endTime - the<ServerClock>().getTimeStamp();
}

// A rally led by another lord: the player may look at it, but gets no button to hurry or withdraw
// it.
bool isAnothers(const EventLine& troop) {
    return troop.doWhat == EventLine::With::rally && troop.teamleaderlord != user().uid_;
}

}  // namespace

void SLGWallJQNode::initUI() {
    list_ = &ui_.grid("list", {1010, 150}, "CSB/SLG/SLGWallJQCellNode.csb", troops_,
                      [this](const Ui& cell, const EventLine& troop) { showTroop(cell, troop); });
}

void SLGWallJQNode::updateUI() {
    const size_t before = troops_.size();
    troops_ = the<SLGData>().getJunQinInfo();
    // The grid is reloaded when the count changed, say from 2 troops to 3; with an equal count a
    // refresh is enough to redraw the cells.
    troops_.size() == before ? list_->refresh() : list_->reload();
    ComFunc::shwNoTip(ui_.get("list"), ui_.get("list").size.center(), troops_.size());
}

void SLGWallJQNode::myUpdate() {
    // Exactly 0 seconds left is not yet over, so the fetch comes with the first call that finds -1
    // or less.
    if (std::ranges::any_of(troops_, [](const EventLine& troop) { return secondsLeft(troop) < 0; })) return updateUI();
    list_->refresh();
}

void SLGWallJQNode::showTroop(const Ui& cell, const EventLine& troop) {
    const MapPlace& goal = troop.farCell;
    cell.text("state", troop.msg,
              isAnothers(troop)                 ? resting
              : troop.eventType == Kind::attack ? marching
              : troop.eventType == Kind::back   ? returning
                                                : resting);
    cell.text("name", goal.isKnown() ? MapActions::nameOf(goal) : "");
    cell.text("time", ComFunc::getHourMinSec(secondsLeft(troop)).text());
    const std::string monster = the<DICT>().slgmonCfg[std::to_string(goal.lv)]["mon_id"].toText();
    cell.picture("picture", MapPictures::getOrePic(goal.building_type, goal.isMonster() ? monster : goal.city_fashion));
    // Fits the longer side to 90: a picture of 45 by 30 is scaled by 2. Without a width the scale
    // stays 1, which avoids a division by zero.
    const Size picture = cell.get("picture").size;
    cell.get("picture").setScale(picture.width > 0 ? 90 / std::max(picture.width, picture.height) : 1);
    cell.onTap("touch", [target = goal.cell] {
        if (SLGScene* scene = SLGScene::current(); scene && target.isOnMap()) scene->goToNow(target);
    });
    int shown = 0;
    // A card that isn't found takes no place, so the heroes shown close up from 1. With two found,
    // the places from 3 to deckSize are then updated with nothing, so that no earlier hero stays
    // there.
    for (const auto& [cid, power] : troop.deck)
        if (const CardModule* hero = the<CardData>().getAllUserCardsByUcid(cid); hero && shown < MapRules::deckSize)
            cell.keep<ComHeroHead>("hero" + std::to_string(++shown))
                .updateUI(hero)
                .showBlood(the<SLGData>().getCardBoolBy(cid));
    while (shown < MapRules::deckSize) cell.keep<ComHeroHead>("hero" + std::to_string(++shown)).updateUI({});

    const auto button = [&](const char* text, Callback<> onClick) {
        cell.button("btnNode", {anniu(2), getLanText(text), 30}, std::move(onClick));
    };
    // This test stands before the one for attack and back, so another lord's rally gets the map
    // button whatever its eventType. The handlers capture the troop by value, because updateUI
    // replaces troops_ while the buttons are on show.
    if (isAnothers(troop) || troop.eventType == Kind::marshaling)
        return button("UnRedBagTip3", [troop] { MapActions::showOnMap(troop); });
    if (troop.eventType == Kind::attack || troop.eventType == Kind::back)
        return button("CorwAddSpeed", [this, troop] { MapActions::speedUp(*this, troop); });
    button("SLGJQTip3", [this, troop] { MapActions::withdraw(*this, troop, getLanText("SLGEleveTip6")); });
}
