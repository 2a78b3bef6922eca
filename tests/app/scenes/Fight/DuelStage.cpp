/*
 * Turns a plan of two made-up teams into the data that a duel's start would leave behind, then
 * opens the battle on it. The player's units go into decks, with their cards added to the
 * collection; the opponent's become records with the keys that a server's reply has. pushDuel sets
 * the mode, fills the stores, prepares the answer to the end request and only then pushes the
 * scene. The DuelStage methods build on that: open waits until the battle is set up, start until
 * the fighting begins.
 */
#include "app/scenes/Fight/DuelStage.h"

#include "app/Data/Arena/FuzionData.h"
#include "app/Data/Arena/PvpData.h"
#include "app/Data/Arena/WarlordsData.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Rules/HFunc.h"
#include "app/scenes/Fight/FightCommon/Stats/CardInfo.h"
#include "server/Faults.h"

namespace {

bool isHero(const Duelist& unit) {
    return the<DICT>().getBaseCardByCid(unit.id).exists();
}

Json growthOf(const Duelist& hero) {
    return {{"lv_system", {{"lv", hero.lv}}},
            {"stage_system", {{"stage", hero.stage}}},
            {"star_system", {{"star", hero.star}}}};
}

// Writes a card's computed stats under the keys of an opponent's record, so a made-up opponent is
// as strong as the player's own card of that growth.
Json recordOf(const CardInfo& info) {
    const FightFactorModule& base = info.base;
    return {{"name", info.name},
            {"lv", base.lv_},
            {"stage", info.stage},
            {"star", info.star},
            {"hp", base.baseHp_},
            {"attack", base.baseAttack_},
            {"defence", base.baseDefence_},
            {"mdefence", base.baseMdefence_},
            {"critical_hit", base.baseCriticalHit_},
            {"hit_right", base.baseHitRight_},
            {"hit_void", base.baseHitVoid_},
            {"luck", base.baseLuck_},
            {"wid", base.wid_},
            {"eq_attack", base.eqAttack_},
            {"eq_hit_right", base.eqHitRight_},
            {"left_weapon", int(base.weaponType_)},
            {"ctype", int(base.atkType_)},
            {"atkCD", base.atkCD_},
            {"speed", base.baseSpeed_},
            {"range", base.atkRange_},
            {"countryType", int(base.countryType_)},
            {"sex", int(base.sexType_)},
            {"fightPower", base.fightPower_}};
}

Json recordOf(const Duelist& unit) {
    // The leader is copied from the player's own, so the Duelist's lv, stage and star have no
    // effect on it. more is merged last and overrides everything before it.
    if (unit.id == Deck::leader)
        return recordOf(CardInfo::ofMyLeader())
            .with({{"leader_id", "2_leader"}, {"wid", "1_lgweapon"}, {"shen", {{"id", "1_lgweapon"}, {"lv", 5}}}})
            .with(unit.more);
    // A unit without a hero card is sent by its id alone; its growth and more are not passed on.
    if (!isHero(unit)) return {{"cid", unit.id}};
    return recordOf(CardInfo::ofCard(CardModule(unit.id).update(growthOf(unit)))).with("cid", unit.id).with(unit.more);
}

Json recordsOf(const DuelTeam& team) {
    std::vector<Json::Member> records;
    for (const Duelist& unit : team) records.push_back({Deck::keyOf(unit.slot), recordOf(unit)});
    return Json::object(records);
}

// The player gets its heroes.
Deck own(const DuelTeam& team) {
    Deck deck;
    for (const Duelist& unit : team) {
        deck[unit.slot] = unit.id;
        // Only heroes get a card here. The leader and other units just take their slot in the
        // deck.
        if (isHero(unit)) the<CardData>().addCardWithTab({{unit.id, growthOf(unit)}});
    }
    return deck;
}

Json startOfRobbery(const DuelPlan& plan) {
    const auto told = [](const std::vector<DuelTeam>& teams, size_t index) {
        // A team that the plan lacks becomes a null value instead of an error, so a robbery may do
        // without a guard or an accomplice.
        return index < teams.size() ? Json{{"pvp_fight_info", recordsOf(teams[index])}} : Json();
    };
    return {{"strike_fight_info",
             {{"opp_info", told(plan.enemy, 0)},
              {"opp_guard_info", told(plan.enemy, 1)},
              {"accomplice_info", told(plan.own, 1)}}}};
}

void storeStart(const DuelPlan& plan) {
    const Json start{{"fight_uuid", "f-17"}, {"name", "Lady of Wuling"}, {"lv", 58}, {"leader_id", "2_leader"}};
    if (plan.mode == DungeonType::Fuzion) {
        std::vector<Json::Member> decks, teams;
        // Every team must be in the plan: at() throws when one is missing. The keys count from 1,
        // the vectors from 0.
        for (size_t i = 0; i < FuzionData::teams; ++i) {
            decks.push_back({std::to_string(i + 1), own(plan.own.at(i)).toJson()});
            teams.push_back({std::to_string(i + 1), recordsOf(plan.enemy.at(i))});
        }
        the<FuzionData>().setChaosData({{"chaos", {{"defend_pos_deck", Json::object(decks)}}}});
        the<FuzionData>().setStartInfo(start.with("chaos_fight_info", Json::object(teams)));
    } else if (plan.mode == DungeonType::Warlords) {
        the<WarlordsData>().setAttackDeck(own(plan.own.at(0)));
        the<WarlordsData>().setStartInfo(start.with("war_fight_info", recordsOf(plan.enemy.at(0))));
    } else {
        const bool arena = plan.mode == DungeonType::Pvp;
        const Deck deck = own(plan.own.at(0));
        // Just one of the two stores gets the deck and the other an empty one, so no deck of an
        // earlier duel stays behind. The night strike passes here too; pushDuel merges its further
        // teams afterwards.
        the<PvpData>().initMyAttackDeck(arena ? deck : Deck{});
        the<DungeonData>().setAllNowDeck(arena ? Deck{} : deck);
        the<PvpData>().setFriendUid("u-4");
        the<PvpData>().setStartInfo(start.with("pvp_fight_info", recordsOf(plan.enemy.at(0))));
    }
}

}  // namespace

