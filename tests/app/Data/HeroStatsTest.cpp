/*
 * Checks the stats and the fighting power that the hero store computes from growth, gear, gems,
 * bonds and the account's other bonuses. Most expectations are worked out by hand on HeroStage's
 * small tables, and the last test repeats the sum for one hero of the server's full account with
 * the real ones. The stored attributes_ are refreshed when a reply has a cards block or answers a
 * request that changes every hero, whereas getAttributes() computes on the spot. So gear and
 * bonuses have to be merged before the hero's record if the stored stats are to include them.
 */
#include <gmock/gmock.h>

#include "app/Data/Dict/DICT.h"
#include "app/Data/Gear/ArmorData.h"
#include "app/Data/Gear/EquipData.h"
#include "app/Data/Gear/WeaponBabyData.h"
#include "app/Data/HeroStage.h"
#include "app/Data/Items/ItemData.h"
#include "app/Data/StarSigns/StarFaceData.h"
#include "app/Data/Temple/GachaData.h"
#include "app/Data/WorldMap/SLGData.h"
#include "server/Account.h"
#include "server/families/heroes/Army.h"

namespace {

using namespace testing;

// Growth is 10, 5, 100.25 and 4. Each stat grows to level x growth x F + its constant + level, where F is 0.3 x the
// level's factor + 0.3 x the stage's + 0.4 x the star's. At level 10, stage 3 and 3 stars, F = 0.6 + 0.6 + 0.6 = 1.8:
//     ATK 180 + 2.8 + 10 = 192.8    DEF 90 + 1.7 + 10 = 101.7    HP 1804.5 + 10 + 10 = 1824.5    RES 72 + 11.7 = 83.7
// For the power these count (182.45 + 964 + 1017 + 837) / 10 = 300.045, and each level of three skills counts 4.
constexpr char grown[] = R"({"5_card": {"cid": "5_card", "lv_system": {"lv": 10}, "stage_system": {"stage": 3},
                                         "star_system": {"star": 3}}})";

// One piece of stage 3 for each of the six positions. At level 2 a piece gives 3 ATK and 20 HP, so
// all six add 18 and 120.
constexpr char sixPieces[] = R"({"armor": {
    "a": {"armor_id": "1_armor", "lv_system": {"lv": 2}}, "b": {"armor_id": "2_armor", "lv_system": {"lv": 2}},
    "c": {"armor_id": "3_armor", "lv_system": {"lv": 2}}, "d": {"armor_id": "4_armor", "lv_system": {"lv": 2}},
    "e": {"armor_id": "5_armor", "lv_system": {"lv": 2}}, "f": {"armor_id": "6_armor", "lv_system": {"lv": 2}}}})";
constexpr char inTheSuit[] = R"({"armor": {"1": "a", "2": "b", "3": "c", "4": "d", "5": "e", "6": "f"}})";

// The 500s are there to be ignored: the weapon is of type 3 and takes the 15 alone, and the
// barracks' hero_add must not show up in the hero's stats.
constexpr char weaponAndBarracks[] = R"({
    "weapon": {"w": {"wid": "2_weapon", "used_by": "5_card", "lv": 10, "refinelv": 2}},
    "casern": {"weapon_add": {"1": 500, "3": 15}, "hero_add": {"attack_add": 500}}})";

// The expected stats are cut down to whole numbers, while the power is reckoned from the full
// values and cut only at the end. The two arrays follow the order in which the test below collects
// the fields.
struct Case {
    std::string name;
    std::string owned;   // blocks of an earlier reply
    std::string record;  // the hero's, on top of `grown`
    std::array<int64_t, 4> atkDefHpRes;
    int64_t power;
    std::array<double, 4> critHitDodgeLuck{9, 70, 60, 14};  // 5 + 1 + 3 and 8 + 2 + 4 with three stars
};

