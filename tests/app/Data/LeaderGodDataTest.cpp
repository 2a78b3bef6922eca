/*
 * Checks god weapons singly and in their store. The first two tests feed records to an
 * LGWeaponModule built from a table id and look at the texts, costs and power it derives. The
 * others send weapon lists through LeaderStage and read the bag, the equipped weapon and the red
 * dot from LeaderGodData. The store's answers depend on earlier messages, so the order of the
 * sends within a test matters.
 */
#include <gmock/gmock.h>

#include "app/Data/LeaderStage.h"

using namespace testing;

namespace {

Json weapon(std::string_view id, const Json& attribute = {{"hp_add", 1}}) {
    // `first_attr` is empty, so the attribute passed in is all that makes up the power.
    return {{"lgw_id", id}, {"first_attr", Json::object()}, {"second_attr", Json::array({attribute})}};
}

}  // namespace

TEST(GodWeapon, PreparesWhatItsScreensShow) {
    LeaderStage stage;
    LGWeaponModule edge("1_lgweapon");
    EXPECT_EQ(edge.name_, "Edge");
    edge.update(Json::parse(R"({
        "lv_system": {"lv": 5, "max_lv": 6, "cost": {"8_item": 30, "9_item": 2}, "stone_cost": {"10_item": 1}},
        "first_attr": {"attack_add": 500},
        "second_attr": [{"attack_add": 103}, {"attack_add": 8}, {"hp_add": 30}],
        "refine_system": [{"stage": 2, "cost": {"8_item": 9}, "this_stage_exp": 4, "this_stage_total": 50},
                          {"stage": 5, "cost": {}}]})"));
    // 30, 2 and 1 are the amounts of 8_item, 9_item and, from `stone_cost`, 10_item.
    EXPECT_EQ(std::tie(edge.name_, edge.isLvMax_, edge.ironnum_, edge.stonenum_, edge.girlstonenum_),
              std::tuple("Edge+5", false, 30, 2, 1));
    // 40 comes from the weapon's table row. Level 5 has an `xi` of 0.25, so 103 makes 25.75, and
    // 25 once the fraction is cut. The last four numbers come from the refine entry with the same
    // index.
    EXPECT_THAT(edge.second_attr_[0],
                FieldsAre("attack_add", 103, 40, "ATK:+103", EndsWith("gwAtkIcon.png"), 25.75, 25, 2, false, 9, 4, 50));
    // An empty refine cost marks the top stage.
    EXPECT_TRUE(edge.second_attr_[1].isLvMax);
    // The range is read from the suit 2 columns of the row 2_attack_add. HP has no row, hence 0~0,
    // and an attribute the weapon lacks gets question marks.
    EXPECT_THAT(edge.getOfferText("attack_add"), FieldsAre(2, "ATK bonuses: 2", "Gives 10~20"));
    EXPECT_THAT(edge.getOfferText("hp_add"), FieldsAre(1, "HP bonuses: 1", "Gives 0~0"));
    EXPECT_THAT(edge.getOfferText("defence_add"), FieldsAre(0, "???", "???"));
    EXPECT_TRUE(edge.update(Json::parse(R"({"lv_system": {"cost": {}}})")).isLvMax_);
}

TEST(GodWeapon, PowerRoundsUpButNotPastAWholeNumber) {
    LeaderStage stage;
    const auto powerWith = [](int hp) {
        return LGWeaponModule("1_lgweapon").update(weapon("", {{"hp_add", hp}})).mygodpower_;
    };
    // 10.01 is rounded up to 11. The loop then wants whole results left as they are, so a tiny
    // floating-point excess must not push them up by one.
    EXPECT_EQ(powerWith(1001), 11);  // 100.1 / 10
    for (int power = 1; power <= 30; ++power) EXPECT_EQ(powerWith(100 * power), power);
}

TEST(GodWeapon, TheBagLeavesOutTheEquippedAndTheDefaultOne) {
    LeaderStage stage;
    // Taken before the first message and read after each one, so the store has to update this same
    // object.
    const LeaderGodModule& owned = the<LeaderGodData>().getLeaderGInfo();
    const Json weapons{{"default", weapon("1_lgweapon")}, {"worn", weapon("2_lgweapon")},
                       {"edge", weapon("1_lgweapon")},    {"star", weapon("3_lgweapon")},
                       {"wave", weapon("2_lgweapon")},    {"wave2", weapon("2_lgweapon", {{"hp_add", 500}})},
                       {"unknown", weapon("9_lgweapon")}};
    stage.send({{"god_weapons", {{"god_weapons", weapons}, {"lgw_deck", "worn"}, {"default_lg", "default"}}}});

    const auto is = [](std::string id) { return Field(&LGWeaponModule::ulgwid_, id); };
    // Quality 5 goes before 3, and wave2 before wave for its power. The guide's order begins with
    // the lowest `need_lv`: 1, 20, then 40. The id missing from the table appears in neither.
    EXPECT_THAT(owned.getEqTeamWithOutDeck(), ElementsAre(is("wave2"), is("wave"), is("star"), is("edge")));
    EXPECT_THAT(owned.getEqTeamWithOutDeck(LeaderGodModule::Order::forGuide),
                ElementsAre(is("edge"), is("star"), is("wave2"), is("wave")));
    // The equipped one is counted along with the two in the bag.
    EXPECT_EQ(the<LeaderGodData>().getNumByLgid("2_lgweapon"), 3);
    EXPECT_TRUE(owned.isCanUnfix());

    // A new list without a word of the deck: the equipped one is the new record.
    stage.send({{"god_weapons", {{"god_weapons", {{"worn", weapon("2_lgweapon", {{"hp_add", 77}})}}}}}});
    EXPECT_EQ(owned.getAttributes().hp, 77);
    stage.merge(R"({"god_weapons": {"del_ulgwids": ["worn"]}})");
    EXPECT_EQ(owned.getAttributes(), Stats{});
}

TEST(GodWeapon, OneThatIsGainedAfterTheLoginRaisesTheDot) {
    LeaderStage stage;
    const auto dotWith = [&](int count) {
        Json weapons = Json::object();
        for (int i = 0; i < count; ++i) weapons = weapons.with(std::to_string(i), weapon("1_lgweapon"));
        stage.send({{"god_weapons", {{"god_weapons", weapons}}}});
        return the<LeaderGodData>().getRedTip();
    };
    EXPECT_FALSE(dotWith(1));
    // Before the login a longer list raises nothing. After it, a rise from 2 to 3 does, the same
    // count keeps the dot, and a fall to 2 clears it.
    EXPECT_FALSE(dotWith(2));
    the<Session>().HASLOGIN = true;
    EXPECT_FALSE(dotWith(2));
    EXPECT_TRUE(dotWith(3));
    EXPECT_TRUE(dotWith(3));
    EXPECT_FALSE(dotWith(2));
    // Going from 2 to 3 would raise the dot again, but this guide step holds it back.
    stage.property({{"next_guide_step", 31}});
    EXPECT_FALSE(dotWith(3));
}
