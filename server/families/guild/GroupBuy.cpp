// The guild's group buy: whoever tops up while it runs gets a share of it back at its end, the greater the more all
// members have topped up together, and awards by their number.

#include <algorithm>

#include "server/Events.h"
#include "server/families/guild/GuildLife.h"
#include "server/families/trade/TopUp.h"
#include "server/people/People.h"

namespace {

constexpr char event[] = "guild_groupon";

// What the made-up members have topped up.
struct GroupBuy {
    // The amounts belong to one window only. chargedBy ignores them when the number differs, and
    // topUpAtWill starts afresh.
    SAVED_AS("groupBuy")
    int64_t window = -1;  // of the event, by its number
    Amounts charged;
    RECORD(window, charged)
};

struct GroupBuyClaims {
    SAVED_AS("groupBuyClaims")
    int64_t window = -1;
    // The award_id of each award claimed in that window.
    std::set<std::string> got;
    RECORD(window, got)
};

Json rules(const Call& call) {
    return call.own("guild_hall").need("group_buy");
}

// Takes a moment instead of call.now because the payout asks about the second before the end.
std::optional<Events::Window> windowAt(const Call& call, int64_t moment) {
    const auto window = Events::windowOf(call.content(), event, call.account, moment);
    return window && window->runsAt(moment) ? window : std::nullopt;
}

Events::Window runningWindow(const Call& call) {
    const auto window = windowAt(call, call.now);
    require(window.has_value(), "The group buy is over.");
    return *window;
}

// By all who have joined. What somebody tops up counts for the guild that he is in when it is asked for.
Amounts chargedBy(const Call& call, const Guild& guild, const Events::Window& window) {
    // At least 1, so that a member who has topped up nothing is never counted. The callers take an
    // entry in the result as proof of having joined.
    const int64_t least = std::max<int64_t>(call.table("mainconfig")["group_buy_basecost"].toInt(), 1);
    const GroupBuy& madeUp = guild.state<GroupBuy>();
    Amounts charged;
    for (const auto& [uid, member] : guild.members) {
        int64_t coins = 0;
        // A real player's coins are summed from his account, a made-up member's come from the
        // guild's own state.
        const Account* player = People::isMadeUp(uid) ? nullptr : People::find(call, uid);
        if (player)
            coins = toppedUpWithin(*player, window.start, window.end);
        else if (madeUp.window == window.number)
            coins = amountIn(madeUp.charged, uid);
        // With a minimum of 60, a member with 59 is left out entirely, from the sum as well as
        // from the number.
        if (coins >= least) charged[uid] = coins;
    }
    return charged;
}

int64_t sumOf(const Amounts& amounts) {
    int64_t sum = 0;
    for (const auto& [key, amount] : amounts) sum += amount;
    return sum;
}

struct Rebate {
    // A next of -1 means that there is no higher level.
    int64_t level = 0, next = -1;
    double ratio = 0;
};

Rebate rebateOf(const Call& call, int64_t charged) {
    Rebate rebate;
    for (const Json& row : rules(call).need("rebates").items()) {
        // The rows must rise by coin, since the first one out of reach ends the search. With rows
        // at 1000 and 5000, a sum of 3000 gives level 1, the ratio of the first row and 5000 as
        // next; 6000 gives level 2 and -1.
        if (row.need("coin").needInt() > charged) {
            rebate.next = row["coin"].toInt();
            break;
        }
        ++rebate.level;
        rebate.ratio = row.need("ratio").needReal();
    }
    return rebate;
}

std::set<std::string> claimedBy(const Account& account, const Events::Window& window) {
    const GroupBuyClaims& claims = account.state<GroupBuyClaims>();
    // Claims from another window count as none, so nobody has to reset them when a new one begins.
    return claims.window == window.number ? claims.got : std::set<std::string>{};
}

bool hasReached(const Json& awardRow, const Amounts& charged) {
    return std::ssize(charged) >= awardRow["need_cnt"].toInt();
}

void tellGroupBuy(Call& call) {
    const Events::Window window = runningWindow(call);
    const Amounts charged = chargedBy(call, ownGuild(call), window);
    const std::set<std::string> claimed = claimedBy(call.account, window);
    const int64_t mine = amountIn(charged, call.account.uid), all = sumOf(charged);
    const Rebate rebate = rebateOf(call, all);
    std::vector<Json> awards;
    for (const Json& row : rules(call).need("awards").items()) {
        const bool got = claimed.contains(row["award_id"].toText());
        // can_get mirrors the conditions that claim enforces; a change to one needs the same
        // change in the other.
        awards.push_back(row.with({{"now_cnt", charged.size()},
                                   {"has_got", got},
                                   {"can_get", hasReached(row, charged) && mine > 0 && !got}}));
    }
    call.reply("groupon_info", {{"guild_charged_coin", all},
                                {"next_lv_coin", rebate.next},
                                {"groupon_lv", rebate.level},
                                {"guild_charged_user", charged.size()},
                                {"my_charged_coin", mine},
                                {"rebate_ratio", rebate.ratio},
                                {"award", Json::array(awards)}});
}

void claim(Call& call) {
    const Events::Window window = runningWindow(call);
    const std::string id = call.text("award_id");
    const std::vector<Json> rows = rules(call).need("awards").items();
    const auto row = std::ranges::find(rows, id, [](const Json& one) { return one["award_id"].toText(); });
    require(row != rows.end(), "There is no such award.");
    // Worked out anew at the claim, so a member's departure since the list was shown can put the
    // award out of reach again.
    const Amounts charged = chargedBy(call, ownGuild(call), window);
    require(charged.contains(call.account.uid), "Top up first.");
    require(hasReached(*row, charged), "Too few have joined.");
    std::set<std::string> claimed = claimedBy(call.account, window);
    // insert reports false when the id was already there, which refuses a second claim.
    require(claimed.insert(id).second, "You have claimed that award.");
    // Writes the window along with the set, which replaces the claims of an earlier window.
    call.account.state<GroupBuyClaims>() = {.window = window.number, .got = claimed};
    call.award((*row)["award"]);
    tellGroupBuy(call);
}

void topUpAtWill(Call& call, const Doing& doing) {
    // Repeated entries serve as weights: 60 comes up in three of six cases, 300 in two and 680 in
    // one. A seed of 10 leaves 4, which picks 300.
    constexpr int64_t amounts[]{60, 60, 60, 300, 300, 680};
    const auto window = windowAt(call, call.now);
    Guild* guild = guildOf(call, doing.uid);
    if (!window || !guild) return;
    GroupBuy& buy = guild->state<GroupBuy>();
    if (buy.window != window->number) buy = {.window = window->number, .charged = {}};
    buy.charged[doing.uid] += amounts[doing.seed % std::size(amounts)];
}

}  // namespace

