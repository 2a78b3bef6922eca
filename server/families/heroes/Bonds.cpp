/*
 * Works out the levels of the heroes' bonds and reports those that a request has changed. A bond
 * rests either on the stars of several heroes or on a piece that the hero wears, and its level is
 * derived from the army each time it is asked for. `tellingBonds` builds on this by comparing the
 * levels before and after a handler.
 */
#include "server/families/heroes/Bonds.h"

#include <algorithm>

namespace {

// Below 0, because 0 is already the level of a bond that is active but still weak.
constexpr int inactiveBond = -1;
constexpr int stepsToABondLevel = 3;  // stars of the heroes, or refine levels of the gear

// Refine levels, by wearer and kind.
using Worn = std::map<std::pair<std::string, std::string>, int>;

// The hero with the fewest stars sets the level: 7 of its own with a partner of 4 gives (4 - 1) /
// 3 = 1. One missing partner makes the bond inactive.
int heroBondLevel(const Army& army, int ownStars, const Json& partners) {
    int fewestStars = ownStars;
    for (const Json& id : partners.items()) {
        const auto partner = army.heroes.find(id.toText());
        if (partner == army.heroes.end()) return inactiveBond;
        fewestStars = std::min(fewestStars, partner->second.star);
    }
    return (fewestStars - 1) / stepsToABondLevel;
}

int gearBondLevel(const Worn& worn, const std::string& cid, const std::string& bondId, const Content& content) {
    const Json needed = content.table("weaponkarmaconfig")[bondId]["need_weapon"].orElse(
        content.table("treasurekarmaconfig")[bondId]["need_treasure"]);
    const auto piece = worn.find({cid, needed.toText()});
    // Refine levels start at 0 and stars at 1, hence no minus one here: refine level 5 gives 1.
    return piece == worn.end() ? inactiveBond : piece->second / stepsToABondLevel;
}

Worn wornIn(const Army& army, std::string_view onlyBy = {}) {
    Worn worn;
    for (const Army::GearSet* set : {&army.weapons, &army.treasures})
        for (const auto& [id, gear] : *set)
            if (onlyBy.empty() ? !gear.used_by.empty() : gear.used_by == onlyBy)
                worn[{gear.used_by, gear.kind}] = gear.refinelv;
    return worn;
}

// A bond that is not in `cardkarmaconfig` is taken for one of gear. `cid` must be a hero of the
// army.
std::vector<int> levelsOf(const Army& army, const Worn& worn, const std::string& cid, const Content& content) {
    std::vector<int> levels;
    for (const Json& id : content.table("cardconfig")[cid]["karma"].items()) {
        const Json bond = content.table("cardkarmaconfig")[id.toText()];
        levels.push_back(bond.exists() ? heroBondLevel(army, army.heroes.at(cid).star, bond["need_cards"])
                                       : gearBondLevel(worn, cid, id.toText(), content));
    }
    return levels;
}

// The keys are places in the hero's row. Both lists must be equally long, as they are when made
// from the same row.
Json changesOf(const std::vector<int>& before, const std::vector<int>& after) {
    std::vector<Json::Member> changes;
    for (size_t place = 0; place < before.size(); ++place)
        if (before[place] != after[place])
            changes.push_back({std::to_string(place), {{"org_lv", before[place]}, {"new_lv", after[place]}}});
    return Json::object(changes);
}

}  // namespace

std::map<std::string, std::vector<int>> bondLevelsOf(const Army& army, const Content& content) {
    const Worn worn = wornIn(army);
    std::map<std::string, std::vector<int>> levels;
    for (const auto& [cid, hero] : army.heroes) levels[cid] = levelsOf(army, worn, cid, content);
    return levels;
}

std::vector<int> bondLevelsOf(const Army& army, const std::string& cid, const Content& content) {
    return levelsOf(army, wornIn(army, cid), cid, content);
}

// Compares all heroes, since one hero's stars count in the bonds of others. A hero that the
// handler has added has no earlier levels and is left out.
Routes::Handler tellingBonds(Routes::Handler handler) {
    return [handler = std::move(handler)](Call& call) {
        const auto before = bondLevelsOf(call.account.state<Army>(), call.content());
        handler(call);
        std::vector<Json::Member> changed;
        for (const auto& [cid, levels] : bondLevelsOf(call.account.state<Army>(), call.content()))
            if (const auto old = before.find(cid); old != before.end() && old->second != levels)
                changed.push_back({cid, changesOf(old->second, levels)});
        if (!changed.empty()) call.reply("karma_lv_change", Json::object(changed));
    };
}
