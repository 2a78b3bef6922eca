/*
 * Raises one hero by level, stage, star and skill on a staged account and compares what the screen
 * shows, what is sent and what is saved. A table of Ways feeds three parameterised tests: the
 * promised gain, the refusals and a bad line. The single tests after it cover held buttons,
 * purchases, late or refused replies and locked skills. They build a player from ready(), open the
 * hero screen, tap, and let the stage settle before they read saved state.
 */
#include <gmock/gmock.h>

#include "app/Common/PowerBanners.h"
#include "app/Common/Prompts/GetWayNode.h"
#include "app/Common/Prompts/NoCoinLayer.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Road.h"
#include "app/scenes/Heroes/HeroPlayers.h"
#include "app/scenes/UI/HeroSys/Bonds/HeroKarmaUp.h"

using testing::IsEmpty;

namespace {

constexpr char son[] = "21_card", father[] = "13_card";

// With all that the next level, stage, star and skill level take.
TestAccount ready(int level = 30, int stage = 2, int star = 3) {
    TestAccount player = account().lv(40).vip(1).gold(1'000'000).coin(100).with(raised(son, level, stage, star));
    for (const char* id : {"12_item", "33_item", "34_item", "35_item"}) player.stuff(id, 10);
    return player.stuff("5_item", 60).stuff("21_card_message", 1).stuff("23_item", 500).stuff("3_item", 1);
}

// Reads the client's own hero data, which stays as it was while a held button only counts on the
// screen, so the two can be set against each other.
const CardModule& heroOf(const std::string& cid = son) {
    return the<CardData>().getAllUserCards().at(cid);
}

// std::stoll takes the leading digits and drops the rest, so "12/80" would give 12; a text that
// starts with no number throws and fails the test.
int64_t numberAt(TestStage& stage, std::string_view path) {
    return std::stoll(stage.text(path));
}

// The finger is still down on return, so the caller has to release it. The wait is 0.3 seconds
// longer than asked: a hold of 1 lasts 1.3 seconds.
void hold(TestStage& stage, std::string_view button, double seconds) {
    stage.press(Stage::middleOf(stage.get(button))).wait(0.3 + seconds);
}

// One way of raising a hero.
struct Way {
    std::string name;
    std::vector<std::string> page;
    std::string button, redTip;
    Request request;
    std::string paidIn, priceAt;  // without a place it costs one
    // Gets a copy of the hero and returns it one step higher, so that the gain can be worked out
    // before anything is sent.
    std::function<CardModule(CardModule)> promise;
    std::string deed;
    // The poor player lacks something that the step costs, the capped one stands at the limit;
    // cappedToast is for the second alone.
    TestAccount poor, capped;
    std::string cappedToast;
};

// PrintToStringParamName makes the test's name of this output, so the names must be unique and
// hold just letters, digits or underscores.
void PrintTo(const Way& way, std::ostream* out) {
    *out << way.name;
}

std::vector<Way> ways() {
    // The comma expression raises the given field and then yields the hero. It works on the
    // parameter's copy, so the client's hero stays as it was.
    const auto raising = [](int CardModule::*number) {
        return [number](CardModule hero) { return ++(hero.*number), hero; };
    };
    // Index 1 is the second skill: the list counts from 0, while the button skill2 and the skill
    // number in the request count from 1.
    const auto skillOneHigher = [](CardModule hero) { return ++hero.skills_[1].lv_, hero; };
    // For the level, the cap is the player's own level, 40. A skill is capped by the level of its
    // hero, so that row goes down to hero level 1, where a skill of level 1 can't rise. The 5999
    // and 79 gold have to fall short of the prices in the content; cheaper prices there would
    // break these rows.
    return {{"Level",
             {},
             "item5/button",
             "",
             Req::CardEatItem,
             "3_item",
             "",
             raising(&CardModule::lv_),
             "hero_level_up",
             ready().stuff("3_item", 0),
             ready(40),
             "Text_HeroLvUp4"},
            {"Stage",
             {"btnStage"},
             "btnUp",
             "btnStage/redTip",
             Req::CardStageUp,
             "gold",
             "price",
             raising(&CardModule::stage_),
             "hero_stage_up",
             ready().gold(5999),
             ready(40, 15),
             "Text_HeroStageUp2"},
            {"Star",
             {"btnStar"},
             "btnUp",
             "btnStar/redTip",
             Req::CardStarUp,
             "gold",
             "price",
             raising(&CardModule::star_),
             "hero_star_up",
             ready().stuff("21_card_message", 0),
             ready(40, 2, 10),
             "Text_HeroStarUp2"},
            {"Skill",
             {"btnSkill"},
             "skill2/btnLvUp",
             "btnSkill/redTip",
             Req::CardSkillUp,
             "gold",
             "skill2/costNum",
             skillOneHigher,
             "hero_skill_up",
             ready().gold(79),
             ready(1),
             "Text_HeroSkillNode6"}};
}

class Raising : public testing::TestWithParam<Way> {};

}  // namespace