const Case cases[] = {
    // F = 1: 13.8, 7.7, 111.25, 6.7. (11.125 + 69 + 77 + 67) / 10 + 12 = 34.41; the floored stats would give 32.
    {"NewlyRecruited",
     "{}",
     R"({"lv_system": {"lv": 1}, "stage_system": {"stage": 1}, "star_system": {"star": 1}})",
     {13, 7, 111, 6},
     34,
     {5, 70, 60, 8}},
    // 300.045 + (3 + 4 + 5) x 4: neither the fourth skill nor a stranger's counts.
    {"Skills",
     "{}",
     R"({"skill_system": [{"sk_id": "5_c", "lv": 5}, {"sk_id": "5_a", "lv": 3}, {"sk_id": "5_b", "lv": 4},
                                          {"sk_id": "5_d", "lv": 9}, {"sk_id": "6_a", "lv": 9}]})",
     {192, 101, 1824, 83},
     348},
    // ATK x (1 + 0.03 + 0.03 + 0.1 + 0.05) = 233.288, DEF x 1.1 = 111.87, HP x 1.2 = 2189.4; the third gem is for
    // another crystal and the last bond is not active. (218.94 + 1166.44 + 1118.7 + 837) / 10 + 12 = 346.1
    {"GemsAndBonds",
     R"({"item": {}, "leader": {"decorations": {"1": {"lv": 1, "hole": ["1_gem", 0, "2_gem"]},
                                                "2": {"lv": 1, "hole": ["3_gem", "1_gem", -1]}}}})",
     R"({"karma_status": [1, 0, 0, -1]})",
     {233, 111, 2189, 83},
     346},
    // Shares don't multiply what is added: ATK 192.8 x 1.1 + 20 + 7 + 8 = 247.08, DEF + 3 = 104.7,
    // HP 2189.4 + 100 + 50 = 2339.4, RES + 1.5 = 85.2. (233.94 + 1235.4 + 1047 + 852) / 10 + 12 = 348.8
    {"PotentialAndStarFaces",
     R"({"star": {"star_attr": {"1": {"attack_add": 7, "hp_add": 50}, "2": {"attack_add": 8, "defence_add": 99}}}})",
     R"({"karma_status": [1],
         "understandin_system": {"attack_know": 10, "defence_know": 3, "hp_know": 5, "mdefence_know": 3}})",
     {247, 104, 2339, 85},
     348},
    // ATK + 5 x 3, HP + 5 x 20; a piece's luck doesn't count. (192.45 + 1039 + 1017 + 837) / 10 + 12 = 320.5
    {"FivePiecesOfArmour",
     sixPieces,
     R"({"armor": {"1": "a", "2": "b", "3": "c", "4": "d", "5": "e", "6": ""}})",
     {207, 101, 1924, 83},
     320},
    // ATK + 18, HP + 120, and the suit's 10 DEF, 2 CRT and 1 dodge. (194.45 + 1054 + 1117 + 837) / 10 + 12 = 332.2
    {"WholeSuit", sixPieces, inTheSuit, {210, 111, 1944, 83}, 332, {11, 70, 61, 14}},
    // 10 x 25 x 0.4 x 1.2 = 120 ATK, in the power only, and 6 to hit. 300.045 + 120 x 5 / 10 + 12 = 372.0
    {"Treasure",
     R"({"treasure": {"t": {"tid": "1_treasure", "used_by": "5_card", "lv": 10, "refinelv": 1}}})",
     "{}",
     {192, 101, 1824, 83},
     372,
     {9, 76, 60, 14}},
    // 250 x 40 / 5050 x 55 x 1.2 + 2.8 + 10 + 2 = 145.49, and 15 for the weapon's type. 300.045 + 160 x 5 / 10 + 12
    {"WeaponAndBarracks", weaponAndBarracks, "{}", {192, 101, 1824, 83}, 392},
    // As stage 15 and 10 stars: F = 0.9 + 1.2 + 1.2 = 3.3, x 29 = 95.7: 988.8, 509.2, 9632.925, 413.5.
    // (963.29 + 4944 + 5092 + 4135) / 10 + 12 = 1525.4
    {"BeyondTheCaps",
     "{}",
     R"({"lv_system": {"lv": 29}, "stage_system": {"stage": 16}, "star_system": {"star": 11}})",
     {988, 509, 9632, 413},
     1525,
     {19, 70, 60, 14}},
    // F = 0 + 0.3 + 0.4, x 30 = 21: 242.8, 136.7, 2145.25, 115.7. (214.525 + 1214 + 1367 + 1157) / 10 + 12 = 407.3
    {"BeyondTheLastBand",
     "{}",
     R"({"lv_system": {"lv": 30}, "stage_system": {"stage": 1}, "star_system": {"star": 1}})",
     {242, 136, 2145, 115},
     407,
     {5, 70, 60, 8}},
};

