/*
 * Plays the arena battles, in which both sides fight by themselves, and checks how crystals are
 * handed out and spent, what units may do, how the modes report their end, what the HUD shows and
 * how the best of three runs. duel and match build the plans and DuelStage plays them. Tests about
 * a result settle the fight with wipeOut, an empty side or the clock, and playToEndRequest then
 * runs on to the end request, whose fields they read. PvpFilm alone lets whole fights take their
 * own course.
 */
#include <gmock/gmock.h>

#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/HFunc.h"
#include "app/scenes/Fight/DuelStage.h"
#include "app/scenes/Fight/FightCommon/FightScene.h"
#include "app/scenes/Fight/FightCommon/Stats/FightFactor.h"
#include "app/scenes/Fight/PVP/CrystalTimetable.h"
#include "app/scenes/Fight/PVP/PvpEnemy.h"
#include "app/scenes/Fight/PVP/PvpUIBoard.h"
#include "app/scenes/Fight/Result/DataRecordShow.h"
#include "app/scenes/Fight/Result/StrengthenWay.h"
#include "app/scenes/Fight/Skill/SkillWatch.h"
#include "engine/base/Format.h"
#include "engine/draw/ProgressBar.h"
#include "engine/figure/Figures.h"
#include "server/Faults.h"

using enum enumCrystalType;
using enum DungeonType;
using testing::ElementsAre;

namespace {

constexpr SoldierGroupType ours = SoldierGroupType::Army, theirs = SoldierGroupType::Enemy;
// Hardly dies and hardly hurts, so a unit with these values stays on the field through the long
// waits.
const Json tough{{"hp", 1e9}, {"attack", 1}, {"eq_attack", 0}};

// Red, yellow and blue, with a leader.
const DuelTeam wholeTeam{{3, "13_card"}, {9, "14_card"}, {4, "9_card"}, {6, "leader"}, {1, "19_card"}};
const DuelTeam otherTeam{{3, "2_card"}, {9, "5_card"}, {7, "12_card"}, {6, "leader"}, {1, "17_card"}};

// Fuzion gets three copies of the same team on each side and the other modes one. An empty team
// gives a side with nobody on it.
DuelPlan duel(DuelTeam own, DuelTeam enemy, DungeonType mode = Pvp) {
    const size_t teams = mode == Fuzion ? 3 : 1;
    return {mode, std::vector(teams, own), std::vector(teams, enemy)};
}

// The opponent's heroes have 34 in the first and third team and 60 in the second. The first team
// of each side also names a leader, whom the rounds leave out.
DuelPlan match() {
    return {Fuzion,
            {{{3, "13_card"}, {9, "14_card"}, {4, "9_card"}, {5, "leader"}},
             {{6, "1_card"}, {1, "19_card"}, {9, "20_card"}},
             {{6, "27_card"}, {7, "21_card"}, {3, "4_card"}}},
            {{{3, "2_card", 34}, {9, "5_card", 34}, {5, "leader"}},
             {{6, "7_card", 60}, {1, "17_card", 60}, {7, "12_card", 60}},
             {{6, "8_card", 34}, {4, "10_card", 34}}}};
}

// The cast gives null for another kind of scene, so this tells whether the battle has already been
// left.
bool inBattle(TestStage& stage) {
    return dynamic_cast<FightScene*>(&stage.scene());
}

Json playToEndRequest(DuelStage& stage, DungeonType mode) {
    stage.playUntil([&] { return stage.field().isSending(endRequestOf(mode)); }, 600);
    // The wait ends as soon as the request is on its way; these frames let it go through before it
    // is read.
    stage.frames(3);
    return stage.lastSent(endRequestOf(mode));
}

// The skills that each unit has started.
struct Casts {
    Casts() {
        // The callback holds this, so a Casts must stay in place for as long as the watch can call
        // it.
        the<Session>().add<SkillWatch>().onSkill = [this](BaseSoldier& unit, SkillId, SkillEvent event) {
            if (event == SkillEvent::start) states[&unit].push_back(unit.getState());
        };
    }
    // A unit that has started nothing gets an empty list here and so counts 0.
    int64_t count(const BaseSoldier& unit, SoldierState skill) { return std::ranges::count(states[&unit], skill); }

