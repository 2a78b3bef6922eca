#include "app/scenes/Fight/Result/TimeComeBattleWin.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/AcheronData.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Guild/LoongData.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/FightCommon/FightOpeners.h"

void openTimeComeBattleWin(FightLayer& battle) {
    open<TimeComeBattleWin>(battle, AwardWindow::Of::fight);
}

void TimeComeBattleWin::initUI() {
    loadWindow("CSB/MainCity/TimeCome/TimeComeBattleWin.csb");
    showAwards(the<AcheronData>().getAwardInfo());
    if (afterFight() && the<DungeonData>().getDungeonType() == DungeonType::Loong)
        ui_.text("note", getLanText("TimeComeTip1", the<LoongData>().getLoongJiFen()));
    if (const auto& bonus = the<AcheronData>().getStaminaBonus()) showBonus(*bonus);
}