// A cards block is laid over what is there: fields the record leaves out keep their value, and so
// do heroes it doesn't name. Even an empty record is enough to have the stats computed again.
void mergeRecord(HeroStage& stage, std::string_view record) {
    stage.block("cards", R"({"5_card": )" + std::string(record) + "}");
}

using HeroStatsByHand = TestWithParam<Case>;

}  // namespace

TEST_P(HeroStatsByHand, AreWhatTheStoreComputes) {
    HeroStage stage;
    stage.block("cards", grown);
    stage.merge(GetParam().owned);
    // Has to come last. Merging gear or star faces alone does not refresh attributes_; the cards
    // block does, and by then the stores hold everything the case owns.
    mergeRecord(stage, GetParam().record);

    const HeroAttributes& hero = stage.hero().attributes_;
    EXPECT_EQ((std::array{hero.attack, hero.defence, hero.hp, hero.mdefence}), GetParam().atkDefHpRes);
    EXPECT_EQ((std::array{hero.critical_hit, hero.hit_right, hero.hit_void, hero.luck}), GetParam().critHitDodgeLuck);
    EXPECT_EQ(hero.fightPower, GetParam().power);
}

// The case name becomes part of the test name, so it has to be unique and made of letters, digits
// and underscores only.
INSTANTIATE_TEST_SUITE_P(, HeroStatsByHand, ValuesIn(cases), [](const auto& info) { return info.param.name; });

TEST(HeroStats, TheWeaponCountsOnlyWhenAskedFor) {
    HeroStage stage;
    stage.block("cards", grown);
    stage.merge(weaponAndBarracks);

    // The weapon's 145 and the barracks' 15 make 160, and its 9 to hit is kept apart from the
    // hero's own 70. Without the flag the power is 300.045 + 12, cut to 312, while the stored
    // attributes_ do count the weapon and reach 392.
    const HeroAttributes armed = stage.hero().getAttributes({}, WithWeapon::yes);
    EXPECT_THAT(std::tie(armed.wid, armed.eq_attack, armed.eq_hit_right), FieldsAre("2_weapon", 160, 9));
    const HeroAttributes bare = stage.hero().getAttributes();
    EXPECT_THAT(std::tie(bare.wid, bare.eq_attack, bare.eq_hit_right, bare.fightPower), FieldsAre("", 0, 0, 312));
}

TEST(HeroStats, APreviewGrowsTheMainStatsAndReportsTheHerosOwnLevelAndStar) {
    HeroStage stage;
    stage.block("cards", grown);
    // The same growth as in BeyondTheCaps, so the same power. The result mixes two sources: stage
    // is the previewed one, capped at 15, but lv, star and the star's critical hits stay those of
    // the hero as he is, 5 + 1 + 3 = 9.
    const HeroAttributes preview = stage.hero().getAttributes({.stage = 16, .star = 11, .level = 29});
    EXPECT_EQ(preview.fightPower, 1525);
    EXPECT_THAT(std::tie(preview.lv, preview.stage, preview.star, preview.critical_hit), FieldsAre(10, 15, 3, 9));
}

TEST(HeroStats, AShorterListOfBondsLeavesTheOthersAsTheyWere) {
    HeroStage stage;
    mergeRecord(stage, R"({"karma_status": [1, 0, 0, 0]})");
    mergeRecord(stage, R"({"karma_status": [-1]})");
    // The second record switches off only the first bond. The others keep status 0, which is a
    // valid key in attr_bonus and not "off": 1_wep still pays 0.05 ATK and 1_treasure 0.5 RES,
    // while "odd" has no table row and pays nothing.
    EXPECT_EQ(stage.hero().getFateAdd(), (Stats{{.attack = 0.05, .mdefence = 0.5}}));
}

