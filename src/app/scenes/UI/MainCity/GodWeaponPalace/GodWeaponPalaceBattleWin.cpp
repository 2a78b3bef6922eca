/*
 * Shows the awards of a won battle and leaves the fight in one of two ways. Both write their
 * choice into GodPalace before exitFight, because the screens below read it when they are entered
 * again.
 */
#include "app/scenes/UI/MainCity/GodWeaponPalace/GodWeaponPalaceBattleWin.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/GodPlaceData.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/FightCommon/FightOpeners.h"
#include "app/scenes/Fight/Result/BattleExits.h"

void openGodWeaponPalaceBattleWin(FightLayer& battle, const Json&) {
    open<GodWeaponPalaceBattleWin>(battle);
}

void GodWeaponPalaceBattleWin::initUI() {
    loadWindow("CSB/MainCity/GodWeaponPalace/GodWeaponPalaceBattleWin.csb");
    showAwards(the<GodPlaceData>().getAwardInfo());
    ui_.button("btnSure", {anniu(2), getLanText("Text_GodWeaponPalaceBattleWin3"), 35}, [this] { leave(); });
    ui_.button("Btn1", {.picture = anniu(3), .text = getLanText("backOut"), .size = 35, .sound = Click::recall},
               [this] {
                   open<TipNode>(*this, TipNode::okCancel(getLanText("FightGodTip"), [] {
                       // Left for the hall, which then closes the palaces and asks for the state
                       // anew.
                       the<GodPlaceData>().GodPalace = GodPlaceData::Return::leave;
                       exitFight();
                   }));
               });
}

void GodWeaponPalaceBattleWin::leave() {
    // The room resets this to nothing and stays open for the next guard.
    the<GodPlaceData>().GodPalace = GodPlaceData::Return::goOn;
    exitFight();
}
