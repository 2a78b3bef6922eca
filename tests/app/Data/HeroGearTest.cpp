/*
 * Checks the rules for weapons, treasures and armour: their power, names and costs, the order of
 * their lists, and the tips that point to a better piece or a possible upgrade. Some tests build a
 * single module from a config id and update it; the others merge blocks into a HeroStage and query
 * the store. A weapon or treasure block replaces the whole set, so a test that wants to start over
 * sends a block without the old ids. The player's level and gold are shared state that several
 * tips and the weapon order depend on, and tests set them before or within the reply.
 */
#include <gmock/gmock.h>

#include "app/Data/Gear/ArmorData.h"
#include "app/Data/Gear/EquipData.h"
#include "app/Data/Gear/WeaponBabyData.h"
#include "app/Data/HeroStage.h"

using namespace testing;

TEST(Weapon, ItsPowerGrowsWithLevelAndRefining) {
    // The arguments are base power, level, refining and the refining rate. The sum is power x 40 /
    // 5050 x (1 + 2 + ... + level) x rate + 2.8 + level + refining, rounded to the nearest whole
    // number and never below 1. For 250 at level 10 that is 1.98 x 55 x 1.2 + 14.8 = 145.49.
    EXPECT_EQ(HeroRules::weaponPower(100, 1, 0, 1), 5);       // 0.79 + 2.8 + 1
    EXPECT_EQ(HeroRules::weaponPower(0, 1, 0, 1), 4);         // 2.8 + 1
    EXPECT_EQ(HeroRules::weaponPower(250, 10, 2, 1.2), 145);  // 130.69 + 2.8 + 10 + 2
    EXPECT_EQ(HeroRules::weaponPower(20, 100, 0, 1), 903);    // 800 + 2.8 + 100
    EXPECT_EQ(HeroRules::weaponPower(-1000, 1, 0, 1), 1);
}

TEST(Weapon, KnowsItsGoldItsNameAndItsWearers) {
    HeroStage stage;
    EquipModule blade("2_weapon");
    EXPECT_EQ(blade.mypower_ + blade.sellgold_, 0) << "before any record";
    blade.update(Json::parse(R"({"lv_system": {"lv": 2, "cost": {"gold": 400}}, "refine_system": {"lv": 1}})"));
    // The resale gold adds up column 2 of the cost rows for levels 1 and 2, which is 20 + 200, and
    // the 1000 of the first refining. The 400 is the server's own price for the next level, not a
    // table value.
    EXPECT_THAT(std::tie(blade.name_, blade.sellgold_, blade.uplvcostgold_),
                FieldsAre("Blade+1", 20 + 200 + 1000, 400));
    // The cost runs from the present refining to the one asked for: from 1 to 2 it is 5000, and a
    // target already passed costs 0. After the reset to 0 a target of 99 stops at the last row,
    // 1000 + 5000 = 6000.
    EXPECT_EQ(blade.getRefineCost(2), 5000);
    EXPECT_EQ(blade.getRefineCost(0), 0);
    EXPECT_EQ(blade.update({{"refinelv", 0}}).name_, "Blade") << "after a rebirth";
    EXPECT_EQ(blade.getRefineCost(99), 6000);

    const EquipModule sword("1_weapon");
    // The sword's column has no gold in the refining table, and the huge sum stands for a price
    // that cannot be paid.
    EXPECT_EQ(sword.getRefineCost(1), 999'999'999);
    EXPECT_THAT(std::tie(sword.disintegrateitem_, sword.disintegrateitemnum_), FieldsAre("12_item", 2));
    // Both heroes have right_weapon 1, which the sword takes by default as its row names no type.
    // 31_card has it too but stays out of the text.
    EXPECT_EQ(sword.display_, "Plain.\nSun Quan, Guan Ping can equip it.");
    EXPECT_EQ(EquipModule("4_weapon").display_, "Old.\nSun Quan alone can equip it.");
}

