// The guild's money tree: each member shakes it a few times a day, and then gathers what has come down.

#include <algorithm>

#include "server/WorkedOut.h"
#include "server/families/guild/GuildLife.h"
#include "server/people/People.h"

namespace {

// Kept in the state of the guild. Level and exp last, while "today" is emptied by
// clearGroundOfMoneyTrees; a member has no entry until he first shakes or gathers.
struct MoneyTree {
    SAVED_AS("moneyTree")

    struct Day {
        int64_t shakes = 0, lucky = 0, last = 0, gold = 0;
        bool gathered = false;
        RECORD(shakes, lucky, last, gold, gathered)
    };

    int lv = 1;
    // Counted from the start of the present level, not in total: shake takes off the span of each
    // level it passes.
    int64_t exp = 0;
    std::map<std::string, Day, std::less<>> today;  // by member
    RECORD(lv, exp, today)
};

struct TreeRules {
    explicit TreeRules(const Json& hall) {
        const Json rules = hall.need("money_tree");
        fromJson(rules.need("exp_of_levels"), expOfLevels);
        fromJson(rules.need("prices"), prices);
        gold = rules.need("gold").needInt();
        bonusEachLv = rules.need("bonus_each_lv").needReal();
        lucky = rules.need("lucky").needReal();
    }

