/*
 * Checks heroes, their skills and armour, the hero lists and the red tips that tell the player an
 * upgrade is possible. HeroStage supplies the tables, and each test feeds player data in as JSON
 * blocks and then asks CardData or a single module. The tip tests are tables of cases whose
 * default members describe a hero near or at the limit, so a case names just what it changes. The
 * same stage serves all cases of a test, so each case has to write again whatever an earlier one
 * may have altered.
 */
#include <gmock/gmock.h>

#include "app/Data/HeroStage.h"
#include "app/Data/Items/ItemData.h"

using namespace testing;

// A bond without a name keeps its place as an empty text and a missing talent stays an empty
// optional, so the index still tells which one is meant. A row without bonds gives an empty list.
TEST(CardModule, IsBuiltFromItsRow) {
    HeroStage stage;
    const CardModule hero("5_card");
    EXPECT_EQ(hero.professionName_, "Guardian");
    EXPECT_EQ(hero.message_soul_, 50);
    EXPECT_THAT(idsOf(hero.karmaCfg_, &Bond::name), ElementsAre("Brothers", "", "Spear", "Book"));
    EXPECT_FALSE(hero.talent_skill_[0]);
    EXPECT_THAT(hero.talent_skill_[1], Optional(FieldsAre("5_b", "Valour", "")));
    EXPECT_THAT(CardModule("12_card").karmaCfg_, IsEmpty());
}

// Stages 4 to 9 have colour 4 and a plus of stage - 4, so 7 reads +3; stages 10 to 15 have colour
// 5 and a plus of stage - 10. A plus of zero is not written, and 16, past the last stage, falls
// back to the bare name and colour 1.
TEST(CardModule, ItsStageGivesItsNameAndColour) {
    HeroStage stage;
    CardModule hero("5_card");
    const std::tuple<int, std::string, int> stages[] = {
        {0, "Sun Ce", 1},   {3, "Sun Ce", 3},  {4, "Sun Ce", 4},    {7, "Sun Ce+3", 4},
        {9, "Sun Ce+5", 4}, {10, "Sun Ce", 5}, {15, "Sun Ce+5", 5}, {16, "Sun Ce", 1},
    };
    for (const auto& [reached, name, colour] : stages) {
        // One hero goes through all the stages, so an update must also remove the plus that the
        // stage before it left in the name.
        hero.update({{"stage_system", Json{{"stage", reached}}}});
        EXPECT_THAT(std::tie(hero.newname_, hero.stageNew_), FieldsAre(name, colour)) << reached;
    }
    EXPECT_EQ(CardModule::stageDesc(15), "Gold+5");
    EXPECT_EQ(CardModule::stageDesc(0), "");
}

// The worn piece belongs to another hero and is never picked. At stage 3 nothing can be worn, at 4
// the raised piece beats the plain one of the same kind, and at 5 the 7_armor becomes wearable and
// beats both.
TEST(CardModule, PicksTheBestFreeArmourThatItCanWear) {
    HeroStage stage;
    stage.block("armor", R"({"worn": {"armor_id": "5_armor", "used_by": "12_card"}, "plain": {"armor_id": "5_armor"},
                             "raised": {"armor_id": "5_armor", "lv_system": {"lv": 2}}, "fine": {"armor_id": "7_armor"}})");
    CardModule hero("5_card");
    for (const auto& [reached, uaid] : {std::pair{3, ""}, {4, "raised"}, {5, "fine"}}) {
        hero.stage_ = reached;
        const ArmorModule* pick = hero.getCanEquipArmor(5);
        EXPECT_EQ(pick ? pick->uaid_ : "", uaid) << reached;
    }
    EXPECT_EQ(hero.getCanEquipArmor(1), nullptr);
}

