/*
 * Plays battles with the real HUD and checks how its heads, skill buttons, clocks, boss strip,
 * auto and speed keys and pause dialog behave. The Hud fixture is a test and a HudStage in one, so
 * the bodies call tap, wait, give and army directly. Each battle starts frozen, and the tests then
 * bring about the state they need with crystals, blows, buffs and moved units. A test that plays
 * several battles has to be out of one before it starts the next, by leave or through the pause
 * dialog.
 */
#include <gmock/gmock.h>

#include "app/Common/Dialogs/TipNode.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/HFunc.h"
#include "app/Language/Language.h"
#include "app/scenes/Fight/FightUI/NorFightHead.h"
#include "app/scenes/Fight/FightUI/NorFightInfoUI.h"
#include "app/scenes/Fight/FightUI/NorSkBtn.h"
#include "app/scenes/Fight/FightUI/PauseLayer.h"
#include "app/scenes/Fight/FightUI/SkillKeyParts.h"
#include "app/scenes/Fight/HudStage.h"
#include "engine/base/Settings.h"
#include "engine/draw/ProgressBar.h"

using enum enumCrystalType;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct Hud : testing::Test, HudStage {
    // A reference, so that setting lv_ or viplv_ changes the player's own record and not a copy.
    UserModule& user = the<UserData>().getUserInfo();

    bool said(std::string_view key) { return toasted(Language::getLanText(key)); }
    // Takes the node's own origin to world coordinates, so it also hits keys that are nested in
    // other nodes.
    void touchOn(const Node& key) { tap(key.toWorld(Point{})); }
    // Empty when no cooldown is shown, which is why the tests ask for !secondsOn(head) and don't
    // compare with 0.
    static std::optional<int> secondsOn(Node& key) {
        return static_cast<CooldownDigits*>(key.seek("digits")->children().at(0))->value();
    }
    // A hero's skill can run in either of two states, and the tests accept both.
    static bool casts(const BaseSoldier& hero) {
        return hero.getState() == SoldierState::skill3 || hero.getState() == SoldierState::skill6;
    }
    void startIn(DungeonType mode, FightType type = FightType::Normal) {
        BattlePlan plan = planWith({blue});
        plan.mode = mode;
        plan.fightType = type;
        // Only the Acheron tests below answer and read the end request, so only their battles send
        // it.
        plan.sendsEnd = mode == DungeonType::Acheron;
        startFrozen(plan);
    }
};

}  // namespace

TEST_F(Hud, AHeadWithACrystalReleasesItsSkillAndThenCoolsForFifteenSeconds) {
    startFrozen(planWith({blue, red, yellow}));
    ASSERT_EQ(board().headArr.size(), 3u);
    // The heads don't follow the plan's order: blue was asked for first, yet red's head leads.
    EXPECT_EQ(board().headArr[0], &headOf(red));
    NorFightHead& head = headOf(blue);
    touchOn(head);
    EXPECT_FALSE(board().getCanReleaseHead() || casts(army(1)));

    // The colorful crystal makes red's head ready as well. Blue must pay with its own colour
    // first, so that colorful is what remains.
    give({colorful, blue});
    EXPECT_TRUE(headOf(red).getCanRelease());
    drag(head.pos, head.pos + Point{0, 45});
    EXPECT_EQ(crystals().size(), 2u) << "a finger that drifts releases nothing";
    touchOn(head);
    EXPECT_TRUE(casts(army(1)));
    EXPECT_THAT(crystals(), ElementsAre(colorful));
    EXPECT_EQ(secondsOn(head), 15);

    // The last digit stands for about 0.8 seconds, and the head stays closed until it has gone,
    // not just until it appears.
    playUntil([&] { return secondsOn(head) == 1; });
    EXPECT_FALSE(head.getCanRelease());
    EXPECT_NEAR(playUntil([&] { return head.getCanRelease(); }), 0.8, 0.05);
    EXPECT_FALSE(secondsOn(head));
}