TEST(EquipData, ABlockIsTheWholeSet) {
    HeroStage stage;
    const EquipData& store = the<EquipData>();
    stage.block("weapon", R"({"a": {"wid": "1_weapon", "used_by": "5_card", "lv": 3}, "b": {"wid": "1_weapon"},
                              "c": {"wid": "99_weapon"}, "d": {"wid": "2_weapon"}})");
    // A reply without a weapon block leaves the set alone, whereas the empty block at the end of
    // this test clears it. The unknown 99_weapon is dropped on arrival.
    stage.merge("{}");
    EXPECT_THAT(store.getAllUserEquips(), ElementsAre(testing::Key("a"), testing::Key("b"), testing::Key("d")));
    EXPECT_EQ(store.getAllUserEquipsByUcid("5_card")->uwid_, "a");
    EXPECT_EQ(store.getNumByWid("1_weapon"), 2);

    stage.block("weapon", R"({"a": {"wid": "2_weapon", "used_by": ""}})");
    ASSERT_THAT(store.getAllUserEquips(), ElementsAre(testing::Key("a")));
    // The wid is fixed when a weapon is first seen, so a later record with another one does not
    // change its kind. The level the record leaves out stays 3, while the empty used_by does take
    // it off the hero.
    EXPECT_THAT(std::tie(store.getAllUserEquipsByUWid("a")->wid_, store.getAllUserEquipsByUWid("a")->lv_),
                FieldsAre("1_weapon", 3));
    EXPECT_EQ(store.getAllUserEquipsByUcid("5_card"), nullptr);
    stage.block("weapon", "{}");
    EXPECT_THAT(store.getAllUserEquipsOder(), IsEmpty());
}

TEST(EquipData, WornHumbleWeaponsGoToTheEndAfterLevelTwenty) {
    HeroStage stage;
    const auto orderAt = [&](int level) {
        stage.user().lv_ = level;
        stage.block("weapon", R"({"a": {"wid": "1_weapon"}, "b": {"wid": "1_weapon", "lv": 2}, "c": {"wid": "4_weapon"},
                                  "d": {"wid": "1_weapon", "used_by": "5_card"}, "e": {"wid": "3_weapon", "used_by": "12_card"},
                                  "f": {"wid": "2_weapon", "used_by": "20_card"}, "g": {"wid": "5_weapon"}})");
        return idsOf(the<EquipData>().getAllUserEquipsOder(), &EquipModule::uwid_);
    };
    // Worn weapons lead, from the higher grade down, and of the two free swords the one of level 2
    // comes before that of level 1. Past level 20 the worn f and d, below grade 3, move behind the
    // free ones, while the worn e of grade 3 stays first.
    EXPECT_THAT(orderAt(20), ElementsAre("e", "f", "d", "g", "c", "b", "a"));
    EXPECT_THAT(orderAt(21), ElementsAre("e", "g", "c", "b", "a", "f", "d"));
}

TEST(EquipData, TipsABetterFreeWeaponOfTheSameKind) {
    HeroStage stage;
    const EquipData& store = the<EquipData>();
    const struct {
        std::string free;
        bool forGuanPing, forSunQuan;
    } cases[] = {
        {R"({"wid": "3_weapon"})", true, true},            // a higher grade, though less power
        {R"({"wid": "1_weapon", "lv": 2})", true, false},  // the same grade: by power
        {R"({"wid": "1_weapon"})", false, false},
        {R"({"wid": "4_weapon"})", false, true},  // Sun Quan's own
        {R"({"wid": "3_weapon", "default": true})", false, false},
        {R"({"wid": "3_weapon", "used_by": "5_card"})", false, false},
        {R"({"wid": "2_weapon"})", false, false},  // another type
        {R"({"wid": "5_weapon"})", false, false},  // another kind
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.free);
        // Empties the set first because a known weapon keeps its wid: without this, c would stay
        // the kind it was in the case before.
        stage.block("weapon", "{}");
        stage.block("weapon", R"({"a": {"wid": "1_weapon", "used_by": "21_card"},
                                  "b": {"wid": "1_weapon", "used_by": "12_card", "lv": 3}, "c": )" +
                                  c.free + "}");
        EXPECT_EQ(store.getRedTip("21_card"), c.forGuanPing);
        EXPECT_EQ(store.getRedTip("12_card"), c.forSunQuan);
        // Compares the free weapons with b, the one Sun Quan wears, so the mark on c has to agree
        // with his tip and not with Guan Ping's.
        the<EquipData>().recordRedTip(*store.getAllUserEquipsByUWid("b"));
        EXPECT_EQ(store.getAllUserEquipsByUWid("c")->redtip_, c.forSunQuan);
    }
}

