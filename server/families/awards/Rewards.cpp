// The award hub: tasks, achievements, sign-in, milestones and cards. Each is a list of offers that follows from the
// account; the hub shows them, the red points look for one that is due, and a claim takes that very one.

#include "server/families/awards/Rewards.h"

#include <algorithm>

#include "rules/Calendar.h"
#include "rules/SignIn.h"
#include "server/Offers.h"
#include "server/Purchases.h"
#include "server/Routes.h"
#include "server/families/battles/Campaign.h"
#include "server/families/events/Chance.h"
#include "server/families/guild/Guilds.h"
#include "server/families/heroes/Army.h"
#include "server/families/player/Mailbox.h"

namespace {

using Claims = std::set<std::string> Rewards::*;

// A read-only look at one account, with the figures that the lists below share. It holds
// references, so it must not outlive the account, and its methods compute from the present state
// at each call rather than from a snapshot.
struct Player {
    const Account& account;
    const Rewards& rewards;
    Json rules;

    Player(const Account& account, const Content& content)
        : account(account), rewards(account.state<Rewards>()), rules(content.own("rewards")) {}

    // Taken from the day of the account, not from the clock.
    DateTable date() const { return Calendar::dateOf(Calendar::startOf(account.day)); }
    // The first visit is day 1: with a first day of 100, day 102 gives 3. It goes on counting
    // after the week, and gives 1 when no visit is noted yet.
    int64_t dayOfFirstWeek() const { return rewards.days == 0 ? 1 : account.day - rewards.firstDay + 1; }
    int64_t daysSigned() const {
        // The set also holds claimed chests of the month, hence the test for the prefix. It must
        // match the keys that claim() writes.
        return std::ranges::count_if(rewards.claimedThisMonth,
                                     [](const std::string& claim) { return claim.starts_with("month_award/"); });
    }
    // Of the month that he signs in, or has signed in when the next has begun.
    int64_t endOfMonth() const {
        // The month is stored as year * 12 + month, so dividing leads to the month after it. March
        // 2024 is 24291, giving year 2024 and month 3 + 1 = 4. December 2023 is 24288, giving 2024
        // and 0 + 1 = 1, the next January.
        return Calendar::momentOf({.year = int(rewards.month / 12), .month = int(rewards.month % 12) + 1});
    }
    // The moment before the next month lies on the last day of this one, whose number is the
    // length of the month.
    int64_t daysOfMonth() const { return Calendar::dateOf(endOfMonth() - 1).day; }
    // The first date of this month on which he was a player.
    int64_t firstDate() const { return std::max<int64_t>(date().day - dayOfFirstWeek() + 1, 1); }

