// Plays seeded random battles. BATTLES says how many, and BATTLE_SEED with which seed the first begins.
// A thousand or more also name the skills and talents that never fired.

#include <gtest/gtest.h>

#include <span>

#include "app/Data/Arena/ArenaData.h"
#include "app/Data/Campaign/Deck.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Rules/HFunc.h"
#include "app/scenes/Fight/BattleWatch.h"
#include "app/scenes/Fight/DuelStage.h"
#include "app/scenes/Fight/LadderStage.h"
#include "app/scenes/Fight/Skill/BaseSkill.h"
#include "app/scenes/Fight/SkillCensus.h"
#include "app/scenes/Fight/TowerBattle.h"
#include "engine/base/Format.h"
#include "engine/figure/Figures.h"

namespace {

// In seconds of play. A battle that still trades blows after the longer time is no hang.
constexpr double longestLull = 60, longestBattle = 600;

uint64_t setting(const char* name, uint64_t otherwise) {
    // An unset variable gives the default. Text that doesn't begin with a number makes std::stoull
    // throw, which fails the test rather than playing some other seed.
    const char* text = std::getenv(name);
    return text ? std::stoull(text) : otherwise;
}

// Makes up the battle of a seed.
class Dealer {
public:
    explicit Dealer(uint64_t seed) : random_(seed), seed_(seed), inStep_(random_.chance(0.3)) {
        for (const auto& [cid, row] : the<DICT>().getAllBaseCard().members()) heroes_.push_back(cid);
    }

    // The draws form one sequence, so a draw that is added, removed or moved changes what the
    // existing seeds deal from there on.
    BattlePlan plan() {
        BattlePlan plan{.seed = seed_};
        for (const Cell cell : cells(SoldierGroupType::Army, 1, 6)) plan.army.push_back(fighter(cell, heroes_));
        // The army has at least one fighter, so index 0 exists. The pair below takes indices 1 and
        // 2, which leaves the leader alone.
        if (random_.chance(0.7)) makeLeader(plan.army[0]);
        if (plan.army.size() > 2 && random_.chance(0.5)) bringPartner(plan.army[1], plan.army[2]);
        for (int64_t left = random_.between(1, 3); left > 0; --left) plan.waves.push_back(wave());
        return plan;
    }

    // Teams of about one level, so that the rounds are close.
    DuelPlan duel() {
        using enum DungeonType;
        // A mode that is listed twice comes up twice as often: Pvp and Fuzion in 2 of 7 duels
        // each, the others in 1 of 7.
        DuelPlan plan{.mode = random_.pick(std::array{Pvp, Pvp, Friend, Warlords, Fuzion, Fuzion, NightStrike}),
                      .seed = seed_};
        // Never below 5, because team() moves each level by up to 4 either way: the lowest is 5 -
        // 4 = 1, the highest 80 + 4 = 84.
        const int level = int(random_.between(5, 80));
        for (auto* side : {&plan.own, &plan.enemy}) {
            // Shuffled once for each side. The teams of a side then read separate stretches of the
            // list, the third from 2 * Deck::slots on, so no hero serves twice on one side, though
            // both sides may have him. The list must be long enough for the last stretch.
            random_.shuffle(heroes_);
            for (size_t i = 0; i < (plan.mode == Fuzion ? 3 : plan.mode == NightStrike ? 2 : 1); ++i)
                side->push_back(team(plan.mode, level, std::span(heroes_).subspan(i * Deck::slots)));
        }
        return plan;
    }

private:
    DuelTeam team(DungeonType mode, int level, std::span<const std::string> ids) {
        DuelTeam team;
        for (const Cell cell : cells(SoldierGroupType::Army, 1, mode == DungeonType::Warlords ? 9 : 5))
            team.push_back({.slot = FightData::slotOf(cell),
                            .id = ids[team.size()],
                            .lv = level + int(random_.between(-4, 4)),
                            .stage = int(random_.between(1, 12)),
                            .star = int(random_.between(1, 10)),
                            .more = {{"office_lv", random_.between(0, 5)}}});
        // Warlords and Fuzion teams have no leader, and of the others about one in five goes
        // without.
        if (mode == DungeonType::Warlords || mode == DungeonType::Fuzion || random_.chance(0.2)) return team;
        // Only a carrier for makeLeader, which adds to `more`. The id drawn there is dropped, as a
        // deck marks its leader with Deck::leader, and the record replaces the hero's `more` along
        // with its office_lv.
        Fighter leader{.more = Json::object()};
        makeLeader(leader);
        team[0].id = Deck::leader;
        team[0].more = leader.more.with("leader_id", random_.chance(0.5) ? "1_leader" : "2_leader");
        return team;
    }