TEST(EquipData, TipsBeginnersToStrengthenByTheLevelAndGoldFromBeforeTheReply) {
    HeroStage stage;
    // The defaults are the one combination that tips, and each other case breaks a single
    // condition. The 300 gold is just the price in row 3, column 1, of raising the sword from
    // level 2 to 3.
    const struct {
        int level = 20, gold = 300, weaponLevel = 2, heroLevel = 10;
        bool tip = false;
    } cases[] = {{.level = 21}, {.level = 2}, {.gold = 299}, {.weaponLevel = 3}, {.heroLevel = 9}, {.tip = true}};
    for (const auto& c : cases) {
        stage.user().lv_ = c.level;
        stage.user().gold_ = c.gold;
        const Json weapon{{"wid", "1_weapon"}, {"used_by", "5_card"}, {"lv", c.weaponLevel}};
        // The property block in the same reply would fail both the level and the gold condition.
        // The last case still tips, so the tip is worked out from the user's values before that
        // block is merged.
        stage.merge(Json{{"weapon", Json{{"a", weapon}}}, {"property", {{"lv", 30}, {"gold", 0}}}}.dump());
        EXPECT_EQ(the<EquipData>().getRedStrenTip("5_card", c.heroLevel), c.tip) << &c - cases;
    }
    stage.closeAllFeatures();
    EXPECT_FALSE(the<EquipData>().getRedStrenTip("5_card", 10));
}

TEST(EquipData, RefiningUsesUpOnlyUntouchedFreeCopies) {
    HeroStage stage;
    stage.block("weapon",
                R"({"a": {"wid": "2_weapon"}, "b": {"wid": "2_weapon"}, "c": {"wid": "2_weapon", "default": true},
                              "d": {"wid": "2_weapon", "lv": 2}, "e": {"wid": "2_weapon", "refinelv": 1},
                              "f": {"wid": "2_weapon", "used_by": "5_card"}, "g": {"wid": "1_weapon"}})");
    const EquipData& store = the<EquipData>();
    // Counts b and c: a is the weapon being refined, d has a level, e is refined, f is worn and g
    // is another kind. Asking for more than these two gives no list at all, not a shorter one.
    EXPECT_EQ(store.getRefineNumById("2_weapon", "a"), 2);
    EXPECT_THAT(store.getRefineUwidById("2_weapon", "a", 2), Optional(UnorderedElementsAre("b", "c")));
    EXPECT_THAT(store.getRefineUwidById("2_weapon", "a", 1), Optional(SizeIs(1)));
    EXPECT_EQ(store.getRefineUwidById("2_weapon", "a", 3), std::nullopt);
    // This list follows another rule than the count above: levelled and refined copies are in it,
    // and the default one, c, is not.
    EXPECT_THAT(idsOf(store.getEquipRefineData(*store.getAllUserEquipsByUWid("a")), &EquipModule::uwid_),
                UnorderedElementsAre("b", "d", "e"));
}

