/*
 * Puts the screens that follow a battle over a staged one, and checks how they look, where their
 * buttons lie and what taps on them do. Some tests open a screen directly with a made-up result;
 * the defeat tests play a lost battle until its screen comes by itself. The answer to a request is
 * set on the stage before the tap that needs it, and the requests sent are read afterwards.
 * Several screens are given time before a tap, since an early one may be left over from the battle
 * and must not count.
 */
#include <gmock/gmock.h>

#include "app/Common/Screens/JumpFunc.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Player/UserData.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/Fight/BattleStage.h"
#include "app/scenes/Fight/Crystals/EnergyData.h"
#include "app/scenes/Fight/FightCommon/BattleModes.h"
#include "app/scenes/Fight/FightCommon/FightScene.h"
#include "app/scenes/Fight/FightCommon/Stats/FightFactor.h"
#include "app/scenes/Fight/FightUI/NorFightHead.h"
#include "app/scenes/Fight/FightUI/NorSkBtn.h"
#include "app/scenes/Fight/Result/DataRecordShow.h"
#include "app/scenes/Fight/Result/NewHeroEnter.h"
#include "app/scenes/Fight/Result/SettleFailLayer.h"
#include "app/scenes/Fight/Result/SettleLayer.h"
#include "app/scenes/Fight/Result/StrengthenWay.h"
#include "app/scenes/UI/MainCity/LaborUnion/Tower/MonsTowerFight.h"
#include "server/Faults.h"

namespace {

// Passed to stage.fail in place of a failure: rc 0 with empty data lets the request succeed.
Fault success() {
    return Fault::answer(R"({"rc": 0, "data": {}})");
}

// The rewards are the same for each room; only current_room_id differs, and with it what the
// screen offers next.
Json resultIn(std::string_view room) {
    return Json::
        parse(R"({"leader_exp": 6, "card_exp": 40, "gold": 1200, "is_first": true, "extra": {"23_item": 3, "coin": 20, "1_item": 1,
        "20_card_patch": 2, "30_item": 1, "31_item": 1, "7_weapon": 1}})")
            .with("current_room_id", room);
}

// Plays a battle that the army loses, up to what follows it.
void lose(BattleStage& stage, DungeonType mode) {
    // An attack of 5000 against 100 hp, and 1e6 hp against him, leave the army no chance to win
    // first.
    stage.start({.army = {{.cell = {3, 2}, .id = "13_card", .hp = 100}},
                 .waves = {{.enemies = {{.cell = {7, 2}, .hp = 1e6, .attack = 5000}}}},
                 .mode = mode,
                 .sendsEnd = true});
    // Which of the two screens comes depends on the mode: a Star battle, for one, ends at
    // SettleFailLayer, which offers a revival.
    stage.playUntil([&] { return stage.isOpen<StrengthenWay>() || stage.isOpen<SettleFailLayer>(); });
    stage.wait(1.1);
}

bool inBattle(TestStage& stage) {
    return dynamic_cast<FightScene*>(&stage.scene());
}

}  // namespace

TEST(ResultScreens, LookWholeOverTheirBattle) {
    BattleStage stage{account()};
    stage.start({.army = {{{3, 2}, "13_card"}, {{2, 1}, "a01"}, {{1, 3}, "9_card"}},
                 .waves = {{.enemies = {{.cell = {7, 2}}, {.cell = {8, 1}, .id = "b01", .hp = 400}}}}});
    stage.playToEnd();
    const auto lookAt = [&](std::string_view name, CLayerBase& screen, double seconds = 1.8) {
        stage.wait(seconds).shot("design-Result-" + std::string(name));
        EXPECT_THAT(stage.blemishes(), testing::IsEmpty()) << name;
        // Each screen goes before the next one opens, or the next picture would show both.
        screen.remove();
    };
    lookAt("win", open<SettleLayer>(stage.scene(), resultIn("1_1"), 2));
    lookAt("revive", open<SettleFailLayer>(stage.scene()));
    lookAt("advice", open<StrengthenWay>(stage.scene()));
    lookAt("statistics", open<DataRecordShow>(stage.scene(), DataRecordShow::Mode::asWinScreen));
    lookAt("newHero", open<NewHeroEnter>(stage.scene(), "13_card", NewHeroEnter::Info::with), 0.9);
}

