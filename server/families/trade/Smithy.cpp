// Breaking up and resetting unworn gear. With "show", each only says what it would give back.

#include "rules/trade/Smithy.h"

#include "rules/heroes/GearGrowth.h"
#include "server/Routes.h"
#include "server/families/heroes/Army.h"
#include "server/families/trade/ExpItems.h"

namespace {

// Answers a reference into the set, so that callers can reset the piece in place. It is valid
// until the piece is erased.
Army::Gear& unworn(Army::GearSet& set, std::string_view uid) {
    const auto found = set.find(uid);
    require(found != set.end(), "You don't have that piece.");
    require(found->second.used_by.empty(), "A hero is wearing that.");
    return found->second;
}

// Adds up the steps from 1 to the present level: a piece at 3 returns the stones, spares and gold
// of steps 1, 2 and 3. Spares come back as pieces of the same kind. An unrefined piece adds
// nothing.
void addRefining(Amounts& back, const Call& call, const Army::Gear& piece, std::string_view stone, auto goldOf) {
    for (int level = 1; level <= piece.refinelv; ++level) {
        const Json step = call.own("heroes")["refining"][std::to_string(level)];
        back[call.own("heroes")[stone].toText()] += step["stones"].toInt();
        back[piece.kind] += step["spares"].toInt();
        back["gold"] += goldOf(std::to_string(level)).toInt();
    }
}

Amounts spentOnWeapon(const Call& call, const Army::Gear& weapon) {
    const Json quality = call.table("weaponconfig")[weapon.kind]["quality"];
    const GearGrowth::LevelPrices prices{call.table("weaponlvupcostgoldconfig"), int(quality.toInt())};
    Amounts back;
    // Level 1 is where a weapon starts and costs nothing, so one at level 4 returns the prices of
    // 2, 3 and 4.
    for (int level = 2; level <= weapon.lv; ++level) back["gold"] += prices.of(level).toInt();
    addRefining(back, call, weapon, "weapon_stone", [&](const std::string& level) {
        return call.table("weaponrefinelv")[level][quality.toText()]["gold"];
    });
    return back;
}

// Answers whether the action is to be done; then it has been paid for, and all of `back` given.
bool settle(Call& call, Amounts back, int64_t price) {
    // Steps without a cost leave zero entries behind. They must go first, or an untouched piece
    // wouldn't count as empty.
    std::erase_if(back, [](const auto& entry) { return entry.second == 0; });
    require(!back.empty(), "Nothing has been spent on that.");
    call.result(toJson(back));
    // The reply is already set, so a preview ends here with nothing paid, given or changed.
    if (call.fields["show"].toBool()) return false;
    call.pay("coin", price);
    call.account.give(toJson(back), call.content());
    call.deed("smithy");
    return true;
}

void decompose(Call& call) {
    require(call.fields["uwids"].size() == 1, "Dismantle one weapon at a time.");
    const std::string uwid = call.fields["uwids"][0].toText();
    Army::GearSet& weapons = call.account.state<Army>().weapons;
    const Army::Gear& weapon = unworn(weapons, uwid);
    require(!weapon.starter, "The weapon that a hero came with can't be dismantled.");
    Amounts back = spentOnWeapon(call, weapon);
    // These yields come on top of what was spent, so a weapon that was never improved can still be
    // dismantled if its row lists any.
    for (const auto& [id, count] : call.table("weaponconfig")[weapon.kind]["disintegrate"].members())
        back[id] += count.toInt();
    // `weapon` refers into the set and is gone after the erase, so this comes last.
    if (settle(call, back, 0)) weapons.erase(uwid);
}

void resetWeapon(Call& call) {
    Army::Gear& weapon = unworn(call.account.state<Army>().weapons, call.text("uwid"));
    const int quality = int(call.table("weaponconfig")[weapon.kind]["quality"].toInt());
    // Keeps only the kind and the starter mark; level and refining go back to their defaults.
    if (settle(call, spentOnWeapon(call, weapon), Smithy::weaponResetPrice(quality)))
        weapon = {.kind = weapon.kind, .starter = weapon.starter};
}

void resetTreasure(Call& call) {
    Army::Gear& treasure = unworn(call.account.state<Army>().treasures, call.text("utid"));
    const std::string quality = call.table("treasureconfig")[treasure.kind]["quality"].toText();
    Amounts back = expAsItems(call, treasure.exp, GearGrowth::treasureExpItems, "treasure_exp");
    // An assignment, so it must stay ahead of addRefining, which adds its gold to it. A treasure
    // with 1250 exp returns 1250 gold; with items worth 1000 and 100, it also returns one and two
    // of them, and 50 exp is lost.
    back["gold"] = treasure.exp;
    addRefining(back, call, treasure, "treasure_stone",
                [&](const std::string& level) { return call.table("treasurerefinelv")[level][quality]; });
    if (settle(call, back, Smithy::resetPrice)) treasure = {.kind = treasure.kind};
}

}  // namespace

void addSmithy(Routes& routes) {
    routes.on(Req::WeaponDisintegrate, decompose);
    routes.on(Req::WeaponInit, resetWeapon);
    routes.on(Req::WeaponTreasureInit, resetTreasure);
}
