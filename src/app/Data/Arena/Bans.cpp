/*
 * Matches each banned enemy hero with an own one by rank of power. The constructor fills a map of
 * powers for each side, and `ban` erases one hero from both, so ranks are counted anew among those
 * who remain. An own hero without a positive power never enters the map and can't be taken.
 */
#include "app/Data/Arena/Bans.h"

#include <vector>

#include "app/Data/Rules/HFunc.h"

int64_t Bans::Side::power() const {
    int64_t sum = 0;
    for (const auto& [position, one] : powers) sum += one;
    return sum;
}

Bans::Bans(const Json& enemyRecords, const Deck& ownDeck, const Json& ownPowers) : own_{.deck = ownDeck} {
    for (int position = 1; position <= Deck::slots; ++position) {
        const std::string key = Deck::keyOf(position);
        if (const Json record = enemyRecords[key]; record["cid"].exists()) {
            enemy_.deck[position] = record["cid"].toText();
            enemy_.powers[position] = record["fightPower"].toInt();
        }
        if (ownPowers[key].toInt() > 0) own_.powers[position] = ownPowers[key].toInt();
    }
}

bool Bans::canComplete() const {
    // After 1 ban, both sides must still have 3 heroes to give.
    return int(std::min(enemy_.powers.size(), own_.powers.size())) >= needed - count_;
}

std::optional<int> Bans::ban(int enemyPosition) {
    if (complete() || !canComplete() || !enemy_.powers.contains(enemyPosition)) return {};

    // Heroes of equal power share their places, and chance says which is his.
    int64_t stronger = 0, equal = 0;
    for (const auto& [position, power] : enemy_.powers) {
        stronger += power > enemy_.powers[enemyPosition];
        equal += power == enemy_.powers[enemyPosition];
    }
    // With enemy powers 900, 700, 700 and 500, banning a 700 gives 1 stronger and 2 equal, so
    // place 1 or 2, counted from 0.
    const auto place = size_t(stronger + HFunc::random(0, equal - 1));

    std::vector<std::pair<int, int64_t>> order(own_.powers.begin(), own_.powers.end());
    std::ranges::stable_sort(order, std::greater{}, [](const auto& hero) { return hero.second; });
    // A smaller own side gives its weakest: place 4 among 3 heroes becomes index 2. `canComplete`
    // has made sure that the list isn't empty.
    const int ownPosition = order[std::min(place, order.size() - 1)].first;

    for (const auto& [side, position] : {std::pair(&enemy_, enemyPosition), std::pair(&own_, ownPosition)}) {
        side->deck[position].clear();
        side->powers.erase(position);
    }
    ++count_;
    return ownPosition;
}