TEST_F(Hud, AHeroWhoCannotActSpendsNothing) {
    startFrozen(planWith({blue}));
    give({blue});
    NorFightHead& head = headOf(blue);
    for (const BuffType held : {BuffType::Dizzy, BuffType::Silence}) {
        army(1).addBuff({held, 1});
        EXPECT_TRUE(head.seek("controlled")->visible);
        touchOn(head);
        EXPECT_EQ(said("NorFightHeadTip2"), held == BuffType::Silence);
        // Outlasts the buff, which is given for 1, so the second round begins with a hero who is
        // free again.
        wait(2.5);
        EXPECT_FALSE(head.seek("controlled")->visible);
    }
    army(1).shape.turn(true, 3);
    touchOn(head);
    EXPECT_TRUE(said("NorFightHeadTip1"));
    // Three touches were refused, under Dizzy, under Silence and in the changed shape, and the one
    // crystal is still there.
    EXPECT_THAT(crystals(), ElementsAre(blue));
}

TEST_F(Hud, AHeadWarnsFallsAndRisesWithItsHero) {
    startFrozen(planWith({blue, red}));
    give({colorful});
    NorFightHead& head = headOf(blue);
    // hp is the full amount and not what is left: this blow takes three quarters of it, and the
    // next, of the whole amount, is sure to kill.
    army(1).underBuffAtk(army(1).hp * 0.75, nullptr);
    wait(0.3);
    EXPECT_GT(head.seek("lowHp")->opacity, 0);
    army(1).underBuffAtk(army(1).hp, nullptr);
    wait(0.3);
    EXPECT_TRUE(head.seek("dead")->visible);
    // The colorful crystal is still unspent, so it is the hero's death alone that closes the head.
    // After the revival the same crystal opens it again.
    EXPECT_FALSE(head.getCanRelease() || head.seek("lowHp")->opacity);

    army(1).revive();
    wait(0.3);
    EXPECT_FALSE(head.seek("dead")->visible);
    EXPECT_TRUE(head.getCanRelease());
}

TEST_F(Hud, TheHeroWhoChargesPaysOnceAndAutoFightNeverEndsTheCharge) {
    BattlePlan plan = planWith({blue});
    plan.army.push_back({{3, 2}, "42_card"});
    startFrozen(plan);
    put(enemy(), {4, 2});
    give({colorful, colorful});
    // Fetched by name, because headOf goes through heroOf, which never returns this card.
    auto& head = get<NorFightHead>("head_42_card");
    touchOn(head);
    wait(1);
    // Stands in for auto fight, which must leave a running charge alone; the player's second touch
    // is what ends it.
    head.releaseSkillByAuto();
    EXPECT_TRUE(army(2).song.getBSing() && head.getCanRelease());
    touchOn(head);
    EXPECT_TRUE(casts(army(2)));
    EXPECT_FALSE(head.getCanRelease());
    wait(3);
    // The charge took one of the two crystals when it began, and the release must not take the
    // other.
    EXPECT_THAT(crystals(), ElementsAre(colorful));
}

TEST_F(Hud, TheGodWeaponCoolsDownAndEachGodAnswersOnce) {
    startFrozen(planWith({}));
    NorSkBtn &shen = *board().shenSkBtn, &temple = *board().huSkBtn;
    press(shen.pos);
    EXPECT_EQ(army().getState(), SoldierState::skill4) << "on the press";
    release();
    touchOn(temple);
    EXPECT_TRUE(temple.getCanRelease()) << "not while a skill runs";
    // Integer division accepts 10 to 19 seconds. Without digits the value is 0 and the check
    // fails.
    EXPECT_EQ(secondsOn(shen).value_or(0) / 10, 1);
    EXPECT_NEAR(playUntil([&] { return shen.getCanRelease(); }), 10, 0.3);

    std::set<std::string> icons;
    // The leader's gear in planWith names two gods, so the temple button answers twice. The 13
    // seconds let it become ready for the second.
    for (int god = 0; god < 2; ++god) {
        icons.insert(static_cast<Sprite*>(temple.seek("icon"))->file());
        ASSERT_TRUE(temple.getCanRelease());
        touchOn(temple);
        EXPECT_EQ(army().getState(), SoldierState::skill5);
        wait(13);
    }
    EXPECT_EQ(icons.size(), 2u);
    // With both gods used the button is closed for good and counts nothing down, unlike the
    // weapon's.
    EXPECT_FALSE(temple.getCanRelease() || secondsOn(temple));
}

