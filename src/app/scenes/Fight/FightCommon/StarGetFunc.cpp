/*
 * Grades the battle from the army and the HUD's clock at the moment of the call.
 */
#include "app/scenes/Fight/FightCommon/StarGetFunc.h"

#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Player/UserData.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/FightHud.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"

int StarGetFunc::getStar() {
    if (the<UserData>().getUserInfo().newbie_) return 3;
    return the<DungeonData>().getFightType() == FightType::CountUp ? getStarFunc4() : getStarFunc1();
}

int StarGetFunc::getStarFunc1() {
    // Three deaths would give 0, so the grade is held at 1.
    return std::max(1, 3 - int(std::ranges::count_if(the<FightDirector>().getArmyArr(), &BaseSoldier::getBDead)));
}

int StarGetFunc::getStarFunc4() {
    const FightDirector& director = the<FightDirector>();
    const FightBoard* board = director.getFightUIBoard();
    const bool hale = std::ranges::all_of(director.getArmyArr(), [](auto* unit) { return unit->getHpPer() >= 0.5; });
    // Each condition adds 1 when true. Without a HUD the time counts as met; at exactly 50 seconds
    // it doesn't.
    return 1 + hale + (!board || board->getCountTime() < 50);
}
