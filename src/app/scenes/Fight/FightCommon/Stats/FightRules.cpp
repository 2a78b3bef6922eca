/*
 * Copies the mode, the tutorial state and the duel rates out of the stores into a plain value, so
 * a sheet that holds one keeps its rules when the stores change. A rate that is not configured
 * falls back to 1, which changes nothing.
 */
#include "app/scenes/Fight/FightCommon/Stats/FightRules.h"

#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/UserData.h"
#include "app/scenes/Fight/FightCommon/BattleModes.h"
#include "engine/base/Services.h"

FightRules FightRules::current() {
    const UserModule& user = the<UserData>().getUserInfo();
    const Json& extra = the<DICT>().fightExtraCfg;
    return {.dungeonType = the<DungeonData>().getDungeonType(),
            .newbie = user.newbie_,
            .firstBattle = user.newbie_step_ == 0,
            .pvp_hp_rate = extra["pvp_hp_rate"].toReal(1),
            .pvp_bigger_atk_rate = extra["pvp_bigger_atk_rate"].toReal(1)};
}

bool FightRules::isDuel() const {
    return BattleMode::of(dungeonType).isDuel;
}
