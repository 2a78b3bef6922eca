/*
 * Turns a BattlePlan into a running battle. pushBattle fills DungeonData with the mode, the army's
 * ids and the waves in the game's own form, then pushes a FightScene whose factory makes a
 * PlannedLayer. That layer replaces some steps of NorFightLayer: it builds the army from the
 * plan's fighters, puts up a HUD that writes what it is told into the public `hud`, and records
 * the end in `over`. Where the plan gives no army, or asks for the real HUD or the end request,
 * the base's step runs instead or as well.
 */
#include "app/scenes/Fight/BattlePlan.h"

#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Rules/HFunc.h"
#include "app/scenes/Fight/Crystals/EnergyData.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/FightScene.h"
#include "app/scenes/Fight/FightCommon/Stats/CardInfo.h"
#include "app/scenes/Fight/Soldier/Army.h"
#include "engine/scene/Director.h"

namespace {

class NotingBoard final : public FightBoard {
public:
    explicit NotingBoard(HudNotes& notes) : notes_(notes) {}

    void setTickBPause(bool paused) override { notes_.ticksPaused = paused; }
    void setBtnCanTouch(bool) override {}
    void setLeaderBDead(bool dead) override { notes_.leaderDead = dead; }
    void setAngerProgress(double share) override { notes_.anger = share; }
    void refreshNormalMode(std::string_view waves) override { notes_.waves = waves; }
    void refreshDefendMode(std::string_view groups) override { notes_.groups = groups; }
    // Answers from the director's clock, so the board keeps no count of its own and resetCountTime
    // has nothing to reset.
    double getCountTime() const override { return the<FightDirector>().getFSTime(); }
    void resetCountTime() override {}

private:
    HudNotes& notes_;
};

class NotingBar final : public FightInfoBar {
public:
    explicit NotingBar(HudNotes& notes) : notes_(notes) {}

    void setLeaderHp(double share) override { notes_.leaderHp = share; }
    void initBossUI(std::string_view bossId, int, std::string_view) override { notes_.bossId = bossId; }
    void setBossHp(double share) override { notes_.bossHp = share; }

private:
    HudNotes& notes_;
};

// With the members of a hero's record, a leader's and a monster's row.
Json recordOf(const Fighter& fighter) {
    const Json record{{"cid", fighter.id},
                      {"name", fighter.id},
                      {"hp", fighter.hp},
                      {"attack", fighter.attack},
                      {"hit_right", 1000},
                      {"speed", fighter.speed},
                      {"range", fighter.range},
                      {"attack_range", fighter.range},
                      {"atkCD", fighter.atkCD},
                      {"attack_cd", fighter.atkCD},
                      {"lv", 1},
                      {"mlv", 1},
                      {"stage", 1},
                      {"star", 1}};
    // `more` is laid over the defaults last, so that {"stage", 4} there takes the place of the 1
    // above.
    return record.with(fighter.more);
}

WaveMonster monsterOf(const Fighter& fighter) {
    return {.cid = fighter.id, .cfg = recordOf(fighter), .monDrop = fighter.drops, .bBoss = fighter.boss, .hpLine = 3};
}

Wave waveOf(const WavePlan& plan) {
    // Slots count from 1 and the arrays from 0, so slot 1 goes to index 0.
    const auto index = [](Cell cell) { return size_t(FightData::slotOf(cell) - 1); };
    Wave wave{.scene = plan.scene};
    for (const Fighter& enemy : plan.enemies) wave.monArr[index(enemy.cell)] = monsterOf(enemy);
    for (const Cell cell : plan.obstacles) wave.hinderArr[index(cell)] = "z001";
    for (const Cell cell : plan.traps) wave.pitfallArr[index(cell)] = "x001";
    // Without reinforcements the wave keeps the defaults of the three fields below.
    if (plan.succor.empty()) return wave;
    for (const auto& group : plan.succor)
        std::ranges::transform(group, std::back_inserter(wave.succorArr.emplace_back()), monsterOf);
    wave.succor_type = plan.succorType;
    // What counts is whether a delay is given, not its size: a delay of 0 still means onTimer, and
    // only a missing one means whenCleared.
    wave.appearType = plan.succorDelay ? SuccorAppearType::onTimer : SuccorAppearType::whenCleared;
    wave.appearDelay = plan.succorDelay.value_or(0);
    return wave;
}

}  // namespace

void PlannedLayer::initArmy() {
    if (plan_.army.empty()) return NorFightLayer::initArmy();
    Soldiers army;
    for (const Fighter& fighter : plan_.army) {
        auto& unit = fightNode().add<Army>(fighter.id, nextArmyTag());
        const bool leads = unit.getSoldierType() == SoldierType::Leader;
        // Worked out for heroes too, though only a leader's record takes it. substr needs an id of
        // at least two characters, or it throws.
        const std::string leaderId = HFunc::getDefaultLeaderIdByAnimId(fighter.id).substr(2) + "_leader";
        unit.initCardInfo(leads ? CardInfo::ofLeaderRecord(recordOf(fighter).with("leader_id", leaderId))
                                : CardInfo::ofHeroRecord(recordOf(fighter)));
        deploy(unit, fighter.cell);
        if (leads) takeAsLeader(unit);
        army.push_back(&unit);
    }
    // The units are handed over in the plan's order, on which tests rely when they ask for the
    // army by index.
    enlistArmy(army);
}

void PlannedLayer::setUi() {
    if (plan_.realHud) return NorFightLayer::setUi();
    fightUIBoard = add<NotingBoard>(hud);
    fightInfoUI = add<NotingBar>(hud);
    the<FightDirector>().setFightUIBoard(*fightUIBoard);
}

void PlannedLayer::reviveEv() {
    // Cleared so that whoever waits for `over` waits for the next end, not the one just undone.
    over = false;
    NorFightLayer::reviveEv();
}

void PlannedLayer::settleRequest() {
    over = true;
    if (plan_.sendsEnd) NorFightLayer::settleRequest();
}

void PlannedLayer::failEnd() {
    over = true;
    if (plan_.sendsEnd) NorFightLayer::failEnd();
}

FightScene& pushBattle(const BattlePlan& plan) {
    DungeonData& dungeon = the<DungeonData>();
    dungeon.setDungeonType(plan.mode);
    dungeon.setFightType(plan.fightType);
    // With an empty army the ids stay as they are, since initArmy then leaves the army to the
    // base.
    if (!plan.army.empty()) dungeon.setAllCidArr();
    for (const Fighter& fighter : plan.army) dungeon.addToAllCidArr(fighter.id);
    std::vector<Wave> waves;
    std::ranges::transform(plan.waves, std::back_inserter(waves), waveOf);
    dungeon.setStepInfo(std::move(waves));

    // The factory holds its own copy of the plan, so the layer may be made after the caller's plan
    // is gone.
    auto& scene = the<Director>().push<FightScene>([plan] { return make<PlannedLayer>(plan); });
    // The battle rolls the director's dice, so the same plan with the same seed plays out the same
    // way.
    the<FightDirector>().dice.seed(plan.seed);
    the<FightDirector>().bForbidNewHeroTint = true;
    return scene;
}