    std::vector<int64_t> expOfLevels, prices;
    int64_t gold;
    double bonusEachLv, lucky;
};

const TreeRules& rules(const Call& call) {
    return workedOut<TreeRules>(call.own("guild_hall"));
}

// The spans start with level 1 at index 0. The 0 past their end is what stops the tree from
// growing in shake, so a span of 0 in the middle of the rules would end its growth there.
int64_t expOfLevel(const Call& call, int lv) {
    const std::vector<int64_t>& spans = rules(call).expOfLevels;
    return size_t(lv) <= spans.size() ? spans[size_t(lv - 1)] : 0;  // 0 at the top
}

double bonusOf(const Call& call, const MoneyTree& tree) {
    return rules(call).bonusEachLv * (tree.lv - 1);
}

int64_t goldOf(const Call& call, const MoneyTree& tree) {
    // The small addition makes up for rounding before the fraction is cut off: 100 gold with a
    // bonus of 0.15 comes to slightly less than 115 in doubles and would be paid as 114.
    return int64_t(double(rules(call).gold) * (1 + bonusOf(call, tree)) + 1e-6);
}

// The next shake's price in diamonds; the first ones are free.
int64_t priceOf(const Call& call, const MoneyTree::Day& day) {
    const std::vector<int64_t>& prices = rules(call).prices;
    return size_t(day.shakes) < prices.size() ? prices[size_t(day.shakes)] : 0;
}

// The list of prices also sets how many shakes a day has: five prices, five shakes. Gathering ends
// the day's shaking, however many were left.
int64_t shakesLeft(const Call& call, const MoneyTree::Day& day) {
    return day.gathered ? 0 : std::max<int64_t>(std::ssize(rules(call).prices) - day.shakes, 0);
}

struct Shaken {
    int64_t gold;
    bool lucky;
};

Shaken shake(Call& call, Guild& guild, const std::string& uid, Random& dice) {
    MoneyTree& tree = guild.state<MoneyTree>();
    MoneyTree::Day& day = tree.today[uid];
    require(shakesLeft(call, day) > 0, "You can't shake it any more today.");
    // Only the sender pays; a made-up member shakes under somebody else's call, and that player
    // must not be charged. The price is read before the shake is counted, else it would be that of
    // the following one.
    if (uid == call.account.uid) call.pay("coin", priceOf(call, day));
    const bool lucky = dice.chance(rules(call).lucky);
    // Half as much again, or double when lucky: 100 becomes 150 or 200. Whole numbers cut off the
    // half, so 101 becomes 151. The tree's level from before this shake counts.
    const int64_t gold = goldOf(call, tree) * (lucky ? 4 : 3) / 2;
    ++day.shakes;
    day.lucky += lucky;
    day.last = call.now;
    day.gold += gold;
    // With spans of 10 and 20, a tree of level 1 at 9 exp reaches 10, loses them and stands at
    // level 2 with 0. At the top the exp goes on rising without a further level.
    for (++tree.exp; expOfLevel(call, tree.lv) > 0 && tree.exp >= expOfLevel(call, tree.lv); ++tree.lv)
        tree.exp -= expOfLevel(call, tree.lv);
    return {gold, lucky};
}

const MoneyTree& treeOf(Call& call) {
    return std::as_const(ownGuildForEvents(call)).state<MoneyTree>();
}

void tellTree(Call& call) {
    const MoneyTree& tree = treeOf(call);
    const auto known = tree.today.find(call.account.uid);
    // A blank day stands in for a member without an entry, so that merely looking at the tree adds
    // nothing to the saved state.
    const MoneyTree::Day day = known == tree.today.end() ? MoneyTree::Day{} : known->second;
    addToGuild(call, "tree_system",
               {{"lv", tree.lv},
                {"current_exp", tree.exp},
                {"next_exp", expOfLevel(call, tree.lv)},
                {"extra_add", bonusOf(call, tree)},
                {"will_get_gold", goldOf(call, tree)},
                {"has_got_gold", day.gold},
                {"tree_got", day.gathered},
                {"tree_times", shakesLeft(call, day)},
                {"cost_coin", priceOf(call, day)}});
}

// What has come down lies under the tree until it is gathered: the reply only names it.
void shakeIt(Call& call) {
    call.text("shake_type");
    const Shaken shaken = shake(call, ownGuildForEvents(call), call.account.uid, call.world.random);
    call.reply("award_show", Json::array({{{"gold", shaken.gold}}}));
    call.result({{"baoji", shaken.lucky}});
    tellTree(call);
}

void gather(Call& call) {
    MoneyTree::Day& day = ownGuildForEvents(call).state<MoneyTree>().today[call.account.uid];
    // Marks the day as gathered and tests the old mark in one step. That holds even with no gold
    // under the tree: the day is then closed without an award.
    require(!std::exchange(day.gathered, true), "You have gathered today's gold.");
    if (day.gold > 0) call.award({{"gold", day.gold}});
    tellTree(call);
}

void tellRanking(Call& call) {
    const MoneyTree& tree = treeOf(call);
    std::vector<std::pair<std::string, MoneyTree::Day>> days;
    for (const auto& [uid, day] : tree.today)
        if (day.shakes > 0 && !People::nameOf(call, uid).empty()) days.emplace_back(uid, day);
    std::ranges::stable_sort(days, std::greater(), [](const auto& one) { return one.second.gold; });
    std::vector<Json> rows;
    // Stays an empty object for a player who hasn't shaken today, since he gets no row.
    Json mine = Json::object();
    for (const auto& [uid, day] : days) {
        rows.push_back(
            {{"name", People::nameOf(call, uid)},
             {"today_tree_record", {{"shake_times", day.shakes}, {"baoji", day.lucky}, {"last_time", day.last}}}});
        if (uid == call.account.uid) mine = rows.back();
    }
    call.result({{"my", mine}, {"total", Json::array(rows)}});
}

void shakeAtWill(Call& call, const Doing& doing) {
    Random dice(doing.seed);
    if (Guild* guild = guildOf(call, doing.uid)) shake(call, *guild, doing.uid, dice);
}

}  // namespace

void clearGroundOfMoneyTrees(Call& call) {
    // Looks through a const view first and takes the changeable state only where there is
    // something to clear.
    for (auto& [guid, guild] : guildsOf(call))
        if (!std::as_const(guild).state<MoneyTree>().today.empty()) guild.state<MoneyTree>().today.clear();
}

void addMoneyTree(Routes& routes) {
    routes.on(Req::GuildMyGuildTree, tellTree);
    routes.on(Req::GuildShakeTree, shakeIt);
    routes.on(Req::GuildPickTreeGold, gather);
    routes.on(Req::GuildMoneyOrder, tellRanking);
    routes.guildHabit({.name = "guild_shake", .aDay = 2, .lowestLv = 15}, shakeAtWill);
}
