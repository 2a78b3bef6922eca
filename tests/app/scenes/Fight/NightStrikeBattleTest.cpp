/*
 * Plays NightStrike battles, in which the loser of a round is replaced by his side's next team
 * while the winner fights on as he is, until one side has no team left. The tests settle each
 * round with wipeOut, move on with nextRound and read the result from the StrikeEnd request.
 */
#include <gmock/gmock.h>

#include "app/scenes/Fight/DuelStage.h"
#include "app/scenes/Fight/FightCommon/FightHud.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/Result/StrengthenWay.h"
#include "app/scenes/UI/MainCity/Acheron/NightStrike/NightBattleWinNode.h"

using namespace testing;

namespace {

constexpr SoldierGroupType mine = SoldierGroupType::Army, theirs = SoldierGroupType::Enemy;

// The player with Zhao Yun, his accomplice, the caravan's owner and its guard.
const DuelPlan robbery{.mode = DungeonType::NightStrike,
                       .own = {{{6, "leader"}, {3, "13_card"}}, {{6, "leader"}, {1, "2_card"}}},
                       .enemy = {{{6, "leader"}, {3, "3_card"}}, {{6, "leader"}, {9, "4_card"}}}};

class NightStrikeBattle : public Test {
protected:
    // The next teams stand and fight.
    void nextRound() {
        // The old round has to end first; otherwise the second wait would be over at once, still
        // in the old fight.
        stage.playUntil([&] { return stage.state() != FightState::fight; });
        stage.playUntil(FightState::fight);
    }
    // Returns the "ret" that was sent: 1 when the player has won and 0 when he has lost.
    Json end(SoldierGroupType loser) {
        stage.wipeOut(loser);
        stage.waitUntil([&] { return !stage.lastSent(Req::StrikeEnd).empty(); });
        stage.settle();
        return stage.lastSent(Req::StrikeEnd)["ret"];
    }

    DuelStage stage;
};

}  // namespace

TEST_F(NightStrikeBattle, WhoWinsARoundMeetsTheNextAsHeIs) {
    stage.start(robbery);
    stage.freeze();
    BaseSoldier& hero = stage.unit(mine, "13_card");
    const Point home = hero.pos;
    // Halved and moved away, so that the next round can show what is kept and what isn't: the hit
    // points stay, the place goes back to home.
    hero.setCurrentHp(hero.hp / 2);
    stage.put(hero, {6, 1});
    stage.wipeOut(theirs);
    nextRound();
    stage.freeze();
    EXPECT_EQ(hero.pos, home);
    EXPECT_NEAR(hero.getHpPer(), 0.5, 0.1);
    EXPECT_EQ(stage.unit(theirs, "4_card").cell(), (Cell{7, 1})) << "the guard's team is mirrored";

    // The accomplice comes with a HUD of his own, and stands as he was drawn up.
    const Weak<Node> hud = stage.director().getFightUIBoard();
    // Taken before the player's team falls, to check that the very same guard is still alive in
    // the following round.
    BaseSoldier& guard = stage.unit(theirs, "4_card");
    stage.wipeOut(mine);
    nextRound();
    EXPECT_FALSE(hud);
    EXPECT_EQ(stage.unit(mine, "2_card").cell(), (Cell{1, 3}));
    EXPECT_EQ(stage.director().getFightLeader(), &stage.unit(mine, "leader"));
    EXPECT_FALSE(guard.getBDead());

    EXPECT_EQ(end(theirs), 1);
    EXPECT_TRUE(stage.isOpen<NightBattleWinNode>());
}

TEST_F(NightStrikeBattle, IsLostWithTheLastTeam) {
    // With a single own team against two, the first lost round already decides the battle.
    stage.start({.mode = DungeonType::NightStrike, .own = {robbery.own[0]}, .enemy = robbery.enemy});
    EXPECT_EQ(end(mine), 0);
    EXPECT_TRUE(stage.isOpen<StrengthenWay>());
}
