// The event hub: what it lists for whom, who takes part, and what is claimed and bought there. Rows of
// content/server/activities.json run by themselves; others are registered in `Routes::activities`.

#include <algorithm>

#include "rules/Calendar.h"
#include "server/Routes.h"
#include "server/families/awards/Rewards.h"
#include "server/families/battles/Campaign.h"
#include "server/families/player/Mailbox.h"
#include "server/families/trade/TopUp.h"

namespace {

// An id that nobody registered gets one shared empty Activity, so callers may test its members
// without a null check. With all of them unset, the rows of the content take over.
const Activity& kindOf(std::string_view id) {
    static const Activity general;
    const auto& special = allRoutes().activities;
    const auto found = special.find(id);
    return found == special.end() ? general : found->second;
}

using Activities::partOf;

// How much the player has done of something, ever. A day on which he has come counts from its beginning.
int64_t doneBefore(const Account& account, std::string_view what) {
    const Rewards& rewards = account.state<Rewards>();
    // The comparison counts as 1 when he has already come today. With 5 days, today among them,
    // the result is 4, and today becomes the first day of an event that begins now.
    if (what == "days") return rewards.days - (rewards.lastDay == account.day);
    return amountIn(account.deeds.total, what);
}

// Totals run for the whole life of the account, so the share of the event is the total less what
// begin() wrote down: 12 now and 9 before give 3. The largest top-up is a maximum, which can't be
// had by subtraction, and is looked up within the window instead.
int64_t doneWithin(const Account& account, std::string_view what, const Participation& part) {
    if (what == "largest_top_up") return largestTopUpWithin(account, part.start, part.end);
    const int64_t ever = what == "days" ? account.state<Rewards>().days : amountIn(account.deeds.total, what);
    return ever - amountIn(part.before, what);
}

// The rows of the content: each asks for a count of what the activity counts, or has a price.
Offers rowsOfContent(const Account& account, const Json& rules, const Participation& part) {
    const int64_t done = doneWithin(account, rules["counts"].toText(), part);
    Offers offers;
    for (const auto& [id, row] : rules["rows"].members()) {
        const bool sold = row["cost"].exists();
        // A row without need_cnt uses its own id as the count, so row "7" asks for 7. Ids of
        // unsold rows without need_cnt must therefore be numbers. A sold row asks for nothing by
        // default.
        const int64_t need = row["need_cnt"].toInt(sold ? 0 : Json(id).toInt());
        // For a sold row only the VIP level decides here; whether the player can pay is left to
        // the claim.
        const bool reached = (sold || done >= need) && account.vipLv >= row["need_vip"].toInt();
        // The state may be asked for after this function has returned, so the lambda keeps copies
        // of the row, the counts and the participation. What is left follows from what was taken:
        // a limit of 3 with 1 taken leaves 2.
        offers.push_back({.id = id, .award = row["award"], .reached = reached, .row = row, .state = [=, id = id] {
                              return sold ? Json{{"left_cnt", row["limit_cnt"].toInt(1) - amountIn(part.taken, id)},
                                                 {"limit_cnt", row["limit_cnt"].toInt(1)},
                                                 {"discount", row["discount"].toInt(10)}}
                                          : Json{{"now_cnt", done}, {"need_cnt", need}, {"now_process", done}};
                          }});
    }
    return offers;
}

// What runs, the day for a daily one.
std::optional<Events::Window> windowFor(const TimePassed& time, const std::string& id, const Json& rules) {
    auto window = Events::windowOf(time.content, id, time.account, time.now);
    // Nothing is returned outside the window, so followCalendar begins nothing then.
    if (!window || !window->runsAt(time.now)) return {};
    if (!rules["daily"].toBool()) return window;
    const int64_t day = Calendar::dayOf(time.now);
    // A daily event is cut to the part of the window that falls on today. One that starts at noon
    // runs from noon to midnight on its first day and from midnight to midnight on the next. The
    // day serves as its number.
    return Events::Window{std::max(window->start, Calendar::startOf(day)),
                          std::min(window->end, Calendar::startOf(day + 1)), day};
}

// The entry under this id is replaced as a whole, so nothing taken or counted in an earlier run
// carries over.
void begin(const TimePassed& time, const std::string& id, const Json& rules, const Events::Window& window,
           bool looked) {
    Participation part{.start = window.start, .end = window.end, .number = window.number, .looked = looked};
    const std::string counts = rules["counts"].toText();
    // The starting point that doneWithin() subtracts later.
    if (!counts.empty()) part.before[counts] = doneBefore(time.account, counts);
    time.account.state<Participations>().running[id] = std::move(part);
}

void finish(const TimePassed& time, const std::string& id, const Json& rules, const Events::Window& window) {
    const Activity& kind = kindOf(id);
    // The awards must be worked out before the erase below: offersOf() looks the id up among the
    // running ones and would return an empty list afterwards. A kind with its own ended decides by
    // itself what is still owed.
    const std::vector<Json> awards = kind.ended ? kind.ended(time.account, time.content, window)
                                                : unclaimed(Activities::offersOf(time.account, time.content, id));
    time.account.state<Participations>().running.erase(id);
    mailUnclaimed(time.account, "activity/" + id, rules["called"].toText("an event"), awards, window.end);
}

void followCalendar(const TimePassed& time) {
    // Without a leader no event begins, so none has its counts fixed before the player has one.
    if (!time.account.hasLeader()) return;
    // This doesn't ask isListed(): an event also runs, counts and ends for a player who is still
    // below its level, and what he did since its start is there when it gets listed.
    for (const auto& [id, rules] : time.content.own("activities").members()) {
        bool looked = false;
        if (const Participation* part = partOf(time.account, id)) {
            // The end itself is outside the window: at exactly that moment the event is finished.
            if (part->end > time.now) continue;
            // Read before finish(), which erases the entry that part points to. Only a daily event
            // hands the mark on, so that it isn't shown as new again each morning.
            looked = part->looked && rules["daily"].toBool();
            finish(time, id, rules, part->window());
        }
        // Also reached straight after finish(), so a daily event closes yesterday and opens today
        // in the same pass.
        if (const auto window = windowFor(time, id, rules)) begin(time, id, rules, *window, looked);
    }
}

bool isListed(const Account& account, const Json& rules) {
    return !rules["elsewhere"].toBool() && account.property.lv >= rules["from_lv"].toInt() &&
           hasFeature(account, int(rules["feature"].toInt()));
}

// Its dates are texts, and it has nothing to claim.
Json noticeOf(const Json& rules, const Events::Window& window) {
    constexpr std::string_view date = "%Y-%m-%d";
    // The end is exclusive, so one less falls on the last day that it runs: an end at the first
    // moment of the 8th is written as the 7th.
    return rules["notice"].with({{"name", rules["name"]},
                                 {"start_date", Calendar::write(date, window.start)},
                                 {"end_date", Calendar::write(date, window.end - 1)}});
}

// One that nobody has given anything to show isn't listed.
Json entryFor(Call& call, const std::string& id, const Json& rules, const Events::Window& window) {
    const Activity& kind = kindOf(id);
    // The order decides: an entry of its own comes before a notice, and a notice before offers. An
    // empty Json tells tellHub() to leave the event out.
    if (kind.entry) return kind.entry(call, window);
    if (rules["notice"].exists()) return noticeOf(rules, window);
    const bool shows = kind.offers || rules["rows"].exists() || rules["record"].exists();
    return shows ? Activities::entryOf(call, id) : Json();
}

void tellHub(Call& call) {
    // Two lists that belong together by position, so an event that is skipped must be skipped in
    // both.
    std::vector<Json> entries, badges;
    for (const auto& [id, rules] : call.own("activities").members()) {
        const Participation* part = partOf(call.account, id);
        if (!part || !isListed(call.account, rules)) continue;
        // The badge from the content shows only once the player has looked; until then it is
        // "new".
        const std::string badge = part->looked ? rules["badge"].toText("normal") : "new";
        const Json entry = entryFor(call, id, rules, part->window());
        if (!entry.exists()) continue;
        entries.push_back({{id, entry}});
        badges.push_back(badge);
    }
    call.reply("active", Json::array(entries));
    call.reply("active_type", Json::array(badges));
}

// A look at what isn't listed, or no longer, is nothing to refuse.
void lookAt(Call& call) {
    const std::string id = call.fields["award_type"].toText();
    // The lookup on the account gives null where the one on the call refuses, so asking it first
    // keeps a late look from failing the request.
    if (const Participation* part = partOf(call.account, id); part && !part->looked) partOf(call, id).looked = true;
}

void claimByType(Call& call) {
    const std::string type = call.text("award_type");
    const auto& claims = allRoutes().claims;
    // Some types keep their claims elsewhere: "growth_fund" and "continue_7_login" are registered
    // by the award hub and go to its claim. The rest are claimed as events.
    if (const auto own = claims.find(type); own != claims.end()) return own->second(call);
    Activities::claimInHub(call, type);
}

Json redPointsOfHub(const Account& account, const Content& content, const Area& area) {
    std::vector<Json::Member> flags;
    for (const auto& [id, part] : account.state<Participations>().running) {
        const Activity& kind = kindOf(id);
        // An event that the player can't see in the hub must not raise a point there.
        if (!isListed(account, content.own("activities")[id])) continue;
        // Only events with something to show get a flag; the others are missing from the object
        // rather than false.
        if ((kind.redPoint && kind.redPoint(account, content, area)) ||
            std::ranges::any_of(Activities::offersOf(account, content, id), &Offer::isGift))
            flags.push_back({id, true});
    }
    return Json::object(flags);
}

}  // namespace

