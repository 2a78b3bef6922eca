/*
 * Fills an area with guilds made up of its residents. A seed worked out of the area id drives the
 * draws, the residents who qualify are put into a loosely shuffled list, and that list is dealt
 * out from the front, one "made_up" row after the other, until rows or residents run out. The
 * order of dealing also decides the posts within a guild.
 */
#include "server/families/guild/MadeUpGuilds.h"

#include <algorithm>

#include "rules/Calendar.h"

namespace {

constexpr double mixing = 60;  // places by which one may stand beside his equals

Random diceOf(const std::string& areaId) {
    uint64_t seed = 7;
    for (const char letter : areaId) seed = seed * 1'000'003 + uint8_t(letter);
    return Random(seed);
}

// Those who belong to a guild, roughly from the strongest down.
std::vector<const Resident*> joiners(const std::vector<Resident>& residents, const Json& rules, Random& dice) {
    // The key is a resident's place among those taken so far plus a draw of up to sixty: at place
    // 0 with a draw of 50 he sorts behind one at place 10 with a draw of 5.
    std::vector<std::pair<double, const Resident*>> order;
    for (const Resident& resident : residents)
        if (resident.lv >= rules.need("lowest_lv").needInt() &&
            dice.between(1, rules.need("one_in_goes_without").needInt()) > 1)
            order.push_back({double(order.size()) + dice.real(0, mixing), &resident});
    std::ranges::sort(order);
    std::vector<const Resident*> joining;
    for (const auto& [place, resident] : order) joining.push_back(resident);
    return joining;
}

// Ranks 0 to 2 take posts 1 to 3. In a guild of 12 the limit is 3 + 12 / 4 = 6, so ranks 3 to 5
// become tigers; from 20 members on it stays at 8.
int postOf(size_t rank, size_t members) {
    if (rank < 3) return int(rank + 1);
    return rank < std::min<size_t>(3 + members / 4, 8) ? GuildPosts::tiger : GuildPosts::ordinary;
}

}  // namespace

void foundMadeUpGuilds(Call& call, GuildsOfArea& guilds) {
    const Json rules = call.own("guilds");
    const std::string& areaId = call.account.areaId;
    Random dice = diceOf(areaId);
    const std::vector<const Resident*> joining =
        joiners(call.world.inhabitants.of(areaId, call.content()), rules, dice);
    auto next = joining.begin();
    for (const Json& row : rules.need("made_up").items()) {
        // The last guild may get fewer than its row asks for. With nobody left, the break comes
        // before lastId is raised, so no empty guild is founded.
        const auto size = std::min<ptrdiff_t>(row.need("members").needInt(), joining.end() - next);
        if (size == 0) break;
        const std::string guid = std::to_string(++guilds.lastId);
        Guild& guild = guilds.of[guid];
        guild.guid = guid;
        guild.name = row.need("name").needText();
        guild.introduce = row["introduce"].toText();
        guild.notice = row["notice"].toText();
        guild.lv = int(row.need("lv").needInt());
        guild.exp = int64_t(dice.real(0, 0.9) * double(guildExpOfLevel(guild, call.content())));
        guild.admitsAll = row["open"].toBool();
        guild.leastStrength = row["strength"].toInt();
        for (size_t rank = 0; rank < size_t(size); ++rank, ++next) {
            const int64_t days = dice.between(3, 10 * guild.lv);
            guilds.addMember(guild, (*next)->uid,
                             {.post = postOf(rank, size_t(size)),
                              .since = call.now - days * Calendar::day,
                              .contribution = days * 50 * dice.between(1, 4)});
        }
    }
}
