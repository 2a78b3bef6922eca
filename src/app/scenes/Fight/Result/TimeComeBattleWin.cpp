/*
 * Opens and fills the award window of two kinds of fight. The replies passed to the openers are
 * not read: awards and bonus come from AcheronData, which must hold them before the window opens.
 */
#include "app/scenes/Fight/Result/TimeComeBattleWin.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/AcheronData.h"
#include "app/Data/Guild/LoongData.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/FightCommon/FightOpeners.h"

void openTimeComeBattleWin(FightLayer& battle, const Json&) {
    open<TimeComeBattleWin>(battle, AwardWindow::Of::fight);
}

void openLoongBattleWin(FightLayer& battle, const Json&) {
    open<TimeComeBattleWin>(battle, AwardWindow::Of::fight,
                            getLanText("TimeComeTip1", the<LoongData>().getLoongJiFen()));
}

void TimeComeBattleWin::initUI() {
    loadWindow("CSB/MainCity/TimeCome/TimeComeBattleWin.csb");
    showAwards(the<AcheronData>().getAwardInfo());
    if (!note_.empty()) ui_.text("note", note_);
    // Without a bonus the part "gains" is not shown.
    if (const auto& bonus = the<AcheronData>().getStaminaBonus()) showBonus(*bonus);
}