// The pointer leads into the running map, so it must not be used after that entry is erased.
const Participation* Activities::partOf(const Account& account, std::string_view id) {
    const auto& running = account.state<Participations>().running;
    const auto part = running.find(id);
    return part == running.end() ? nullptr : &part->second;
}

// The form for changes: it refuses the request where the other returns null.
Participation& Activities::partOf(Call& call, std::string_view id) {
    auto& running = call.account.state<Participations>().running;
    const auto part = running.find(id);
    require(part != running.end(), "That event isn't running.");
    return part->second;
}

Events::Window Activities::windowOf(const Call& call, std::string_view id) {
    const Participation* part = partOf(call.account, id);
    // Stricter than partOf(): an event that runs but isn't listed for this player is refused too.
    require(part && isListed(call.account, call.own("activities")[id]), "That event isn't running.");
    return part->window();
}

Offers Activities::offersOf(const Account& account, const Content& content, std::string_view id) {
    const Participation* part = partOf(account, id);
    if (!part) return {};
    const Activity& kind = kindOf(id);
    Offers offers = kind.offers ? kind.offers(account, content, part->window())
                                : rowsOfContent(account, content.own("activities")[id], *part);
    // The limit is 1 unless the row says otherwise, so one claim closes a row, while a limit of 3
    // keeps it open until the third. A source that has already marked an offer as claimed is
    // believed.
    for (Offer& offer : offers)
        offer.claimed = offer.claimed || amountIn(part->taken, offer.id) >= offer.row["limit_cnt"].toInt(1);
    return offers;
}

