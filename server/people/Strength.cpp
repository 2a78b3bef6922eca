/*
 * Works out the fight power of an account's leader and of each hero in its army, and sorts the
 * heroes so that a sum of the strongest can be taken from the front.
 */
#include "server/people/Strength.h"

#include <algorithm>
#include <ranges>

#include "server/people/Fighters.h"

int64_t Strength::ofHeroes(size_t strongest) const {
    int64_t sum = 0;
    // The default SIZE_MAX doesn't fit the signed count that `take` works with, hence the smaller
    // of the two.
    for (const Hero& hero : heroes | std::views::take(std::min(strongest, heroes.size()))) sum += hero.power;
    return sum;
}

Strength Strength::of(const Account& account, const Content& content) {
    Fighters fighters(account, content);
    Strength strength{fighters.powerOf(std::string(Fighters::leader)), {}};
    for (const auto& [cid, hero] : account.state<Army>().heroes)
        strength.heroes.push_back({fighters.powerOf(cid), cid});
    // Heroes of equal power keep the army's order.
    std::ranges::stable_sort(strength.heroes, std::greater{}, &Hero::power);
    return strength;
}
