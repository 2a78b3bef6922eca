/*
 * Checks animated figures from their loading to their behaviour: which weapon pictures their bones
 * carry, how they act in the city, when effects vanish and when a fight's preloading reports.
 * Figures are put on a stage, time is moved on, and bones, animations and positions are read back.
 * Some tests add a figure without background loading and can use its armature at once; others wait
 * for real file loading, which runs apart from the game's clock. That difference decides where a
 * test may simply wait and where it has to poll.
 */
#include <gmock/gmock.h>

#include "app/Common/Figures/ArmatureFile.h"
#include "app/Common/Figures/ComArmature.h"
#include "app/Common/Figures/ComHeroArmature.h"
#include "app/Common/Figures/PetFigure.h"
#include "app/Common/Figures/ReplaceEquip.h"
#include "app/Common/Screens/BaseScene.h"
#include "app/Common/Screens/LoadLayer.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Gear/EquipData.h"
#include "app/Data/Heroes/CardData.h"
#include "app/TestStage.h"
#include "app/scenes/Fight/FightPreload.h"
#include "engine/draw/NinePatch.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Sprite.h"
#include "engine/figure/Bone.h"
#include "engine/figure/Figures.h"

namespace {

using namespace testing;

// With isload off the armature is there on return, so callers can use getArmature() without
// waiting.
ComHeroArmature& addFigure(TestStage& stage, std::string_view id, Point place = {600, 200}, bool owned = false) {
    auto& figure = stage.add<ComHeroArmature>(id, ComHeroArmature::Options{.bUser = owned, .isload = false});
    figure.pos = place;
    return figure;
}

bool shows(const Figure& figure, std::string_view bone, const std::string& weaponPicture) {
    const Picture wanted = the<Pictures>().get("Img/Fight/weaponChange/" + weaponPicture + ".png");
    // A missing picture counts as not shown; without the first test it could equal a sprite that
    // has no picture either. The bone must have a sprite as its first child, or at() or the cast
    // throws.
    return wanted && dynamic_cast<Sprite&>(*figure.bone(bone)->children().at(0)).picture() == wanted;
}

TEST(ComHeroArmature, HeroesHoldTheWeaponsThatTheyWear) {
    TestStage stage{account().full()};
    stage.add<ColorLayer>(Color{196, 190, 156});
    int count = 0;
    const auto place = [&] {
        const int i = count++;
        // Fills rows of eight from the top left. The tenth figure, i = 9, gets column 1 and row 1:
        // x = 70 + 165 = 235, y = 530 - 250 = 280.
        return Point{70 + i % 8 * 165, 530 - i / 8 * 250};
    };
    for (const char* cid : {"1_card", "3_card", "6_card", "8_card", "9_card", "13_card", "17_card", "19_card"}) {
        const std::string wid = the<EquipData>().getAllUserEquipsByUcid(cid)->wid_;
        EXPECT_TRUE(shows(*addFigure(stage, cid, place(), true).getArmature(), "wuqi", wid + "/wuqi")) << cid;
    }
    const std::pair<const char*, std::string> lent[] = {
        {"6", "46_weapon"},    {"8", "34_weapon"},    {"9", "44_weapon"},      {"2", "36_weapon"},
        {"19", "35_weapon"},   {"3", "32_weapon"},    {"17", "12_weapon"},     {"1", "37_weapon"},
        {"a01", "5_lgweapon"}, {"a02", "3_lgweapon"}, {"a04", "407_lgweapon"}, {"a05", "304_lgweapon"},
        {"a12", "a12FB"},      {"a05", "a05FB"}};
    for (const auto& [id, wid] : lent) {
        auto& figure = addFigure(stage, id, place());
        figure.changeWeapon(wid);
        // A weapon without pictures must leave the one before it in place, which the next line
        // checks.
        figure.changeWeapon("no_pictures");
        EXPECT_TRUE(shows(*figure.getArmature(), "wuqi", wid + "/wuqi")) << wid;
        // count was already raised by place(). For the first a01 it is 17, which is odd and gives
        // 17 % 11 + 1 = 7, so "7_title"; even counts show the guild alone.
        if (id[0] == 'a')
            figure.showTitleGuild({0, 195}, count % 2 ? std::to_string(count % 11 + 1) + "_title" : "", "Oath");
    }
    stage.wait(1.2).shot("figures-armed");
}

TEST(ReplaceEquip, EachBoneTakesItsOwnPictures) {
    TestStage stage;
    stage.addFile("rig.ExportJson", R"({"bones": [{"name": "wuqi"}, {"name": "wuqi01"}, {"name": "wuqi03"},
        {"name": "wuqi20"}, {"name": "wuqicopy"}, {"name": "FBwuqi"}], "animations": {}})");
    // Puts an arbitrary existing picture under the wanted name, because only the names matter in
    // this test.
    const auto draw = [&](const std::string& name) {
        stage.addFile("Img/Fight/weaponChange/" + name + ".png", *the<Files>().read("IMGUI/Common/gold.png"));
    };
    for (const char* name : {"wuqi010", "wuqi011", "wuqi013", "wuqi032", "wuqi20", "wuqi200", "FBwuqi"})
        draw("w/" + std::string(name));
    auto& figure = stage.add<Figure>("rig.ExportJson");
    ReplaceEquip::changeWeapon(figure, "w", "2");
    EXPECT_THAT(figure.bone("wuqi01")->children(), IsEmpty()) << "without the main picture nothing changes";

    draw("w/wuqi");
    ReplaceEquip::changeWeapon(figure, "w", "3");
    // There is no picture named after this bone, so it falls back to the main one.
    EXPECT_TRUE(shows(figure, "wuqicopy", "w/wuqi"));
    // The 3 passed as id doesn't select wuqi013.
    EXPECT_TRUE(shows(figure, "wuqi01", "w/wuqi011"));
    EXPECT_TRUE(shows(figure, "wuqi20", "w/wuqi200"));
    figure.bone("wuqi03")->select(2);
    // The file name is the bone's name followed by the selected index: wuqi03 and 2.
    EXPECT_TRUE(shows(figure, "wuqi03", "w/wuqi032"));
    EXPECT_THAT(figure.bone("FBwuqi")->children(), IsEmpty());
    ReplaceEquip::changeWeapon(figure, "w", "2_card");
    // This bone stayed empty for the id "3" and is filled for "2_card", with the same files at
    // hand.
    EXPECT_TRUE(shows(figure, "FBwuqi", "w/FBwuqi"));
}