TEST(Treasure, ItsMainBonusIsRoundedHalfUpAndItsSecondStays) {
    HeroStage stage;
    // At level 1 without refining the bonus is offer x 0.4: 33 gives 13.2 and 36.25 gives 14.5,
    // the half that goes up.
    EXPECT_EQ(WeaponBabyModule("3_treasure").getAddNumWithType(Stat::hp), 13);  // 13.2
    EXPECT_EQ(WeaponBabyModule("2_treasure").getAddNumWithType(Stat::hp), 15);  // 14.5
    EXPECT_EQ(WeaponBabyModule("2_treasure").getAddNumWithType(Stat::attack), 0);

    WeaponBabyModule book("1_treasure");
    // The module itself ignores an empty used_by; taking a treasure off is left to the store, as
    // the end of the WeaponBabyData tip test shows. Level 10 at refining 2 gives 10 x 25 x 0.4 x
    // 1.5 = 150, and the second bonus stays 6.
    book.update({{"used_by", "5_card"}}).update({{"used_by", ""}, {"lv", 10}, {"refinelv", 2}});
    EXPECT_THAT(std::tie(book.name_, book.used_by_, book.myoffernum_, book.myoffernum2_),
                FieldsAre("Book+2", "5_card", 150, 6));
    EXPECT_THAT(std::tie(book.offerWord_, book.offerpic_, book.offerpic2_),
                FieldsAre("ATK", EndsWith("treasureLabel10.png"), EndsWith("treasureLabel9.png")));
}

TEST(Treasure, ItsLevelFollowsItsExperienceUpToThePlayersAndTheTables) {
    HeroStage stage;
    WeaponBabyModule book("1_treasure");
    EXPECT_THAT(book.getLvExpPercent(99), FieldsAre(1, 99));
    EXPECT_THAT(book.getLvExpPercent(100), FieldsAre(2, 0));
    // Quality 3 needs 100 for level 2 and 500 for level 3, so 150 is 50 of 400, or 12.5 percent.
    // At the last row the bar stays at 100.
    EXPECT_THAT(book.getLvExpPercent(150), FieldsAre(2, 12.5));
    EXPECT_THAT(book.getLvExpPercent(5000), FieldsAre(4, 100));
    stage.user().lv_ = 3;
    EXPECT_EQ(book.update(Json::parse(R"({"lv_system": {"current_exp": 5000}})")).lv_, 3);
    stage.setTable("mainconfig", R"({"max_leader_lv": 2})");
    // 500 would reach level 3 by the table, but max_leader_lv is now 2, and a capped level shows a
    // full bar.
    EXPECT_THAT(book.getLvExpPercent(500), FieldsAre(2, 100));
}

TEST(WeaponBabyData, TipsAnyFreeTreasureToThoseWithoutAndABetterOneToOthers) {
    HeroStage stage;
    WeaponBabyData& store = the<WeaponBabyData>();
    stage.user().lv_ = 41;
    stage.block("cards", R"({"5_card": {}, "12_card": {}})");
    stage.block("treasure", R"({"a": {"tid": "1_treasure", "used_by": "5_card"}, "b": {"tid": "1_treasure"}})");
    EXPECT_FALSE(store.getRedTip("5_card", 5));
    // This hero wears nothing, so the plain book is enough, while 5_card already has an equal one.
    // The second argument has to be at least 5.
    EXPECT_TRUE(store.getRedTip("12_card", 5));
    EXPECT_FALSE(store.getRedTip("12_card", 4));

    stage.block("treasure", R"({"a": {"tid": "1_treasure", "used_by": "5_card"}, "c": {"tid": "2_treasure"},
                                "d": {"tid": "3_treasure"}})");
    // The horse has quality 4 against the worn book's 3, and the charm only 1, so c is marked and
    // d is not. With nullptr there is nothing worn to beat, and d is marked too.
    EXPECT_TRUE(store.getRedTip("5_card", 5));
    EXPECT_TRUE(store.getAllUserWeaponBabyByUWid("c")->redtip_);
    EXPECT_FALSE(store.getAllUserWeaponBabyByUWid("d")->redtip_);
    EXPECT_TRUE(store.recordRedTip(nullptr));
    EXPECT_TRUE(store.getAllUserWeaponBabyByUWid("d")->redtip_);

    stage.block("treasure", R"({"a": {"tid": "1_treasure", "used_by": ""}})");
    EXPECT_EQ(store.getAllUserWeaponBabyByUcid("5_card"), nullptr) << "taken off";
    EXPECT_EQ(store.getAllUserWeaponBabyByUWid("c"), nullptr);
}

