/*
 * Fires shots and flying skills on a stage without chance and measures when they vanish, where
 * they end and what harm they leave; the last two tests check damage numbers and hit point bars on
 * a plain stage. The fixture puts the sorcerer in column 1 and the enemies in columns 7 and 9 of
 * row 2. fire adds a bullet to the battle's node and hands back a weak handle, so a handle that
 * tests false means the bullet is gone.
 */
#include <gmock/gmock.h>

#include "app/scenes/Fight/BattleStage.h"
#include "app/scenes/Fight/Effects/Bullet.h"
#include "app/scenes/Fight/Effects/BulletSkillOne.h"
#include "app/scenes/Fight/Effects/HpBar.h"
#include "app/scenes/Fight/Effects/HurtNum.h"
#include "app/scenes/Fight/Skill/BaseSkill.h"

namespace {

// A sorcerer whose second skill flies, and two enemies in his row.
struct Bullets : testing::Test, BattleStage {
    Bullets() {
        withoutChance();
        start({.army = {{.cell = {1, 2}, .id = "11_card", .more = {{"stage", 4}}}},
               .waves = {{.enemies = {{.cell = {7, 2}, .hp = 1e5}, {.cell = {9, 2}, .hp = 1e5}}}}});
        freeze();
        put(army(), {1, 2});
        put(enemy(0), {7, 2});
        put(enemy(1), {9, 2});
    }

    template <class Kind, class... A>
    Weak<Kind> fire(A&&... args) {
        Kind& bullet = layer().fightNode().add<Kind>(army(), std::forward<A>(args)...);
        bullet.pos = army().getFirePos();
        return bullet;
    }
    static const SkillRecord& skill() { return *army().getBaseSkill().getShaSkill(); }
    static bool hurt(const BaseSoldier& unit) { return unit.curHp < unit.hp; }
};

}  // namespace

TEST_F(Bullets, AShotFollowsItsTargetToItsBody) {
    const auto shot = fire<Bullet>(enemy(0));
    wait(0.1);
    put(enemy(0), {6, 3});
    Point last;
    // While the shot lives the lambda notes its place and returns false; once it is gone it
    // returns true. So last keeps the final place seen before the hit.
    const double seconds = playUntil([&] { return shot ? last = shot->pos, false : true; });
    EXPECT_NEAR(seconds, 0.33, 0.05);
    EXPECT_LT(distance(last, enemy(0).getBShotPos()), 45);
    EXPECT_EQ(enemy(0).hp - enemy(0).curHp, 100);
}

TEST_F(Bullets, AShotAtSomebodyStraightAboveArrives) {
    put(enemy(0), {1, 3});
    fire<Bullet>(enemy(0));
    wait(0.2);
    EXPECT_TRUE(hurt(enemy(0)));
}

TEST_F(Bullets, AShotGoesWithItsTargetsLifeButASkillOnlyWithItsBody) {
    BaseSoldier& target = enemy(1);
    const auto shot = fire<Bullet>(target);
    const auto spell = fire<BulletSkillOne>(skill(), &target);
    target.kill();
    wait(0.1);
    EXPECT_FALSE(shot);
    EXPECT_TRUE(spell);
    director().resetEnemyArr(target);
    wait(0.05);
    EXPECT_FALSE(spell);
}

TEST_F(Bullets, ASkillWithoutATargetBurstsAtTheFirstInItsPathOrFliesOff) {
    const auto spell = fire<BulletSkillOne>(skill(), nullptr);
    EXPECT_NEAR(playUntil([&] { return !spell; }), 0.47, 0.06);

    put(enemy(0), {7, 1});
    put(enemy(1), {9, 3});
    // Rows 1 and 3 lie below and above the path in row 2. The extra 20 downwards takes the lower
    // enemy further from it, so the stray bullet outlasts 1.3 s instead of bursting after about
    // 0.47 s.
    enemy(0).pos.y -= 20;
    const auto stray = fire<BulletSkillOne>(skill(), nullptr);
    EXPECT_GT(playUntil([&] { return !stray; }, 5), 1.3);
}

TEST(HitEffects, ANumberShowsItsWholeAmountWithoutASignAndGoes) {
    TestStage stage;
    const auto digitsOf = [&](HurtNum::Params number) {
        std::string shown;
        // Drops 13 characters in front and 4 behind, 17 in all, which leaves a piece like
        // "kezhi/2". The amount 23.7 yields 2 and 3, so the fraction is cut off, not rounded.
        for (const std::string& file : stage.add<HurtNum>(number).pictures())
            shown += file.substr(13, file.size() - 17) + " ";
        return shown;
    };
    EXPECT_EQ(digitsOf({23.7, enHurtNumType::Kezhi}), "kezhi/2 kezhi/3 ");
    EXPECT_EQ(digitsOf({-50.2, enHurtNumType::Recover}), "recover/5 recover/1 ");
    EXPECT_EQ(digitsOf({7, enHurtNumType::Debuff}), "normal/7 ");
    EXPECT_EQ(digitsOf({900, enHurtNumType::SecKill}), "kill ");

    const Node &plain = stage.add<HurtNum>(HurtNum::Params{88}),
               &critical = stage.add<HurtNum>(HurtNum::Params{88, enHurtNumType::Normal, true});
    stage.wait(0.3);
    EXPECT_NEAR(critical.wholeBox().size.width / plain.wholeBox().size.width, 1.5, 0.01);
    EXPECT_NEAR(plain.wholeBox().center().x, 0, 15.01);
    stage.wait(0.8);
    EXPECT_FALSE(stage.isOpen<HurtNum>());
}

TEST(HitEffects, ABarShowsForAWhileAfterEachChangeAndNeverMirrors) {
    TestStage stage;
    Node& figure = stage.add<Node>();
    // A mirrored parent hands its negative scale down, so the bar has to turn itself back: its
    // child's x scale in the world must come out positive.
    figure.scaleX = -1;
    HpBar& bar = figure.add<HpBar>(HpBar::BarTypeRed);
    stage.wait(4.1);
    EXPECT_FALSE(bar.visible);
    // A value above full is held at 1. The change brings the hidden bar back for about two
    // seconds: there after 1.9 s, gone after 2.1 s.
    bar.setHp(1.2);
    stage.wait(1.9).shot();
    EXPECT_TRUE(bar.visible);
    EXPECT_EQ(bar.getHp(), 1);
    EXPECT_GT(bar.children().at(0)->toWorld().a, 0);
    stage.wait(0.2);
    EXPECT_FALSE(bar.visible);
}