TEST(ComHeroArmature, WhatIsAskedWhileItLoadsHoldsAfterwardsButTapsAreLost) {
    TestStage stage;
    int loads = 0;
    auto& figure = stage.add<ComHeroArmature>("cid_a01", ComHeroArmature::Options{.loadok = [&] { ++loads; }});
    // These calls come before the armature exists. City mode, weapon and pet are remembered and
    // applied after loading; cityHeroCall() stands for a tap and is dropped, so the figure is idle
    // below.
    figure.setCityType();
    figure.changeWeapon("1_lgweapon");
    figure.setPet("1_beauty_pet");
    figure.cityHeroCall();
    stage.waitUntil([&] { return loads == 1; });
    EXPECT_EQ(figure.getArmature()->animation(), "idle");
    EXPECT_TRUE(shows(*figure.getArmature(), "wuqi", "1_lgweapon/wuqi"));

    stage.wait(0.6);
    const Figure& pet = stage.all<PetFigure>().at(0)->armature();
    EXPECT_EQ(pet.id(), "1_pet");
    // Fixes the direction in which the owner faces, as the pet's place and direction depend on it.
    figure.getArmature()->scaleX = 1;
    figure.attack();
    EXPECT_EQ(pet.animation(), "idle");
    figure.move();
    stage.wait(0.5);
    EXPECT_NEAR(pet.pos.x, 115, 0.1) << "it has gone round behind its owner";
    EXPECT_EQ(pet.scaleX, 1);
    figure.setPet("");
    // This kind of hero shows no pet even when it is given one.
    addFigure(stage, "1_card").setPet("1_pet");
    stage.wait(0.6);
    EXPECT_FALSE(stage.isOpen<PetFigure>());
}

