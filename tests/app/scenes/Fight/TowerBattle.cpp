/*
 * Builds a tower fight of a single step from the config of the room's first wave and puts it into
 * DungeonData and MonsTowerData. The stores and the answer to the end request are ready before the
 * scene is made and pushed.
 */
#include "app/scenes/Fight/TowerBattle.h"

#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Dict/ConfigFunc.h"
#include "app/Data/Guild/MonsTowerData.h"
#include "app/Data/Rules/HFunc.h"
#include "app/Openers.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "server/Faults.h"

int64_t pushTowerBattle(TestStage& stage, const std::string& wow, const Deck& deck, double left) {
    const Json wave = the<ConfigFunc>().getConfig("dungeonstepmonsterconfig")[wow + "_1"];
    Json step = wave;
    // Turns a slot's plain monster id into a pair of id and empty list. The ids are read from
    // wave, as step is being rewritten.
    for (int slot = 1; slot <= Deck::slots; ++slot)
        step = step.with(Deck::keyOf(slot), Json::array({wave[Deck::keyOf(slot)].toText(), Json::array({})}));
    // The guard stands in pos_5. With a life of 1000 and left at 0.25, boss_hp becomes 250.
    const int64_t life = DungeonData::getMonsterCfgById(wave["pos_5"].toText())["hp"].toInt();
    step = step.with("boss_hp", int64_t(left * double(life)));

    DungeonData& dungeon = the<DungeonData>();
    dungeon.setDungeonType(DungeonType::MonsTower);
    dungeon.setFightType(FightType::CountDown);
    dungeon.setAllCidArr();
    // The leader's deck entry is a marker and not an id, so the id for the current fashion is
    // added instead.
    for (const std::string& unit : deck)
        if (!unit.empty()) dungeon.addToAllCidArr(unit == Deck::leader ? HFunc::getMyLeaderAnimIdByFashion() : unit);
    dungeon.setAllNowDeck(deck);
    the<MonsTowerData>().setTowerStartInfo({{"api_return", {{"last_time", 120}, {"steps", Json::array({step})}}}});
    stage.fail(Req::GuildMonsEnd,
               Fault::answer(R"({"rc": 0, "data": {"award_show": [{"gold": 500}], "new_chest": "3"}})"));
    the<Director>().push(makeFightScene());
    the<FightDirector>().bForbidNewHeroTint = true;
    return life;
}
