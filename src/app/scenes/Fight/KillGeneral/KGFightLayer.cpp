/*
 * Fights a battle whose wounds and crystals carry over from one attempt to the next. At the start
 * the stored health decides who is placed at all and how much life he has, and the stored colours
 * fill the board. At the end settleRequest() sends back the health of both sides and, after a win,
 * the crystals. Health is filed under a key, so deckKey() for fighters not yet placed and
 * deckKeyOf() for units in the field must agree.
 */
#include "app/scenes/Fight/KillGeneral/KGFightLayer.h"

#include "app/Common/Sound/MusicDirector.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Leader/LeaderInfo.h"
#include "app/Data/Rules/HFunc.h"
#include "app/scenes/Fight/Crystals/EnergyData.h"
#include "app/scenes/Fight/FightCommon/Combatant.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/FightOpeners.h"
#include "app/scenes/Fight/FightUI/NorFightUIBoard.h"
#include "app/scenes/Fight/KillGeneral/KGEnemy.h"
#include "app/scenes/Fight/Result/BattleExits.h"
#include "app/scenes/Fight/Soldier/Army.h"

namespace {

constexpr int passScene = 8;
constexpr double koSlowMotion = 0.4, winTipTime = 2.2;

// As the server knows him: a hero by his card, a leader by his own id, whatever he wears.
std::string deckKey(const Combatant& fighter) {
    return fighter.leads() ? fighter.info.leaderInfo->leader_id : fighter.unitId;
}

// Whoever has no health left is taken out before placing, so he never enters the field.
std::vector<Combatant> standing(std::vector<Combatant> team, const KillGeneralData::Health& health) {
    std::erase_if(team, [&](const Combatant& fighter) { return health.of(deckKey(fighter)) <= 0; });
    return team;
}

}  // namespace

Owned<FightLayer> makeKGFightLayer() {
    return make<KGFightLayer>();
}

void KGFightLayer::init() {
    the<DungeonData>().setFightType(FightType::CountDown);
    NorFightLayer::init();
}

void KGFightLayer::initStart() {
    // The base goes first, as the board must be there before crystals can be laid on it.
    NorFightLayer::initStart();
    Crystals crystals;
    for (const int colour : the<KillGeneralData>().getInheritEneryData()) crystals.push_back(enumCrystalType(colour));
    board()->initInheritEnergy(std::move(crystals));
}

void KGFightLayer::setCurRoundData() {
    NorFightLayer::setCurRoundData();
    // Overrides the scene that the base has just chosen.
    curStepInfo.scene = passScene;
}

// ---- The sides

void KGFightLayer::initArmy() {
    const KillGeneralData::Health& health = the<KillGeneralData>().getArmyRestHpDic();
    placeTeam(SoldierGroupType::Army, standing(Combatant::ofDeck(the<DungeonData>().getNowDeck()), health),
              Entry::walksIn, [this](const Combatant& fighter) -> BaseSoldier& {
                  return fightNode().add<Army>(fighter.unitId, nextArmyTag());
              });
    // Must follow placeTeam(), because it walks the units that this has put in the field.
    setInitHp(the<FightDirector>().getArmyArr(), health);
}

void KGFightLayer::initEnemy() {
    const KillGeneralData& store = the<KillGeneralData>();
    const auto recruit = [this, anger = store.getBaseAnger()](const Combatant& fighter) -> BaseSoldier& {
        // A placed unit is asked only whether it leads, so the leader's key is kept here, before
        // setInitHp() and healthOf() need it. If he fell in an earlier attempt, he isn't recruited
        // and the key stays empty.
        if (fighter.leads()) theirLeader_ = deckKey(fighter);
        if (fighter.leads()) return fightNode().add<KGEnemyLeader>(fighter.unitId, nextEnemyTag(), anger);
        return fightNode().add<KGEnemy>(fighter.unitId, nextEnemyTag(), anger);
    };
    placeTeam(SoldierGroupType::Enemy,
              standing(Combatant::ofRecords(store.getOppDeckInfo()), store.getEnemyRestHpDic()), Entry::standsThere,
              recruit);
    setInitHp(the<FightDirector>().getEnemyArr(), store.getEnemyRestHpDic());
}

std::string KGFightLayer::deckKeyOf(const BaseSoldier& unit) const {
    return unit.getBLeader() ? theirLeader_ : unit.initId;
}

void KGFightLayer::setInitHp(const Soldiers& side, const KillGeneralData::Health& health) const {
    for (BaseSoldier* unit : side) {
        // The stored health is a share of the full value: 0.35 of 2000 gives 700.
        unit->setCurrentHp(unit->hp * health.of(deckKeyOf(*unit)));
        unit->refreshCurrentHp();
    }
}

// What is left of those who were deployed and live.
Json KGFightLayer::healthOf(const Soldiers& side) const {
    std::vector<Json::Member> left;
    for (const BaseSoldier* unit : side)
        if (!unit->bCallSoldier && !unit->getBDead()) left.push_back({deckKeyOf(*unit), unit->getHpPer()});
    return Json::object(left);
}

// ---- The end

void KGFightLayer::winEv() {
    stopRound();
    showLowHPAnim(false);
    MusicDirector::pauseMusic();
    MusicDirector::playEffect("sound/KO.mp3");
    // The slow motion lasts beyond this method; settleRequest() sets the world's time scale back
    // to 1.
    FightDirector::setTimeScale(koSlowMotion);
    after(0.1, [this] { showKOAction(); });
}

void KGFightLayer::settleRequest() {
    HFunc::setWorldTimeScale(1);
    const FightDirector& director = the<FightDirector>();
    KillGeneralData& store = the<KillGeneralData>();
    const Json own = healthOf(director.getLiveArmyArr()), theirs = healthOf(director.getLiveEnemyArr());
    const bool won = getState() == FightState::win;
    Json report{{"dungeon_id", store.getStartInfo()["dungeon_id"]},
                {"res", won || (own.empty() && theirs.empty()) ? 1 : 0},
                {"my_deck", own},
                {"enemy_deck", theirs}};
    // Crystals go along only with a real win, not with that draw. They are sent as colour numbers,
    // the form that initStart() turns back into crystals.
    if (won) {
        std::vector<Json> colours;
        for (const enumCrystalType crystal : the<EnergyData>().getEnergyArr()) colours.push_back(int(crystal));
        report = report.with("energy_data", Json::array(colours));
    }
    send(Req::DungeonKillGeneralEnd, report);
}

void KGFightLayer::showSettleLayer(const Json& reply) {
    // This goes by the state and not by the result sent, so a draw gets the base's screen.
    if (getState() != FightState::win) return NorFightLayer::showSettleLayer(reply);
    stopMieScale();
    MusicDirector::stopMusic();
    MusicDirector::playEffect("sound/win.mp3");
    leaveByStatistics(*this, winTipTime);
}