TEST(ComHeroArmature, InTheCityItWandersWithinBoundsTalksAndAnswersATap) {
    TestStage stage;
    auto& figure = addFigure(stage, "1_card", {700, 200});
    // The figure starts at the right end of its range, so its first walk can only lead left.
    figure.setPatrol(400, 700);
    figure.setCityType();
    std::set<float> places;
    bool talked = false;
    for (int i = 0; i < 200; ++i) {
        const float before = figure.pos.x;
        stage.frame(0.2);
        // The picture faces left by nature: walking right has to mirror it.
        if (figure.pos.x != before) EXPECT_EQ(figure.getArmature()->scaleX<0, figure.pos.x> before);
        places.insert(figure.pos.x);
        talked |= stage.shows("talkBg");
    }
    // In 40 s it has to get at least 200 away from its start without passing the left bound. The
    // tenth allows for rounding.
    EXPECT_THAT(*places.begin(), AllOf(Ge(399.9), Le(500)));
    EXPECT_LE(*places.rbegin(), 700.1);
    EXPECT_TRUE(talked);

    stage.tap(figure.pos + Point{0, 60});
    const float stoppedAt = figure.pos.x;
    // The answer to a tap is picked from several animations, so any of them is accepted. The
    // figure stands still until it is over and then resumes its walk.
    EXPECT_THAT(figure.playName(), AnyOf("attack", "skill2", "skill3", "skill6", "win"));
    stage.waitUntil([&] { return figure.playName() == "idle"; });
    EXPECT_EQ(figure.pos.x, stoppedAt);
    stage.waitUntil([&] { return figure.playName() == "move"; });
}

TEST(ComHeroArmature, NeighboursInTheCityTalkInTurns) {
    TestStage stage;
    for (const char* hero : {"1_card", "2_card", "3_card"}) addFigure(stage, hero, {700, 200}).setCityType();
    std::set<Node*> talkers;
    for (int i = 0; i < 400; ++i) {
        stage.frame(0.25);
        std::vector<NinePatch*> bubbles = stage.all<NinePatch>();
        // Other nine-patch pictures may be on the stage; only speech bubbles count.
        std::erase_if(bubbles, [](NinePatch* patch) { return patch->name != "talkBg"; });
        ASSERT_LE(bubbles.size(), 1);
        for (NinePatch* bubble : bubbles) talkers.insert(bubble->parent());
    }
    // Together with the limit of one bubble at a time this shows turns: the bubbles' parents tell
    // the speakers apart.
    EXPECT_GT(talkers.size(), 1);
}

TEST(ComHeroArmature, TitleAndGuildTakeTurns) {
    TestStage stage;
    auto& figure = addFigure(stage, "a01");
    for (const auto& [id, row] : the<DICT>().serverTitleCfg.members()) {
        figure.showTitleGuild({0, 200}, id, "Oath");
        const auto& title = stage.get<Figure>("title");
        EXPECT_TRUE(title.hasAnimation(title.animation())) << id;
    }
    // After 2 s the title is still on; at 5 s the guild has taken over.
    stage.wait(2);
    EXPECT_TRUE(stage.get<Figure>("title").playing());
    EXPECT_FALSE(stage.shows("guildLabel"));
    stage.wait(3);
    EXPECT_FALSE(stage.shows("title"));
    EXPECT_TRUE(stage.shows("guildLabel"));

    figure.showTitleGuild({}, "", "Oath");
    EXPECT_EQ(stage.wait(3.5).text("guildLabel"), "【Oath】");
    // With no title to alternate with, the guild's name stays fully opaque instead of fading out.
    EXPECT_EQ(stage.get("guildLabel").parent()->opacity, 255);
    figure.showTitleGuild({}, "", "");
    EXPECT_FALSE(stage.find("guildLabel"));
}