// ValuesIn calls ways() before any test runs, so a Way can hold accounts and functions but nothing
// that lives on a stage.
INSTANTIATE_TEST_SUITE_P(AHero, Raising, testing::ValuesIn(ways()), testing::PrintToStringParamName());

TEST_P(Raising, BringsWhatTheScreenPromised) {
    const Way& way = GetParam();
    TestStage stage{ready()};
    openHero(stage, {son}, way.page);
    // Price and purse are read before the tap, because afterwards the screen may show the price of
    // the step after this one.
    const int64_t price = way.priceAt.empty() ? 1 : numberAt(stage, way.priceAt), purse = stage.savedCount(way.paidIn);
    const int64_t before = numberAt(stage, "fightPower");
    // The expected power comes from a raised copy of the hero with its weapon counted in, so it
    // doesn't depend on what the screen does after the tap.
    const int64_t power = way.promise(heroOf()).getAttributes({}, WithWeapon::yes).fightPower;
    ASSERT_GT(power, before);
    EXPECT_TRUE(way.redTip.empty() || stage.shows(way.redTip));

    stage.tap(way.button).wait(0.2);
    // A power of 1000 that is to become 1050 makes the banner "1000+50".
    EXPECT_EQ(powerBanners(stage), formatText("%d+%d", before, power - before));
    stage.wait(way.button == "btnUp" ? 0.8 : 0.05).shot("Raising" + way.name);
    stage.wait(3);
    EXPECT_EQ(stage.savedCount(way.paidIn), purse - price);
    EXPECT_EQ(numberAt(stage, "fightPower"), power);
    EXPECT_EQ(amountIn(stage.savedAccount().deeds.total, way.deed), 1);
    EXPECT_TRUE(way.redTip.empty() || !stage.shows(way.redTip));
    // Stage and star are raised with btnUp and end in a result with the old and new power; the
    // other two ways are done here.
    if (way.button != "btnUp") return;
    EXPECT_EQ(numberAt(stage, "oldPower"), before);
    EXPECT_EQ(numberAt(stage, "newPower"), power);
}

TEST_P(Raising, IsNeitherSentNorServedWithTooLittleOrAtTheCap) {
    const Way& way = GetParam();
    for (const bool capped : {false, true}) {
        SCOPED_TRACE(capped ? "at the cap" : "too little");
        TestStage stage{capped ? way.capped : way.poor};
        HeroLayerNew& screen = openHero(stage, {son}, way.page);
        EXPECT_TRUE(way.redTip.empty() || !stage.shows(way.redTip));
        stage.tap(way.button).settle();
        EXPECT_THAT(stage.takeSent(), IsEmpty());
        // Compares two truths: the toast must come for the capped player and must stay away for
        // the poor one.
        EXPECT_EQ(stage.toasted(getLanText(way.cappedToast)), capped);

        // Goes past the checks of the screen, so that the server has to refuse by itself. One set
        // of fields serves the four requests, which is why it names both an item and a skill.
        screen.send(way.request, {{"ucid", son}, {"3_item", 1}, {"skill", 2}, {"num", 1}}, anyPrice);
        stage.settle();
        EXPECT_EQ(amountIn(stage.savedAccount().deeds.total, way.deed), 0);
    }
}

TEST_P(Raising, HappensOnceOnABadLine) {
    const Way& way = GetParam();
    walkOnABadLine(
        {.player = ready(),
         .steps = {{[&](TestStage& stage) { openHero(stage, {son}, way.page); }},
                   {[&](TestStage& stage) { stage.tap(way.button); }}},
         .arrived = [&](TestStage& stage) { EXPECT_EQ(amountIn(stage.savedAccount().deeds.total, way.deed), 1); }});
}