TEST(ResultScreens, HaveTheirButtonsAboveTheKeysThatHeMayStillBeTapping) {
    const std::pair<std::string, Size> shapes[]{{"design", designSize}, {"tall", {1024, 768}}, {"flat", {1280, 640}}};
    for (const auto& [shape, window] : shapes) {
        BattleStage stage{account(), {.stage = {.window = window}}};
        stage.start({.army = {{{3, 2}, "13_card"}, {{2, 1}, "a01"}},
                     .waves = {{.enemies = {{.cell = {7, 2}}}}},
                     .realHud = true});
        float topOfKeys = 0;
        const auto measure = [&](const Node& key) {
            // Climbs from the key's origin by one unit at a time until the key no longer answers,
            // so the touch area counts and not the picture.
            Point edge = key.toWorld(Point{});
            while (key.hits(edge)) ++edge.y;
            topOfKeys = std::max(topOfKeys, edge.y);
        };
        for (const NorFightHead* head : stage.all<NorFightHead>()) measure(*head);
        for (const NorSkBtn* skill : stage.all<NorSkBtn>()) measure(*skill);
        // A height of 0 would mean that no key was measured, and the checks below would prove
        // little.
        ASSERT_GT(topOfKeys, 0);
        stage.playToEnd();

        const auto check = [&](const std::string& name) {
            stage.wait(1.8).shot(shape + "-Result-" + name);
            CLayerBase& screen = *stage.all<CLayerBase>().back();
            EXPECT_THAT(stage.blemishes(), testing::IsEmpty()) << shape << ' ' << name;
            // The stage still holds the battle's own controls, which must not be measured against
            // themselves.
            for (const Control* button : stage.all<Control>())
                if (screen.holds(*button) && button->shown())
                    EXPECT_GE(button->worldBox().bottom(), topOfKeys) << shape << ' ' << name << ' ' << button->name;
            screen.remove();
        };
        // Runs over the enum's values from Normal up to but without Test; a mode with no win
        // screen of its own is passed over.
        for (int mode = int(DungeonType::Normal); mode < int(DungeonType::Test); ++mode) {
            const BattleMode& row = BattleMode::of(DungeonType(mode));
            if (!row.showWin) continue;
            row.showWin(stage.layer(), resultIn("1_1"));
            check("win" + std::to_string(mode));
        }
        open<MonsTowerBattleWin>(stage.layer(), MonsTowerBattleWin::Wounds{50, 100, 80});
        check("tower");
        open<SettleFailLayer>(stage.layer());
        check("revive");
        open<StrengthenWay>(stage.layer());
        check("advice");
    }
}

TEST(ResultScreen, StatisticsThatEndABattleStayForLateTaps) {
    BattleStage stage{{.army = {{{3, 2}, "13_card"}}, .waves = {{.enemies = {{.cell = {7, 2}}}}}}};
    stage.playToEnd();
    open<DataRecordShow>(stage.scene(), DataRecordShow::Mode::asWinScreen);
    // The first tap, near the right edge, must do nothing; the second, 130 units further left,
    // closes the screen.
    stage.wait(0.8).tap(Point{1260, 64}).wait(0.3);
    EXPECT_TRUE(stage.isOpen<DataRecordShow>());
    stage.tap(Point{1130, 64}).wait(0.1);
    EXPECT_FALSE(stage.isOpen<DataRecordShow>());
}

TEST(ResultScreen, AgainAndNextSayWhatStandsInTheirWay) {
    // At level 5 he may fight in room 2_1 but not in 2_2, which needs level 6; 600 stamina is more
    // than he has.
    TestStage stage{account().lv(5)};
    stage.setTable("roomsconfig", R"({"1_1": {"room_id": "1_1", "dungeon_type": 1, "stamina": 6},
        "1_2": {"room_id": "1_2", "dungeon_type": 1, "stamina": 600, "need_lv": 1},
        "2_1": {"room_id": "2_1", "dungeon_type": 1, "stamina": 6}, "2_2": {"room_id": "2_2", "dungeon_type": 1, "stamina": 600, "need_lv": 6},
        "2_11": {"room_id": "2_11", "dungeon_type": 3}})");
    the<DungeonData>().reorgCfg();
    the<DungeonData>().setUsrDungeonInfo(Json::parse(R"({"dungeon_info": {"2_11": {"star": 3, "today_times": 5}}})"));
    const std::array<std::string_view, 3> cases[]{{"1_2", "btnAgain", "Not enough stamina."},
                                                  {"2_1", "btnNext", "The next battle opens at level 6."},
                                                  {"2_2", "btnNext", "That was the campaign's last battle."},
                                                  {"2_11", "btnAgain", "You have fought here often enough for today."}};
    for (const auto& [room, button, toast] : cases) {
        auto& screen = stage.open<SettleLayer>(resultIn(room), 3);
        // The same tap twice: right after opening it must stay without effect, and a second later
        // it must answer.
        stage.tap(button);
        EXPECT_FALSE(stage.toasted(toast)) << "the tap was for a skill";
        stage.wait(1).tap(button).settle();
        EXPECT_TRUE(stage.toasted(toast)) << toast;
        EXPECT_EQ(stage.shows("btnNext"), room != "2_11");
        screen.remove();
    }
    // None of the refusals may reach the server. Taking the list also empties it, so the count
    // below begins at nothing.
    EXPECT_THAT(stage.takeSent(), testing::IsEmpty());

    // The late answer keeps the request under way while the other taps arrive; from 1_2 the next
    // room is 2_1, and just that start may be sent.
    stage.fail(Req::DungeonStart, Fault::late(1));
    stage.open<SettleLayer>(resultIn("1_2"), 3);
    stage.wait(1).tap("btnNext").tap("btnAgain").tap("btnConfirm");
    EXPECT_EQ(stage.takeSent().size(), 1);
    EXPECT_EQ(stage.lastSent(Req::DungeonStart)["room_id"], Json("2_1"));
}

