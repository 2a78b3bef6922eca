// The leaderboards: who is strongest, who stands where in the arena, and those that other features add.

#include "server/families/social/Boards.h"

#include <algorithm>

#include "server/families/battles/Arenas.h"
#include "server/families/guild/Guilds.h"
#include "server/people/People.h"

namespace {

// In the order in which the client shows them. The gift records open the fourth.
constexpr std::string_view categories[] = {"pvp", "strength", "guilds", "popular", "who"};

// Answers with one entry for each category that has boards, such as "pvp" with "pvp_offline",
// "pvp_yesterday" and "pvp_week". Within a category the types keep the order in which they were
// added.
void listBoards(Call& call) {
    std::vector<Json> tops;
    for (const std::string_view category : categories) {
        std::vector<std::string> types;
        for (const Routes::Board& board : allRoutes().boards)
            if (board.category == category) types.push_back(board.type);
        if (!types.empty()) tops.push_back({{std::string(category), toJson(types)}});
    }
    call.reply("tops", Json::array(tops));
}

// The category isn't asked for and the first match is shown, so a type has to be unique among all
// boards.
void showBoard(Call& call) {
    const auto board = std::ranges::find(allRoutes().boards, call.text("top_type"), &Routes::Board::type);
    require(board != allRoutes().boards.end(), "There is no such ranking.");
    call.result(board->show(call));
}

// The order of the uids is the ranking and every value stays 0. Such a list must not go through
// `sortRanked`, which would put it in the order of the uids.
std::vector<Ranked> inOrder(const std::vector<std::string>& uids) {
    std::vector<Ranked> all;
    for (const std::string& uid : uids) all.push_back({uid});
    return all;
}

// ---- Strength ----

using Power = Ranked (*)(const Strength&);

// Works out the strength of everybody in the area anew for each request, then sorts by the one
// number that `powerOf` takes from it.
Json rankByPower(Call& call, Power powerOf) {
    std::vector<Ranked> all;
    for (const Resident& one : People::ofArea(call)) {
        Ranked ranked = powerOf(People::strengthOf(call, People::of(call, one)));
        // The power functions know only the strength and leave the uid empty. It is needed for
        // breaking ties and for finding the player again.
        ranked.uid = one.uid;
        all.push_back(std::move(ranked));
    }
    sortRanked(all);
    return Boards::page(call, all);
}

// Relies on the heroes being in order, the strongest first. Who has none stays on the board with
// 0.
Ranked strongestHero(const Strength& strength) {
    if (strength.heroes.empty()) return {};
    return {{}, strength.heroes.front().power, {{"max_strength_cid", strength.heroes.front().cid}}};
}

// ---- Guilds ----

// By level, then by what they have towards the next. Each is shown by its master.
Json rankGuilds(Call& call) {
    std::vector<const Guild*> guilds;
    for (const auto& [guid, guild] : guildsOf(call)) guilds.push_back(&guild);
    // Pairs compare the level first: level 5 with 10 experience stands before level 4 with 900.
    // Full equals keep the order in which they came.
    std::ranges::stable_sort(guilds, std::greater{},
                             [](const Guild* guild) { return std::pair(guild->lv, guild->exp); });
    std::vector<Json> rows;
    // Stays like this, with the rank -1, if the player is in none of the ranked guilds.
    Json mine = People::headOf(call, call.account);
    int64_t place = 0, mineAt = -1;
    for (const Guild* guild : guilds) {
        const Account* master = People::find(call, guild->holderOf(GuildPosts::master));
        // A guild whose master can't be found takes no place, so the next one moves up.
        if (!master) continue;
        const Json row = People::headOf(call, *master)
                             .with({{"guid", guild->guid},
                                    {"name", guild->name},
                                    {"leader_name", master->property.username},
                                    {"value", guild->lv}});
        ++place;
        // Looked for before the limit on rows applies, so a guild in place 73 is still told its
        // rank though only 50 are listed.
        if (guild->find(call.account.uid)) {
            mine = row;
            mineAt = place;
        }
        if (rows.size() < Boards::shown) rows.push_back(row);
    }
    return {{"top50", Json::array(rows)}, {"me", mine}, {"me_rank", mineAt}};
}

// ---- The single arena ----

struct KeptLadders {
    SAVED_AS("kept_ladders")
    std::vector<std::string> yesterday, week;  // as they stood at midnight, and as the week began
    RECORD(yesterday, week)
};

// Runs at midnight and copies the ladder, so that later fights don't change what is shown. If
// nobody has opened a ladder yet, nothing is kept.
void keepLadder(Call& call) {
    const auto& ladders = std::as_const(call.area()).state<ArenaLadders>().of;
    const auto ladder = ladders.find(ArenaTraits::of(Arena::single).word);
    if (ladder == ladders.end()) return;
    KeptLadders& kept = call.area().state<KeptLadders>();
    kept.yesterday = ladder->second.uids;
    // The week's copy is replaced when the second before midnight lay in another week. Day 4 of
    // 1970, a Monday, gives (4 + 3) / 7 = 1, and the day before gives 6 / 7 = 0. An empty copy is
    // filled on any day.
    if (kept.week.empty() || weekOf(call.now) != weekOf(call.now - 1)) kept.week = kept.yesterday;
}

// Nothing has been kept before the arena's first midnight.
template <std::vector<std::string> KeptLadders::*kept>
Json showKept(Call& call) {
    // The live ladder stands in for an empty copy.
    const std::vector<std::string>& uids = std::as_const(call.area()).state<KeptLadders>().*kept;
    return Boards::page(call, inOrder(uids.empty() ? ladderOf(call, Arena::single).uids : uids));
}

}  // namespace

