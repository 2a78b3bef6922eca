#include "app/scenes/Fight/Result/BattleExits.h"

#include "app/Common/Screens/JumpFunc.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/MainCity/City/City.h"
#include "engine/scene/Director.h"

void exitFight() {
    FightDirector::releaseArmatureRes();
    the<Director>().pop(the<Director>().running());
}

void exitFightToCity() {
    JumpFunc& jump = the<JumpFunc>();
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