TEST(WeaponBabyData, TipsRefiningWhenThereIsALevelLeftAndItsCostIsCovered) {
    HeroStage stage;
    stage.block("cards", R"({"5_card": {}})");
    // Again only the defaults tip. The cost takes one more 1_treasure, which has to be a free copy
    // at level 1, and refining 2 is the last row of the table. Unlike the weapon tip for
    // beginners, this one goes by the level and gold of the same reply.
    const struct {
        int level = 42, gold = 50, pills = 3, refined = 1, spareLevel = 1;
        bool tip = false;
    } cases[] = {{.tip = true}, {.level = 41}, {.gold = 49}, {.pills = 2}, {.spareLevel = 2}, {.refined = 2}};
    for (const auto& c : cases) {
        const Json refine{{"lv", c.refined}, {"gold", 50}, {"cost", {{"1_treasure", 1}, {"12_item", 3}}}};
        const Json worn{{"tid", "1_treasure"}, {"used_by", "5_card"}, {"refine_system", refine}};
        stage.merge(Json{{"treasure", {{"a", worn}, {"b", {{"tid", "1_treasure"}, {"lv", c.spareLevel}}}}},
                         {"item", Json{{"12_item", c.pills}}},
                         {"property", {{"lv", c.level}, {"gold", c.gold}}}}
                        .dump());
        EXPECT_EQ(the<WeaponBabyData>().getRedTip("5_card", 5), c.tip) << &c - cases;
    }
}

TEST(Armor, ListsItsBonusesInTheOrderOfTheStats) {
    HeroStage stage;
    ArmorModule helm("1_armor");
    const auto textsAt = [&](int level) {
        return idsOf(helm.update({{"lv_system", Json{{"lv", level}}}}).offerNow_, &ArmorBonus::text);
    };
    // The order is that of the stats, not of the table row. Luck is 0 and charm is no known stat,
    // so neither is listed, and the attack given as text counts as a number.
    EXPECT_THAT(textsAt(1), ElementsAre("ATK:+30", "HP:+120"));
    // Row 3 has neither attack nor hp. Both entries stay, with a text that names the row, and add
    // nothing to the sum.
    EXPECT_THAT(textsAt(3), ElementsAre("armor_bonus_config a lv3", "armor_bonus_config a lv3"));
    EXPECT_EQ(sumOf(helm.offerNow_), Stats{});
    EXPECT_THAT(idsOf(helm.suitData_, &ArmorBonus::text), ElementsAre("DEF:+10", "CRT:+2", "Dodge:+1"));
    EXPECT_THAT(ArmorModule("8_armor").suitData_, IsEmpty());
}

TEST(ArmorData, ListsWornPiecesFirstThenByStagePositionAndLevel) {
    HeroStage stage;
    stage.block("armor", R"({"a": {"armor_id": "5_armor"}, "b": {"armor_id": "2_armor"}, "c": {"armor_id": "7_armor"},
                             "d": {"armor_id": "2_armor", "lv_system": {"lv": 2}},
                             "e": {"armor_id": "8_armor", "used_by": "5_card"}})");
    stage.merge("{}");
    // Of the free pieces, c has the highest stage; d and b share position 2, where the higher
    // level goes first, and a follows at position 5. The worn e leads in spite of its stage 1.
    EXPECT_THAT(idsOf(the<ArmorData>().getAllUserArmorsOder(), &ArmorModule::uaid_),
                ElementsAre("e", "c", "d", "b", "a"));
}