TEST_F(Hud, TheAngerSkillNeedsAllThreeColoursAndFullAnger) {
    startFrozen(planWith({blue, red}));
    army().addAnger(army().maxAnger);
    // Anger is full here, so the missing yellow hero is all that holds the skill back.
    touchOn(*board().mieSkBtn);
    EXPECT_TRUE(said("NorSkBtnTip2"));
    leave();

    startFrozen(planWith({blue, red, yellow}));
    // One point short is not enough, and the single point added next is.
    army().addAnger(army().maxAnger - 1);
    EXPECT_FALSE(board().mieSkBtn->getCanRelease());
    army().addAnger(1);
    touchOn(*board().mieSkBtn);
    EXPECT_EQ(army().getState(), SoldierState::skill1);
    EXPECT_FALSE(army().anger > 0 || board().mieSkBtn->getCanRelease());
    playUntil([&] { return director().bShift; });
    wait(0.2);
    touchOn(*board().shenSkBtn);
    // The weapon is still ready after the touch, so the touch was not taken while the leader
    // changes shape.
    EXPECT_TRUE(board().shenSkBtn->getCanRelease());
}

TEST_F(Hud, ADeadOrLockedLeadersButtonsSayWhy) {
    startFrozen(planWith({blue}));
    NorSkBtn& temple = *board().huSkBtn;
    temple.setSkillLocked();
    touchOn(temple);
    EXPECT_TRUE(said("NorSkBtnTip1"));
    EXPECT_NE(army().getState(), SoldierState::skill5);
    temple.unLockSkill();
    EXPECT_TRUE(temple.getCanRelease());
    army().kill();
    wait(1);
    // The unlocked temple was ready a moment ago, so it is the leader's death that closes both
    // buttons.
    EXPECT_FALSE(temple.getCanRelease() || board().shenSkBtn->getCanRelease());
}

TEST_F(Hud, AutoFightOpensAtLevelFifteenIsRememberedAndReleasesTheStrongestFirst) {
    BattlePlan plan = planWith({blue, red});
    // Index 1 is the blue hero, as index 0 is the leader. The added power makes him the stronger,
    // so blue is expected to be spent first.
    plan.army[1].more = {{"fightPower", 900}};
    startFrozen(plan);
    // One level short and without VIP. Further down VIP 1 opens auto fight although the level is
    // still 14.
    user.lv_ = 14, user.viplv_ = 0;
    tap("autoBtn");
    EXPECT_TRUE(said("NorFightUIBoardTip1"));
    EXPECT_FALSE(board().getBAuto());

    // The leader starts well away from the enemy, while both heroes stand beside him. Only once
    // the leader is moved up does the test expect his weapon.
    put(army(0), {1, 3});
    put(army(2), {3, 1});
    put(enemy(), {4, 1});
    give({blue, red});
    user.viplv_ = 1;
    tap("autoBtn");
    // Just over a second: time for one release but not for two.
    wait(1.05);
    EXPECT_THAT(crystals(), ElementsAre(red));
    playUntil([&] { return crystals().empty(); }, 5);
    put(army(0), {3, 1});
    playUntil([&] { return army().getState() == SoldierState::skill4; }, 8);

    // The setting made in the first battle still lights the key in a later Normal one, but not in
    // Pvp.
    for (const DungeonType mode : {DungeonType::Normal, DungeonType::Pvp}) {
        leave();
        startIn(mode);
        EXPECT_EQ(shows("autoLight"), mode == DungeonType::Normal);
    }
}

TEST_F(Hud, EachModeHasItsKeysAndItsBox) {
    // Mode, fight type, player level, the keys expected and the text of the box. Star at level 49
    // has no speed key and GodWeapon at 50 has one, but Normal lacks it even at 60.
    const std::tuple<DungeonType, FightType, int, const char*, const char*> cases[] = {
        {DungeonType::Normal, FightType::Normal, 60, "pause auto ", "1 / 1"},
        {DungeonType::Star, FightType::CountUp, 49, "pause auto ", "00'00'24"},
        {DungeonType::Loong, FightType::Defend, 50, "auto speed ", "1/10"},
        {DungeonType::GodWeapon, FightType::Normal, 50, "pause auto speed ", ""},
        {DungeonType::Friend, FightType::None, 50, "speed ", "01'29'36"},
    };
    for (const auto& [mode, type, level, keys, box] : cases) {
        // Set before the battle starts, so that the HUD is built for this level.
        user.lv_ = level;
        startIn(mode, type);
        wait(0.5);
        std::string found;
        // A key counts only if it is visible and has children. Pause is tried first, so the check
        // of Escape below can look at how the text starts.
        for (const std::string key : {"pause", "auto", "speed"})
            if (shows(key + "Btn") && !get(key + "Btn").children().empty()) found += key + " ";
        EXPECT_EQ(found, keys);
        // A hidden box is compared as an empty text, whatever it may still hold.
        EXPECT_EQ(shows("modeText") ? text("modeText") : "", box);
        the<Input>().backKey();
        frame();
        EXPECT_EQ(isOpen<PauseLayer>(), found.starts_with("pause")) << "by Escape";
        leave();
    }
}

