/*
 * Follows the player through the hero list, the recruiting of heroes from shards, the bonds
 * between heroes and the guide that leads to a hero. Most tests start from collector(), who can
 * afford exactly one recruit, and then tap through lists, books and popups to see that each screen
 * learns of the change made in another. The bond toasts are driven without a hero screen: a cause
 * is set first, then the change is shown. The guide tests set the global guide step before they
 * open the list, because the list reads it.
 */
#include <gmock/gmock.h>

#include "app/Common/Prompts/GetWayNode.h"
#include "app/Common/Prompts/PathJumpNode.h"
#include "app/Data/Gear/EquipData.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Openers.h"
#include "app/Road.h"
#include "app/Session.h"
#include "app/scenes/City/CityStage.h"
#include "app/scenes/Heroes/HeroPlayers.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/Newbie/TouchTint.h"
#include "app/scenes/UI/HeroSys/Bonds/HeroKarmaUp.h"
#include "app/scenes/UI/HeroSys/Book/HeroBookLayer.h"
#include "app/scenes/UI/HeroSys/HeroList.h"

using testing::ElementsAre;

namespace {

// The tiles in view, as they are read.
std::vector<std::string> tilesOf(TestStage& stage) {
    std::vector<ComHeroHeadEx*> tiles = stage.all<ComHeroHeadEx>();
    // Tiles that exist but are not shown would otherwise take a place in the order.
    std::erase_if(tiles, [](const Node* tile) { return !tile->shown(); });
    // World y grows upwards, so it is negated to put the top row first; x then orders the tiles
    // within a row. Tiles at (300, 500), (100, 300) and (100, 500) come out as (100, 500), (300,
    // 500), (100, 300).
    std::ranges::sort(tiles, {}, [](const Node* tile) {
        const Point place = tile->toWorld(Point{});
        return std::pair(-place.y, place.x);
    });
    std::vector<std::string> ids;
    for (const Node* tile : tiles) ids.push_back(tile->name);
    return ids;
}

// The 80 shards of 13_card are just enough to recruit it and the 3 of 9_card are too few. The gold
// pays for two recruits at 50,000, so a double charge would show.
TestAccount collector() {
    return account()
        .lv(40)
        .gold(100'000)
        .with(raised("20_card", 30))
        .stuff("13_card_patch", 80)
        .stuff("9_card_patch", 3);
}

// The reveal plays for a while before a tap can close it, hence the 4 seconds.
void dismissReveal(TestStage& stage) {
    stage.wait(4).tap(Point{667, 375}).settle();
}

}  // namespace

TEST(HeroList, PutsRecruitsFirstUnlessAGuidePointsAtItsHero) {
    TestStage stage{collector()};
    auto& list = stage.open<HeroList>();
    // 13_card leads because its shards are complete. 9_card, with 3 shards, and 1_card, with none,
    // come last.
    EXPECT_THAT(tilesOf(stage), ElementsAre("13_card", "20_card", "21_card", "9_card", "1_card"));
    NewbieDialog::setOpenStep("2_3");
    // The order was laid out before the guide's step was set, so the list has to be told to build
    // it again.
    list.updateUI();
    EXPECT_THAT(tilesOf(stage), ElementsAre("21_card", "20_card", "13_card", "9_card", "1_card"));
}

TEST(HeroList, RecruitsOnceOnABadLine) {
    walkOnABadLine({.player = collector(),
                    .steps = {{[](TestStage& stage) { stage.open<HeroList>(); }},
                              {[](TestStage& stage) { stage.tap("13_card/recruitBtn"); }},
                              {[](TestStage& stage) { stage.tap("btnRecruit"); }}},
                    .arrived = [](TestStage& stage) {
                        // 100,000 - 50,000, and 80 - 80 shards below. Paying twice on a repeated
                        // request would leave no gold.
                        EXPECT_EQ(stage.savedCount("gold"), 50'000);
                        EXPECT_EQ(stage.savedCount("13_card_patch"), 0);
                        EXPECT_TRUE(stage.shows("13_card/fightPower"));
                    }});
}

TEST(HeroList, ShowsARecruitWhosePopupWasClosedBeforeTheReply) {
    TestStage stage{collector()};
    stage.open<HeroList>();
    stage.fail(Req::CardMakeCardsByPatch, Fault::late(0.8));
    // The tap at the left edge closes the popup well within the 0.8 seconds, so the reply finds
    // its sender gone and the list still has to show the new hero.
    stage.tap("13_card/recruitBtn").settle().tap("btnRecruit").tap(Point{5, 375}).wait(1).settle();
    EXPECT_TRUE(stage.shows("13_card/fightPower"));
}

TEST(HeroList, SwipesWrapAndAJumpLeavesNoHeroScreenBehind) {
    // Without gold the skill button further down leads to the ways to get some, and from there to
    // the jump.
    CityStage stage{collector().gold(0).with(raised("21_card", 5))};
    stage.tap("heroBtn").settle().tap("20_card").settle();
    // With two heroes the second swipe in the same direction comes back to the first.
    for (const char* next : {"21_card", "20_card"}) {
        stage.drag({450, 400}, {150, 400}).wait(0.4);
        EXPECT_EQ(stage.text("heroName"), the<CardData>().getBaseCardByCid(next).name_);
    }
    stage.tap("btnSkill").settle().tap("btnBack").settle().tap("21_card").settle();
    // The flag stays up after the way back to the list and a second visit; it has to fall once the
    // jump has closed everything.
    EXPECT_TRUE(the<Session>().HASHEROSYS);

    stage.tap("btnSkill").settle().tap("skill3/btnLvUp").settle();
    stage.tap(*stage.all<PathJumpNode>().at(0)).settle();
    EXPECT_FALSE(stage.isOpen<HeroList>());
    EXPECT_FALSE(stage.isOpen<GetWayNode>());
    EXPECT_FALSE(the<Session>().HASHEROSYS);
}

TEST(HeroBonds, APartnerRecruitedFromTheBookActivatesTheBondAndCanBeVisited) {
    TestStage stage{collector()};
    openHero(stage, {"21_card"}, {"btnKarma"});
    EXPECT_EQ(stage.text("activedNum"), "0");
    EXPECT_THAT(stage.text("bond1/karmaName"), testing::EndsWith(" (0/1)"));
    // An empty seat leads to the partner's book, and from there through its shards to the recruit.
    stage.tap("bond1/seat1/head").settle().tap("btnGetway").settle().tap("btnRecruit").settle();
    dismissReveal(stage);
    stage.tap("closeBtnNode").settle();

    EXPECT_EQ(stage.text("activedNum"), "1");
    EXPECT_THAT(stage.text("bond1/karmaStatus"), testing::MatchesRegex(R"(\+[0-9]+%)"));
    // The same tap as before now visits the partner, since the seat is taken.
    stage.tap("bond1/seat1/head").settle();
    const CardModule& partner = *the<CardData>().getAllUserCardsByUcid("13_card");
    EXPECT_EQ(stage.text("heroName"), partner.name_);
    EXPECT_THAT(stage.text("bond1/karmaName"), testing::HasSubstr(partner.karmaCfg_[0].name));
}

TEST(HeroBook, RecruitsOnlyWithEnoughShardsAndThenTellsItsOpener) {
    // One shard too few and just enough: the texts join to "79/80" and "80/80".
    for (const int shards : {79, 80}) {
        TestStage stage{collector().stuff("13_card_patch", shards)};
        Changed told = Changed::no;
        stage.open<HeroBookLayer>("13_card").onClose = [&](Changed changed) { told = changed; };
        stage.tap("btnGetway").settle();
        EXPECT_EQ(stage.text("eqNum") + stage.text("needNum"), std::to_string(shards) + "/80");
        // Stops the test on a mismatch, because the next tap depends on which button is there.
        ASSERT_EQ(stage.shows("btnRecruit"), shards == 80);
        stage.tap(shards == 80 ? "btnRecruit" : "closeBtnNode").settle();
        if (shards == 80) dismissReveal(stage);
        stage.tap("closeBtnNode").settle();
        EXPECT_FALSE(stage.isOpen<HeroBookLayer>());
        EXPECT_EQ(told == Changed::yes, shards == 80);
    }
}

TEST(BondToast, AChainKeepsItsCauseAndLeavesOutOtherHeroes) {
    TestStage stage{collector()};
    ComFunc::setKarmaOrg({"20_card", KarmaOrigin::Type::card, KarmaOrigin::Method::level, 29});
    // 21_card is not the hero of the cause, so its bond is left out. Of 20_card, bonds 0 and 1
    // make two toasts in a row, and the entry without a new level makes none.
    showKarmaChange(Json::parse(R"({"21_card": {"0": {"org_lv": 0, "new_lv": 1}},
        "20_card": {"0": {"org_lv": 0, "new_lv": 1}, "1": {"org_lv": -1, "new_lv": 0}, "9": {"org_lv": 0}}})"));
    // Comes while the first toast is up. The second toast must still tell of level 29 to 30, not
    // of this new cause.
    ComFunc::setKarmaOrg({"21_card", KarmaOrigin::Type::card, KarmaOrigin::Method::stage, 1});
    // A toast lasts about 2 seconds: at 1.9 the first is still there, and at 2.2 the second has
    // taken its place.
    EXPECT_EQ(stage.wait(1.9).text("newLb2"), "Lv.1");
    stage.wait(0.3);
    EXPECT_EQ(stage.all<HeroKarmaUp>().size(), 1u);
    EXPECT_EQ(stage.text("oldLb1") + stage.text("newLb1") + stage.text("oldLb3"), "Lv.29Lv.30+0%");
    stage.wait(2);
    EXPECT_FALSE(stage.isOpen<HeroKarmaUp>());
}

TEST(BondToast, SaysWhatBecameOfTheBondsWeapon) {
    TestStage stage{account().full()};
    const EquipData& weapons = the<EquipData>();
    const EquipModule& worn = *weapons.getAllUserEquipsByUcid("1_card");
    const auto spareOf = [&](const std::string& wid) { return weapons.getRefineUwidById(wid, "", 1)->front(); };
    const std::string othersWeapon = the<CardData>().getBaseCardByCid("21_card").karmaCfg_[3].need_weapon;
    struct Case {
        std::string hero;
        KarmaOrigin::Method method;
        std::string takenOff, line;
    };
    constexpr auto equip = KarmaOrigin::Method::equip, refine = KarmaOrigin::Method::refine;
    // The bond's change is the same in the four cases, so the line depends on the cause alone.
    // With nothing taken off, the weapon is new; if the bond's own weapon came off, it is gone; if
    // one of the same kind came off, the levels are compared. Refining counts one up from the 3
    // given below.
    for (const Case& c :
         {Case{"1_card", equip, "", "Not equipped>Equipped"},
          Case{"21_card", equip, spareOf(othersWeapon), "Equipped>Not equipped"},
          Case{"1_card", equip, spareOf(worn.wid_), "Lv.3>Lv.80"}, Case{"1_card", refine, "", "Refine +3>Refine +4"}}) {
        ComFunc::setKarmaOrg({c.hero, KarmaOrigin::Type::weapon, c.method, 3, c.takenOff});
        // Bond "3" is the one whose weapon was read from karmaCfg_[3] above.
        showKarmaChange({{c.hero, {{"3", {{"org_lv", 0}, {"new_lv", 1}}}}}});
        EXPECT_EQ(stage.text("oldLb1") + ">" + stage.text("newLb1"), c.line);
        // Lets the toast run out, so that the next case reads its own.
        stage.wait(2.1);
    }
}

TEST(HeroGuide, LeadsFromTheCityToEachRequest) {
    struct Case {
        int tutorialStep, cityStep;  // without a step, the guide of the skills
        std::vector<std::string> taps;
        Request request;
    };
    for (const Case& c : {Case{7, 3, {"21_card", "item1/button"}, Req::CardEatItem},
                          Case{14, 2, {"21_card", "btnStage", "btnUp"}, Req::CardStageUp},
                          Case{0, 2, {"21_card", "btnSkill", "skill3/btnLvUp"}, Req::CardSkillUp}}) {
        SCOPED_TRACE(c.tutorialStep);
        TestAccount player = collector().with(raised("21_card", 5));
        for (const char* id : {"12_item", "30_item", "31_item", "32_item"}) player.stuff(id, 2);
        TestStage stage{c.tutorialStep ? player.inTutorial(c.tutorialStep) : player};
        if (!c.tutorialStep) NewbieDialog::setOpenStep("2_3");
        (c.tutorialStep ? NewbieDialog::setMyStep : NewbieDialog::setMyOpenStep)(c.cityStep);
        stage.open<HeroList>();
        // The step has moved on by one before each tap: from city step 3 it is 4 at the hero's
        // tile and 5 at the item button. The guide of the skills keeps its steps elsewhere, so
        // they are not compared.
        for (int step = c.cityStep; const std::string& target : c.taps) {
            stage.wait(1);
            if (c.tutorialStep) EXPECT_EQ(NewbieDialog::getMyStep(), ++step);
            EXPECT_TRUE(stage.isOpen<TouchTint>()) << target;
            stage.tap(target);
        }
        stage.settle();
        EXPECT_EQ(stage.lastSent(c.request)["ucid"].toText(), "21_card");
        EXPECT_EQ(NewbieDialog::getOpenStep(), NewbieDialog::noGuide);
    }
}