TEST(HeroServer, RefusesFieldsThatNoScreenSends) {
    TestStage stage{ready().stuff("13_card_patch", 1)};
    HeroLayerNew& screen = openHero(stage, {son});
    // Purse, stuff and heroes are compared together, so a request that is turned down but still
    // takes or gives something is caught as well.
    const auto saved = [&] {
        const Account account = stage.savedAccount();
        return Json::array({toJson(account.purse), toJson(account.stuff), toJson(account.state<Army>())});
    };
    const Json before = saved();
    // A count of -1 would add items if it were simply subtracted. One shard is far from the 80
    // that 13_card takes. Skill 4 rises with skill 3 and not by itself. For 21 steps the hero's
    // level 30 would leave room, but the player has 20 points.
    for (const auto& [request, fields] : std::vector<std::pair<Request, std::string>>{
             {Req::CardEatItem, R"({"ucid": "1_card", "23_item": 1})"},
             {Req::CardEatItem, R"({"ucid": "21_card", "23_item": -1})"},
             {Req::CardEatItem, R"({"ucid": "21_card", "12_item": 1})"},
             {Req::BuyBuyCardExpItems, R"({"item": "3_item", "num": 1})"},
             {Req::BuyBuyCardExpItems, R"({"item": "12_item", "num": 1})"},
             {Req::CardFillUpStageDemand, R"({"ucid": "21_card"})"},
             {Req::CardSkillUp, R"({"ucid": "21_card", "skill": 1, "num": 1})"},
             {Req::CardSkillUp, R"({"ucid": "21_card", "skill": 4, "num": 1})"},
             {Req::CardSkillUp, R"({"ucid": "21_card", "skill": 3, "num": 21})"},
             {Req::CardMakeCardsByPatch, R"({"card_patch": "13_card_patch"})"},
             {Req::CardMakeCardsByPatch, R"({"card_patch": "gold"})"}}) {
        screen.send(request, Json::parse(fields), anyPrice);
        stage.settle();
        EXPECT_EQ(saved(), before) << fields;
    }
}

TEST(HeroLevel, AHeldItemSpeedsUpIsOnlyShownAndGoesOutOnce) {
    TestStage stage{ready(20)};
    openHero(stage, {son});
    hold(stage, "item1/button", 2.53);
    EXPECT_EQ(numberAt(stage, "item1/count"), 500 - 38);
    // Taken with the finger still down, so these are the screen's forecast, which the served
    // result has to match after the release.
    const std::string level = stage.text("heroLv"), power = stage.text("fightPower"), bar = stage.text("exp");
    EXPECT_EQ(level, "23");
    EXPECT_EQ(heroOf().lv_, 20);

    stage.release().settle();
    EXPECT_EQ(stage.takeSent().size(), 1u);
    EXPECT_EQ(stage.savedCount("23_item"), 500 - 38);
    EXPECT_EQ(std::tuple(stage.text("heroLv"), stage.text("fightPower"), stage.text("exp")),
              std::tuple(level, power, bar));
}

TEST(HeroLevel, AHeldItemStopsAtThePlayersLevelAndARefusalTakesAllBack) {
    TestStage stage{ready(3).lv(5)};  // 190 experience are missing
    openHero(stage, {son});
    // Armed before the press, so that the batch is refused whenever it goes out.
    stage.fail(Req::CardEatItem, Fault::refuse(11));
    hold(stage, "item1/button", 1);
    EXPECT_TRUE(stage.toasted(getLanText("Text_HeroLvUp4")));
    EXPECT_EQ(stage.text("heroLv"), "5");
    stage.release().settle();
    // Two items cover the missing 190, so the count stops there however long the button is held.
    EXPECT_EQ(stage.lastSent(Req::CardEatItem)["23_item"].toInt(), 2);
    EXPECT_EQ(stage.text("heroLv"), "3");
    EXPECT_EQ(stage.text("item1/count"), "500");
}

TEST(HeroLevel, AnItemThatRanOutIsBoughtAsFarAsTheDiamondsGo) {
    TestStage stage{ready().coin(10).stuff("1_item", 0).stuff("3_item", 0)};
    openHero(stage, {son}, {"item5/button"});
    EXPECT_TRUE(stage.toasted(getLanText("heroLvCanBuy", 50)));

    stage.tap("item2/button").settle().tap("plusTen").settle();
    // Ten more can't be paid, which opens this layer over the picker; it has to go before the
    // picker is used again.
    stage.all<NoCoinLayer>().at(0)->deleteMe();
    // At 3 diamonds each, 10 diamonds pay for 3 items. One item less costs 6 and leaves 4.
    EXPECT_EQ(stage.text("picker/num"), "3");
    stage.tap("minus");
    EXPECT_EQ(stage.text("price"), "6");
    stage.tap("btnSure").settle();
    EXPECT_EQ(stage.savedCount("coin"), 4);
    EXPECT_EQ(stage.text("item2/count"), "2");
}