TEST_F(Hud, TheSpeedIsKeptForTheNextBattleAndOverARevival) {
    startIn(DungeonType::Star);
    tap("speedBtn");
    EXPECT_EQ(HFunc::worldTimeScale(), 2);
    leave();
    startIn(DungeonType::Star);
    EXPECT_EQ(HFunc::worldTimeScale(), 2);
    // The whole own side falls, so that the battle is lost and there is something to revive from.
    for (BaseSoldier* unit : director().getArmyArr()) unit->kill();
    playToEnd();
    director().revive();
    EXPECT_EQ(HFunc::worldTimeScale(), 2);
    // The key toggles: from the kept double speed it leads back to 1.
    tap("speedBtn");
    EXPECT_EQ(HFunc::worldTimeScale(), 1);
}

TEST_F(Hud, TheClocksEndIsADefeatAndARevivalWindsItUpAgain) {
    startIn(DungeonType::Star, FightType::CountDown);
    wait(79.9);
    EXPECT_FALSE(shows("hurryUp"));
    wait(0.5);
    EXPECT_TRUE(shows("hurryUp"));
    // 79.9 + 0.5 + 9.8 makes about 90 seconds in all, with the warning up for roughly the last
    // ten.
    EXPECT_NEAR(playUntil(FightState::fail), 9.8, 0.1);
    EXPECT_TRUE(army(0).getBDead() && army(1).getBDead());

    playToEnd();
    director().revive();
    wait(1.1);
    // The clock was wound up to a minute and a half again, and the 1.1 seconds since have taken
    // one off.
    EXPECT_EQ(text("modeText"), "01'29'00");
    EXPECT_FALSE(director().countTimeOver || shows("hurryUp"));
    EXPECT_TRUE(board().shenSkBtn->getCanRelease());
}

TEST_F(Hud, ABossLosesBarAfterBar) {
    startFrozen(planWith({}));
    NorFightInfoUI& strip = *all<NorFightInfoUI>().at(0);
    const auto bar = [&](const char* name) -> std::string {
        const auto& found = get<ProgressBar>(name);
        // Gives the three letters of the colour from the picture's path and the rounded
        // percentage, such as "ora50", or nothing for a hidden bar. It relies on the colour
        // starting at character 19 of that path.
        return found.visible ? found.file().substr(19, 3) + std::to_string(std::lround(found.percent())) : "";
    };
    // Three bars at half are 1.5 bars: the front one shows 50, a full one lies behind it and the
    // count is X2. At a third exactly one full bar is left, so the next bar and the count vanish.
    // Zero bars are treated as one.
    const std::tuple<int, double, const char*, const char*, const char*> cases[] = {
        {3, 0.5, "ora50", "red100", "X2"},
        {3, 1.0 / 3, "red100", "", ""},
        {8, 1, "ora100", "pur100", "X8"},
        {0, 0.4, "red40", "", ""},
        {5, 0, "", "", ""},
    };
    for (const auto& [bars, share, current, next, count] : cases) {
        strip.initBossUI("b01", bars, "Cheng Yuanzhi");
        strip.setBossHp(share);
        EXPECT_EQ(bar("currentBar"), current);
        EXPECT_EQ(bar("nextBar"), next);
        EXPECT_EQ(shows("barCount") ? text("barCount") : "", count);
    }
    // initBossUI ran five times on the same strip, and each run has to replace the last boss and
    // not add another.
    EXPECT_EQ(strip.children().at(0)->children().size(), 2u) << "the leader and one boss";
}

TEST_F(Hud, TheLeadersLowHitPointsReddenTheField) {
    startFrozen(planWith({}));
    const auto warns = [&] { return std::ranges::count(all<Figure>(), "lowHP", &Figure::animation) > 0; };
    // Leaves 31 percent, and the next blow 29, so the warning must begin between the two.
    army().underBuffAtk(army().hp * 0.69, nullptr);
    EXPECT_FALSE(warns());
    army().underBuffAtk(army().hp * 0.02, nullptr);
    EXPECT_TRUE(warns());
    EXPECT_NEAR(get<ProgressBar>("leaderHp").percent(), 29, 0.01);
    army().recoverHp(army().hp);
    EXPECT_FALSE(warns());
}