    // A task counts what the player is, or else his deeds of that kind.
    int64_t measure(const std::string& what, const Amounts& deeds) const {
        // These four are read from the present state and ignore the deeds passed in, so they are
        // the same for daily and lasting tasks.
        if (what == "lv") return account.property.lv;
        if (what == "vip_lv") return account.vipLv;
        if (what == "heroes") return std::ssize(account.state<Army>().heroes);
        if (what == "days") return rewards.days;
        return amountIn(deeds, what);
    }
};

Offers tasksOf(const Player& player, const Json& rows, const Amounts& deeds) {
    Offers offers;
    for (const auto& [id, row] : rows.members()) {
        const bool isOpen = player.account.property.lv >= row["from_lv"].toInt() &&
                            hasFeature(player.account, int(row["feature"].toInt()));
        // Progress is capped at the goal, so 12 of 10 shows as 10 of 10. A row without a count
        // asks for 1.
        const int64_t need = row["count"].toInt(1), now = std::min(player.measure(row["of"].toText(), deeds), need);
        // A task whose level or feature is still lacking stays hidden, unless it is already
        // fulfilled; then it can be claimed all the same.
        if (!isOpen && now < need) continue;
        offers.push_back({id, row["award"], now >= need, row, [=] {
                              return Json{{"now_cnt", now}, {"need_cnt", need}};
                          }});
    }
    return offers;
}

Offers dailyTasks(const Player& player) {
    constexpr int guideNumber = 12;
    // Without the feature the list is empty, and listHub() then sends an empty object in place of
    // tasks and chests.
    if (!hasFeature(player.account, guideNumber)) return {};
    return tasksOf(player, player.rules["daily_tasks"], player.account.deeds.today);
}

Offers achievements(const Player& player) {
    return tasksOf(player, player.rules["achievements"], player.account.deeds.total);
}

Offers firstWeekTasks(const Player& player) {
    Offers offers = tasksOf(player, player.rules["first_week"], player.account.deeds.total);
    const Json state{{"now_process", player.dayOfFirstWeek()}, {"active_time", player.rules["first_week_text"]}};
    // The state from tasksOf() is replaced by one shared by all. Three tasks belong to each day by
    // their place: 0 to 2 open on day 1, 3 to 5 on day 2. The order of the rows in the content
    // thus decides the day.
    for (size_t place = 0; place < offers.size(); ++place) {
        offers[place].state = [state] { return state; };
        offers[place].fromDay = int64_t(place / 3 + 1);
    }
    return offers;
}

// A new player's first calendar begins with his first day.
Offers signInDays(const Player& player) {
    Offers offers;
    const Json calendar = player.rules["sign_in"];
    // A player on his third day on the 12th has 12 - 3 + 1 = 10 as his first date; later it is the
    // 1st.
    const int64_t today = player.date().day, first = player.firstDate();
    for (int64_t day = first, last = player.daysOfMonth(); day <= last; ++day) {
        // Rows are counted from the first date and not from the 1st: whoever begins on the 10th
        // gets row 0 on the 10th and row 1 on the 11th.
        const Json row = calendar[size_t(day - first)];
        // Only today counts as reached. Earlier days are marked as missed, which opens them to the
        // paid make-up in claim(); later ones are neither.
        offers.push_back({.id = std::to_string(day),
                          .award = row["award"],
                          .reached = day == today,
                          .row = row,
                          .state =
                              [row] {
                                  return Json{{"double_vip", row["double_vip"].orElse("")}};
                              },
                          .missed = day < today});
    }
    return offers;
}

Offers signInChests(const Player& player) {
    Offers chests = milestonesOf(player.rules["sign_in_chests"], player.daysSigned());
    // The month of the sign-ins, not that of today: turnTheDay() asks for these chests when the
    // next month may have begun.
    const DateTable month = Calendar::dateOf(player.endOfMonth() - 1);
    // The number in the id is not compared directly; the days it asks for depend on the month, so
    // the reached set by milestonesOf() is overwritten. The ids must be numbers, or stoll throws.
    for (Offer& chest : chests) chest.reached = player.daysSigned() >= SignIn::daysFor(std::stoll(chest.id), month);
    return chests;
}

Offers cards(const Player& player) {
    Offers offers;
    for (const auto& [card, row] : player.rules["cards"].members()) {
        // On its last day a card has 0 days left and still pays; below zero it has run out.
        const int64_t daysLeft = amountIn(player.rewards.lastDayOfCard, card) - player.account.day;
        // The day and the day count cancel out to the first day: first day 100 and 7 days of offer
        // give 107, so it is offered on days 100 to 106.
        const int64_t offerEnd = player.account.day - player.dayOfFirstWeek() + 1 + row["offered_for_days"].toInt();
        const bool limited = row["offered_for_days"].exists();
        // A card that is still valid stays in the list after its offer has ended, or its owner
        // couldn't claim the rest.
        if (daysLeft < 0 && limited && player.account.day >= offerEnd) continue;
        // However long ago a card ran out, the reply says -1.
        const Json state{{"remain_day", std::max<int64_t>(daysLeft, -1)},
                         {"end_stamp", limited ? Json(Calendar::startOf(offerEnd)) : Json()}};
        offers.push_back({card, row["award"], daysLeft >= 0, row, [state] { return state; }});
    }
    return offers;
}

// One list of the hub. The set that claims points to decides how long a claim counts: turnTheDay()
// clears the daily and the monthly one, but not claimed. An empty redPoint means that the list
// raises none.
struct Kind {
    std::string_view type;
    Offers (*offers)(const Player&);
    Claims claims = &Rewards::claimed;
    std::string_view redPoint;
};

// Names in redPoint may repeat: daily tasks and their chests share one point, and either of them
// raises it.
constexpr Kind kinds[]{
    {"daily_task", dailyTasks, &Rewards::claimedToday, "daily_task_point"},
    {"taskToken_award",
     [](const Player& p) { return milestonesOf(p.rules["activity_chests"], p.account.countOf("taskToken")); },
     &Rewards::claimedToday, "daily_task_point"},
    {"month_award", signInDays, &Rewards::claimedThisMonth, "month_award"},
    {"full_sign_award", signInChests, &Rewards::claimedThisMonth, "full_sign_award"},
    {"honor_award", achievements, &Rewards::claimed, "honor_point"},
    {"lv_up_award", [](const Player& p) { return milestonesOf(p.rules["levels"], p.account.property.lv); },
     &Rewards::claimed, "lv_up_point"},
    {"growth_fund",
     [](const Player& p) {
         // Until the fund is bought the level counts as 0, so no milestone above that is reached,
         // though the rows can be shown.
         return milestonesOf(p.rules["fund"]["levels"], p.rewards.hasFund ? p.account.property.lv : 0);
     }},
    {"continue_7_login", [](const Player& p) { return milestonesOf(p.rules["login_days"], p.rewards.days); },
     &Rewards::claimed, "continue_7_point"},
    {"task_award", firstWeekTasks, &Rewards::claimed, "task_award"},
    {"year_month_allowance", cards, &Rewards::claimedToday, "year_month_allowance"},
    {"five_star_assess",
     [](const Player& p) {
         // A list of a single milestone with id 1: the flag counts as 0 or 1 and reaches it once
         // it is set.
         return milestonesOf({{"1", p.rules["rating"]}}, p.rewards.hasRated);
     },
     &Rewards::claimed, "five_star_assess"},
};

// The type may come straight from the request, so an unknown one is refused here.
const Kind& kindOf(std::string_view type) {
    const auto kind = std::ranges::find(kinds, type, &Kind::type);
    require(kind != std::end(kinds), "There is no such award.");
    return *kind;
}

// Claims are kept as type and id, such as "daily_task/3", because several lists share one set and
// their ids may coincide. claim() must write the same form.
Offers offersOf(const Player& player, const Kind& kind) {
    Offers offers = kind.offers(player);
    for (Offer& offer : offers)
        offer.claimed = (player.rewards.*kind.claims).contains(std::string(kind.type) + "/" + offer.id);
    return offers;
}

// What is due first, what is done last. Only a phone can share, and a young guild lacks some events.
Offers asTaskList(Offers offers, bool onPhone, int guildLv = INT_MAX) {
    // What is already reached passes both tests, so an earned award doesn't vanish when the player
    // changes device.
    std::erase_if(offers, [&](const Offer& offer) {
        return !offer.reached && ((offer.row["url"].exists() && !onPhone) || offer.row["guild_lv"].toInt() > guildLv);
    });
    // The keys are 0 for due, 1 for not yet reached and 2 for claimed. Within each the order of
    // the content stays.
    std::ranges::stable_sort(offers, {}, [](const Offer& offer) { return offer.claimed ? 2 : !offer.reached; });
    return offers;
}

// Of the achievements that count the same, only the next one shows; when all are claimed, the last.
Offers nextOfEachLadder(const Offers& all) {
    Offers next;
    for (const Offer& offer : all) {
        // Rows that count the same are one ladder, and a claimed rung gives way to the one after
        // it: of 10, 20 and 30 with 10 claimed, 20 shows. This needs the rows in rising order.
        const auto rung = std::ranges::find(next, offer.row["of"], [](const Offer& shown) { return shown.row["of"]; });
        if (rung == next.end())
            next.push_back(offer);
        else if (rung->claimed)
            *rung = offer;
    }
    return next;
}

Json fundOf(const Player& player) {
    const Json fund = player.rules["fund"];
    return {{"award", rowsOf(offersOf(player, kindOf("growth_fund")))},
            {"has_buy", player.rewards.hasFund},
            {"need_coin", fund["coin"]},
            {"need_vip_lv", fund["vip_lv"]}};
}

void listHub(Call& call) {
    const Player player(call.account, call.content());
    const auto offers = [&](std::string_view type) { return offersOf(player, kindOf(type)); };
    const auto rows = [&](std::string_view type) { return rowsOf(offers(type)); };
    const std::string edition = call.fields["platform"].toText();
    const bool onPhone = edition.starts_with("ios") || edition.starts_with("android");
    // The list has exactly one row; below, its award is wrapped in an array.
    const Json rating = rows("five_star_assess")[0];
    const Guild* guild = guildOf(call.account, std::as_const(call.area()));
    // A player without a guild gets the highest number as guild level, so no task is hidden from
    // him on that account.
    const Offers tasks = asTaskList(offers("daily_task"), onPhone, guild ? guild->lv : INT_MAX);
    call.reply("usual_award",
               Json::array({
                   tasks.empty()
                       ? Json::object()
                       : Json{{"daily_task", {{"award", rowsOf(tasks)}, {"taskToken_award", rows("taskToken_award")}}}},
                   {{"month_award", rows("month_award")},
                    {"full_sign_award", rows("full_sign_award")},
                    {"signed_cnt", player.daysSigned()},
                    {"left_replenish_cnt",
                     pricesOf(call).limitOf("sign_make_ups") - amountIn(call.account.today, "sign_make_ups")},
                    {"replenish_consume", player.rules["make_up_cost"]}},
                   {{"honor_award", rowsOf(asTaskList(nextOfEachLadder(offers("honor_award")), onPhone))}},
                   {{"continue_7_login", rows("continue_7_login")}},
                   {{"task_award", rows("task_award")}},
                   {{"lv_up_award", rows("lv_up_award")}},
                   {{"stamina_award", Json::object()}},
                   {{"growth_fund", fundOf(player)}},
                   {{"year_month_allowance", rows("year_month_allowance")}},
                   {{"dudu_ticket", Json::object()}},
                   {{"five_star_assess", rating.with("award", Json::array({rating["award"]}))}},
                   {{"super_vip", Json::object()}},
               }));
}

void claim(Call& call) {
    const Kind& kind = kindOf(call.text("award_type"));
    const Player player(call.account, call.content());
    const Offers offers = offersOf(player, kind);
    const auto offer = std::ranges::find(offers, call.text("award_id"), &Offer::id);
    // All refusals that depend on the offer come before the claim is entered and the award given,
    // so a refused request leaves the list as it was.
    require(offer != offers.end(), "There is no such award.");
    require(!offer->claimed, "You have claimed that already.");
    // Tasks of the first week can be fulfilled ahead of their day but not claimed before it.
    require(offer->fromDay <= player.dayOfFirstWeek(), "That day hasn't come yet.");
    if (call.fields["replenish"].toBool()) {
        // Making up replaces the test for reached, so only offers marked as missed may take this
        // way; signInDays() marks them. It uses up one of the day's make-ups and costs what the
        // rules ask.
        require(offer->missed, "That is no day that you have missed.");
        call.useDaily("sign_make_ups", pricesOf(call).limitOf("sign_make_ups"));
        call.payAll(player.rules["make_up_cost"]);
    } else {
        require(offer->reached, "You haven't earned that yet.");
    }
    (call.account.state<Rewards>().*kind.claims).insert(std::string(kind.type) + "/" + offer->id);
    // A row without double_vip gets a level that nobody has, so its award stays single. With
    // double_vip 3, a player of VIP level 3 or higher gets twice the amount.
    const int64_t doubleVip = offer->row["double_vip"].toInt(INT32_MAX);
    call.award(Chance::times(offer->award, call.account.vipLv >= doubleVip ? 2 : 1));
    // A day that is made up counts as a sign-in too.
    if (kind.type == "month_award") call.deed("sign_in");
}

// The event hub lists some of these as well. There they go unheard at the end of their window: this hub still has them.
Activity alsoAmongActivities(std::string_view type) {
    const auto offers = [type](const Account& account, const Content& content, const Events::Window&) {
        return offersOf(Player(account, content), kindOf(type));
    };
    // An empty ended keeps the event hub from mailing what is unclaimed when the window closes; it
    // would otherwise be given there and could be claimed here again.
    return {.offers = offers,
            .ended = [](Account&, const Content&, const Events::Window&) { return std::vector<Json>(); }};
}

void buyFund(Call& call) {
    const Json fund = call.own("rewards")["fund"];
    require(call.account.vipLv >= fund["vip_lv"].toInt(), "Your VIP level is too low for the fund.");
    require(!std::exchange(call.account.state<Rewards>().hasFund, true), "You have bought the fund already.");
    call.pay("coin", fund["coin"].toInt());
}

// The list is kept as a view, so pass a literal. The deed is the one the task itself counts, so
// reporting a share is what moves that task forward. Rows without a url are refused, or any task
// could be advanced this way.
Routes::Handler reportShare(std::string_view list) {
    return [list](Call& call) {
        const Json task = call.rowNamedBy("award_id", call.own("rewards")[list]);
        require(task["url"].exists(), "That is nothing to share.");
        call.deed(task["of"].toText());
    };
}

void noteVisit(Call& call) {
    Rewards& rewards = call.account.state<Rewards>();
    // This must come before the count below is raised, since zero days is the sign of a first
    // visit.
    if (rewards.days == 0) rewards.firstDay = call.account.day;
    // Several requests lead here in one day. Only the first finds another day in lastDay, so the
    // count rises by one at most.
    if (std::exchange(rewards.lastDay, call.account.day) != call.account.day) ++rewards.days;
}

// Chests that he has earned and not opened come by mail. What a day offers lapses with it: tasks, a card's allowance.
void turnTheDay(const TimePassed& time) {
    Rewards& rewards = time.account.state<Rewards>();
    // It refers to the account and copies nothing, so each mail has to go out before the lines
    // that clear what its offers are reckoned from.
    const Player before(time.account, time.content);
    const auto mailChests = [&](std::string_view type, const std::string& where, int64_t ended) {
        mailUnclaimed(time.account, std::string(type), where, unclaimed(offersOf(before, kindOf(type))), ended);
    };
    // The mail is dated to the end of the day on which time last passed for this account, not to
    // today, which may be much later.
    mailChests("taskToken_award", "the daily tasks", Calendar::startOf(Calendar::dayOf(time.since) + 1));
    rewards.claimedToday.clear();
    // The tokens measure the day's chests, so they start again from zero with them.
    time.account.amountOf("taskToken") = 0;

    const DateTable today = Calendar::dateOf(time.now);
    // The numbering that endOfMonth() takes apart; change both together.
    const int64_t month = today.year * 12 + today.month;
    if (rewards.month == month) return;
    // Must come before the new month is stored: the end of the month, its length and the days
    // signed all still refer to the old one.
    mailChests("full_sign_award", "the month's sign-in", before.endOfMonth());
    rewards.month = month;
    rewards.claimedThisMonth.clear();
}

Routes::View redPointOf(std::string_view point) {
    return [point](const Account& account, const Content& content) -> Json {
        const Player player(account, content);
        // Any list that bears this name can raise the point. A task of the first week may be due
        // before its day has come, and must not raise a point for something that claim() would
        // refuse.
        return std::ranges::any_of(kinds, [&](const Kind& kind) {
            return kind.redPoint == point && std::ranges::any_of(offersOf(player, kind), [&](const Offer& offer) {
                       return offer.due() && offer.fromDay <= player.dayOfFirstWeek();
                   });
        });
    };
}

}  // namespace

