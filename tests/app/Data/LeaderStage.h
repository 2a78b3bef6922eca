/*
 * Sets up a player with a leader and a few table rows, for tests of equipment and god weapons. The
 * constructor installs the tables first and then sends the player's level and leader, so the
 * messages are read with the tables in place. Tests go on with `property` for the player's values
 * and `send` for other blocks, and read the outcome through `leader()`.
 */
#pragma once

#include "app/Data/Leader/LeaderData.h"
#include "app/Data/Leader/LeaderGodData.h"
#include "app/TestStage.h"

// A stage with tables that are small enough to work the leader's numbers out on paper.
class LeaderStage : public TestStage {
public:
    explicit LeaderStage(int level = 50, std::string_view leaderId = "1_leader") {
        setTable("leaderconfig", R"({
            "1_leader": {"name": "Lord", "hp": 9999, "hp_growth": 100, "attack_growth": 10, "defence_growth": 5,
                         "mdefence_growth": 4, "critical_hit": 20, "hit_right": 96, "hit_void": 15, "luck": 30,
                         "sex": 1, "ctype": 1, "range": 1, "left_weapon": 1, "move_speed": 190, "attack_speed": 2},
            "2_leader": {"name": "Lady"},
            "3_leader": {"leader_id": "3_leader", "name": "Fox", "hp_growth": 200, "sex": 2, "ctype": 2}})");
        // The first four form one suit of stage 5 in places 1 to 4. The old helm shares suit and
        // place with the helm but is of stage 4, which keeps it out of the suit's count. The hat
        // has no suit, and the hood and crown ask for a level 15 higher than the others.
        setTable("lweaponidconfig", R"({
            "helm":    {"name": "Helm", "suit": 1, "pos": 1, "stage": 5, "require_lv": 30},
            "mail":    {"name": "Mail", "suit": 1, "pos": 2, "stage": 5, "require_lv": 30},
            "gloves":  {"name": "Gloves", "suit": 1, "pos": 3, "stage": 5, "require_lv": 30},
            "belt":    {"name": "Belt", "suit": 1, "pos": 4, "stage": 5, "require_lv": 30},
            "oldHelm": {"name": "Old Helm", "suit": 1, "pos": 1, "stage": 4, "require_lv": 30},
            "hat":     {"pos": 1, "stage": 2, "require_lv": 30},
            "hood":    {"pos": 1, "stage": 4, "require_lv": 45},
            "crown":   {"pos": 1, "stage": 5, "require_lv": 45}})");
        // The first price depends on the piece's stage, the second is the same for the whole suit.
        setTable("suitconfig", R"({"1": {"choose_attr_gold": {"4": 400, "5": 500}, "exchange_attr_gold": 70}})");
        setTable("weaponstarattr", R"({"3": {"add": 130}})");
        setTable("decorationsoffer", R"({"10": {"1": {"attack_add": 30}, "2": {"mdefence_add": 7}},
                                         "11": {"1": {"attack_add": 34}}})");
        // The rows are neither in number order (1, 10, 20, 100) nor in text order (1, 10, 100,
        // 20), so a sorted result can't come from the table's own order.
        setTable("decorationscost", R"({
            "100": {"name": {"1": "Gold Ring"}, "lead_lv": {"1": 90}, "1_cost": {"1_item": 99}},
            "1":   {"name": {"1": "Tin Ring"}},
            "20":  {"name": {"1": "Jade Ring"}, "lead_lv": {"1": 25}, "1_cost": {"1_item": 9}},
            "10":  {"name": {"1": "Iron Ring"}, "lead_lv": {"1": 15, "2": 15}, "1_cost": {"1_item": 4, "gold": 50}}})");
        setTable("lgweaponconfig", R"({
            "1_lgweapon": {"name": "Edge", "quality": 3, "need_lv": 1, "suit": 2, "second_attr": {"attack_add": 40}},
            "2_lgweapon": {"name": "Wave", "quality": 5, "need_lv": 40},
            "3_lgweapon": {"name": "Star", "quality": 5, "need_lv": 20}})");
        // `xi` is a factor on a second attribute at that weapon level: 103 attack at level 5 makes
        // 25.75.
        setTable("lgwlvconfig", R"({"5": {"xi": 0.25}})");
        setTable("lgwrefineoffer", R"({"2_attack_add": {"min_suit_2": 10, "max_suit_2": 20}})");
        setTable("itemconfig", R"({"1_item": {}, "8_item": {}, "9_item": {}, "10_item": {},
                                   "1_gem": {"offer": {"attack_add": 12}},
                                   "2_gem": {"offer": {"hp_add": 150, "mdefence_add": 3}}})");
        property({{"leader", leaderId}, {"lv", level}});
        merge(R"({"item": {}})");
    }

    // A property block holds all of the player's values, so this keeps those that were sent before.
    void property(const Json& changes) {
        // The new values win over the old ones: after a start at level 29, sending `lv` 30 keeps
        // the leader's id and replaces the level.
        property_ = property_.with(changes);
        send({{"property", property_}});
    }
    // Turned into text first, so these blocks take the same way in as the raw strings that tests
    // pass to `merge`.
    void send(const Json& data) { merge(data.dump()); }

    // Asks the store at each call, so it can be used again after every message.
    static const LeaderModule& leader() { return the<LeaderData>().getLeaderInfo(); }

private:
    // Everything sent as `property` so far. A test that called `merge` with such a block directly
    // would bypass this record, and the next `property` would not repeat its values.
    Json property_;
};