TEST(ComArmature, GoesAtItsEndUnlessItStaysOrHasACallback) {
    TestStage stage;
    // Returns a weak handle, as the effect may delete itself and a plain reference would then
    // dangle.
    const auto play = [&](ComArmature::Life life, std::optional<double> time = {}) {
        auto& effect = stage.add<ComArmature>(ArmatureFile::common("bHit"), life);
        effect.playAnim("PhysicHit1", time);
        return Weak(effect);
    };
    const Weak<ComArmature> plain = play(ComArmature::Goes), timed = play(ComArmature::Goes, 1);
    const Weak<ComArmature> staying = play(ComArmature::Stays, 0.1), calling = play(ComArmature::Goes);
    int calls = 0;
    calling->addCallback([&] { ++calls; });
    // At 0.6 s the animation is over but the timed effect has part of its second left; at 1.2 s
    // that has passed too. The staying one outlives its 0.1 s, and a callback keeps its effect
    // alive as well.
    stage.wait(0.6);
    EXPECT_FALSE(plain);
    EXPECT_TRUE(timed);
    stage.wait(0.6);
    EXPECT_FALSE(timed);
    EXPECT_TRUE(staying && calling);
    EXPECT_EQ(calls, 1);
}

TEST(FightPreload, CallsBackOnceWhenTheLastFileIsThere) {
    TestStage stage{account()};
    the<Director>().replace<BaseScene>();
    stage.frame();
    int calls = 0;
    const std::vector<std::string> files =
        stage.add<FightPreload>(FightPreload::Cast::of({"13", "nobody", "13"}, {}), [&] { ++calls; }).files();
    // The fighter named twice is loaded once and the unknown one is left out, while a01C and bHit
    // come without being asked for.
    EXPECT_THAT(files, AllOf(Contains(ArmatureFile::unit("13")).Times(1), Contains(ArmatureFile::unit("a01C")),
                             Contains(ArmatureFile::common("bHit")), Not(Contains(HasSubstr("nobody")))));
    // The files come in real time, for which the game's clock stands still here.
    the<Director>().timeScale = 1e-6;
    stage.waitUntil([&] { return calls > 0; });
    for (const std::string& file : files) EXPECT_TRUE(the<Figures>().has(file)) << file;
    the<Director>().timeScale = 1;
    // Goes past the eight-second limit, so that a timeout which still called back after the files
    // had come would show in the count.
    stage.wait(9);
    EXPECT_EQ(calls, 1);
    EXPECT_FALSE(stage.isOpen<FightPreload>() || stage.isOpen<LoadLayer>());
}

TEST(FightPreload, GivesUpWaitingAfterEightSecondsAndIgnoresLateFiles) {
    TestStage stage;
    int calls = 0;
    const std::string last = stage.add<FightPreload>(FightPreload::Cast::ofTutorial(), [&] { ++calls; }).files().back();
    // One frame of 0.25 s now counts as 33 * 0.25 = 8.25 s of game time. That passes the limit
    // before the last file has had time to load.
    the<Director>().timeScale = 33;
    stage.frame(0.25);
    EXPECT_EQ(calls, 1);
    EXPECT_FALSE(the<Figures>().has(last));
    the<Director>().timeScale = 1;
    // The two extra frames give a late file the chance to cause a second callback.
    stage.waitUntil([&] { return the<Figures>().has(last); }).frames(2);
    EXPECT_EQ(calls, 1);
}

}  // namespace
