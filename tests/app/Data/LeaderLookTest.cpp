/*
 * Checks which figure, picture and god weapon are shown for a leader who may wear a fashion or
 * have taken another form. Both tests are tables of inputs with the expected fallback where an id
 * is unknown. The rules are free functions that take the ids as arguments, and the stage supplies
 * the sprite and the tables.
 */
#include <gtest/gtest.h>

#include "app/Data/Rules/LeaderLook.h"
#include "app/TestStage.h"
#include "engine/draw/Sprite.h"

using namespace ComFunc;

TEST(LeaderLook, AFormWinsOverFashionAndLeader) {
    TestStage stage;
    Sprite& body = stage.add<Sprite>();
    const struct {
        std::string leader, fashion, form, shown, picture, figure;
    } cases[] = {
        {"1_leader", "", "", "1_leader", "1", "a01"},
        {"2_leader", "", "", "2_leader", "2", "a02"},
        {"2_leader", "a23", "", "2_leader", "2", "a23"},
        {"9_leader", "", "", "9_leader", "1", "a01"},
        {"1_leader", "", "3_leader", "3_leader", "3", "a05"},
        {"2_leader", "a23", "4_leader", "4_leader", "4", "a04"},
        {"2_leader", "a23", "7_leader", "7_leader", "2", "7_leader"},
    };
    // Fashion changes the figure but not the picture, and a form overrides it. The unknown form
    // 7_leader serves as its own figure, while the picture falls back to the leader's.
    for (const auto& [leader, fashion, form, shown, picture, figure] : cases) {
        EXPECT_EQ(getShowLeader(leader, form), shown);
        EXPECT_EQ(getLeaderArmId(leader, fashion, form), figure);
        updatePlayerBody(&body, leader, form);
        // Without a leader id the picture must stay: if this call drew form 3, the first row would
        // end with cPlayer3.png instead of cPlayer1.png.
        updatePlayerBody(&body, "", "3_leader");
        EXPECT_EQ(body.file(), "IMGUI/LogonRes/cPlayer" + picture + ".png");
    }
}

TEST(LeaderLook, EachFormHasItsOwnGodWeapons) {
    TestStage stage;
    // 4_leader reads shaper1 and 3_leader reads shaper2.
    stage.setTable("shaper1", R"({"1_lgweapon": {"lg_id_shaper": "41_lgweapon", "name": "Axe"}})");
    stage.setTable("shaper2", R"({"1_lgweapon": {"lg_id_shaper": "31_lgweapon", "name": "Staff"}})");
    EXPECT_EQ(getGodWeaponShowInfo("1_lgweapon", 3, "3_leader").value().name_, "Staff+3");
    // Level 0 adds no "+0" to the name.
    EXPECT_EQ(getGodWeaponShowInfo("1_lgweapon", 0, "4_leader").value().name_, "Axe");
    EXPECT_EQ(getGodWeaponShowId("1_lgweapon", "4_leader", Strict::yes), "41_lgweapon");

    for (const auto& [weapon, form] :
         {std::pair{"1_lgweapon", ""}, {"1_lgweapon", "7_leader"}, {"2_lgweapon", "3_leader"}}) {
        // No form, a form without a table and a weapon without a row all end alike: no info, and
        // the weapon's own id unless `Strict::yes` asks for an empty one.
        EXPECT_FALSE(getGodWeaponShowInfo(weapon, 1, form));
        EXPECT_EQ(getGodWeaponShowId(weapon, form), weapon);
        EXPECT_EQ(getGodWeaponShowId(weapon, form, Strict::yes), "");
    }
}
