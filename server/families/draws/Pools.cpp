/*
 * Turns weighted pools into single prizes and hands them to the player. Drawing and listing share
 * one expansion of a lot's ids, so the two can't differ in what a lot holds. A series of draws
 * picks the pool anew for each number, awards the prize at once and then announces it if it is
 * rare enough; the extras follow after the last draw.
 */
#include "server/families/draws/Pools.h"

#include <algorithm>

#include "server/families/heroes/Army.h"

namespace {

std::vector<std::string> idsOf(const Content& content, const Json& lot) {
    std::vector<std::string> ids;
    for (const Json& entry : lot.need("of").items()) {
        const std::string id = entry.toText();
        if (!id.starts_with('@')) {
            ids.push_back(id);
            continue;
        }
        // Without a plus, find gives npos, which min turns into the length, so the list's name
        // runs to the end. In "@rare heroes+_patch" plus is 12, and the name is the 11 letters
        // after the "@".
        const size_t plus = std::min(id.find('+'), id.size());
        const std::string ending = plus < id.size() ? id.substr(plus + 1) : "";
        for (const Json& listed : content.own("draws")["lists"].need(id.substr(1, plus - 1)).items())
            ids.push_back(listed.toText() + ending);
    }
    return ids;
}

void announceRare(Call& call, const std::string& id) {
    constexpr int rarestHero = 13, rarestWeapon = 6;
    const Json hero = call.table("cardconfig")[id], weapon = call.table("weaponconfig")[id];
    if (hero["qualification"].toInt() < rarestHero && weapon["quality"].toInt() < rarestWeapon) return;
    call.announce({call.account.property.username + "|yellow", " has drawn ",
                   hero.orElse(weapon)["name"].toText() + "|yellow", "!"});
}

}  // namespace

// With weights 30 and 70, tickets 1 to 30 fall to the first lot and 31 to 100 to the second. A lot
// without ids passes its win on to the next that has some, as the ticket stays at or below zero.
StuffCount drawFrom(Call& call, const Json& pool) {
    int64_t total = 0;
    for (const Json& lot : pool.items()) total += lot["weight"].toInt(1);
    int64_t ticket = call.world.random.between(1, total);
    for (const Json& lot : pool.items())
        if ((ticket -= lot["weight"].toInt(1)) <= 0)
            if (const auto ids = idsOf(call.content(), lot); !ids.empty())
                return {call.world.random.pick(ids), lot["num"].toInt(1)};
    throw DataError("a pool is empty");
}

std::vector<std::string> candidatesOf(const Content& content, const Json& pool) {
    std::vector<std::string> all;
    for (const Json& lot : pool.items())
        for (const std::string& id : idsOf(content, lot))
            if (!std::ranges::count(all, id)) all.push_back(id);
    return all;
}

void drawTimes(Call& call, const Json& rules, int64_t count, int64_t before) {
    const int64_t sureEvery = rules["sure_every"].toInt();
    for (int64_t number = before + 1; number <= before + count; ++number) {
        const std::string first = number == 1 ? rules["first"].toText() : "";
        // With "sure_every" 10 and 8 draws before, ten draws are numbers 9 to 18, and number 10 is
        // sure. Zero turns this off and must not reach the modulo.
        const bool sure = !first.empty() || (sureEvery > 0 && number % sureEvery == 0);
        const StuffCount drawn = first.empty() || call.account.state<Army>().heroes.contains(first)
                                     ? drawFrom(call, rules[sure ? "sure" : "pool"])
                                     : StuffCount{first, 1};
        call.award({{drawn.id, drawn.num}});
        announceRare(call, drawn.id);
    }
    for (const StuffCount& extra : readAwardMap(rules["extra"])) {
        const Json given = Json::object().with(extra.id, extra.num * count);
        call.account.give(given, call.content());
        call.reply("extra_give", given);
    }
}
