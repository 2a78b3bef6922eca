// The awards for a player who was away for a week.

#include <algorithm>

#include "server/Routes.h"
#include "server/families/awards/Rewards.h"
#include "server/families/trade/TopUp.h"

namespace {

constexpr std::string_view id = "return";
// These are the keys in the rules, the first part of each offer's id and the order of the answer,
// all at once.
constexpr std::string_view kinds[]{"return_award", "login_award", "charge_award"};

struct Comeback {
    SAVED_AS("comeback")
    int64_t day = 0;  // on which he was there again; 0: he has never been away for long
    RECORD(day)
};

// Before that visit is noted. A phone may have kept the game open all the while: then the new day tells of the event.
void noteReturn(Call& call) {
    const Rewards& rewards = std::as_const(call.account).state<Rewards>();
    const int64_t away = call.account.day - rewards.lastDay;
    // A player without any counted days has no last visit to measure from, so he can't have come
    // back. With "after_days" 7 and a last visit on day 100, day 107 counts as a return and day
    // 106 doesn't.
    if (rewards.days == 0 || away < call.own("comeback").need("after_days").needInt()) return;
    // Set before the events are told, since the event's own day is read from here.
    call.account.state<Comeback>().day = call.account.day;
    call.reply("active_time", Events::toldTo(call));
}

// By "kind/id": the packs are there from the start.
Offers packsOf(const Json& rules) {
    Offers packs;
    for (const std::string pack : {"free", "pay"})
        packs.push_back({.id = "return_award/" + pack,
                         .award = rules["return_award"][pack]["award"],
                         .reached = true,
                         .row = rules["return_award"][pack]});
    return packs;
}

Offers awardsOf(const Account& account, const Content& content, const Events::Window& window) {
    const Json rules = content.own("comeback");
    Offers offers = packsOf(rules);
    const Participation* part = Activities::partOf(account, id);
    // Days of visits since he joined the event: 40 in all, with 37 noted before it, make 3.
    // Without a participation nothing is taken off.
    const int64_t days = account.state<Rewards>().days - (part ? amountIn(part->before, "days") : 0);
    const auto add = [&](const std::string& kind, int64_t now) {
        for (const auto& [row, fields] : rules[kind]["rows"].members()) {
            // The row's key is itself the need, so "login_award/3" is reached on the third day,
            // and changing a key changes both the id and the goal.
            const int64_t need = Json(row).toInt();
            offers.push_back(
                {.id = kind + '/' + row, .award = fields["award"], .reached = now >= need, .row = fields, .state = [=] {
                     return Json{{"now_cnt", now}, {"need_cnt", need}};
                 }});
        }
    };
    add("login_award", days);
    add("charge_award", toppedUpWithin(account, window.start, window.end));
    return offers;
}

// Compares all that stands before the slash, so a kind that is only the beginning of another
// doesn't match.
bool isOf(const Offer& offer, std::string_view kind) {
    return std::string_view(offer.id).substr(0, offer.id.find('/')) == kind;
}

void tellComeback(Call& call) {
    const Participation* part = Activities::partOf(call.account, id);
    // An empty list that ends now tells the phone that there is no such event for him.
    if (!part) return call.reply("return_info", {{"award", Json::array({})}, {"end_time", call.now}});
    const Offers offers = Activities::offersOf(call.account, call.content(), id);
    const Json rows = rowsOf(offers), rules = call.own("comeback");
    std::vector<Json> entries;
    for (const std::string_view kind : kinds) {
        std::vector<Json> awards;
        // The rows stand in the order of the offers, so one index serves both. The kind and its
        // slash are cut off: "login_award/3" loses 12 letters and goes out as "3". `claim` puts
        // the two together again.
        for (size_t i = 0; i < offers.size(); ++i)
            if (isOf(offers[i], kind)) awards.push_back(rows[i].with("award_id", offers[i].id.substr(kind.size() + 1)));
        entries.push_back({{std::string(kind), {{"text", rules[kind]["text"]}, {"award", Json::array(awards)}}}});
    }
    call.reply("return_info", {{"award", Json::array(entries)}, {"end_time", part->end}});
}

void claim(Call& call) {
    Activities::claim(call, id, call.text("award_type") + '/' + call.text("award_id"));
}

Json redPoints(const Account& account, const Content& content) {
    // Only kinds with something to take are named; the others are left out, not set to false.
    std::vector<Json::Member> flags;
    if (!Activities::partOf(account, id)) return Json::object(flags);
    const Offers offers = Activities::offersOf(account, content, id);
    for (const std::string_view kind : kinds)
        if (std::ranges::any_of(offers, [&](const Offer& offer) { return isOf(offer, kind) && offer.isGift(); }))
            flags.push_back({std::string(kind), true});
    return Json::object(flags);
}

}  // namespace

// Before the family that notes each visit.
void addComeback(Routes& routes) {
    // Registered ahead of the answers below, so that a return noticed on a new day's request is
    // already part of what they tell.
    for (const Request request : {Req::GetBaseData, Req::NewDayInfo, Req::ActiveGetUsualActiveInfo})
        routes.on(request, noteReturn);
    routes.ownDays["came_back"] = [](const Account& account) { return account.state<Comeback>().day; };
    routes.activities[std::string(id)] = {.offers = awardsOf};
    routes.on(Req::ActiveGetReturnAward, claim);
    // After `claim` for the same request, so that the answer shows the award as taken.
    for (const Request request : {Req::ActiveGetReturnInfo, Req::ActiveGetReturnAward})
        routes.on(request, tellComeback);
    // A new day is told to everybody, so the participation is checked first; tellComeback alone
    // would send an empty list to all the others.
    routes.on(Req::NewDayInfo, [](Call& call) {
        if (Activities::partOf(call.account, id)) tellComeback(call);
    });
    routes.redPoints["return"] = redPoints;
}