TEST_F(Hud, APauseStopsEverythingButLeavesStoneAsStone) {
    startIn(DungeonType::Normal, FightType::CountDown);
    // Paused by hand before the dialog opens. When the dialog closes and wakes the others, this
    // armature has to stay paused.
    enemy().armature->pause();
    tap("pauseBtn");
    const double clock = board().getCountTime();
    wait(2);
    EXPECT_EQ(text("pageTitle"), "How to fight");
    tap("btnLeft").wait(1);
    EXPECT_EQ(text("pageTitle"), "Countries");
    // Exactly equal: neither the two seconds nor the turning of the page may move the clock.
    EXPECT_EQ(board().getCountTime(), clock);

    // A touch outside the dialog closes it, and must not reach the weapon's button that lies under
    // the finger.
    tap(board().shenSkBtn->pos);
    EXPECT_FALSE(isOpen<PauseLayer>());
    EXPECT_TRUE(board().shenSkBtn->getCanRelease()) << "that touch only closed the dialog";
    wait(1);
    // In a CountDown battle a smaller value means that the clock runs again.
    EXPECT_LT(board().getCountTime(), clock);
    EXPECT_TRUE(enemy().armature->paused());
}

TEST_F(Hud, LeavingSendsNothingAndThePalaceAsksFirst) {
    startIn(DungeonType::GodWeapon);
    // Drops what was sent so far, so that the last check sees only what leaving sends.
    takeSent();
    tap("pauseBtn").wait(0.3).tap("btnLeave").wait(0.5);
    // The dialog is answered directly. closed returns to the paused battle, while two, further
    // down, leaves it.
    all<TipNode>().at(0)->deleteMe(TipNode::Answer::closed);
    wait(0.3);
    EXPECT_TRUE(isOpen<PauseLayer>() && army().paused());
    tap("btnLeave").wait(0.5);
    all<TipNode>().at(0)->deleteMe(TipNode::Answer::two);
    wait(0.3);
    // A single scene is left, so the battle's own has gone.
    EXPECT_EQ(the<Director>().sceneCount(), 1u);

    startIn(DungeonType::Normal);
    tap("pauseBtn").wait(0.3).tap("btnLeave").wait(0.3);
    EXPECT_EQ(the<Director>().sceneCount(), 1u);
    EXPECT_THAT(takeSent(), IsEmpty());
}

TEST_F(Hud, AnExpeditionIsSettledWhereItStandsAndItsDialogWaitsForTheReply) {
    startIn(DungeonType::Acheron, FightType::Defend);
    wait(2.1);
    // Set before the tap, so that the end request meets this answer.
    fail(Req::DungeonSpecialEnd, Fault::answer(R"({"rc": 0, "data": {"api_return": {}}})"));
    tap("pauseBtn").wait(0.3);
    // btnContinue is pressed while the reply to btnLeave is still due, and must not close the
    // dialog.
    for (const char* button : {"btnLeave", "btnContinue"})
        static_cast<Control*>(get(button).children().at(0))->triggerTouch();
    EXPECT_TRUE(isOpen<PauseLayer>() && army().paused());
    settle();
    // The 2.1 seconds of fighting are reported in whole seconds.
    EXPECT_EQ(lastSent(Req::DungeonSpecialEnd)["cost_time"].toReal(), 2);
    EXPECT_FALSE(isOpen<PauseLayer>());
}

TEST_F(Hud, AnEndRequestThatIsGivenUpLeavesTheBattle) {
    // Both refusals go the same way: a second after the tap the message shows over the dialog, and
    // a second and a half later the battle has been left.
    for (const int code : {5, 11}) {
        startIn(DungeonType::Acheron, FightType::Defend);
        fail(Req::DungeonSpecialEnd, Fault::refuse(code, "Too late."));
        tap("pauseBtn").wait(0.3).tap("btnLeave").wait(1);
        EXPECT_TRUE(isOpen<PauseLayer>() && toasted("Too late."));
        wait(1.5);
        EXPECT_EQ(the<Director>().sceneCount(), 1u) << code;
    }
}