// At the event's end, to each who is a member then: his rebate, and the awards that he has left there.
void payRebatesOfGroupBuy(Call& call) {
    // At its end the window no longer has to be running, so the second before is asked about. This
    // relies on the event ending exactly when the daily work runs, at hour 0. A day earlier the
    // end still lies ahead, and a day later nothing ran a second ago, so it pays once.
    const auto window = windowAt(call, call.now - 1);
    if (!window || window->end > call.now) return;
    for (const auto& [guid, guild] : guildsOf(call)) {
        const Amounts charged = chargedBy(call, guild, *window);
        // The ratio follows from the whole guild's sum, made-up members included, though only real
        // players are mailed.
        const double ratio = rebateOf(call, sumOf(charged)).ratio;
        for (const auto& [uid, coins] : charged) {
            const Account* player = People::isMadeUp(uid) ? nullptr : People::find(call, uid);
            if (!player) continue;
            // The small addition keeps a product that falls just short of a whole number from
            // losing a coin: 100 times 0.29 comes out slightly below 29 and would be cut to 28.
            // Real fractions are still rounded down.
            std::vector<Json> award{Json{{"coin", int64_t(double(coins) * ratio + 1e-6)}}};
            // Adds each award that the guild has reached and this player hasn't claimed in this
            // window, so that none is paid twice.
            for (const Json& row : rules(call).need("awards").items())
                if (hasReached(row, charged) && !claimedBy(*player, *window).contains(row["award_id"].toText()))
                    award.push_back(row["award"]);
            call.mail(uid, {.cause = event,
                            .title = "What we bought together",
                            .from = guild.name,
                            .text = "The guild has bought well. This is your share of it.",
                            .award = Json::array(award)});
        }
    }
}

void addGroupBuy(Routes& routes) {
    routes.on(Req::guild_guild_groupon_info, tellGroupBuy);
    routes.on(Req::guild_get_groupon_award, claim);
    routes.guildHabit({.name = "guild_topup", .aDay = 0.25, .lowestLv = 20}, topUpAtWill);
}
