/*
 * Changes a player's heroes and gear in step with each other and with the tables. A new hero
 * brings a weapon of its own, so `recruit` goes through `addGear`, and the counter `lastGearId`
 * ties the two together. Who wears a piece is written on the piece alone, which is why taking one
 * off changes nothing in the hero.
 */
#include "server/families/heroes/Army.h"

#include <algorithm>

#include "rules/Levels.h"
#include "rules/StuffId.h"
#include "rules/heroes/GearGrowth.h"
#include "server/Content.h"

namespace {

struct Sort {
    std::string_view typeWord, table;
    Army::GearSet Army::*set;
};

constexpr Sort sorts[] = {
    {"weapon", "weaponconfig", &Army::weapons},
    {"treasure", "treasureconfig", &Army::treasures},
    {"armor", "armorconfig", &Army::armor},
};

const Sort* sortOf(std::string_view stuffId) {
    const Sort* sort = std::ranges::find(sorts, StuffId::typeWordOf(stuffId), &Sort::typeWord);
    return sort == std::end(sorts) ? nullptr : sort;
}

}  // namespace

bool Army::recruit(const std::string& cid, const Content& content) {
    if (heroes.contains(cid)) return false;
    const Json row = content.table("cardconfig").need(cid);
    // The weapon comes first: an unknown one throws before the hero is added, and `lastGearId`
    // then still holds its id for `starterWeapon`.
    addGear({.kind = row["default_weapon"].toText(), .used_by = cid, .starter = true}, content);
    heroes[cid] = {.star = int(row["init_star"].toInt(1)),
                   .skills = std::vector(row["skill"].size(), 1),
                   .starterWeapon = std::to_string(lastGearId)};
    return true;
}

Army::Gear& Army::addGear(const Gear& gear, const Content& content) {
    const Sort* sort = sortOf(gear.kind);
    if (!sort || !content.table(sort->table)[gear.kind].exists())
        throw DataError("the tables have no gear \"" + gear.kind + '"');
    // One counter serves all three sets, so an id names one piece across them.
    return (this->*sort->set)[std::to_string(++lastGearId)] = gear;
}

int Army::gainExp(const std::string& cid, int64_t amount, int topLevel, const Content& content) {
    const std::string type = content.table("cardconfig")[cid]["card_lv_type"].toText();
    const LevelCurve curve(content.table("cardlvtypeconfig")[type], "exp");
    Hero& hero = heroes.at(cid);
    const int64_t most = topLevel < curve.top() ? curve.expOf(topLevel + 1) - 1 : curve.expOf(curve.top());
    // If level 11 starts at 1000 and `topLevel` is 10, 950 with 100 more stops at 999. The outer
    // max keeps what a hero already has above that.
    hero.exp = std::max(hero.exp, std::min(hero.exp + amount, most));
    const int before = std::exchange(hero.lv, std::max(hero.lv, curve.levelAt(hero.exp, topLevel)));
    return hero.lv - before;
}

void Army::takeOffHiddenTreasures() {
    for (auto& [utid, treasure] : treasures)
        if (const auto wearer = heroes.find(treasure.used_by);
            wearer != heroes.end() && wearer->second.stage < GearGrowth::treasureHeroStage)
            treasure.used_by.clear();
}
