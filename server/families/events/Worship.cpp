// The worship of the area's strongest lord: everybody may pay him his respects once a day, and is paid by the box that
// he has chosen for that day.

#include <algorithm>

#include "server/Routes.h"
#include "server/families/battles/Campaign.h"
#include "server/families/social/Boards.h"
#include "server/people/People.h"

namespace {

constexpr int leaderDecorations = 16;  // the guide that opens the worship
constexpr int daysOfWeek = 7;
constexpr size_t ranks = 3, heroesShown = 4;
constexpr std::string_view usualBox = "copper";

struct Worship {
    SAVED_AS("worship")
    std::vector<std::string> greatest;  // uids, from the strongest down
    int64_t week = 0;
    std::map<std::string, std::string, std::less<>> boxes;  // chosen by players this week, by the day of the week
    RECORD(greatest, week, boxes)
};

// From Monday, 1, on.
int64_t dayOfWeek(int64_t now) {
    return Calendar::dayOf(now) - (weekOf(now) * daysOfWeek - 3) + 1;
}

int64_t powerOf(const Call& call, const std::string& uid) {
    const Account* lord = People::find(call, uid);
    return lord ? People::strengthOf(call, *lord).ofBestTeam() : 0;
}

// Only those who may be the strongest are made: making a whole area takes long.
std::vector<std::string> likelyGreatest(const Call& call) {
    constexpr size_t looked = 8;
    std::vector<Resident> all = call.world.inhabitants.of(call.account.areaId, call.content());
    std::ranges::stable_sort(all, std::greater{}, [](const Resident& one) { return double(one.lv) * (1 + one.zeal); });
    std::vector<std::string> uids;
    for (const Resident& one : all)
        if (uids.size() < looked) uids.push_back(one.uid);
    return uids;
}

// A made-up lord plans the week's remaining days on his first visit.
std::optional<std::string> planOf(const Call& call, const std::string& lord, int64_t day) {
    if (!People::isMadeUp(lord)) return {};
    const int64_t monday = weekOf(call.now) * daysOfWeek - 3;
    const int64_t visit = People::nextOnline(call, lord, Calendar::startOf(monday));
    if (visit > call.now || visit >= Calendar::startOf(monday + day - 1)) return {};
    const uint64_t seed = call.world.inhabitants.resident(call.account.areaId, lord, call.content())->seed;
    const double mood = Random(seed + uint64_t(weekOf(call.now) * daysOfWeek + day)).real();
    return mood < 0.4 ? "copper" : mood < 0.8 ? "silver" : "gold";
}

std::optional<std::string> boxChosenFor(const Call& call, const Worship& worship, int64_t day) {
    const auto chosen = worship.boxes.find(std::to_string(day));
    return chosen == worship.boxes.end() ? planOf(call, worship.greatest.front(), day) : chosen->second;
}

// Made-up players never grow, and a real one comes by here at each login: so it is enough to look whether the sender
// has overtaken somebody.
const Worship& worshipOf(Call& call) {
    const Worship& known = std::as_const(call.area()).state<Worship>();
    std::vector<std::string> uids = known.greatest;
    std::erase_if(uids, [&](const std::string& uid) { return !People::find(call, uid); });
    if (uids.size() < ranks) uids = likelyGreatest(call);
    if (call.account.hasLeader() && !std::ranges::count(uids, call.account.uid)) uids.push_back(call.account.uid);
    std::vector<Ranked> order;
    for (const std::string& uid : uids) order.push_back({uid, powerOf(call, uid)});
    sortRanked(order);
    order.resize(std::min(order.size(), ranks));
    uids.clear();
    for (const Ranked& one : order) uids.push_back(one.uid);

    const int64_t week = weekOf(call.now);
    if (uids == known.greatest && week == known.week) return known;
    const bool overtaken = !known.greatest.empty() && uids.front() != known.greatest.front();
    Worship next{uids, week, week == known.week ? known.boxes : decltype(known.boxes){}};
    // Today's box stays that of the lord who steps down; his successor chooses from tomorrow on.
    if (overtaken && week == known.week)
        if (const auto box = boxChosenFor(call, known, dayOfWeek(call.now)))
            next.boxes.emplace(std::to_string(dayOfWeek(call.now)), *box);
    Worship& worship = call.area().state<Worship>();
    worship = std::move(next);
    if (overtaken && uids.front() == call.account.uid)
        call.announce({call.account.property.username + "|yellow", " is now the strongest lord of the realm!"},
                      Broadcast::upperBanner);
    return worship;
}

// Only the first stands among his heroes, whose records take long.
Json recordOf(Call& call, const Account& lord, size_t rank) {
    const Json cards = rank == 1 ? People::cardsOf(call, lord, heroesShown) : Json::array({});
    return People::headOf(call, lord).with("cards", cards);
}

void tellWorship(Call& call) {
    const Worship worship = worshipOf(call);
    Json week{{"today_week_num", dayOfWeek(call.now)}};
    for (int64_t day = 1; day <= daysOfWeek; ++day) {
        const std::optional<std::string> box = boxChosenFor(call, worship, day);
        week = week.with(std::to_string(day),
                         {{"box_level", box.value_or(std::string(usualBox))}, {"has_set", box.has_value()}});
    }
    std::vector<Json::Member> tops;
    for (const std::string& uid : worship.greatest)
        if (const Account* lord = People::find(call, uid))
            tops.push_back({std::to_string(tops.size() + 1), {{uid, recordOf(call, *lord, tops.size() + 1)}}});
    call.reply("worship_info", {{"has_worship", amountIn(call.account.today, "worship") > 0},
                                {"worship_config", call.own("worship")},
                                {"week_message", week},
                                {"top_uids", Json::object(tops)}});
}

void kneel(Call& call) {
    requireFeature(call.account, leaderDecorations, call.content());
    const Worship& worship = worshipOf(call);
    require(worship.greatest.front() != call.account.uid, "You are the strongest lord yourself.");
    call.useDaily("worship", 1);
    const std::string box = boxChosenFor(call, worship, dayOfWeek(call.now)).value_or(std::string(usualBox));
    call.award(call.own("worship").need(box)["other_get"]);
    call.deed("worship");
    tellWorship(call);
}

void chooseBox(Call& call) {
    const Worship& worship = worshipOf(call);
    require(worship.greatest.front() == call.account.uid, "Only the strongest lord chooses the boxes.");
    const Json level = call.rowNamedBy("box_level", call.own("worship"));
    const int64_t day = call.count("week_day", dayOfWeek(call.now) + 1, daysOfWeek);
    require(!boxChosenFor(call, worship, day), "That day's box has been chosen.");
    call.payAll(level["cost"]);
    call.award(level["get"]);
    call.area().state<Worship>().boxes[std::to_string(day)] = call.text("box_level");
    call.deed("worship");
    tellWorship(call);
}

}  // namespace

void addWorship(Routes& routes) {
    // At midnight the worshipper's day begins anew.
    for (const Request request : {Req::WorshipWorshipInfo, Req::NewDayInfo}) routes.on(request, tellWorship);
    routes.on(Req::WorshipKneelOther, kneel);
    routes.on(Req::WorshipSetWeekAward, chooseBox);
}