    std::vector<Cell> cells(SoldierGroupType side, int fewest, int most) {
        std::array slots = FightData::slotsInSetUpOrder;
        // Taking the first few of a shuffled copy gives distinct cells, so no two units of one
        // call share a place. `most` must not exceed the number of slots.
        random_.shuffle(slots);
        std::vector<Cell> taken(size_t(random_.between(fewest, most)));
        for (size_t i = 0; i < taken.size(); ++i) taken[i] = FightData::cellOf(slots[i], side);
        return taken;
    }

    Fighter fighter(Cell cell, const std::vector<std::string>& ids) {
        const auto level = [&] { return random_.between(1, 40); };
        // Braced initialisers are evaluated from left to right, so these draws have a fixed order
        // and a seed means the same fighter everywhere. level() draws anew at each call, so the
        // skills differ in level.
        return {.cell = cell,
                .id = random_.pick(ids),
                .hp = random_.real(100, 1500),
                .attack = random_.real(60, 400),
                .range = int(random_.between(1, 4)),
                .atkCD = random_.real(0.5, 3),
                .speed = inStep_ ? 200 : random_.real(80, 400),
                .more = {{"stage", random_.between(1, 12)},
                         {"star", random_.between(1, 10)},
                         {"lv", level()},
                         {"mlv", level()},
                         {"skLvArr", {{"skill1", level()}, {"skill2", level()}, {"skill3", level()}}},
                         {"ctype", random_.between(1, 2)},
                         {"sex", random_.between(1, 2)},
                         {"left_weapon", random_.between(1, 7)},
                         {"belong", random_.between(1, 6)},
                         {"countryType", random_.between(1, 6)},
                         {"defence", random_.between(0, 50)},
                         {"mdefence", random_.between(0, 50)},
                         {"hit_right", random_.between(70, 150)},
                         {"hit_void", random_.between(0, 40)},
                         {"critical_hit", random_.between(0, 120)},
                         {"luck", random_.between(0, 60)},
                         {"base_anger", random_.between(0, 1000)}},
                .drops = random_.chance(0.2) ? Json::array({"gold", "13_card_patch"}) : Json()};
    }

    // So that the hero's super skill is the joint one.
    void bringPartner(const Fighter& hero, Fighter& partner) {
        // The last listed partner found among the heroes wins. If there is none, the partner keeps
        // the id that was drawn for him.
        for (const Json& id : the<DICT>().getBaseCardByCid(hero.id)["together_list"].items())
            if (std::ranges::count(heroes_, id.toText())) partner.id = id.toText();
    }

    // With a god weapon, up to three gods and perhaps a pet.
    void makeLeader(Fighter& leader) {
        const auto anyKeyOf = [&](const Json& table) -> std::string { return random_.pick(table.members()).key; };
        leader.id = random_.pick(leaders_);
        // Each god is an object with a single key. The keys are drawn independently, so the same
        // god can turn up twice.
        std::vector<Json> gods(size_t(random_.between(0, 3)));
        for (Json& god : gods)
            god = Json{{anyKeyOf(the<DICT>().getAllBaseTemple()),
                        {{"lv", random_.between(1, 12)}, {"star", random_.between(1, 10)}}}};
        const Json companion{{"unlocked", true}, {"status", random_.between(0, 2)}};
        leader.more = leader.more.with(
            {{"shaper", leader.id == "a04"   ? "4_leader"
                        : leader.id == "a05" ? "3_leader"
                                             : ""},
             {"shen", {{"id", anyKeyOf(the<DICT>().getAllBaseLgWeapon())}, {"lv", random_.between(0, 20)}}},
             {"godlv", Json::array(gods)},
             {"beauty", {{formatText("%d_beauty", random_.between(1, 3)), companion}}}});
    }

