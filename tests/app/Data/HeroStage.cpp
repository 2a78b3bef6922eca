/*
 * Sets up the logged-in player and the small config tables that the tests of heroes and gear
 * reckon with. The constructor hands each table to the stage as JSON text, then marks the session
 * as logged in and gives the user a leader and level 50. After that a test changes the state only
 * by merging replies, for which block() wraps a single named part, or by writing to the user
 * record directly.
 */
#include "app/Data/HeroStage.h"

#include "engine/base/Format.h"

namespace {

// The expected values in the tests are worked out from these numbers, so a changed one has to be
// followed through there. Some rows are odd on purpose: numbers given as text, such as the growth
// "4", a skill with the base value "none", empty skills, and a bond called "odd" that no karma
// table has. The cardstrengthxishuconfig rows are the first value of a band: level 29 still uses
// row 20, factor 3. The text has trailing commas, which strict JSON forbids, so it depends on a
// lenient reader.
constexpr std::string_view tables = R"({
    "cardconfig": {
        "5_card": {
            "name": "Sun Ce", "right_weapon": 3, "super_skill_type": 1, "profession": 2, "qualification": 12,
            "attack_growth": 10, "defence_growth": 5, "hp_growth": 100.25, "mdefence_growth": "4",
            "critical_hit": 5, "hit_right": 70, "hit_void": 60, "luck": 8,
            "star_offer": {"2": {"critical_hit": 1, "luck": 2}, "3": {"critical_hit": 3, "luck": 4},
                           "10": {"critical_hit": 10}},
            "skill": ["5_a", "5_b", "5_c", "5_d"], "karma": ["1_card", "odd", "1_wep", "1_treasure"],
            "star_talent": {"5_b": {"name": "Valour"}}, "message_disintegrate": {"soul": 50, "4_item": 7},
        },
        "12_card": {"name": "Sun Quan", "right_weapon": 1, "init_star": 2, "qualification": 11, "karma": ""},
        "20_card": {"name": "Xiao Qiao", "right_weapon": 6, "qualification": 13},
        "21_card": {"name": "Guan Ping", "right_weapon": 1, "qualification": 10},
        "31_card": {"name": "Zhang Tian Ao", "right_weapon": 1},
    },
    "professionconfig": {"2": {"name": "Guardian"}},
    "skillconfig": {
        "5_a": {"desc1": "100% sure.", "desc2": "%d%%", "desc3": "Rank %d", "baseValue": 0.29, "grow": 0.125},
        "5_b": {"desc2": "%s%%", "baseValue": "none", "grow": "0.005"}, "5_c": {}, "5_d": {},
    },
    "cardstrengthxishuconfig": {
        "card_lv_xishu": {"1": 1, "10": 2, "20": 3},
        "card_stage_xishu": {"1": 1, "3": 2, "15": 4},
        "card_star_xishu": {"1": 1, "3": 1.5, "10": 3},
    },
    "cardkarmaconfig": {"1_card": {"name": "Brothers", "attr_bonus": {"1": {"attack": 0.1, "hp": 0.2}}}},
    "weaponkarmaconfig": {"1_wep": {"name": "Spear", "attr_bonus": {"0": {"attack": 0.05}}}},
    "treasurekarmaconfig": {"1_treasure": {"name": "Book", "attr_bonus": {"0": {"mdefence": 0.5}}}},
    "cardlvgoldconfig": {"1": {"1": 100, "2": 200, "3": 300}},
    "mainconfig": {
        "understandin_attack": 2, "understandin_defence": 1, "understandin_hp": 20, "understandin_mdefence": 0.5,
        "max_leader_lv": 50, "weapon_gacha_open": 25, "armor_printed_stage": 5,
    },
    "itemconfig": {
        "12_item": {"name": "Pill"},
        "1_gem": {"gem_card_offer": {"ctype": 1, "attr": "attack", "num": 0.03}},
        "2_gem": {"gem_card_offer": {"ctype": 1, "attr": "defence", "num": 0.1}},
        "3_gem": {"gem_card_offer": {"ctype": 2, "attr": "hp", "num": 0.5}},
    },

    "weaponconfig": {
        "1_weapon": {"name": "Sword", "desc": "Plain.", "power": 100, "disintegrate": {"12_item": 2}},
        "2_weapon": {"name": "Blade", "power": 250, "quality": 2, "pinji": 2, "hit_right": 9, "left_weapon": 3},
        "3_weapon": {"name": "Fine", "power": 0, "quality": 3, "pinji": 3},
        "4_weapon": {"name": "Heirloom", "desc": "Old.", "quality": 3, "pinji": 9, "related_hero": "12_card"},
        "5_weapon": {"name": "Odd", "right_weapon": 4, "pinji": 9},
    },
    "weaponlvupcostgoldconfig": {"1": {"1": 10, "2": 20}, "2": {"1": 100, "2": 200}, "3": {"1": 300, "2": 400}},
    "weaponrefinelv": {"1": {"2": {"gold": 1000}}, "2": {"2": {"gold": 5000}, "quality_2": 1.2}},

    "treasureconfig": {
        "1_treasure": {"name": "Book", "quality": 3, "offer": {"attack": 25}, "second_attr": {"hit_right": 6}},
        "2_treasure": {"name": "Horse", "quality": 4, "offer": {"hp": 36.25}},
        "3_treasure": {"name": "Charm", "quality": 1, "offer": {"hp": 33}},
    },
    "treasurerefinelv": {"1": {"quality_3": 1.2}, "2": {"quality_3": 1.5}},
    "treasureexplv": {"1": {"3": 0}, "2": {"3": 100}, "3": {"3": 500}, "4": {"3": 900}},

    "armorconfig": {
        "1_armor": {"stage": 3, "pos": 1, "bonus_type": "a"}, "2_armor": {"stage": 3, "pos": 2, "bonus_type": "a"},
        "3_armor": {"stage": 3, "pos": 3, "bonus_type": "a"}, "4_armor": {"stage": 3, "pos": 4, "bonus_type": "a"},
        "5_armor": {"stage": 3, "pos": 5, "bonus_type": "a"}, "6_armor": {"stage": 3, "pos": 6, "bonus_type": "a"},
        "7_armor": {"stage": 4, "pos": 5, "bonus_type": "a"}, "8_armor": {"stage": 1, "pos": 6, "bonus_type": "a"},
    },
    "armorbonusconfig": {"a": {
        "1": {"hp": 120, "luck": 0, "attack": "30", "charm": 5}, "2": {"attack": 3, "hp": 20, "luck": 9},
        "3": {"defence": 40},
    }},
    "armorsuitconfig": {
        "1": {"attr_bonus": {"hp": 1}}, "3": {"attr_bonus": {"hit_void": 1, "critical_hit": 2, "defence": 10}},
    },
})";

}  // namespace

HeroStage::HeroStage() {
    for (const auto& [name, table] : Json::read(tables, "the tables")->members()) setTable(name, table.dump());
    // While this is false, merged heroes get no computed stats and their power stays 0; one test
    // switches it off to show that.
    the<Session>().HASLOGIN = true;
    user().leader_id_ = "1_leader";
    // High enough for the level conditions of the gear tips, such as the 42 for refining a
    // treasure, and equal to max_leader_lv above.
    user().lv_ = 50;
}

// Both parts go in as they stand, so json has to be one complete value. Each call is a reply of
// its own; a test that needs two blocks in the same reply, as when their merge order matters,
// calls merge() itself.
void HeroStage::block(std::string_view name, std::string_view json) {
    merge(formatText(R"({"%s": %s})", name, json));
}
