// The course of a battle: waves, reinforcements, defeat and revive, and its end.

#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/HFunc.h"
#include "app/scenes/Fight/BattleStage.h"
#include "app/scenes/Fight/FightCommon/FightScene.h"
#include "app/scenes/Fight/FightCommon/StarGetFunc.h"
#include "app/scenes/Fight/FightCommon/Stats/FightFactor.h"
#include "app/scenes/Fight/Soldier/CallSoldier.h"
#include "engine/base/Settings.h"

using namespace testing;

namespace {

const Fighter champion{.cell = {3, 2}, .hp = 1e6, .attack = 1e4};
// With no attack, a huge life and hardly any speed, bystander and post keep a battle going until
// the test itself kills somebody. champion is the opposite and finishes a victim of 10 hp unaided.
const Fighter bystander{.cell = {1, 2}, .hp = 1e9, .attack = 0, .speed = 1};
const Fighter victim{.cell = {7, 2}, .hp = 10, .attack = 1};
const Fighter post{.cell = {9, 1}, .hp = 1e9, .attack = 0, .speed = 1};

Soldiers liveEnemies() {
    return the<FightDirector>().getLiveEnemyArr();
}

TEST(Waves, TheArmyWalksFromOneToTheNextAndWinsAfterTheLast) {
    BattleStage stage;
    const WavePlan first{.enemies = {victim}, .obstacles = {{5, 1}}, .traps = {{5, 3}}}, second{{victim}};
    stage.open({.army = {champion, {{1, 1}, "13_card"}}, .waves = {first, second}});
    std::vector<NewbieTPointType> told;
    stage.director().fightNewbie = [&](NewbieTPointType point, BaseSoldier*) { told.push_back(point); };
    // Cell {3, 2} lies at x 392, and the walk in starts 550 to the left of it.
    EXPECT_EQ(stage.army().pos, Point(392 - 550, 362));
    EXPECT_EQ(stage.layer().hud.waves, "1 / 2");

    stage.wait(0.9);
    EXPECT_EQ(stage.army(1).armature->animation(), "approach");
    stage.playUntil(FightState::fight);
    EXPECT_EQ(stage.army().pos, Point(392, 362));
    EXPECT_FALSE(stage.layer().hud.ticksPaused);

    stage.playUntil(FightState::win);
    // A weak reference shows both stages: at the win the obstacle is hidden but still exists, and
    // by newro it has been destroyed and the reference is empty.
    const Weak<Node> obstacle = stage.obstacle();
    EXPECT_FALSE(obstacle->visible);
    EXPECT_TRUE(stage.layer().hud.ticksPaused);
    stage.playUntil(FightState::newro);
    EXPECT_FALSE(obstacle);
    EXPECT_EQ(stage.layer().hud.waves, "2 / 2");
    EXPECT_EQ(stage.enemy().dataTag, 2002);
    stage.wait(0.9);
    EXPECT_EQ(stage.army(1).armature->animation(), "move");

    stage.playUntil(FightState::win);
    EXPECT_EQ(the<Director>().timeScale, 0.55);
    // The win show takes 0.1 + 1.56 + 0.5 = 2.16 seconds of game time. At a time scale of 0.55
    // that is about 3.93 seconds on the clock.
    EXPECT_NEAR(stage.playUntil([&] { return stage.layer().over; }), (0.1 + 1.56 + 0.5) / 0.55, 0.15);
    EXPECT_EQ(the<Director>().timeScale, 1);
    EXPECT_EQ(stage.army().armature->animation(), "win");
    using enum NewbieTPointType;
    // NewRoundType comes once, between the waves, and not before the first.
    EXPECT_THAT(told, ElementsAre(FightStartType, DeadPointType, WinType, NewRoundType, FightStartType, DeadPointType,
                                  WinType));
}

TEST(Waves, ADeathBeforeOrDuringTheWalkHoldsNobodyUp) {
    BattleStage stage;
    // The soldier dies 0.3 seconds after the win, before the walk has begun, or 1.5 seconds after
    // it, on the way. Neither may keep the second wave from starting, and one dead out of two
    // leaves two stars.
    for (const double after : {0.3, 1.5}) {
        stage.start({.army = {champion, bystander}, .waves = {{{victim}}, {{victim}}}});
        stage.playUntil(FightState::win);
        stage.wait(after);
        stage.army(1).kill();
        EXPECT_EQ(stage.playToEnd(), FightState::win);
        EXPECT_EQ(StarGetFunc::getStar(), 2);
        stage.leave();
    }
}

TEST(Waves, ABossWinsTheWaveWithHisDeathWhoeverElseStandsOrIsDue) {
    BattleStage stage{
        {.army = {bystander},
         .waves = {{.enemies = {post, {.cell = {8, 2}, .id = "b01", .boss = true}}, .succor = {{victim}}}}}};
    EXPECT_EQ(stage.layer().hud.bossId, "b01");
    EXPECT_EQ(stage.wait(1).audio().music, "sound/bossBg.mp3");
    // A Fighter has 1000 hp unless told otherwise, so a blow of 250 leaves the bar at 0.75.
    stage.enemy(1).underBuffAtk(250, nullptr);
    EXPECT_EQ(stage.layer().hud.bossHp, 0.75);
    // An instant kill does nothing to a boss and answers 0.
    EXPECT_EQ(stage.enemy(1).doSecKilled(stage.army()), 0);

    stage.enemy(1).kill();
    EXPECT_EQ(stage.state(), FightState::win);
    // The post was still alive and a group was still due, yet the boss's death clears the field
    // and calls the group off.
    EXPECT_THAT(liveEnemies(), IsEmpty());
}

TEST(Waves, AHeroWhoIsABossIsIntroducedThreeTimes) {
    BattleStage stage;
    const std::string key = "13_cardnewCard" + the<UserData>().getUserInfo().areaid_;
    // The count is kept in the settings under the hero and the area. From 2 it rises to 3, and
    // from 3 it stays there, which shows the limit from both sides.
    for (const int before : {2, 3}) {
        the<Settings>().set(key, before);
        stage.open({.army = {bystander}, .waves = {{{{.cell = {8, 2}, .id = "13_card", .boss = true}}}}});
        // The introduction has to be allowed first, or the count would not move.
        stage.director().bForbidNewHeroTint = false;
        stage.wait(7);
        EXPECT_EQ(the<Settings>().getInt(key), 3);
        stage.leave();
    }
}

TEST(Reinforcements, WalkInFromAlternateSidesWhenTheFieldIsCleared) {
    BattleStage stage{{.army = {bystander},
                       .waves = {{.enemies = {victim}, .succor = {{victim, victim, victim, victim}, {}, {victim}}}},
                       .fightType = FightType::Defend}};
    // The wave's own enemies count as the first group, so three groups of reinforcements make
    // four.
    EXPECT_EQ(stage.layer().hud.groups, "1/4");
    stage.enemy().kill();
    std::vector<Point> places;
    for (const BaseSoldier* enemy : liveEnemies()) places.push_back(enemy->pos);
    // The group spreads over the rows, middle, lower and upper, and the fourth soldier begins
    // again in the middle. All four victims name cell {7, 2}, so their own row is not used here.
    EXPECT_THAT(places, ElementsAre(Point(1518, 362), Point(1507, 489), Point(1529, 230), Point(1518, 362)));
    // The number changes when the group arrives, not when it sets out: 300 units at a speed of 400
    // take 0.75 seconds.
    EXPECT_NEAR(stage.playUntil([&] { return stage.layer().hud.groups == "2/4"; }), 300.0 / 400, 0.03);

    for (BaseSoldier* enemy : liveEnemies()) enemy->kill();
    // Killing the second group calls the third, which is empty and would leave nobody whose death
    // could call the fourth. It must therefore pass at once, and the one enemy left belongs to the
    // last group.
    ASSERT_THAT(liveEnemies(), SizeIs(1)) << "the empty group has arrived at once";
    EXPECT_EQ(stage.state(), FightState::fight);

    liveEnemies()[0]->kill();  // on its way
    EXPECT_EQ(stage.layer().hud.groups, "4/4");
    EXPECT_EQ(stage.state(), FightState::win);
}

TEST(Reinforcements, OnATimerEachGroupComesOnceAndTheWaveWaitsForAll) {
    Fighter slow = victim;
    slow.speed = 40;
    BattleStage stage{
        {.army = {bystander}, .waves = {{.enemies = {victim}, .succor = {{slow}, {slow}}, .succorDelay = 1}}}};
    stage.enemy().kill();
    // The field is empty, but groups are still due on the timer, so the wave is not won yet.
    EXPECT_EQ(stage.state(), FightState::fight);
    stage.playUntil([&] { return liveEnemies().size() == 2; });
    // The second group comes from the left, 300 units outside the first column.
    EXPECT_EQ(liveEnemies()[1]->pos, Point(117 - 300, 362));
    // Ten more seconds are many times the delay of 1, so a timer that went on after the last group
    // would show up as a third enemy.
    stage.wait(10);
    EXPECT_THAT(liveEnemies(), SizeIs(2));
    stage.layer().setEnemyAllDead();
    EXPECT_EQ(stage.state(), FightState::win);
}

TEST(Reinforcements, DropOntoFreeCellsWhileThereAreAny) {
    BattleStage stage{
        {.army = {bystander},
         .waves = {{.enemies = {victim}, .succor = {std::vector(30, post)}, .succorType = SuccorType::dropIn}}}};
    stage.enemy().kill();
    std::set<int> cells;
    // The field has 9 columns of 3 rows, 27 cells, and the bystander holds one, which leaves 26
    // for the first 26 soldiers. Cell {8, 2} becomes 82, a number no other cell shares. The last
    // four of the thirty have to share cells.
    for (size_t i = 0; i < 26; ++i) cells.insert(liveEnemies()[i]->cell()->x * 10 + liveEnemies()[i]->cell()->y);
    EXPECT_THAT(cells, SizeIs(26));
    // isHelp marks a soldier who is still falling, and it is cleared after the landing.
    EXPECT_THAT(liveEnemies(), AllOf(SizeIs(30), Each(Property(&BaseSoldier::isHelp, true))));
    for (const Node* part : liveEnemies()[0]->armNode->children()) EXPECT_GE(part->pos.y, 800) << "its bar falls too";
    stage.wait(0.6);
    EXPECT_THAT(liveEnemies(), Each(Property(&BaseSoldier::isHelp, false)));
}

TEST(Defeat, ABoughtReviveRaisesTheArmyAtHomeAndOneTimerSendsTheReinforcements) {
    BattleStage stage{{.army = {{{3, 2}, "a01"}, {{1, 1}}},
                       .waves = {{.enemies = {post}, .succor = {{post}, {post}}, .succorDelay = 12}}}};
    // Lets a second of the timer's twelve run before the defeat, so that a timer is already under
    // way when the revive comes.
    stage.wait(1);
    stage.enemy().addBuff({BuffType::AtkUp, 60, 0.1});
    stage.army(0).kill();
    EXPECT_TRUE(stage.layer().hud.leaderDead);
    stage.army(1).kill();
    EXPECT_EQ(stage.state(), FightState::fail);
    EXPECT_EQ(the<Director>().timeScale, 0.4);
    // A lost battle must not turn into a won one while the fail show is running.
    stage.layer().doEvent(FightEvent::towin);
    EXPECT_EQ(stage.playToEnd(), FightState::fail);
    stage.army(1).revive(0.25);
    EXPECT_EQ(stage.army(1).getState(), SoldierState::dead) << "a talent's revive comes too late";

    stage.director().revive();
    EXPECT_EQ(stage.state(), FightState::fight);
    EXPECT_FALSE(stage.layer().hud.leaderDead);
    // Home is the soldier's own cell {1, 1}, whose place is (105, 230).
    EXPECT_EQ(stage.army(1).pos, Point(105, 230));
    EXPECT_THAT(stage.enemy().buffList.getAllBuff(), IsEmpty());
    stage.freeze();
    // Eleven seconds after the revive the delay of 12 has not passed, so the post is still alone.
    // Five seconds later one group has joined it. A second timer left over from before the defeat
    // would have made it three enemies.
    stage.wait(11);
    for (const BaseSoldier* unit : stage.director().getArmyArr()) {
        EXPECT_EQ(unit->getHpPer(), 1);
        EXPECT_TRUE(unit->visible && unit->opacity == 255) << "its fade went on";
    }
    EXPECT_THAT(liveEnemies(), SizeIs(1));
    stage.wait(5);
    EXPECT_THAT(liveEnemies(), SizeIs(2));
}

TEST(Defeat, AnEnemyThatDiesDuringTheFailShowLeavesNoBattleWithoutAnEnd) {
    BattleStage stage{{.army = {bystander}, .waves = {{{post}}}}};
    stage.army().kill();
    // The death comes when the battle is already lost, so it doesn't change the result. After the
    // revive no enemy is left to be killed, and the battle has to find its own way to the win.
    stage.enemy().kill();
    EXPECT_EQ(stage.playToEnd(), FightState::fail);
    stage.director().revive();
    EXPECT_EQ(stage.playToEnd(), FightState::win);
}

TEST(Summons, StandBeforeTheirCallerDieWithHimAndDontFollowIntoTheNextWave) {
    BattleStage stage{{.army = {bystander, {{2, 1}}}, .waves = {{{post}}, {{post}}}}};
    stage.freeze();
    // The copy takes its stats from the caller, with half the attack and a quarter of the life.
    // Without a life time it stays until its caller or the wave ends.
    const auto call = [](BaseSoldier& caller, std::optional<double> life = {}) -> BaseSoldier& {
        const FightFactorModule& stats = caller.getFightFactor().getModuleData();
        return CallSoldier::showSoldier(
            {.cardInfo = stats, .caller = caller, .atkF = 0.5, .hpF = 0.25, .delayTime = life});
    };
    BaseSoldier& copy = call(stage.army(1));
    // One column in front of the caller: {2, 1} gives {3, 1} for the army, while an enemy at {9,
    // 1} gives {8, 1}. The default 1000 hp and 100 attack become 250 and 50.
    EXPECT_EQ(copy.pos, FightData::getRealPos({3, 1}));
    EXPECT_EQ(copy.hp, 250);
    EXPECT_EQ(copy.getFightFactor().getRealAttack(), 50);
    EXPECT_EQ(copy.getFightFactor().getRealSpeed(), 180);
    stage.army(1).kill();
    EXPECT_TRUE(copy.getBDead());

    // Weak references are needed because both copies are destroyed within the test, one when its
    // two seconds are over and the other with the end of the wave.
    const Weak<BaseSoldier> brief = call(stage.enemy(), 2), lasting = call(stage.army());
    EXPECT_EQ(brief->cell(), (Cell{8, 1}));
    EXPECT_NEAR(stage.playUntil([&] { return brief->getBDead(); }), 2, 0.03);
    stage.playUntil([&] { return !brief; });
    stage.enemy().kill();
    EXPECT_FALSE(lasting);
    // The two are the soldiers the battle began with, the dead caller among them. Summoned copies
    // are gone from the list.
    EXPECT_THAT(stage.director().getArmyArr(), SizeIs(2));
}

TEST(BattleSpeed, TheStoredOneHoldsWhereTheModeAllowsIt) {
    BattleStage stage;
    the<Settings>().set(FightDirector::speedKey(), 2);
    // Special ignores the stored speed of 2 and runs at 1, while Star uses it.
    for (const auto [mode, speed] : {std::pair{DungeonType::Special, 1.0}, {DungeonType::Star, 2.0}}) {
        stage.start({.army = {bystander}, .waves = {{{post}}}, .mode = mode});
        EXPECT_EQ(the<Director>().timeScale, speed);
        FightDirector::setTimeScale(0.5);
        // A new scale replaces the last one and is multiplied by the battle's speed: in Star 2 *
        // 0.55 = 1.1, with nothing left of the 0.5. Leaving puts the scale back to 1.
        FightDirector::setTimeScale(0.55);
        EXPECT_EQ(the<Director>().timeScale, speed * 0.55);
        stage.leave();
        EXPECT_EQ(the<Director>().timeScale, 1);
    }
}

TEST(BattleScene, ASecondBattleInItKeepsTheClockAndTheFieldsBuff) {
    BattleStage stage{{.army = {bystander}, .waves = {{{post}}}}};
    FightScene& scene = *stage.director().getFightScene();
    // Set on the scene before the second battle starts, so that the blow at the end can show
    // whether it lasted.
    scene.setBFBuffId(2);
    const Weak<FightLayer> first = stage.layer();
    const double before = scene.time();
    scene.goFight();
    stage.waitUntil([&] { return scene.fightLayer(); }).frames(2);
    EXPECT_FALSE(first);
    EXPECT_GT(stage.director().getFSTime(), before);
    EXPECT_THAT(stage.director().getArmyArr(), SizeIs(1));
    stage.enemy().underSkAtk(stage.army(), {500, AtkType::Physics});
    // A physical blow of 500 takes only 1 hp, which shows the field's buff at work in the second
    // battle too.
    EXPECT_EQ(stage.enemy().curHp, post.hp - 1);
}

TEST(BattleEnd, EachModeReportsItsOwn) {
    const Json battleId = 77;
    // The message must hold at least these fields. One of the two soldiers dies, which makes two
    // stars in the modes that report them, but Acheron sends 3, along with the life left to the
    // bystander.
    const struct {
        DungeonType mode;
        Request request;
        Json fields;
    } cases[] = {
        {DungeonType::Normal, Req::DungeonEnd, {{"dungeon_id", battleId}, {"star", 2}, {"card_deck", Deck().toJson()}}},
        {DungeonType::GodWeapon, Req::GodPalceFightEnd, {{"dungeon_id", battleId}, {"result", 1}}},
        {DungeonType::Star, Req::StarDungeonEnd, {{"dungeon_id", battleId}, {"res", 1}}},
        {DungeonType::Warcraft, Req::DungeonSpecialEnd, {{"dungeon_id", battleId}, {"star", 2}}},
        {DungeonType::Time, Req::TimeDungeonEnd, {{"dungeon_id", battleId}, {"star", 2}}},
        {DungeonType::GodTemple, Req::GodEnd, {{"dungeon_id", battleId}, {"ret", 1}}},
        {DungeonType::Acheron, Req::DungeonSpecialEnd, {{"cross_step", 2}, {"star", 3}, {"left_hp", 1e9}}},
    };
    BattleStage stage{account()};
    for (const auto& [mode, request, fields] : cases) {
        the<DungeonData>().setStartInfo({{"api_return", {{"dungeon_id", battleId}}}});
        // The answer is held back far beyond the end of the test, so nothing that follows from it
        // can get in the way.
        stage.fail(request, Fault::late(1000));
        // The wave has no enemies of its own, so its only group of reinforcements provides the one
        // that is killed below.
        stage.start({.army = {bystander, {{1, 1}}}, .waves = {{.succor = {{post}}}}, .mode = mode, .sendsEnd = true});
        stage.army(1).kill();
        stage.enemy().kill();
        stage.playToEnd();
        stage.frame();
        const Json sent = stage.lastSent(request);
        for (const auto& [key, value] : fields.members()) EXPECT_EQ(sent[key], value) << int(mode) << " " << key;
        stage.leave();
    }
}

TEST(LentHero, ComesLateWalksOnWithTheOthersAndIsNeverReported) {
    BattleStage stage{account()};
    DungeonData& dungeon = the<DungeonData>();
    stage.setTable("roomsconfig",
                   R"({"1_1": {"dungeon_type": 1}, "2_1": {"dungeon_type": 1}, "3_1": {"dungeon_type": 1}})");
    dungeon.reorgCfg();
    dungeon.setUsrDungeonInfo({{"dungeon_info", {{"3_1", {{"star", 3}}}}}});
    dungeon.setCurRoomId("3_2");
    Deck deck;
    deck[5] = "leader";
    // Two decks are kept: this one without the lent hero, for the report, and the one with 19_card
    // in slot 7, for the battle.
    dungeon.setPre31Deck(deck);
    deck[7] = "19_card";
    dungeon.setAllNowDeck(deck);
    stage.fail(Req::DungeonEnd, Fault::late(1000));
    stage.open({.waves = {{{post}}, {{post}}}, .mode = DungeonType::Normal, .sendsEnd = true});
    BaseSoldier& lent = stage.army(0);
    EXPECT_EQ(lent.dataTag, 1001);
    // The leader has reached his place in slot 5 while 19_card still has no cell, so she comes in
    // after him.
    stage.playUntil([&] { return stage.army(1).pos == Point(255, 362); });
    EXPECT_FALSE(lent.cell());

    for (int wave = 1; wave <= 2; ++wave) {
        stage.playUntil(FightState::fight);
        // Slot 7 is cell {1, 1}. She must hold it by the time the fighting starts, in the second
        // wave as in the first.
        EXPECT_EQ(lent.cell(), (Cell{1, 1}));
        stage.enemy().kill();
    }
    stage.playToEnd();
    stage.frame();
    EXPECT_EQ(Deck::of(stage.lastSent(Req::DungeonEnd)["card_deck"]), dungeon.getPre31Deck());
}

}  // namespace