TEST(Defeat, IsReportedOnceAndLeadsToTheAdvisedScreenWhenThatIsOpen) {
    BattleStage stage{account()};
    lose(stage, DungeonType::Normal);
    // While the guide has a step waiting, the first button must not lead him out; with the step
    // back at 0 the second one does.
    the<UserData>().getUserInfo().next_guide_step_ = 1;
    stage.fail(Req::DungeonEnd, success());
    stage.tap("Btn1").settle();
    EXPECT_TRUE(inBattle(stage));
    the<UserData>().getUserInfo().next_guide_step_ = 0;
    stage.tap("Btn2").settle();
    EXPECT_FALSE(inBattle(stage));
    EXPECT_EQ(the<JumpFunc>().curJumpType, JumpFunc::JumpType(enJumpType::HeroStren));
    EXPECT_EQ(stage.takeSent().size(), 1);
    EXPECT_EQ(stage.lastSent(Req::DungeonEnd)["star"], Json(0));
}

TEST(Defeat, ARefusedReportLeavesTheBattleAllTheSame) {
    BattleStage stage{account()};
    lose(stage, DungeonType::GodTemple);
    // The refusal must neither hold him in the battle nor leave a jump behind.
    stage.fail(Req::GodEnd, Fault::refuse(11));
    stage.tap("Btn2").settle();
    EXPECT_FALSE(inBattle(stage) || the<JumpFunc>().willJump());
}

TEST(Defeat, ARevivalCostsMoreEachTimeAndBringsOnlyTheChosenBonus) {
    BattleStage stage{account().coin(50)};
    lose(stage, DungeonType::Star);
    const double hp = stage.army().getFightFactor().getRealHp(),
                 defence = stage.army().getFightFactor().getRealDefence();
    stage.tap("Btn2");
    EXPECT_TRUE(stage.toasted("Choose a blessing first."));
    stage.fail(Req::MainRevive, success());
    // The second icon replaces the first: hp grows by 5%, say from 100 to 105, and defence stays
    // as it was.
    stage.tap("bonus2/icon").tap("bonus4/icon").tap("Btn2").frames(4);
    EXPECT_FALSE(stage.isOpen<SettleFailLayer>());
    EXPECT_DOUBLE_EQ(stage.army().getFightFactor().getRealHp(), hp * 1.05);
    EXPECT_EQ(stage.army().getFightFactor().getRealDefence(), defence);

    stage.playUntil([&] { return stage.isOpen<SettleFailLayer>(); });
    EXPECT_EQ(stage.text("Text_1"), "40");
    EXPECT_EQ(stage.text("bonus4/taken"), "1");
}

TEST(Defeat, TheLastBlessingBringsCrystalsAndWhoDeclinesReportsHisDefeat) {
    BattleStage stage{account().coin(20)};
    lose(stage, DungeonType::GodWeapon);
    stage.fail(Req::MainRevive, success());
    stage.tap("bonus5/icon").tap("Btn2").frames(4);
    stage.freeze();
    // Emptied first, so that the three counted have all come within the 2.1 seconds.
    the<EnergyData>().setEnergyArr({});
    stage.wait(2.1);
    EXPECT_EQ(the<EnergyData>().getEnergyArr().size(), 3u);

    stage.army().kill();
    stage.playUntil([&] { return stage.isOpen<SettleFailLayer>(); });
    stage.fail(Req::GodPalceFightEnd, success());
    // Btn1 declines the revival; the screen after it needs its own wait before Btn5 leaves.
    stage.wait(1.1).tap("Btn1").settle().wait(1.1).tap("Btn5").settle();
    EXPECT_EQ(stage.lastSent(Req::GodPalceFightEnd)["result"], Json(0));
    EXPECT_FALSE(inBattle(stage));
}

TEST(NewHeroEnter, WaitsForATouchOnlyWithItsInformation) {
    TestStage stage;
    open<NewHeroEnter>(stage.scene(), "13_card", NewHeroEnter::Info::without);
    EXPECT_FALSE(stage.wait(2).find("figure"));
    open<NewHeroEnter>(stage.scene(), "13_card", NewHeroEnter::Info::with);
    // A tap at the start doesn't close it, nor does a finger held down; the release does.
    stage.tap(Point{600, 400}).wait(3).press({600, 400}).wait(2);
    EXPECT_TRUE(stage.isOpen<NewHeroEnter>());
    EXPECT_FALSE(stage.release().wait(1).find("figure"));
}