void startCard(Account& account, const Content& content, std::string_view card) {
    int64_t& lastDay = account.state<Rewards>().lastDayOfCard[std::string(card)];
    // The day of purchase counts: 30 days bought on day 100 end on 99 + 30 = 129. Buying again
    // while the card is valid adds to its end, giving 159, so no paid day is lost.
    lastDay = std::max(lastDay, account.day - 1) + content.own("rewards")["cards"].need(card).need("days").needInt();
}

void addRewards(Routes& routes) {
    // Registered ahead of listHub, so that the list already counts today's visit.
    for (const Request request : {Req::GetBaseData, Req::NewDayInfo, Req::ActiveGetUsualActiveInfo})
        routes.on(request, noteVisit);
    routes.on(Req::ActiveGetUsualAward, claim);
    routes.on(Req::ActiveBuyGrowthFund, buyFund);
    routes.on(Req::ActiveShareTag, reportShare("daily_tasks"));
    routes.on(Req::ActiveShareHonorTag, reportShare("achievements"));
    routes.on(Req::ActiveFiveStarAssessSign, [](Call& call) { call.account.state<Rewards>().hasRated = true; });
    // Again after the handlers above, so that the reply shows the state after the claim or
    // purchase.
    for (const Request request :
         {Req::ActiveGetUsualActiveInfo, Req::ActiveGetUsualAward, Req::ActiveBuyGrowthFund, Req::ActiveShareTag,
          Req::ActiveShareHonorTag, Req::ActiveFiveStarAssessSign, Req::BuyGetStamimaFree, Req::NewDayInfo})
        routes.on(request, listHub);
    for (const Kind& kind : kinds)
        if (!kind.redPoint.empty()) routes.redPoints[std::string(kind.redPoint)] = redPointOf(kind.redPoint);
    routes.ownDays["first_visit"] = [](const Account& account) { return account.state<Rewards>().firstDay; };
    // These two stand in both hubs. The entry in claims sends a claim from the event hub to
    // claim() here, so both hubs see the same record of what was taken.
    for (const std::string_view type : {"growth_fund", "continue_7_login"}) {
        routes.activities[std::string(type)] = alsoAmongActivities(type);
        routes.claims[std::string(type)] = claim;
    }
    // Only after the loop, which assigns the whole Activity and would drop this entry.
    routes.activities["growth_fund"].entry = [](Call& call, const Events::Window&) {
        return fundOf(Player(call.account, call.content()));
    };
    routes.atMidnight(turnTheDay);
}
