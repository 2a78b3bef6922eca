/*
 * Fills the result window of a last stand with its groups, its time and the awards held by
 * AcheronData.
 */
#include "app/scenes/UI/MainCity/Acheron/AcherBattleWin.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/AcheronData.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/FightCommon/FightOpeners.h"

void openAcherBattleWin(FightLayer& battle, int groups, double seconds) {
    open<AcherBattleWin>(battle, groups, seconds);
}

void AcherBattleWin::initUI() {
    loadWindow("CSB/MainCity/Acheron/AcherBattleWin.csb");
    ui_.text("allStep", getLanText("AcherAllStep", groups_));
    // The constructor has cut off the fraction, so 125.9 seconds show as 2 and 5.
    ui_.text("allTime", getLanText("AcheronTip1", seconds_ / 60, seconds_ % 60));
    showAwards(the<AcheronData>().getAwardInfo());
}