TEST(HeroStage, TheFillUpBuysJustWhatIsMissing) {
    // Level 12 is just enough for the next stage; at 11 the screen refuses, as a later test shows.
    TestStage stage{ready(12).stuff("12_item", 8).stuff("33_item", 0).stuff("34_item", 3)};
    openHero(stage, {son}, {"btnStage"});
    EXPECT_EQ(stage.text("price"), "17");
    EXPECT_TRUE(stage.shows("cost1/plus"));
    EXPECT_FALSE(stage.shows("cost4/plus"));
    stage.tap("btnUp").settle().tap("rightBtnNode").settle();
    // 100 - 17 leaves 83. There was no 33_item, so all 4 are bought, while the 10 of 35_item
    // suffice and stay 10.
    EXPECT_EQ(std::tuple(stage.savedCount("coin"), stage.savedCount("33_item"), stage.savedCount("35_item")),
              std::tuple(83, 4, 10));
    stage.tap("btnUp").settle();
    EXPECT_EQ(heroOf().stage_, 3);
}

TEST(HeroGrowth, NothingIsSoldToWhomItCantRaiseYet) {
    struct Case {
        TestAccount player;
        std::vector<std::string> page;
        std::string button, toast;  // none: where gold is to be had
    };
    // Each player lacks something that could be bought and has a stronger obstacle besides: a hero
    // at the player's level, a hero at 11 where the stage takes 12, no gold, or a skill as high as
    // its hero. The obstacle has to win over the offer.
    for (const Case& c : {Case{ready(40).stuff("1_item", 0), {}, "item2/button", "Text_HeroLvUp4"},
                          Case{ready(11).stuff("33_item", 0), {"btnStage"}, "btnUp", "Text_HeroStageUp4"},
                          Case{ready().stuff("33_item", 0).gold(0), {"btnStage"}, "btnUp", ""},
                          Case{ready(1).stuff("skill_point", 0), {"btnSkill"}, "skill2/btnLvUp", "Text_HeroSkillNode6"},
                          Case{ready().stuff("skill_point", 0).gold(0), {"btnSkill"}, "skill2/btnLvUp", ""}}) {
        SCOPED_TRACE(c.button + c.toast);
        TestStage stage{c.player};
        openHero(stage, {son}, c.page);
        stage.tap(c.button).settle();
        // rightBtnNode is the button that accepts an offer, so it mustn't be there.
        EXPECT_FALSE(stage.shows("rightBtnNode"));
        EXPECT_TRUE(c.toast.empty() ? stage.isOpen<GetWayNode>() : stage.toasted(getLanText(c.toast, 12)));
    }
}

TEST(HeroGrowth, TheStageAsksForGoldFirstAndTheStarForMaterials) {
    TestStage stage{ready(40, 5, 5).gold(0)};
    openHero(stage, {son}, {"btnStar"});
    EXPECT_EQ(stage.text("btnUp"), getLanText("Text_HeroStarUp7"));
    stage.tap("btnUp").settle();
    EXPECT_TRUE(stage.toasted(getLanText("notEnough")));
    EXPECT_FALSE(stage.isOpen<GetWayNode>());
    stage.tap("btnStage").settle().tap("btnUp").settle();
    EXPECT_TRUE(stage.isOpen<GetWayNode>());
}

TEST(HeroStar, TheResultIsOfTheHeroThatWasSentAndItsBondWaitsForThePopup) {
    TestStage stage{ready().with(raised(father, 30, 1, 5))};
    openHero(stage, {son, father}, {"btnStar"});
    stage.fail(Req::CardStarUp, Fault::late(0.6));
    // The swipe takes 0.1 seconds and the reply 0.6, so the father is on the screen when the
    // answer about the son arrives.
    stage.tap("btnUp").drag({450, 400}, {150, 400}, 0.1).wait(1);
    EXPECT_EQ(stage.text("heroName"), heroOf(father).newname_);
    stage.tap("btnSkill").wait(2);
    EXPECT_FALSE(stage.shows("HeroSkNode")) << "no touch gets through during the animation";
    EXPECT_EQ(stage.text("newNode/nameLb"), heroOf().newname_);
    EXPECT_FALSE(stage.isOpen<HeroKarmaUp>());

    stage.tap("btnConfirm").wait(0.6);
    EXPECT_EQ(stage.text("oldLb2") + stage.text("newLb2"), "Lv.0Lv.1");
    stage.tap("btnSkill");
    EXPECT_TRUE(stage.shows("HeroSkNode"));
}