Json Activities::entryOf(Call& call, std::string_view id) {
    const Json rules = call.own("activities")[id];
    const Json rows = rowsOf(offersOf(call.account, call.content(), id));
    // Some events are sent as bare rows, without name, text or end.
    if (rules["rows_alone"].toBool()) return rows;
    return Json::object()
        .with(rules["record"])
        .with(
            {{"name", rules["name"]}, {"text", rules["text"]}, {"award", rows}, {"end_time", windowOf(call, id).end}});
}

void Activities::claim(Call& call, std::string_view id, std::string_view offerId) {
    partOf(call, id);  // refuses when it is over
    const Offers offers = offersOf(call.account, call.content(), id);
    // The offers are worked out anew from the account for this request, so what the client showed
    // has no say in whether one is due.
    const auto offer = std::ranges::find(offers, offerId, &Offer::id);
    require(offer != offers.end(), "There is no such award.");
    const Json cost = offer->row["cost"];
    require(!offer->claimed, cost.exists() ? "You have bought all that you may." : "You have claimed that already.");
    // For content rows reached includes the VIP level, so this comes first to give the fitting
    // message.
    require(call.account.vipLv >= offer->row["need_vip"].toInt(), "Your VIP level is too low for that.");
    require(offer->reached, "You haven't earned that yet.");
    Json award = offer->award;
    // With this type the player picks one of the awards. The choice must be among them, and the
    // award shrinks to that one with its own amount.
    if (offer->row["get_type"].toInt() == 2) {
        const std::string choice = call.text("item_id");
        require(award[choice].exists(), "That isn't among the awards.");
        award = {{choice, award[choice]}};
    }
    // Paying comes first: if it is refused, neither the count nor the award has been touched.
    call.payAll(cost);
    ++partOf(call, id).taken[offer->id];
    call.award(award);
}

void Activities::claimInHub(Call& call, std::string_view id) {
    // The hub also insists that the event is listed. claim() by itself asks only that it runs,
    // which leaves it usable for events shown elsewhere.
    windowOf(call, id);
    claim(call, id, call.text("award_id"));
}

// After all who answer these requests: the replies bring the hub's list as it is then.
void addActivityHub(Routes& routes) {
    routes.on(Req::ActiveHaveALook, lookAt);
    routes.on(Req::ActiveGetAward, claimByType);
    // Only requests that already have a handler get the list appended, so a family registered
    // after this one is passed over. ActiveGetActiveInfo is the exception, as the list is its
    // whole answer.
    for (const Request request :
         {Req::ActiveGetActiveInfo, Req::ActiveHaveALook, Req::ActiveGetAward, Req::ActiveBuyGrowthFund,
          Req::ActiveBuySmashHammer, Req::ActiveSmashEgg, Req::ActiveRefreshSmashEgg, Req::ActiveRollLuckyWheel,
          Req::KREQ_ActiveExchange_LuckyWheel, Req::Active_RollLuckyGrid, Req::Active_RefreshLuckyGrid,
          Req::KREQ_ActiveBuy_FlashSale, Req::ARGacha, Req::NewDayInfo})
        if (request == Req::ActiveGetActiveInfo || routes.handlers.contains(request)) routes.on(request, tellHub);
    routes.redPoints["active"] = redPointsOfHub;
    routes.asTimePasses(followCalendar);
}