    Fighter enemy(Cell cell) {
        // Heroes come up in 40% of cases, bosses in 0.6 * 0.3 = 18%, and monsters in the remaining
        // 42%.
        Fighter made = fighter(cell, random_.chance(0.4) ? heroes_ : random_.chance(0.3) ? bosses_ : monsters_);
        // Weaker than the army's fighters: 50 to 750 hit points instead of 100 to 1500, and an
        // attack of 20 to about 133 instead of 60 to 400.
        made.hp /= 2;
        made.attack /= 3;
        return made;
    }

    WavePlan wave() {
        WavePlan wave{.scene = int(random_.between(1, 10))};
        // May be none at all, so that empty waves are played too. Hence the check before the first
        // enemy is touched.
        for (const Cell cell : cells(SoldierGroupType::Enemy, 0, 7)) wave.enemies.push_back(enemy(cell));
        if (!wave.enemies.empty()) {
            Fighter& first = wave.enemies[0];
            first.boss = random_.chance(0.3);
            // Only in row 2, and whether or not this enemy was made the wave's boss.
            if (first.cell.y == 2 && random_.chance(0.5)) first.id = random_.pick(bigBosses_);
        }
        if (random_.chance(0.5)) wave.obstacles = cells(SoldierGroupType::Hinder, 1, 9);
        // Drawn apart from the obstacles, so a cell can hold both.
        if (random_.chance(0.3)) wave.traps = cells(SoldierGroupType::Hinder, 1, 4);
        if (random_.chance(0.5)) return wave;
        wave.succor.resize(size_t(random_.between(1, 3)));
        // A group can turn out empty and is still kept as a group.
        for (auto& group : wave.succor)
            for (int64_t left = random_.between(0, 4); left > 0; --left) group.push_back(enemy({}));
        wave.succorType = random_.chance(0.5) ? SuccorType::walkIn : SuccorType::dropIn;
        if (random_.chance(0.5)) wave.succorDelay = random_.real(0, 10);
        return wave;
    }

    // Must stay ahead of inStep_, whose initialiser in the constructor already draws from it.
    // Members are initialised in the order of declaration.
    Random random_;
    uint64_t seed_;
    bool inStep_;  // all walk at one speed, so that they can miss each other again and again
    std::vector<std::string> heroes_;
    std::vector<std::string> leaders_{"a01", "a02", "a04", "a05", "a11"};
    std::vector<std::string> monsters_{"M01", "M02", "M03", "m04", "m09", "m15", "m16", "m22"};
    std::vector<std::string> bosses_{"b01", "b02", "b03", "b04", "b05", "b06", "b07",
                                     "b08", "b09", "b10", "b11", "b12", "b13"};
    std::vector<std::string> bigBosses_{"s01", "s02", "s03", "s04", "s06"};
};

// Plays one battle as a restless player would, and with deaths out of the blue. A duel is only watched.
class Soak {
public:
    // The complement of the seed gives the player's whims a stream of their own, apart from the
    // Dealer's, which starts from the seed itself.
    Soak(BattleStage& stage, uint64_t seed) : stage_(stage), whim_(~seed) { stage.open(Dealer(seed).plan()); }
    Soak(DuelStage& stage, uint64_t seed) : stage_(stage), whim_(~seed) {
        const DuelPlan plan = Dealer(seed).duel();
        endOfDuel_ = endRequestOf(plan.mode);
        stage.open(plan);
    }
    Soak(LadderStage& stage, uint64_t seed, Arena arena) : stage_(stage), whim_(~seed) {
        endOfDuel_ = ArenaTraits::of(arena).end;
        stage.challenge(arena, 1);
        // No plan carries the seed here, so the dice are seeded by hand once the challenge has
        // been made.
        director().dice.seed(seed);
    }

