// Top-ups on several days in a row. A day without one costs nothing but the day: the run goes on with the next.

#include <algorithm>

#include "rules/Calendar.h"
#include "server/Routes.h"
#include "server/families/trade/TopUp.h"

namespace {

constexpr std::string_view plain = "continuous_charge", grand = "continuous_charge_Ex",
                           anniversary = "birth_continuous_charge";

// How far a run has come: what was topped up for each of its days, and which day today is.
struct Run {
    // As long as the list of needs, with 0 for days not yet come to.
    std::vector<int64_t> charged;
    // Counted from 0; it equals the number of days once the run is over.
    size_t today = 0;
};

std::vector<int64_t> needsOf(const Content& content, std::string_view id) {
    std::vector<int64_t> needs;
    for (const Json& day : content.own("activities")[id]["run"]["days"].items())
        needs.push_back(day["need_charge"].needInt());
    return needs;
}

// Replays the window day by day up to today. A day of the run is left only on the calendar day
// after its need was met, so one calendar day can't fill two. With needs of 10 and 20 and top-ups
// of 5, 12 and 0, the first day is tried twice and ends at 12, and the third date opens the second
// day at 0.
Run runOf(const Account& account, const std::vector<int64_t>& needs, const Events::Window& window) {
    Run run{std::vector<int64_t>(needs.size(), 0)};
    for (int64_t day = Calendar::dayOf(window.start); day <= account.day && Calendar::startOf(day) < window.end;
         ++day) {
        if (run.today < needs.size() && run.charged[run.today] >= needs[run.today]) ++run.today;
        if (run.today == needs.size()) break;
        // Overwrites rather than adds: what was topped up on a date that fell short isn't carried
        // over to the next try.
        run.charged[run.today] = toppedUpWithin(account, Calendar::startOf(day), Calendar::startOf(day + 1));
    }
    return run;
}

// The days' rows and, last, the award for the whole run.
Offers daysOf(const Account& account, const Content& content, std::string_view id, const Events::Window& window) {
    const Json rules = content.own("activities")[id]["run"];
    const std::vector<int64_t> needs = needsOf(content, id);
    const Run run = runOf(account, needs, window);
    Offers offers;
    bool all = true;
    for (size_t i = 0; i < needs.size(); ++i) {
        const int64_t charged = run.charged[i], need = needs[i];
        const bool reached = charged >= need, isToday = i == run.today;
        all = all && reached;
        // Ids count from 1, and the final award takes the next number: a run of 7 days has offers
        // 1 to 7 and the final one 8.
        offers.push_back({.id = std::to_string(i + 1),
                          .award = rules["days"][i]["award"],
                          .reached = reached,
                          .state = [=, missing = id == grand] {
                              return Json{{"charged", charged},
                                          {"need_charge", missing ? need - charged : need},
                                          {"charging", isToday}};
                          }});
    }
    offers.push_back({.id = std::to_string(needs.size() + 1), .award = rules["final"], .reached = all});
    return offers;
}

Json tellRun(Call& call, std::string_view id, const Events::Window& window) {
    const std::vector<int64_t> needs = needsOf(call.content(), id);
    const size_t today = runOf(call.account, needs, window).today;
    // Told from 1 and capped: after a finished run of 3 days, today is 3 and the client still
    // hears 3, not 4.
    return Activities::entryOf(call, id).with("today", int64_t(std::min(today + 1, needs.size())));
}

}  // namespace

void addTopUpStreaks(Routes& routes) {
    for (const std::string_view id : {plain, grand, anniversary})
        routes.activities[std::string(id)] = {
            .entry = [id](Call& call, const Events::Window& window) { return tellRun(call, id, window); },
            .offers = [id](const Account& account, const Content& content,
                           const Events::Window& window) { return daysOf(account, content, id, window); }};
}
