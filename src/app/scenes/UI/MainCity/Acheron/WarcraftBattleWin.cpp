/*
 * Opens the award window after a fight in the lair, marked as a fight's, and fills it with the
 * awards that AcheronData holds then.
 */
#include "app/scenes/UI/MainCity/Acheron/WarcraftBattleWin.h"

#include "app/Data/Campaign/AcheronData.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/FightCommon/FightOpeners.h"

void openWarcraftBattleWin(FightLayer& battle, const Json&) {
    open<WarcraftBattleWin>(battle, AwardWindow::Of::fight);
}

void WarcraftBattleWin::initUI() {
    loadWindow("CSB/MainCity/Acheron/WarcraftCome/WarcraftBattleWin.csb");
    showAwards(the<AcheronData>().getAwardInfo());
}
