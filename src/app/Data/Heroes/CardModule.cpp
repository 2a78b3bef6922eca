/*
 * Builds a hero from its table row and then lays the server's records over it. The constructor
 * reads the fixed part and creates the skills and bonds in table order; later records only fill in
 * levels for them. Each update passes its blocks to the take functions, then derives the stage
 * numbers and the shown name from the stage just stored. The costs and needed levels kept here are
 * what the red tips compare with the player's goods.
 */
#include "app/Data/Heroes/CardModule.h"

#include "app/Data/Dict/DICT.h"
#include "app/Data/Module/Fields.h"
#include "app/Data/Rules/HFunc.h"
#include "app/Language/Language.h"
#include "config.h"
#include "rules/heroes/HeroRules.h"

namespace {

// A part of the id tells which table holds the bond. An id that fits none gives an empty row,
// which bondOf turns into a bond without a name rather than dropping it, so that places in the
// list still match the places in "karma_status".
Json bondRow(std::string_view id) {
    const DICT& dict = the<DICT>();
    if (id.find("_card") != id.npos) return dict.serverCardKarmaCfg[id];
    if (id.find("_wep") != id.npos) return dict.serverWeaponKarmaCfg[id];
    return id.find("_treasure") != id.npos ? dict.serverTreasureKarmaCfg[id] : Json();
}

Bond bondOf(const Json& row) {
    return {.name = row["name"].toText(),
            .need_cards = taken<std::vector<std::string>>(row["need_cards"]),
            .need_weapon = row["need_weapon"].toText(),
            .need_treasure = row["need_treasure"].toText(),
            .attr_bonus = row["attr_bonus"]};
}

}  // namespace

CardModule::CardModule(std::string_view cid) : cid_(cid) {
    // needRow throws for an unknown id, so no hero exists without its table data.
    const Json row = needRow(the<DICT>().getBaseCardByCid(cid), "cardconfig", cid);
    readPerson(row);
    readFighting(row);
    readAbilities(row);
}

// The table writes an empty list as an empty text, so lists are taken only where they are lists.
void CardModule::readPerson(const Json& row) {
    configure(name_, row["name"]);
    // orname_ keeps the bare name. Each update builds newname_ from it afresh, so stage numbers do
    // not pile up at its end.
    newname_ = orname_ = name_;
    configure(card_desc_, row["card_desc"]);
    configure(card_desc2_, row["card_desc2"]);
    configure(belong_, row["belong"]);
    configure(sex_, row["sex"]);
    configure(profession_, row["profession"]);
    // The profession serves as the key here and so must be read first.
    configure(professionName_, the<DICT>().serverProfessionCfg[std::to_string(profession_)]["name"]);
    configure(qualification_, row["qualification"]);
    configure(init_star_, row["init_star"]);
    configure(card_lv_type_, row["card_lv_type"]);
    configure(card_patch_, row["card_patch"]);
    configure(patch_gold_, row["patch_gold"]);
    take(patch_getway_, row["patch_getway"]);
    configure(message_soul_, row["message_disintegrate"][BUYSERVER ? "4_item" : "soul"]);
}

void CardModule::readFighting(const Json& row) {
    // The main stats stand in columns that end in "_growth", the secondary ones under their plain
    // keys.
    for (const Stat stat : mainStats) configure(growth_[stat], row[std::string(keyOf(stat)) + "_growth"]);
    for (const Stat stat : secondaryStats) configure(secondary_[stat], row[keyOf(stat)]);
    row["star_offer"].eachMember([this](std::string_view star, const Json& offer) {
        // The star becomes a number so that makings() can compare it with the stars that the hero
        // has.
        Stats& gain = star_offer_[taken<int>(star)];
        configure(gain.critical_hit, offer["critical_hit"]);
        configure(gain.luck, offer["luck"]);
    });
    configure(ctype_, row["ctype"]);
    configure(super_skill_type_, row["super_skill_type"]);
    configure(left_weapon_, row["left_weapon"]);
    configure(right_weapon_, row["right_weapon"]);
    configure(default_weapon_, row["default_weapon"]);
    configure(range_, row["range"]);
    configure(move_speed_, row["move_speed"]);
    configure(attack_speed_, row["attack_speed"]);
    take(feature_, row["feature"]);
}