    // Some room of the guild's tower, on auto.
    Soak(BattleStage& stage, uint64_t seed, std::span<const std::string> heroes) : stage_(stage), whim_(~seed) {
        endOfDuel_ = Req::GuildMonsEnd;
        Deck deck;
        // Consecutive seeds move five heroes along the list: seed 1 takes the indices 6, 8, 10, 12
        // and 14, wrapped at its end. The list must not be empty, and with nine heroes or more the
        // five are distinct.
        for (const int slot : {1, 3, 5, 7, 9}) deck[slot] = heroes[size_t(seed * 5 + size_t(slot)) % heroes.size()];
        if (whim_.chance(0.7)) deck[5] = Deck::leader;
        pushTowerBattle(stage, formatText("tower%d_%d", whim_.between(1, 7), whim_.between(1, 4)), deck,
                        whim_.real(0.01, 1));
        director().dice.seed(seed);
        stage.waitUntil([&] { return director().getFightLayer() && stage.state() == FightState::fight; });
        // Tapped only while the light is off, so that auto which is already on is left alone.
        if (!stage.shows("autoLight")) stage.tap("autoBtn");
    }

    double longestRound = 0;  // of a duel, in seconds of the battle

    // What has gone wrong, if anything.
    std::string play() {
        // A planned battle that is still lively after longestBattle ends the loop and counts as
        // sound. A duel is not cut off by its total length, as it can have many rounds; it ends
        // with its end request, a fault, a lull or a round that takes too long.
        for (double played = 0; played < longestBattle || endOfDuel_; played += step_) {
            // About one frame in 500 is a long hitch of a quarter of a second, to see that big
            // time steps do no harm.
            stage_.frame(whim_.chance(0.002) ? 0.25 : step_);
            for (const std::string& error : stage_.takeErrors()) return error;
            if (const std::string fault = watch_.fault(step_); !fault.empty()) return fault + "\n" + field();
            if (watch_.lull() > longestLull) return "the battle hangs\n" + field();
            if (endOfDuel_ && layer().isSending(*endOfDuel_)) return faultOfEnd();
            // timeRound has to be called on each frame, since it also notes when the round began.
            if (endOfDuel_ && timeRound() > longestBattle) return "the round doesn't end\n" + field();
            // Duels and tower fights go no further: layer() below casts to PlannedLayer and throws
            // for any other kind.
            if (endOfDuel_) continue;
            if (!stage_.layer().over)
                meddle();
            else if (stage_.state() == FightState::fail && whim_.chance(0.5))
                director().revive();
            else
                return faultOfEnd();
        }
        return {};
    }

    double fingerprint() const { return watch_.fingerprint(); }

private:
    static FightDirector& director() { return the<FightDirector>(); }
    static std::string field() { return BattleWatch::field(); }
    // Spreads an event over the frames so that its rate doesn't depend on the step. For 30 seconds
    // at 1/60 the chance is 1 in 1800 a frame, and 60 frames a second make that once in 30 seconds
    // on average.
    bool every(double seconds) { return whim_.chance(step_ / seconds); }

    static FightLayer& layer() { return *director().getFightLayer(); }

    // Answers for how long this round has been fought.
    double timeRound() {
        // Moves along with the clock until the fighting starts, so the show between two rounds
        // isn't counted.
        if (stage_.state() != FightState::fight) roundBegan_ = director().getFSTime();
        if (stage_.state() == FightState::fight && every(20)) HFunc::setWorldTimeScale(double(whim_.between(1, 2)));
        // The answer is the longest round so far, not the current one. The caller's limit works
        // all the same, because the first round to pass it stops the play.
        return longestRound = std::max(longestRound, director().getFSTime() - roundBegan_);
    }

