/*
 * Leads out of an ended battle by popping scenes off the director, the running one alone or all
 * down to the root, after the armatures have been released. The guided trial tidies the city and
 * then goes to the root, while the way by the statistics waits for that window to close and then
 * pops one scene.
 */
#include "app/scenes/Fight/Result/BattleExits.h"

#include "CommDef.h"
#include "app/Common/Figures/ArmatureFile.h"
#include "app/Common/Screens/JumpFunc.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/Result/DataRecordShow.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/MainCity/City/City.h"
#include "engine/figure/Figure.h"
#include "engine/scene/Director.h"

void exitFight() {
    FightDirector::releaseArmatureRes();
    the<Director>().pop(the<Director>().running());
}

void exitFightToCity() {
    JumpFunc& jump = the<JumpFunc>();
    // Called before it is dropped, so that a later exit does not run it again.
    jump.getClearCityFunc()();
    jump.removeClearCityFunc();
    the<DungeonData>().setCurBattelRoomId({});
    FightDirector::releaseArmatureRes();
    the<Director>().popToRoot();
}

void exitGuidedTrial() {
    NewbieDialog::cleanCity() = true;
    if (City* city = ComFunc::getCity()) city->cleanCityChildren();
    exitFightToCity();
}

void leaveByStatistics(FightLayer& battle, double seconds) {
    constexpr int overTheUnits = 12222;
    auto& tip = battle.fightNode().add<Figure>(ArmatureFile::common("FB001"));
    tip.pos = GS_SCREEN_CENTER;
    tip.z = overTheUnits;
    tip.play("win");
    battle.after(seconds, [&battle] {
        open<DataRecordShow>(battle, DataRecordShow::Mode::asWinScreen).onClose = [](Changed) { exitFight(); };
    });
}
