/*
 * Picks whom a player may challenge, by choosing ranks and then turning them into uids through the
 * ladder. The path depends on the sender: the top three get their neighbours, someone with no win
 * yet gets weak players just above him, and others get one rank from each third of a stretch above
 * them. All three paths give the ranks in ascending order, which Visit::drawOffer relies on when
 * it replaces the last one.
 */
#include "server/families/battles/ArenaOffers.h"

#include <algorithm>

#include "server/Call.h"
#include "server/families/battles/ArenaTeams.h"
#include "server/people/People.h"

namespace {

constexpr int64_t offered = 3;

std::vector<int64_t> weakestAbove(Call& call, Arena arena, const ArenaLadders::Ladder& ladder, int64_t rank) {
    std::vector<std::pair<int64_t, int64_t>> byPower;
    // Looks at up to twelve ranks above the sender. At rank 8 the window is cut to 1 through 7.
    for (int64_t other = std::max<int64_t>(rank - 4 * offered, 1); other < rank; ++other) {
        if (const Account* account = People::find(call, ladder.uidAt(other)))
            byPower.push_back({Defence(*account, call.content(), arena).power(), other});
    }
    std::ranges::sort(byPower);
    // Keeps two more than are offered, so that the shuffle can vary the offer among the five
    // weakest.
    byPower.resize(std::min<size_t>(byPower.size(), offered + 2));
    call.world.random.shuffle(byPower);
    std::vector<int64_t> ranks;
    // The at() needs three candidates. drawRanks comes here from rank 4 down, so there are at
    // least three ranks above.
    for (size_t i = 0; i < offered; ++i) ranks.push_back(byPower.at(i).second);
    std::ranges::sort(ranks);
    return ranks;
}

// One from each third of the ranks within reach. Who has yet to win meets the weakest of those just above him.
std::vector<int64_t> drawRanks(Call& call, Arena arena, const ArenaLadders::Ladder& ladder, int64_t rank) {
    std::vector<int64_t> ranks;
    // Too few stand above for a full offer, so lower ranks fill it: rank 2 gets 1, 3 and 4. A
    // ladder of fewer than four gives a shorter list.
    if (rank <= offered) {
        for (int64_t other = 1; other <= std::min(offered + 1, std::ssize(ladder.uids)); ++other)
            if (other != rank) ranks.push_back(other);
        return ranks;
    }
    if (amountIn(ladder.wins, call.account.uid) == 0) return weakestAbove(call, arena, ladder, rank);
    // At least three, so that no third is empty. At rank 100 with a reach of 30 the thirds start
    // at 70, 80 and 90, and the sender's own rank stays outside.
    const int64_t reach = std::max(offered, rank * call.own("arenas").need("reach_percent").needInt() / 100);
    for (int64_t third = 0; third < offered; ++third)
        ranks.push_back(rank - reach +
                        call.world.random.between(reach * third / offered, reach * (third + 1) / offered - 1));
    return ranks;
}

}  // namespace

std::vector<std::string> drawOpponents(Call& call, Arena arena, const ArenaLadders::Ladder& ladder, int64_t rank) {
    std::vector<std::string> uids;
    for (const int64_t other : drawRanks(call, arena, ladder, rank)) uids.push_back(ladder.uidAt(other));
    return uids;
}
