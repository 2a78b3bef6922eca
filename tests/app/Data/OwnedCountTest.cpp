/*
 * Checks that an id leads to the right store when its amount is looked up, and that a bag counts
 * as full at the right size. The first test compares two accounts, one with gifts and one without;
 * the second sends bags just below and at the limit.
 */
#include <gtest/gtest.h>

#include "app/Data/Rules/OwnedCount.h"
#include "app/Language/Language.h"
#include "app/TestStage.h"

TEST(OwnedCount, EachKindIsCountedInItsOwnStore) {
    const std::pair<std::string, int64_t> gifts[]{
        {"19_card", 1},    {"19_card_patch", 7}, {"19_card_message", 2}, {"7_item", 4},  {"1_gitem", 5},
        {"1_star", 6},     {"pvpToken", 9},      {"soul", 11},           {"statima", 3}, {"1_lgweapon", 2},
        {"1_treasure", 3}, {"111_equipment", 2}, {"12_weapon", 2},
    };
    std::map<std::string, int64_t> before;
    {
        // The amounts that the plain account already has are noted first, and subtracted later.
        // The inner block ends this stage before the next one is built, so that the two don't
        // overlap.
        TestStage stage{account()};
        for (const auto& [id, count] : gifts) before[id] = ComFunc::getNumById(id);
    }
    TestAccount player;
    for (const auto& [id, count] : gifts) player.given(id, count);
    TestStage stage{player};
    for (const auto& [id, count] : gifts) EXPECT_EQ(ComFunc::getNumById(id) - before[id], count) << id;
    // An id of no known kind or without an entry counts as 0 rather than failing.
    for (const char* id : {"", "1_armor", "999_item", "19_weapon_patch"}) EXPECT_EQ(ComFunc::getNumById(id), 0) << id;
}

TEST(OwnedCount, ABagIsFullAtTwoHundredBesideWhatIsHeld) {
    TestStage stage;
    const auto pieces = [](int count, const Json& record) {
        std::vector<Json::Member> all;
        for (int i = 0; i < count; ++i) all.push_back({"u" + std::to_string(i), record});
        return Json::object(all);
    };
    // One record more than `loose` is sent, since one piece is held: with 200 records in all a bag
    // still has room, with 201 it is full. The 199 round runs first, so no toast from a full bag
    // comes before its check.
    for (const int loose : {199, 200}) {
        stage.merge(Json{
            {"god_weapons", {{"god_weapons", pieces(loose + 1, {{"lgw_id", "1_lgweapon"}})}}},
            {"leader",
             {{"l_weapons", pieces(loose + 1, {{"lwid", "111_equipment"}})}, {"l_weapon_deck", Json::array({"u0"})}}}}
                        .dump());
        EXPECT_EQ(ComFunc::checkGodWeaponFull(GearBag::godWeapons), loose == 200);
        EXPECT_EQ(ComFunc::checkGodWeaponFull(GearBag::leaderEquipment), loose == 200);
        for (const char* key : {"ComFuncGodFull", "ComFuncHeroEqFull"})
            EXPECT_EQ(stage.toasted(Language::getLanText(key)), loose == 200);
    }
}