TEST(SkillModule, ItsTextsFollowItsLevel) {
    HeroStage stage;
    SkillModule skill("5_a");
    // std::tie holds references, so the same tuple shows the new texts after each update.
    const auto texts = std::tie(skill.rDesc1_, skill.rDesc2_, skill.rDesc3_);
    EXPECT_THAT(texts, FieldsAre("100% sure.", "29%", "Rank 1"));
    skill.update({{"lv", 11}, {"cost", 700}});
    EXPECT_THAT(texts, FieldsAre(_, "154%", "Rank 1"));
    // The figure grows by 12.5 a level: 29 at level 1, 29 + 10 * 12.5 = 154 at level 11 and 29 +
    // 14 * 12.5 = 204 at level 15. This update names no cost, and the 700 from the one before
    // stays.
    skill.update({{"lv", 15}});
    EXPECT_THAT(texts, FieldsAre(_, "204%", "Rank 5"));
    EXPECT_EQ(skill.upNeedGold_, 700);
    EXPECT_EQ(SkillModule("5_b").update({{"lv", 4}}).rDesc2_, "1.5%") << "a word in place of a number counts as 0";
}

// A hero without a row is logged and left out, and the rest of the block still counts. Later
// blocks are merged: 5_card survives a block that names only 12_card, and new experience leaves
// its level at 7.
TEST(CardData, AddsAndRefreshesHeroesAndSkipsUnknownOnes) {
    HeroStage stage;
    stage.block("cards", R"({"99_card": {"cid": "99_card", "message": 1},
                             "5_card": {"cid": "5_card", "message": 3, "lv_system": {"lv": 7, "exp": 90}}})");
    EXPECT_THAT(stage.log(), HasSubstr("99_card"));
    stage.block("cards", R"({"12_card": {"cid": "12_card"}})");
    stage.block("cards", R"({"5_card": {"lv_system": {"exp": 95}}})");

    EXPECT_THAT(the<CardData>().getAllUserCards(), ElementsAre(testing::Key("12_card"), testing::Key("5_card")));
    EXPECT_THAT(std::tie(stage.hero().ucid_, stage.hero().lv_, stage.hero().exp_), FieldsAre("5_card", 7, 95));
    EXPECT_EQ(the<ItemData>().returnCardMessageNumById("5_card"), 3);
}

// The hero 31_card is missing from the list but can still be looked up by its id.
TEST(CardData, TheCatalogueLeavesOutTheFirstBattlesHero) {
    HeroStage stage;
    EXPECT_THAT(idsOf(the<CardData>().getAllBaseCards(), &CardModule::cid_),
                UnorderedElementsAre("5_card", "12_card", "20_card", "21_card"));
    EXPECT_EQ(the<CardData>().getBaseCardByCid("31_card").name_, "Zhang Tian Ao");
}

// The heroes start equal, so their numbers decide, and 5 comes before 12 although text order would
// say otherwise. Then stars outrank the stage and the stage outranks the level, which gives 12,
// 21, 20, 5.
TEST(CardData, ListsHeroesByPinsPowerStarsStageLevelAndNumber) {
    HeroStage stage;
    the<Session>().HASLOGIN = false;  // no hero has a fight power yet
    stage.block("cards", R"({"12_card": {}, "20_card": {}, "21_card": {}, "5_card": {}})");
    const CardData& store = the<CardData>();
    const auto order = [&](HeroPins pins = {}) { return idsOf(store.getAllUserCardsSort(pins), &CardModule::cid_); };
    EXPECT_THAT(order(), ElementsAre("5_card", "12_card", "20_card", "21_card"));

    stage.block("cards", R"({"12_card": {"star_system": {"star": 2}}, "21_card": {"stage_system": {"stage": 2}},
                             "20_card": {"lv_system": {"lv": 20}}})");
    EXPECT_THAT(order(), ElementsAre("12_card", "21_card", "20_card", "5_card"));
    // The first pin lifts 21_card over the hero with more stars; with both pins 20_card follows it
    // in second place.
    EXPECT_THAT(order({.first = true}), ElementsAre("21_card", "12_card", "20_card", "5_card"));
    EXPECT_THAT(order({true, true}), ElementsAre("21_card", "20_card", "12_card", "5_card"));
    EXPECT_THAT(idsOf(store.getAllUserCardsRebornSort(), &CardModule::cid_), ElementsAre("21_card", "20_card"))
        << "Sun Quan was recruited with his two stars";
    EXPECT_THAT(idsOf(store.getAllUserCardsKG(), &CardModule::cid_), ElementsAre("20_card"));

    // From here the heroes have fight powers, which count before stars: 12_card drops to third
    // place in spite of its two stars.
    the<CardData>().updateCardAttributes();
    EXPECT_THAT(order(), ElementsAre("20_card", "5_card", "12_card", "21_card"));
}