void sortRanked(std::vector<Ranked>& all) {
    // The uids are compared as text, so "10" comes before "9". With the tie broken, the order is
    // the same at every request.
    std::ranges::sort(
        all, [](const Ranked& a, const Ranked& b) { return a.value != b.value ? a.value > b.value : a.uid < b.uid; });
}

Json Boards::page(Call& call, std::vector<Ranked> all) {
    // Done before places are counted, so those without a name leave no gaps. It also keeps them
    // away from `rowOf`, which uses what `find` answers without checking it.
    std::erase_if(all, [&](const Ranked& ranked) { return People::nameOf(call, ranked.uid).empty(); });
    const auto rowOf = [&](const Ranked& ranked) {
        return People::headOf(call, *People::find(call, ranked.uid)).with("value", ranked.value).with(ranked.more);
    };
    std::vector<Json> rows;
    for (const Ranked& ranked : all)
        if (rows.size() < shown) rows.push_back(rowOf(ranked));
    // Searched in the whole list, not only in the rows shown, so a player in place 73 gets his own
    // row and rank.
    const auto me = std::ranges::find(all, call.account.uid, &Ranked::uid);
    const bool isRanked = me != all.end();
    return {{"top50", Json::array(rows)},
            {"me", isRanked ? rowOf(*me) : People::headOf(call, call.account)},
            {"me_rank", isRanked ? me - all.begin() + 1 : -1}};
}

void addBoards(Routes& routes) {
    routes.on(Req::MainTotalTops, listBoards);
    routes.on(Req::MainSingleTop, showBoard);
    routes.areaDailyAt(0, keepLadder);
    // The helper holds `routes` by reference and is used only during this call; what it adds owns
    // its strings and function.
    const auto add = [&routes](std::string category, std::string type, std::function<Json(Call&)> show) {
        routes.boards.push_back({std::move(category), std::move(type), std::move(show)});
    };
    add("guilds", "guild", rankGuilds);
    add("pvp", "pvp_offline",
        [](Call& call) { return Boards::page(call, inOrder(ladderOf(call, Arena::single).uids)); });
    add("pvp", "pvp_yesterday", showKept<&KeptLadders::yesterday>);
    add("pvp", "pvp_week", showKept<&KeptLadders::week>);

    // `powerOf` is copied into the board, which outlives this function. Being a plain function
    // pointer, it accepts only lambdas that capture nothing.
    const auto addPower = [&add](std::string type, Power powerOf) {
        add("strength", std::move(type), [powerOf](Call& call) { return rankByPower(call, powerOf); });
    };
    addPower("total_strength", [](const Strength& strength) { return Ranked{{}, strength.ofBestTeam()}; });
    addPower("leader_strength", [](const Strength& strength) { return Ranked{{}, strength.leader}; });
    addPower("total_cards_strength", [](const Strength& strength) { return Ranked{{}, strength.ofHeroes()}; });
    addPower("max_card_strength", strongestHero);
}