    std::map<const BaseSoldier*, std::vector<SoldierState>> states;
};

// ---- Crystals

TEST(CrystalTimetable, HandsOutBatchesUntilItsLastThreshold) {
    const auto written = [](const CrystalTimetable& table) {
        std::string text;
        // A tick is a twentieth of a second, so tick 140 is written as 7. The loop covers almost
        // 200 seconds, far beyond the last batch, and so also shows that nothing follows it.
        for (int tick = 1; tick < 200 * 20; ++tick)
            if (const auto colour = table.crystalAt(tick, colorful))
                text += formatText("%g%s ", tick / 20.0, std::string(1, " byr*"[int(*colour)]));
        return text;
    };
    EXPECT_EQ(written(CrystalTimetable::early),
              "7* 17b 20y 32b 35r 47y 50r 62b 65y 68r 77b 80y 83r 92b 95y 98r 107b 110y 113r ");
    EXPECT_EQ(written(CrystalTimetable::late),
              "10* 20b 22y 38b 40r 53y 55r 68b 70y 72r 83b 85y 87r 98b 100y 102r 113b 115y 117r ");
    // The first crystal of late comes at 10 seconds, so at 5 half the way is done. At 20 one is
    // handed out and the progress starts again, and at 127 there is nothing left to wait for.
    EXPECT_EQ(CrystalTimetable::late.progressAt(5 * 20), 0.5);
    EXPECT_EQ(CrystalTimetable::late.progressAt(20 * 20), 0);
    EXPECT_EQ(CrystalTimetable::late.progressAt(127 * 20), std::nullopt);
}

TEST(PvpCrystals, ComeFirstToTheSideWithMoreLuckOrElseMorePower) {
    DuelStage stage;
    // Opened once only to read the own luck and power, from which the cases below are made.
    stage.open(duel({{1, "13_card"}}, {{1, "13_card"}}));
    const double luck = stage.army().getFightFactor().getBaseLuck();
    const int64_t power = stage.army().getFightFactor().getFightPower();
    struct Case {
        double luck;
        int64_t power;
        SoldierGroupType lucky, stronger;
    };
    // Luck decides first: half a point more brings the crystals even with a power of 1. At equal
    // luck power decides, and when both are equal the player's side counts as the luckier and the
    // stronger.
    for (const Case& enemy : {Case{luck + 0.5, 1, theirs, ours}, Case{luck - 0.5, power + 1, ours, theirs},
                              Case{luck, power + 1, theirs, theirs}, Case{luck, power, ours, ours}}) {
        SCOPED_TRACE(formatText("%g, %d", enemy.luck, enemy.power));
        stage.leave();
        stage.open(duel({{1, "13_card"}},
                        {{.slot = 1, .id = "13_card", .more = {{"luck", enemy.luck}, {"fightPower", enemy.power}}}}));
        const BaseSoldier& stronger = stage.unit(enemy.stronger, "13_card");
        // Read before the fight begins, because the stronger side's attack rises by more than 5
        // percent once it does.
        const double attack = stronger.getFightFactor().getRealAttack();
        stage.playUntil(FightState::fight);
        EXPECT_GT(stronger.getFightFactor().getRealAttack(), attack * 1.05);
        EXPECT_EQ(stage.army().getBLucker(), enemy.lucky == ours);
        stage.freeze();
        // Silenced heroes can't pay for skills, so the crystals stay to be seen.
        for (BaseSoldier* unit : stage.director().getAllSoldierArr()) unit->addBuff({BuffType::Silence, 60});

        const auto& first = *stage.director().crystalsOf(stage.unit(enemy.lucky, "13_card"));
        const auto& second = *stage.director().crystalsOf(stage.unit(enemy.lucky == ours ? theirs : ours, "13_card"));
        EXPECT_NEAR(stage.playUntil([&] { return !first.getEnergyArr().empty(); }), 7.5, 0.1);
        // The two timetables begin at 7 and at 10 seconds, which makes the gap of 3.
        EXPECT_NEAR(stage.playUntil([&] { return !second.getEnergyArr().empty(); }), 3, 0.1);
        EXPECT_EQ(first.getEnergyArr(), second.getEnergyArr());
    }
}

TEST(PvpCrystals, PayForOneSkillASecondTheStrongestAbleHeroFirstAndThePlayerBeforeTheOpponent) {
    DuelStage stage;
    // All red. The strongest has nobody in the reach of his skill.
    stage.start(duel({{1, "2_card", 60}, {4, "19_card", 30}, {7, "17_card", 50}},
                     {{.slot = 1, .id = "19_card", .more = tough}}));
    stage.freeze();
    std::vector<std::string> casters;
    // The watch notes only starts from skill3 on, so the list holds casts in their order across
    // both sides.
    the<Session>().add<SkillWatch>().onSkill = [&](BaseSoldier& unit, SkillId, SkillEvent event) {
        if (event == SkillEvent::start && unit.getState() >= SoldierState::skill3)
            casters.push_back((unit.isArmy() ? "own " : "enemy ") + unit.id);
    };
    FightDirector& director = stage.director();
    // Two reds for two red heroes who can cast. The blue and the colorful one have to be left
    // over, so red is spent before colorful.
    director.armyCrystalData->setEnergyArr({blue, colorful, red, red});
    director.enemyCrystalData->setEnergyArr({red});
    stage.wait(1.1);
    // After 1.1 seconds there is one cast only. The hero of 60 has no target, so the one of 50
    // comes before the one of 30.
    EXPECT_THAT(casters, ElementsAre("own 17"));
    stage.playUntil([&] { return casters.size() == 3; }, 8);
    // The enemy held his red from the start and still comes last, as both sides share the one
    // skill a second.
    EXPECT_THAT(casters, ElementsAre("own 17", "own 19", "enemy 19"));
    EXPECT_THAT(director.armyCrystalData->getEnergyArr(), ElementsAre(blue, colorful));
    EXPECT_TRUE(director.enemyCrystalData->getEnergyArr().empty());
}

// ---- Units

TEST(PvpSoldiers, OwnHeroesCoolDownTwiceAsFastAndARevivedOneGoesOn) {
    DuelStage stage;
    stage.start(duel({{1, "19_card"}},
                     {{.slot = 1, .id = "19_card", .more = tough}, {.slot = 7, .id = "14_card", .more = tough}}));
    stage.freeze();
    auto &own = dynamic_cast<PvpSoldier&>(stage.army()),
         &foe = dynamic_cast<PvpSoldier&>(stage.unit(theirs, "19_card"));
    // Both skills start in the same moment, so the two cooldown times can be compared directly
    // after four seconds.
    ASSERT_TRUE(own.checkReleaseMieSkill() && foe.checkReleaseMieSkill());
    stage.wait(4);
    EXPECT_NEAR(own.getCurMieCDTime() / foe.getCurMieCDTime(), 2, 0.5);

    // The ring on the ground goes with its enemy and comes back with him.
    const Node& ring = *dynamic_cast<PvpEnemy&>(foe).bottomPar;
    foe.kill();
    EXPECT_FALSE(ring.visible);
    foe.revive();
    EXPECT_TRUE(ring.visible);
    stage.freeze();
    // The revived enemy's cooldown has to run on to its end; if it stood still, this wait would
    // fail.
    stage.playUntil([&] { return foe.getMieTimeUp(); }, 20);
}

TEST(PvpSoldiers, EachStandsOnTheGroundOfHisSideInWhateverArena) {
    DuelStage stage;
    for (const DungeonType mode : {Pvp, Friend, Warlords, Fuzion, NightStrike}) {
        stage.open(duel({{3, "13_card"}}, {{3, "13_card"}}, mode));
        for (const SoldierGroupType side : {ours, theirs}) {
            const BaseSoldier& fighter = stage.unit(side, "13_card");
            ASSERT_TRUE(fighter.bottomPar) << int(mode);
            // The ground depends only on the side, so the same two animations are expected in all
            // five modes.
            EXPECT_EQ(fighter.bottomPar->animation(), side == ours ? "pvpOwnBottom" : "pvpBottom") << int(mode);
        }
        stage.leave();
    }
}

TEST(PvpSoldiers, ASingerPaysAsHeBeginsAndCoolsDownFromHisRelease) {
    DuelStage stage;
    stage.start(duel({{1, "13_card"}}, {{.slot = 1, .id = "42_card", .more = tough}}));
    stage.freeze();
    stage.director().enemyCrystalData->setEnergyArr({blue});
    stage.wait(1.1);
    EXPECT_TRUE(stage.enemy().song.getBSing());
    // The crystal is gone while he still sings, so it was paid at the beginning.
    EXPECT_TRUE(stage.director().enemyCrystalData->getEnergyArr().empty());
    stage.playUntil([&] { return !stage.enemy().song.getBSing(); }, 6);
    // Checked just after the song, when the cooldown has only begun.
    EXPECT_FALSE(stage.enemy().getMieTimeUp());
}

TEST(PvpSoldiers, OnlyLeadersGainAngerAndChangeShapeOnlyWithAllThreeColours) {
    DuelStage stage;
    stage.start(duel({{6, "leader"}, {1, "13_card"}, {4, "14_card"}}, otherTeam));
    stage.freeze();
    stage.wait(1);
    // Everyone is offered a full measure of anger, but the heroes on both sides must still have
    // none.
    for (BaseSoldier* unit : stage.director().getAllSoldierArr()) unit->addAnger(unit->maxAnger);
    EXPECT_EQ(stage.unit(ours, "13_card").anger + stage.unit(theirs, "2_card").anger, 0);
    // The player's team has only two heroes and so lacks a colour: his leader stays as he was,
    // while the rival with a whole team spends his anger at once.
    EXPECT_EQ(stage.unit(ours, "leader").getState(), SoldierState::stop);
    BaseSoldier& rival = stage.unit(theirs, "leader");
    EXPECT_EQ(rival.anger, 0);
    stage.playUntil([&] { return rival.getBShift(); }, 5);

    // Killed in the middle of the change, when nothing else would end it, so his death has to
    // clear the director's flag.
    rival.kill();
    EXPECT_FALSE(stage.director().bShift) << "it would hold the other leader's skills back";
}

TEST(PvpSoldiers, BothLeadersUseTheirGodWeaponsOnACooldownAndTheirGods) {
    DuelStage stage;
    // Made before the fight starts, so that no cast is missed.
    Casts casts;
    const Json gods = tough.with("godlv", Json::parse(R"([{"2_god": {"lv": 1, "star": 1}}])"));
    stage.start(duel({{6, "leader"}}, {{.slot = 6, .id = "leader", .more = gods}}));
    stage.wait(44);
    for (const BaseSoldier* leader : {&stage.army(), &stage.enemy()}) {
        // One to three uses in 44 seconds: the weapon is used without a touch, but the cooldown
        // keeps it rare.
        EXPECT_THAT(casts.count(*leader, SoldierState::skill4), testing::AllOf(testing::Ge(1), testing::Le(3)));
        EXPECT_GE(casts.count(*leader, SoldierState::skill5), 1);
    }
}

// ---- One fight

TEST(PvpBattle, SetsTheTeamsUpFaceToFaceAndLeavesOutWhatCannotBeBuilt) {
    DuelStage stage;
    stage.open(duel({{3, "13_card"}, {7, "leader"}, {5, "999_card"}}, {{3, "2_card"}, {7, "leader"}, {5, "999_card"}}));
    // Three duelists a side are listed, but 999_card can't be built and is left out, which makes
    // four units.
    EXPECT_EQ(stage.director().getAllSoldierArr().size(), 4u);
    EXPECT_EQ(stage.unit(ours, "13_card").cell(), (Cell{3, 3}));
    EXPECT_EQ(stage.unit(ours, "leader").cell(), (Cell{1, 1}));
    // Columns are mirrored around the middle: the slots at 3 and 1 on the player's side lie at 10
    // - 3 = 7 and 10 - 1 = 9 here, in the same rows.
    EXPECT_EQ(stage.unit(theirs, "2_card").cell(), (Cell{7, 3}));
    EXPECT_EQ(stage.unit(theirs, "leader").cell(), (Cell{9, 1}));
}

TEST(PvpBattle, ReportsItsEndInTheWordsOfItsMode) {
    DuelStage stage;
    for (const DungeonType mode : {Pvp, Warlords, Friend})
        for (const int won : {0, 1}) {
            SCOPED_TRACE(formatText("mode %d, won %d", int(mode), won));
            stage.start(duel({{3, "13_card"}}, {{3, "2_card"}}, mode));
            stage.wipeOut(won ? theirs : ours);
            const Json sent = playToEndRequest(stage, mode);
            // Friend battles use field names of their own and name the other player, while the
            // other two modes name the fight.
            EXPECT_EQ(sent[mode == Friend ? "result" : "res"], Json(won));
            EXPECT_EQ(sent[mode == Friend ? "other_uid" : "fight_uuid"], Json(mode == Friend ? "u-4" : "f-17"));
            EXPECT_EQ(stage.isOpen<StrengthenWay>(), !won);
            stage.wait(2);
            // A won Friend battle shows its record after a while, and a tap on that leaves the
            // battle.
            EXPECT_EQ(stage.isOpen<DataRecordShow>(), won && mode == Friend);
            if (won && mode == Friend) {
                stage.wait(1).shot("FriendWin");
                stage.tap(Point{600, 400}).settle();
                EXPECT_FALSE(inBattle(stage));
            }
            // Some endings have already closed the battle, and only one that is still open may be
            // left.
            if (inBattle(stage)) stage.leave();
        }
}

TEST(PvpBattle, IsLostWhenTheTimeIsUp) {
    DuelStage stage;
    stage.start(duel({{1, "2_card"}}, {{1, "2_card"}}));
    stage.freeze();
    // Frozen teams don't decide the fight, so it runs the full 90 seconds and counts as lost.
    EXPECT_NEAR(stage.playUntil(FightState::fail), 90, 0.5);
    EXPECT_EQ(playToEndRequest(stage, Pvp)["res"], Json(0));
}

TEST(PvpBattle, EndsAtOnceForAnEmptySide) {
    DuelStage stage;
    for (const DungeonType mode : {Pvp, Fuzion})
        for (const int won : {0, 1}) {
            const DuelTeam one{{3, "13_card"}};
            // In Fuzion all three teams of that side are empty, so no round can be fought at all.
            stage.start(won ? duel(one, {}, mode) : duel({}, one, mode));
            EXPECT_EQ(playToEndRequest(stage, mode)["res"], Json(won));
            if (inBattle(stage)) stage.leave();
        }
}

TEST(PvpBattle, ARefusedEndLeavesItWithoutAResult) {
    for (const DungeonType mode : {Pvp, Fuzion}) {
        DuelStage stage;
        // Set before the start, because a battle with an empty side sends its end at once.
        stage.fail(endRequestOf(mode), Fault::refuse(11));
        stage.start(duel({}, {{3, "13_card"}}, mode));
        playToEndRequest(stage, mode);
        EXPECT_FALSE(stage.isOpen<StrengthenWay>());
        // The refusal shows no result, and the battle has to close by itself.
        stage.playUntil([&] { return !inBattle(stage); }, 5);
    }
}

// ---- The HUD

TEST(PvpHud, TakesNoTouchButOnTheSpeedKey) {
    DuelStage stage;
    stage.start(duel(wholeTeam, otherTeam));
    stage.freeze();
    stage.wait(0.5).tap("shenSkBtn");  // before his own first look at it
    EXPECT_NE(stage.unit(ours, "leader").getState(), SoldierState::skill4);
    // The battle can be neither paused nor switched to auto, so these keys are hidden; only the
    // speed key works.
    EXPECT_FALSE(stage.shows("pauseBtn") || stage.shows("autoBtn"));
    stage.tap("speedBtn");
    EXPECT_EQ(HFunc::worldTimeScale(), 2);
}

TEST(PvpHud, ShowsBothLeadersHitPointsButNotInTheNinePositionArena) {
    DuelStage stage;
    for (const DungeonType mode : {Pvp, Warlords}) {
        stage.start(duel(wholeTeam, otherTeam, mode));
        stage.freeze();
        BaseSoldier& rival = stage.unit(theirs, "leader");
        rival.setCurrentHp(rival.hp / 4);
        // Brings the changed hit points to the display, which setCurrentHp is not relied on to do.
        rival.refreshCurrentHp();
        stage.wait(1.5);  // the heads are made anew after the weighing of the luck
        // Both heads have a bar of the same name, so the path picks the side. In Warlords the bar
        // stays at 100 although the rival has only a quarter left.
        EXPECT_NEAR(stage.get<ProgressBar>("oppHead/leaderHp").percent(), mode == Pvp ? 25 : 100, 1);
        EXPECT_EQ(stage.get<ProgressBar>("leaderHead/leaderHp").percent(), 100);
        EXPECT_EQ(stage.text("oppHead/leaderLv"), "58");
        stage.leave();
    }
}

TEST(PvpHud, LooksWholeInEveryWindow) {
    // The design size, a low window and a high one, all looked at twice: after 0.8 seconds, while
    // the luck is weighed, and after 1.6.
    for (const Size window : {designSize, Size{1334, 616}, Size{1334, 1000}}) {
        DuelStage stage{window};
        the<UserData>().getUserInfo().name_ = "Zhuge the Younger";
        stage.start(duel(wholeTeam, otherTeam));
        stage.freeze();
        for (const char* moment : {"Luck", "PvpHud"}) {
            stage.wait(0.8).shot(formatText("%s-%d", moment, window.height));
            EXPECT_EQ(stage.blemishes(), std::vector<std::string>{});
        }
    }
}

// ---- Best of three

TEST(FuzionBattle, EndsWithTheSecondRoundThatOneSideWins) {
    DuelStage stage;
    // One letter a round, W where the player wins. Each text stops at the second win of one side,
    // so its last letter names the winner of the battle.
    for (const std::string rounds : {"WW", "LL", "WLW", "LWL"}) {
        SCOPED_TRACE(rounds);
        const DuelPlan plan = match();
        stage.open(plan);
        for (size_t i = 0; i < rounds.size(); ++i) {
            stage.playUntil(FightState::fight);
            // The first team lists three heroes and a leader, yet only three units stand, and
            // neither side has a leader.
            EXPECT_EQ(stage.director().getArmyArr().size(), 3u);
            EXPECT_FALSE(stage.director().getFightLeader() || stage.director().getGroupLeader(stage.enemy()));
            EXPECT_FALSE(stage.unit(ours, plan.own[i][0].id).getBDead());
            EXPECT_FALSE(stage.unit(theirs, plan.enemy[i][0].id).getBDead());
            // Counts the units in the scene against those in the fight, so one left over from an
            // earlier round would show.
            EXPECT_EQ(stage.all<BaseSoldier>().size(), stage.director().getAllSoldierArr().size());
            EXPECT_EQ(stage.all<PvpUIBoard>().size(), 1u);
            // 13_card belongs to the first team only, so its figure has to be gone from the second
            // round on.
            EXPECT_EQ(the<Figures>().has("13"), i == 0);
            EXPECT_FALSE(stage.shows("modeText"));
            stage.wipeOut(rounds[i] == 'W' ? theirs : ours);
        }
        const int won = rounds.back() == 'W';
        const Json sent = playToEndRequest(stage, Fuzion);
        EXPECT_EQ(sent["res"], Json(won));
        EXPECT_EQ(sent["fight_uuid"], Json("f-17"));
        EXPECT_EQ(stage.isOpen<StrengthenWay>(), !won);
        if (inBattle(stage)) stage.leave();
        // Cards of the later teams, and the figure that announces the rounds, must not stay loaded
        // after the battle.
        EXPECT_FALSE(the<Figures>().has("1") || the<Figures>().has("27") || the<Figures>().has("Round"));
    }
}

// With SHOTS_DIR they leave a picture of every second, to be looked at.
TEST(PvpFilm, TheStrongerTeamsWinByThemselves) {
    DuelStage stage;
    DuelPlan single = duel(wholeTeam, otherTeam);
    for (Duelist& hero : single.own[0]) hero.lv = 46;
    for (const DuelPlan& plan : {single, match()}) {
        const Request end = endRequestOf(plan.mode);
        stage.open(plan);
        // Ends when the end request goes out, or after 24000 frames, which are 400 seconds at 60 a
        // second, so that an undecided fight fails and doesn't hang.
        for (int frame = 0; !stage.field().isSending(end) && frame < 60 * 400; ++frame) {
            stage.frame();
            // Frames 5, 65 and 125 become pictures 000, 001 and 002.
            if (std::getenv("SHOTS_DIR") && frame % 60 == 5)
                stage.shot(formatText("%s-%03d", plan.mode == Pvp ? "duel" : "match", frame / 60));
        }
        stage.frames(3);
        // Nothing was wiped out or frozen here, so the player's side has to win both battles by
        // its own strength.
        EXPECT_EQ(stage.lastSent(end)["res"], Json(1));
        if (inBattle(stage)) stage.leave();
    }
}

}  // namespace