// The default hero can afford both upgrades exactly. Level 11 is enough for the stage but one
// short for the star, and level 10 is too low for both. One token, pill or gold piece too few
// removes both tips. Stage 15 and star 10 are the last ones, so each ends only its own tip.
TEST(HeroTips, StageAndStarNeedTheLevelTheTokensAndTheItems) {
    HeroStage stage;
    const Json cost{{"message", 10}, {"12_item", 2}, {"gold", 100}};
    const struct {
        int lv = 12, stage = 14, star = 9, tokens = 10, pills = 2, gold = 100;
        bool stageTip = false, starTip = false;
    } cases[] = {
        {.stageTip = true, .starTip = true},
        {.lv = 11, .stageTip = true},
        {.lv = 10},
        {.tokens = 9},
        {.pills = 1},
        {.gold = 99},
        {.stage = 15, .starTip = true},
        {.star = 10, .stageTip = true},
    };
    const CardData& store = the<CardData>();
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        stage.user().gold_ = c.gold;
        const Json hero{{"message", c.tokens},
                        {"lv_system", Json{{"lv", c.lv}}},
                        {"stage_system", {{"stage", c.stage}, {"need_card_lv", 11}, {"cost", cost}}},
                        {"star_system", {{"star", c.star}, {"need_card_lv", 12}, {"cost", cost}}}};
        stage.merge(Json{{"item", Json{{"12_item", c.pills}}}, {"cards", Json{{"5_card", hero}}}}.dump());
        EXPECT_EQ(store.checkRedTipStageById("5_card"), c.stageTip);
        EXPECT_EQ(store.checkRedTipStarById("5_card"), c.starTip);
        EXPECT_EQ(store.checkRedTip(), c.stageTip || c.starTip);
        // The green tip marks an item that a hero still lacks, so it shows with one pill and goes
        // away with the two that the cost asks for.
        EXPECT_EQ(store.getGreenTip("12_item"), c.pills < 2);
    }
    EXPECT_FALSE(store.checkRedTipStageById("12_card")) << "not owned";
    stage.closeAllFeatures();
    EXPECT_FALSE(store.checkRedTip());
    // The talent tip is a flag set from outside, and it counts even while the features are closed.
    the<CardData>().setRedTipTalentById("5_card", true);
    EXPECT_TRUE(store.checkRedTip());
}

TEST(HeroTips, ASkillNeedsFullPointsItsStageALevelToSpareAndGold) {
    HeroStage stage;
    // The three skills cost 100, 200 and 300, and open at the stages 4, 2 and 1.
    const struct {
        // By default only the third skill is open, and 300 gold just pays for it. Stage 2 opens
        // the second for 200. Stage 3 opens nothing new, so 100 gold buys nothing until stage 4
        // opens the first. A hero at level 1 has no level to spare, and 19 points are not yet the
        // full 20.
        int points = 20, lv = 2, stage = 1, gold = 300;
        bool tip = false;
    } cases[] = {
        {.points = 19},
        {.lv = 1},
        {.gold = 299},
        {.stage = 2, .gold = 200, .tip = true},
        {.stage = 3, .gold = 100},
        {.stage = 4, .gold = 100, .tip = true},
        {.tip = true},
    };
    for (const auto& c : cases) {
        stage.user().skill_point_ = c.points;
        stage.user().gold_ = c.gold;
        const Json hero{{"lv_system", Json{{"lv", c.lv}}}, {"stage_system", Json{{"stage", c.stage}}}};
        stage.block("cards", Json{{"5_card", hero}}.dump());
        EXPECT_EQ(the<CardData>().checkRedTipSkillById("5_card"), c.tip) << &c - cases;
    }
    // The last case ended with a tip, so the false below can come only from closing the features.
    stage.closeAllFeatures();
    EXPECT_FALSE(the<CardData>().checkRedTipSkillById("5_card"));
}

