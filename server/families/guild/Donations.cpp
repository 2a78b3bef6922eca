// What members give to their guild, three times a day each.

#include <algorithm>

#include "server/Events.h"
#include "server/families/guild/Guilds.h"
#include "server/people/People.h"

namespace {

constexpr char times[] = "donate", tokens[] = "donateTokens";  // of a member's `today`

int64_t mostADay(const Call& call) {
    return call.own("guild_hall").need("donations_a_day").needInt();
}

// Serves both the sender and made-up members. The uid must belong to the guild, as the member
// found is used unchecked.
void donate(Call& call, Guild& guild, const std::string& uid, const Json& kind) {
    Guild::Member& member = *guild.find(uid);
    // Comes before anything is paid or counted, so a refused gift changes nothing.
    require(amountIn(member.today, times) < mostADay(call), "You have given all that you may today.");
    // The factor raises what the member earns and what the guild gains, but not the price: at 2, a
    // gift worth 50 tokens earns 100 for the same cost.
    const int64_t factor = Events::factorOf(call, "guild");
    const int64_t earned = kind["donate_get"]["guildToken"].toInt() * factor;
    // Only the sender pays and is paid. For a made-up member just the counters below and the
    // guild's experience move.
    if (uid == call.account.uid) {
        call.payAll(kind["donate_cost"]);
        call.award({{"guildToken", earned}});
        call.deed("guild_donate");
    }
    ++member.today[times];
    member.today[tokens] += earned;
    member.contribution += earned;
    gainGuildExp(call, guild, kind["donate_get"]["guild_exp"].toInt() * factor);
}

void tellDonations(Call& call) {
    addToGuild(call, "donate_system",
               {{"day_max_donate_times", mostADay(call)},
                {"today_donate_times", amountIn(ownGuild(call).find(call.account.uid)->today, times)}});
}

void tellRanking(Call& call) {
    std::vector<std::pair<std::string, Amounts>> givers;
    for (const auto& [uid, member] : ownGuildForEvents(call).members)
        if (amountIn(member.today, times) > 0 && !People::nameOf(call, uid).empty())
            givers.emplace_back(uid, member.today);
    // Ranks by tokens earned today, not by the number of gifts; equal givers keep the order of the
    // member list.
    std::ranges::stable_sort(givers, std::greater(), [](const auto& one) { return amountIn(one.second, tokens); });
    std::vector<Json> rows;
    for (const auto& [uid, today] : givers)
        rows.push_back(
            {{"name", People::nameOf(call, uid)},
             {"donate_system",
              {{"today_donate_times", amountIn(today, times)}, {"today_guildToken", amountIn(today, tokens)}}}});
    call.result({{"total", Json::array(rows)}});
}

// Most give gold; one in five has diamonds to spare.
void donateAtWill(Call& call, const Doing& doing) {
    // The choice hangs on the doing's seed alone, so the same doing gives the same kind each time:
    // seed 10 gives "colour", seed 12 "stone".
    const Json kind = call.table("guilddonateconfig")[doing.seed % 5 == 0 ? "colour" : "stone"];
    // A doer for whom no guild is found is passed over.
    if (Guild* guild = guildOf(call, doing.uid)) donate(call, *guild, doing.uid, kind);
}

}  // namespace

void addDonations(Routes& routes) {
    for (const Request request : tellsWholeGuild) routes.on(request, tellDonations);
    routes.on(Req::GuildMyDonateSystem, [](Call& call) {
        ownGuildForEvents(call);
        tellDonations(call);
    });
    routes.on(Req::GuildMyDonate, [](Call& call) {
        const Json kind = call.rowNamedBy("donate_type", call.table("guilddonateconfig"));
        // The donation comes before both answers, so that they tell the new counts.
        donate(call, ownGuildForEvents(call), call.account.uid, kind);
        tellGuild(call);
        tellDonations(call);
    });
    routes.on(Req::GuildMyDonateTop, tellRanking);
    routes.guildHabit({.name = "guild_donate", .aDay = 2, .lowestLv = 15}, donateAtWill);
}