Request endRequestOf(DungeonType mode) {
    switch (mode) {
    case DungeonType::Friend: return Req::FriendFightEnd;
    case DungeonType::Warlords: return Req::WarlordsEndFight;
    case DungeonType::Fuzion: return Req::ChaosEndFight;
    case DungeonType::NightStrike: return Req::StrikeEnd;
    // Serves the arena and also any mode that has no case of its own.
    default: return Req::PvpEndFight;
    }
}

FightScene& pushDuel(TestStage& stage, const DuelPlan& plan, FightScene::LayerMaker maker) {
    DungeonData& dungeon = the<DungeonData>();
    dungeon.setDungeonType(plan.mode);
    dungeon.setAllCidArr();
    storeStart(plan);
    if (plan.mode == DungeonType::NightStrike) stage.merge(startOfRobbery(plan).dump(), Req::StrikeStart);
    for (const Duelist& unit : plan.own.at(0))
        dungeon.addToAllCidArr(unit.id == Deck::leader ? HFunc::getMyLeaderAnimIdByFashion() : unit.id);
    // Despite the call's name this is a success: the end request is answered with rc 0 and an
    // empty result.
    stage.fail(endRequestOf(plan.mode), Fault::answer(R"({"rc": 0, "data": {"api_return": {}}})"));

    auto& scene = maker ? the<Director>().push<FightScene>(std::move(maker)) : the<Director>().push<FightScene>();
    // Seeded after the push, so from here on the dice follow the plan's seed, whatever was rolled
    // before.
    the<FightDirector>().dice.seed(plan.seed);
    return scene;
}

void DuelStage::open(const DuelPlan& plan, FightScene::LayerMaker maker) {
    const FightScene& battle = pushDuel(*this, plan, std::move(maker));
    // The layer is asked for first, since it may not exist yet while the scene is being set up.
    waitUntil([&] { return battle.fightLayer() && state() != FightState::start; });
}

void DuelStage::start(const DuelPlan& plan, FightScene::LayerMaker maker) {
    open(plan, std::move(maker));
    playUntil([&] { return state() != FightState::newro; });
}

BaseSoldier& DuelStage::unit(SoldierGroupType side, std::string_view id) {
    // Searches all soldiers, not just the living. The leader is found by its flag, not by its id;
    // of several units with one id the first is returned.
    for (BaseSoldier* unit : director().getAllSoldierArr())
        if (unit->getSoldierGroupType() == side && (id == Deck::leader ? unit->getBLeader() : unit->initId == id))
            return *unit;
    throw NotThere("that side has no " + std::string(id));
}

void DuelStage::wipeOut(SoldierGroupType side) {
    for (BaseSoldier* unit : director().getLiveSoldierArr()) {
        if (unit->getSoldierGroupType() != side) continue;
        // Must come before the kill, or a unit that can revive might stand up again.
        unit->setReviveForbbiden();
        unit->kill();
    }
}