TEST(HeroStats, AbsurdServerValuesDoNotOverflow) {
    HeroStage stage;
    // Two skill levels of 2e9 add up to 4e9, past the 2147483647 of a 32-bit int, and 9e18 x 20 HP
    // is past what 64 bits hold. A wrapped sum could turn negative, so the test asks only for the
    // sign.
    mergeRecord(stage, R"({"lv_system": {"lv": -1e18}, "understandin_system": {"hp_know": 9e18},
                           "skill_system": [{"sk_id": "5_a", "lv": 2e9}, {"sk_id": "5_b", "lv": 2e9}]})");
    EXPECT_GT(stage.hero().attributes_.hp, 0);
    EXPECT_GT(stage.hero().attributes_.fightPower, 0);
}

TEST(HeroStats, AreComputedFromTheLoginsEndOnAndAgainAfterRequestsThatChangeEveryHero) {
    HeroStage stage;
    the<Session>().HASLOGIN = false;
    stage.block("cards", grown);
    EXPECT_EQ(stage.hero().attributes_.fightPower, 0);

    the<Session>().HASLOGIN = true;
    stage.block("cards", R"({"12_card": {"cid": "12_card"}})");
    EXPECT_EQ(stage.hero().attributes_.attack, 192) << "any hero's record recomputes all";

    const auto withStars = [](int attack) {
        return R"({"cards": {"5_card": {}}, "star": {"star_attr": {"1": {"attack_add": )" + std::to_string(attack) +
               "}}}}";
    };
    // The 10 reaches the star store after the heroes of this reply were computed, so they still
    // show 192. With Req::StarCallFace the heroes are computed once more at the end, and 192.8 +
    // 20 gives 212.
    stage.merge(withStars(10));
    EXPECT_EQ(stage.hero().attributes_.attack, 192) << "heroes are merged before the star faces";
    stage.merge(withStars(20), Req::StarCallFace);
    EXPECT_EQ(stage.hero().attributes_.attack, 212);
}

TEST(HeroStats, ArmourIsLookedUpAsItIsNow) {
    HeroStage stage;
    stage.block("cards", grown);
    stage.merge(sixPieces);
    mergeRecord(stage, inTheSuit);
    const CardModule& hero = stage.hero();
    EXPECT_TRUE(hero.getMyArmorByUaidPos("e", 5));
    EXPECT_FALSE(hero.getMyArmorByUaidPos("e", 4));
    const ArmorModule higher("7_armor"), equal("5_armor");
    // The piece passed in is tried in its own position, here 5, in place of the worn one. A piece
    // of stage 4 breaks the suit of stage 3, and another of stage 3 keeps it.
    EXPECT_EQ(hero.checkArmorSuit(&higher), nullptr);
    EXPECT_NE(hero.checkArmorSuit(&equal), nullptr);

    // This block is the whole set of armour, so the five other pieces are gone although the hero's
    // record still names them. Unlike a weapon, piece e takes on the new kind, now of stage 4.
    stage.block("armor", R"({"e": {"armor_id": "7_armor", "lv_system": {"lv": 1}}})");
    EXPECT_EQ(hero.armorData(5)->stage_, 4);
    EXPECT_EQ(hero.armorData(1), nullptr);
    // Only e is left, and at level 1 it gives 30 ATK: 192.8 + 30 = 222.8. No cards block has come
    // since, so this has to ask getAttributes() and not the stored stats.
    EXPECT_EQ(hero.getAttributes().attack, 192 + 30);

    stage.block("armor", R"({"f": {"armor_id": "8_armor"}})");
    // Position 6 still holds f from the record before, so all six slots are filled with a piece of
    // the same stage. The table has a suit row for stage 1, but it is not used.
    mergeRecord(stage, R"({"armor": {"1": "f", "2": "f", "3": "f", "4": "f", "5": "f"}})");
    EXPECT_EQ(hero.checkArmorSuit(), nullptr) << "the first stage has no suit";
}