TEST(HeroScreen, KeepsThePageThatWaitsForItsReply) {
    TestStage stage{ready()};
    openHero(stage, {son}, {"btnStage"});
    stage.fail(Req::CardStageUp, Fault::late(0.5));
    // Both page taps fall into the half second before the reply. If they changed the page, the
    // result with its btnConfirm could be lost.
    stage.tap("btnUp").tap("btnSkill").tap("btnStar").wait(3).tap("btnConfirm").settle();
    EXPECT_EQ(heroOf().stage_, 3);
    EXPECT_EQ(numberAt(stage, "fightPower"), heroOf().attributes_.fightPower);
}

TEST(HeroSkills, AHeldButtonCountsUpToTheFirstLimit) {
    struct Case {
        TestAccount player;
        int steps;
        std::string toast;
    };
    // The skill starts at level 1 and the first limit met ends the count. Hero level 9 leaves room
    // for 8 steps, so 5 points stop it at 5. Gold of 80 + 170 + 260 = 510 pays for 3 steps and not
    // for a fourth. Hero level 2 allows one step, and without points there is none.
    for (const Case& c : {Case{ready(9).stuff("skill_point", 5), 5, "HeroSkNodeTip2"},
                          Case{ready(9).gold(80 + 170 + 260), 3, "T_noGold"}, Case{ready(2), 1, "Text_HeroSkillNode6"},
                          Case{ready(9).stuff("skill_point", 0), 0, "HeroSkNodeTip2"}}) {
        SCOPED_TRACE(c.steps);
        // Puts the last point update at the account's present, so that no points grown in the
        // meantime upset the counts.
        TestStage stage{TestAccount(c.player).with(
            [](Account& account) { account.property.skill_point_update_time = account.caughtUpTo; })};
        openHero(stage, {son}, {"btnSkill"});
        hold(stage, "skill3/btnLvUp", 1.6);
        EXPECT_EQ(numberAt(stage, "skill3/skillLv"), 1 + c.steps);
        EXPECT_TRUE(stage.toasted(getLanText(c.toast)));
        stage.release().settle();
        EXPECT_EQ(stage.lastSent(Req::CardSkillUp)["num"].toInt(), c.steps);
        EXPECT_EQ(heroOf().skill(3)->lv_, 1 + c.steps);
        // Skill 4 has risen along with skill 3, though its own button was not touched.
        EXPECT_EQ(numberAt(stage, "skill4/skillLv"), 1 + c.steps);
    }
}

TEST(HeroSkills, ARefusedBatchShowsTheTrueLevelAndPointsAgain) {
    TestStage stage{ready()};
    openHero(stage, {son}, {"btnSkill"});
    stage.fail(Req::CardSkillUp, Fault::refuse(11));
    hold(stage, "skill3/btnLvUp", 1);
    stage.release().settle();
    EXPECT_EQ(stage.text("skill3/skillLv"), "1");
    EXPECT_EQ(stage.text("skPointText"), getLanText("HeroSkNodeTip6", 20));
}

TEST(HeroSkills, PointsAreSoldOnlyToVips) {
    for (const int vip : {0, 1}) {
        TestStage stage{ready().vip(vip)};
        openHero(stage, {son}, {"btnSkill", "btnPoint"});
        EXPECT_EQ(stage.text("myContent") == getLanText("ComFuncVipUPTimes", 1), vip == 0);
        if (vip == 0) continue;
        stage.tap("rightBtnNode").settle();
        // 20 diamonds buy 20 points: 100 - 20 = 80, and 20 + 20 = 40 below.
        EXPECT_EQ(stage.savedCount("coin"), 80);
        EXPECT_EQ(stage.text("skPointText"), getLanText("HeroSkNodeTip6", 40));
    }
}

TEST(HeroSkills, StagesOpenSkillsAndStarsOpenTalents) {
    // Stage 3 opens skill 2 but not yet skill 1; star 8 opens talent 3 but not yet talent 4.
    TestStage stage{ready(40, 3, 8)};
    openHero(stage, {son}, {"btnSkill"});
    EXPECT_FALSE(stage.shows("skill1/btnLvUp"));
    EXPECT_TRUE(stage.shows("skill2/btnLvUp"));
    EXPECT_TRUE(stage.shows("talent3/talentDesc"));
    EXPECT_FALSE(stage.shows("talent4/talentDesc"));
    stage.tap("skill1/skillHead").settle();
    EXPECT_EQ(stage.text("eNum"), getLanText("Text_HeroInfoNode2"));
    stage.tap(Point{30, 400}).tap("talent4").settle();
    // talent4 on the screen is index 3 in the data.
    EXPECT_EQ(stage.text("desc1"), heroOf().talent_skill_[3]->desc);
    EXPECT_FALSE(stage.shows("eNum"));
}