    void meddle() {
        if (watch_.lull() > 5 && stage_.state() == FightState::fight)
            return;  // the battle must get out of it by itself
        if (every(30)) pauseAWhile();
        // The damage is far above the 1500 hit points that Dealer gives at most. Either side can
        // be struck, at any moment, even during a show.
        if (const Soldiers all = director().getLiveSoldierArr(); every(25) && !all.empty())
            whim_.pick(all)->underBuffAtk(1e6, nullptr);
        // While the scene is paused, so are the buttons.
        if (stage_.state() != FightState::fight || stage_.scene().paused()) return;
        if (every(10)) HFunc::setWorldTimeScale(double(whim_.between(1, 2)));
        if (const Soldiers army = director().getLiveArmyArr(); every(3) && !army.empty()) tap(*whim_.pick(army));
    }

    void pauseAWhile() {
        // A pause that the battle itself has made must not be lifted by the resume below.
        if (stage_.scene().paused()) return;
        FightDirector::pauseNode(stage_.scene());
        stage_.frames(3);
        FightDirector::resumeNode(stage_.scene());
    }

    void tap(BaseSoldier& unit) {
        // Units that can't take an order now are passed over, and the tap is lost rather than kept
        // for later.
        if (unit.bCallSoldier || unit.getAttackEventBlock() || unit.getBSilence() || unit.getBShift()) return;
        if (!unit.getBLeader()) {
            if (!unit.song.checkReadyMieSing()) unit.checkReleaseMie();
            return;
        }
        const BaseSkill& skills = unit.getBaseSkill();
        if (skills.getSkillBRunning()) return;
        // With both skills at hand the odds are 40% for the first, 0.6 * 0.5 = 30% for the second
        // and 30% for the last, which is also what remains when the leader has neither.
        if (skills.getShenSkill() && whim_.chance(0.4)) return director().startShenSkill();
        if (skills.getCurTempleSkill() && whim_.chance(0.5)) return director().startTempleSkill();
        director().startKongSkill();
    }

    // Looks for effects of skills and shows that outlived the battle: a pause, a changed pace, a
    // zoomed field, or a living unit of the army left scaled or hidden. The comparisons are exact,
    // so a scale has to return to 1 itself and not just near it.
    std::string faultOfEnd() {
        if (stage_.scene().paused() || the<Director>().timeScale != 1) return "time has not come back to its pace";
        if (layer().scaleX != 1) return "the field is still zoomed";
        for (const BaseSoldier* unit : director().getLiveArmyArr())
            if (unit->scaleX != 1 || !unit->visible) return unit->initId + " is not as it was\n" + field();
        return {};
    }