TEST(HeroStats, TheServersFullAccountFillsEveryStore) {
    // A plain TestStage, without HeroStage's small tables: the expected values below are read from
    // the same DICT the stores use, so they move with the tables.
    TestStage stage{account().full()};
    const Army army = stage.savedAccount().state<Army>();
    EXPECT_THAT(the<CardData>().getAllUserCards(), SizeIs(AllOf(army.heroes.size(), Gt(40u))));
    EXPECT_THAT(the<EquipData>().getAllUserEquips(), SizeIs(army.weapons.size()));
    EXPECT_THAT(the<WeaponBabyData>().getAllUserWeaponBaby(), SizeIs(army.treasures.size()));
    EXPECT_THAT(the<ArmorData>().getAllUserArmors(), SizeIs(army.armor.size()));
    EXPECT_THAT(stage.log(), Not(HasSubstr("warning")));

    // Guan Yu: level 80, stage 11, 7 stars, all his bonds, 30 points in ATK, armour of stage 4 at level 30.
    const DICT& dict = the<DICT>();
    const CardModule& hero = the<CardData>().getAllUserCards().at("13_card");
    // An ASSERT because each status is used below as the key of its bond's row, and the sums would
    // mean little with others.
    ASSERT_THAT(hero.karmaStatus_, ElementsAre(2, 1, 0, 1, 1)) << "his partners have at least 7, 4 and 1 stars";
    const Json factors = dict.serverCardStrengthFactorCfg;
    const double factor = 0.3 * factors["card_lv_xishu"]["80"].toReal() +
                          0.3 * factors["card_stage_xishu"]["11"].toReal() +
                          0.4 * factors["card_star_xishu"]["7"].toReal();
    const OfficeGifts office = Offices::giftsOf(hero.office_system_.lv);
    EXPECT_GT(office.share, 0);
    double share = 1 + office.share;
    for (size_t i = 0; i < hero.karmaCfg_.size(); ++i)
        share += hero.karmaCfg_[i].attr_bonus[std::to_string(hero.karmaStatus_[i])]["attack"].toReal();
    for (const GemHeroAdd& gem : the<ItemData>().getGemHeroAdd())
        if (gem.ctype == hero.super_skill_type_ && gem.attr == "attack") share += gem.num;
    // Flat bonuses are collected apart from the shares, because shares raise only the grown stat
    // and its constants: (grown + 82.8) x share + added, where 82.8 is 2.8 + level 80. The cast
    // then cuts the result as the store does.
    double added = office.attack + 30 * dict.serverMainCfg["understandin_attack"].toReal() +
                   the<StarFaceData>().getAttributes().attack +
                   dict.serverArmorSuitCfg["4"]["attr_bonus"]["attack"].toReal();
    for (const auto type : {"4_1", "4_2", "4_3", "4_4", "4_5", "4_6"})
        added += dict.serverArmorBonusCfg[type]["30"]["attack"].toReal();
    const double growth = dict.getBaseCardByCid("13_card")["attack_growth"].toReal();
    EXPECT_EQ(hero.attributes_.attack, int64_t((80 * growth * factor + 82.8) * share + added));

    const Json weapon = dict.getBaseEquipByEid(hero.attributes_.wid);
    EXPECT_EQ(weapon["related_hero"].toText(), "13_card");
    const double rate = dict.serverBaseWeaponRefineLv["4"]["quality_5"].toReal();
    const double barracks = the<GachaData>().getGachaInfo().weaponaddnum(3);
    EXPECT_GT(barracks, 0);
    // Level 80 gives 1 + 2 + ... + 80 = 3240, and 86.8 is 2.8 + 80 + refining 4. The weapon's own
    // power is rounded before the barracks' bonus for type 3 is added.
    EXPECT_EQ(hero.attributes_.eq_attack,
              std::round(weapon["power"].toReal() * 40 / 5050 * 3240 * rate + 86.8) + barracks);
    EXPECT_GT(hero.attributes_.baby.hp, 0) << "he rides Red Hare";
    EXPECT_NE(ArmorData::getNameByOfficeLv(hero.office_system_.lv), "");

    // Holds for each hero of the account: default_weapon_id_ has to lead to an owned weapon of the
    // kind default_weapon_ that is marked as the one he was born with. A null pointer fails the
    // match and does not crash the test.
    for (const auto& [cid, owned] : the<CardData>().getAllUserCards())
        EXPECT_THAT(
            the<EquipData>().getAllUserEquipsByUWid(owned.default_weapon_id_),
            Pointee(AllOf(Field(&EquipModule::wid_, owned.default_weapon_), Field(&EquipModule::bornequip_, true))))
            << cid;
}