// The default case meets each need exactly, with level 25, 50 gold and one spare. A spare that was
// raised to level 2 is not used up.
TEST(HeroTips, RefiningAWeaponNeedsTheLevelGoldAndSpares) {
    HeroStage stage;
    const struct {
        int level = 25, gold = 50, refined = 1, spareLevel = 1;
        std::string wid = "2_weapon";
        bool tip = false;
    } cases[] = {{.tip = true},  {.level = 24},     {.gold = 49},
                 {.refined = 2}, {.spareLevel = 2}, {.refined = 0, .wid = "1_weapon"}};
    for (const auto& c : cases) {
        stage.user().lv_ = c.level;
        stage.user().gold_ = c.gold;
        const Json refine{{"lv", c.refined}, {"gold", 50}, {"cost", Json{{c.wid, 1}}}};
        // The hero wears this weapon, so it cannot pay for its own refining and only b is left as
        // a spare.
        const Json worn{{"wid", c.wid}, {"used_by", "5_card"}, {"refine_system", refine}};
        stage.block("weapon", "{}");
        stage.block("weapon", Json{{"a", worn}, {"b", {{"wid", c.wid}, {"lv", c.spareLevel}}}}.dump());
        EXPECT_EQ(the<CardData>().checkRedTipWeaponRefineById("5_card"), c.tip) << &c - cases;
    }
}

// Slot 1 is taken and slots 2, 5 and 6 are empty. The 5_armor can be worn from stage 4, the
// 7_armor from stage 5 and the 8_armor from office level 5, so a free piece gives no tip one step
// below its limit.
TEST(HeroTips, AnEmptyArmourSlotNeedsAFreePieceThatTheHeroMayWear) {
    HeroStage stage;
    const struct {
        std::vector<std::string> free;
        int stage = 1, office = 1;
        bool tip = false;
    } cases[] = {
        {{"1_armor"}},
        {.free = {"2_armor"}, .tip = true},  // the first slot is taken
        {{"7_armor"}, 4},
        {.free = {"7_armor"}, .stage = 5, .tip = true},
        {.free = {"5_armor", "7_armor"}, .stage = 4, .tip = true},
        {.free = {"8_armor"}, .office = 4},
        {.free = {"8_armor"}, .office = 5, .tip = true},
    };
    for (const auto& c : cases) {
        const Json hero{{"stage_system", Json{{"stage", c.stage}}},
                        {"office_system", Json{{"lv", c.office}}},
                        {"armor", {{"1", "mine"}, {"2", ""}, {"5", ""}, {"6", ""}}}};
        stage.block("cards", Json{{"5_card", hero}}.dump());
        // This piece would fit the empty slot 2, but another hero wears it. It is there in each
        // case, so counting worn pieces would raise a tip where none is expected.
        Json pieces{{"his", {{"armor_id", "2_armor"}, {"used_by", "12_card"}}}};
        for (const std::string& id : c.free) pieces = pieces.with(id, Json{{"armor_id", id}});
        stage.block("armor", pieces.dump());
        EXPECT_EQ(the<CardData>().getArmorRedTip("5_card"), c.tip) << &c - cases;
        EXPECT_EQ(the<CardData>().getArmorRedTip(), c.tip);
    }
}