    BattleStage& stage_;
    Random whim_;
    // Set for duels and tower fights, empty for planned battles. play() also takes it as the sign
    // that it should only watch.
    std::optional<Request> endOfDuel_;
    // One frame rate for the whole battle: 60, 30 or 20 a second. It draws from whim_, which
    // therefore has to be declared above it.
    double step_ = whim_.pick(std::array{1.0 / 60, 1.0 / 30, 1.0 / 20});
    double roundBegan_ = 0;
    BattleWatch watch_;
};

// Answers the talents and skills that never fired.
template <class AnyStage>
std::set<std::string> soak(uint64_t battles) {
    AnyStage stage;
    SkillCensus census;
    // Listens before the first battle and through all of them, so the result covers the whole run.
    census.listen();
    double longestRound = 0;
    const uint64_t first = setting("BATTLE_SEED", 1), count = setting("BATTLES", battles);
    for (uint64_t seed = first; seed < first + count; ++seed) {
        SCOPED_TRACE("to replay it: BATTLES=1 BATTLE_SEED=" + std::to_string(seed));
        Soak battle(stage, seed);
        const std::string fault = battle.play();
        EXPECT_TRUE(fault.empty()) << fault;
        longestRound = std::max(longestRound, battle.longestRound);

        // Taken before leaving, as the director's layer can't be asked for afterwards. A weak
        // pointer that is still set then means that something keeps the old layer alive.
        const Weak<Node> layer = stage.director().getFightLayer();
        stage.leave();
        EXPECT_FALSE(layer);
        // The stage is shared by the battles of a run, so what one leaves behind would disturb the
        // next.
        EXPECT_EQ(the<Director>().timeScale, 1);
        EXPECT_FALSE(the<Figures>().has("bHit"));
    }
    if (count >= 1000) census.print();
    if (count >= 1000 && longestRound > 0) std::printf("the longest round: %.0f s\n", longestRound);
    return census.unfired();
}

TEST(BattleSoak, NoBattleHangsOrBreaks) {
    soak<BattleStage>(24);
}

TEST(BattleSoak, NoDuelHangsOrBreaksAndOfficesCountInThem) {
    // soak answers what did not fire, so the talent's absence from the set shows that it fired at
    // least once in these duels.
    EXPECT_FALSE(soak<DuelStage>(8).contains("talent 3_office"));
}

// Here a seed is a player, who meets one of his level in each arena that lets him in.
TEST(BattleSoak, NoDuelOfTheServersPlayersHangsOrBreaks) {
    const uint64_t first = setting("BATTLE_SEED", 1), count = setting("BATTLES", 1);
    double longestRound = 0;
    for (uint64_t seed = first; seed < first + count; ++seed) {
        SCOPED_TRACE("to replay it: BATTLES=1 BATTLE_SEED=" + std::to_string(seed));
        // Runs from 100 down to 15: seed 1 gives 93, seed 2 gives 86. As 7 and 86 share no factor,
        // 86 seeds in a row meet each of these levels once.
        const int level = 100 - int(seed * 7 % 86);
        LadderStage stage{madeUpPlayer(level, seed)};
        for (const Arena arena : {Arena::single, Arena::warlords, Arena::fuzion}) {
            if (!ArenaData::of(arena).isOpen()) continue;
            stage.offerOneOfLevel(arena, level);
            Soak battle(stage, seed, arena);
            const std::string fault = battle.play();
            EXPECT_TRUE(fault.empty()) << fault;
            longestRound = std::max(longestRound, battle.longestRound);
            // Leaves time for the end request to be answered, since the count of fights is checked
            // next.
            stage.wait(1);
            EXPECT_EQ(ArenaData::of(arena).getBaseInfo().fight_cnt, 1);
            stage.leave();
        }
    }
    if (count > 1) std::printf("the longest round: %.0f s\n", longestRound);
}

TEST(BattleSoak, NoFightInTheTowerHangsOrBreaks) {
    BattleStage stage{account().full()};
    std::vector<std::string> heroes;
    for (const auto& [ucid, hero] : the<CardData>().getAllUserCards()) heroes.push_back(ucid);
    const uint64_t first = setting("BATTLE_SEED", 1), count = setting("BATTLES", 3);
    for (uint64_t seed = first; seed < first + count; ++seed) {
        SCOPED_TRACE("to replay it: BATTLES=1 BATTLE_SEED=" + std::to_string(seed));
        const std::string fault = Soak(stage, seed, heroes).play();
        EXPECT_TRUE(fault.empty()) << fault;
        stage.leave();
    }
}

TEST(BattleSoak, ASeedGivesOneBattleWhateverElseIsDrawnMeanwhile) {
    BattleStage stage;
    const auto replay = [&](uint64_t seed) {
        Soak soak(stage, seed);
        soak.play();
        stage.leave();
        return soak.fingerprint();
    };
    const double first = replay(7);
    // Without this a fingerprint that is the same for all battles would pass the test.
    EXPECT_NE(replay(8), first);
    // Draws from the shared Random while the third battle runs. The battle must take its chances
    // from its own dice, or the fingerprint would change.
    the<Director>().background().every(0.3, [] { the<Random>().between(1, 1000); });
    EXPECT_EQ(replay(7), first);
}

}  // namespace