void CardModule::readAbilities(const Json& row) {
    skills_.reserve(row["skill"].size());
    for (const Json& id : row["skill"].items()) skills_.emplace_back(id.toText());
    for (const Json& id : row["karma"].items()) karmaCfg_.push_back(bondOf(bondRow(id.toText())));
    take(together_list_, row["together_list"]);
    for (size_t i = 0; i < talent_skill_.size(); ++i) {
        // The id is the number taken from the card id, an underscore and a letter: for 12, "12_a"
        // to "12_d". A talent that the row lacks leaves its place empty, so an index always means
        // the same letter.
        const std::string id = std::to_string(HFunc::checkCidInt(cid_)) + '_' + "abcd"[i];
        if (const Json talent = row["star_talent"][id]; talent.exists())
            talent_skill_[i] = {id, talent["name"].toText(), talent["desc"].toText()};
    }
}

CardModule& CardModule::update(const Json& record) {
    take(ucid_, record["ucid"]);
    takeGrowth(record);
    takePotential(record["understandin_system"]);
    takeSkills(record["skill_system"]);
    takeBonds(record["karma_status"]);
    take(use_weapon_stage_, record["weapon_system"]["use_weapon_stage"]);
    take(default_weapon_id_, record["weapon_system"]["default_weapon_id"]);
    // A record without an office block leaves the stored office alone; a block without a level
    // counts as level 1.
    if (const Json office = record["office_system"]; office.exists())
        office_system_ = {taken(office["lv"], 1), office["up_time"].toInt()};
    // Only the positions that the record names are replaced; the others keep their pieces.
    for (const auto& [pos, uaid] : record["armor"].members()) armor_[pos] = uaid.toText();

    // These follow from stage_, so they must come after takeGrowth, which may have changed it.
    stageAdd_ = HeroRules::stageAdd(stage_);
    stageNew_ = HeroRules::stageNew(stage_);
    newname_ = withPlus(orname_, stageAdd_);
    return *this;
}

void CardModule::takeGrowth(const Json& record) {
    const Json level = record["lv_system"];
    take(lv_, level["lv"]);
    take(exp_, level["exp"]);
    take(next_lv_gap_, level["next_lv_gap"]);
    take(now_lv_exp_, level["now_lv_exp"]);

    const Json stage = record["stage_system"];
    take(stage_, stage["stage"]);
    take(stageCostGoods_, stage["cost"]);
    take(need_card_lv_, stage["need_card_lv"]);

    const Json star = record["star_system"];
    take(star_, star["star"]);
    take(starCostGoods_, star["cost"]);
    take(need_card_lv_star_, star["need_card_lv"]);
}

void CardModule::takePotential(const Json& block) {
    take(attack_know_, block["attack_know"]);
    take(defence_know_, block["defence_know"]);
    take(hp_know_, block["hp_know"]);
    take(mdefence_know_, block["mdefence_know"]);
    take(understandin_, block["understandin"]);
    take(exchange_understandin_, block["exchange_understandin"]);
}

void CardModule::takeSkills(const Json& records) {
    for (const Json& record : records.items()) {
        // Skills are matched by id, not by place, and a record for a skill that the hero does not
        // have is passed over.
        const auto known = std::ranges::find(skills_, record["sk_id"].toText(), &SkillModule::skid_);
        if (known != skills_.end()) known->update(record);
    }
}

// Bonds beyond the end of the list keep their levels.
void CardModule::takeBonds(const Json& levels) {
    // The list grows but never shrinks, and new places start at -1, not active. With 2 levels
    // known and 4 sent, places 2 and 3 are added as -1 and then filled.
    karmaStatus_.resize(std::max(karmaStatus_.size(), levels.size()), -1);
    for (size_t place = 0; place < levels.size(); ++place) take(karmaStatus_[place], levels[place]);
}

std::string CardModule::stageDesc(int stage) {
    // Stage 1 is entry 0. For stage 0 the unsigned subtraction wraps round to a huge index, far
    // past the end of the table.
    return Language::getLanTable("CardModulePinJie")[size_t(stage) - 1].toText();
}

const SkillModule* CardModule::skill(int slot) const {
    // The pointer leads into this hero's own list, so it must not outlive the hero.
    return slot >= 1 && slot <= std::ssize(skills_) ? &skills_[size_t(slot - 1)] : nullptr;
}
