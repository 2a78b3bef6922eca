/*
 * Keeps the entries and red dots of two award lists and fills them from server replies. Each
 * constructor registers its handlers, which turn the reply's JSON into entries and pass them to
 * `setEntries`. The usual awards are also sorted: urgency sets an order of kinds in `orderlist_`,
 * and later replies are arranged by that order. The awards for returning players stay in the order
 * of the reply.
 */
#include "app/Data/Activities/ActivityAwardData.h"

#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/Timers.h"
#include "app/Language/Language.h"
#include "app/Network/Replies.h"
#include "app/Openers/Awards.h"
#include "app/Openers/Toast.h"
#include "engine/base/Services.h"

namespace {

// The smallest number of tickets that lights the dot: 10 leave it dark, 11 light it.
constexpr int64_t ticketsWorthADot = 11;

// The server's name of a red point, then the kind whose dot it sets. The first four differ, so the
// dot has to be stored under the second name for `isRed` to find it.
constexpr std::pair<std::string_view, std::string_view> kindsOfRedPoints[]{
    {"lv_up_point", "lv_up_award"},
    {"honor_point", "honor_award"},
    {"continue_7_point", "continue_7_login"},
    {"daily_task_point", "daily_task"},
    {"month_award", "month_award"},
    {"year_month_allowance", "year_month_allowance"},
    {"five_star_assess", "five_star_assess"},
    {"full_sign_award", "full_sign_award"},
    {"task_award", "task_award"}};

}  // namespace

ActivityAwardData::ActivityAwardData() : EntryStore("ActivityAwardDataTitle") {
    Replies& replies = the<Replies>();
    // The same data may come with several replies. Only a successful reply to the hub's own
    // request works the order out anew; with others the rows stay where they are.
    replies.take(*this, Merge::usualAward, [this](const Json& data) {
        setAllActivityInfo(data,
                           the<Replies>().succeeding(Req::ActiveGetUsualActiveInfo) ? Order::anew : Order::remembered);
    });
    replies.on(*this, {Req::ActiveGetUsualAward}, [](const Json& data) { showAwardsOneByOne(data["award_show"]); });
    replies.on(*this, {Req::BuyGetStamimaFree}, [](const Json&) {
        using Language::getLanText;
        showToast(getLanText("getOk") + the<DICT>().serverMainCfg["free_stamina"].toText() + getLanText("dotStamin"));
    });
    for (const auto& [point, kind] : kindsOfRedPoints)
        replies.onRedPoint(*this, point, [this, id = kind](const Json& on) { setRedTip(id, on.toBool()); });
}

bool ActivityAwardData::isRed(std::string_view kind) const {
    // These two are worked out at each call from the player's present state, so no stored flag has
    // to be kept up to date.
    if (kind == "stamina_award")
        return ComFunc::checkGetStamina().canGet || ComFunc::getInReplenishStatimaType().canGet;
    if (kind == "dudu_ticket") return the<UserData>().getUserInfo().ticket_ >= ticketsWorthADot;
    return getRedTip(kind);
}

ActivityEntry ActivityAwardData::entryOf(const Json& element) {
    // Checked first because this element may hold two members, the monthly sign-in and the award
    // for signing in fully. They become one entry, the second as its `myFullData`.
    if (const Json days = element["month_award"]; days.exists()) {
        ActivityEntry signIn = ActivityEntry::of("month_award", getTitleWithId("month_award"), element, days);
        signIn.myFullData = ClaimRow::listOf(element["full_sign_award"]);
        return signIn;
    }
    // Needs at least one member; the caller leaves empty elements out. Only the first member is
    // read.
    const auto [kind, value] = element.members().front();
    // A side effect of reading the entry: the task boxes are kept apart from the rows, for
    // `getDailyTaskBox`.
    if (kind == "daily_task") dailyTaskBox_ = ClaimRow::listOf(value["taskToken_award"]);
    // These two kinds wrap their rows in a record with an "award" field; for the others the value
    // itself is the rows.
    const bool holdsRows = kind == "daily_task" || kind == "growth_fund";
    return ActivityEntry::of(kind, getTitleWithId(kind), value, holdsRows ? value["award"] : value);
}

int ActivityAwardData::urgencyOf(const std::string& kind) const {
    // The highest number comes first: 3 for a newbie's honor award, 2 for the daily tasks while
    // that guide runs, then 1 with a red dot and 0 without.
    if (kind == "honor_award" && the<UserData>().getUserInfo().newbie_) return 3;
    if (kind == "daily_task" && isOpenGuideRunning("2_6")) return 2;
    return isRed(kind);
}

void ActivityAwardData::setAllActivityInfo(const Json& data, Order order) {
    // A reply without this part leaves entries and order as they were.
    if (!data["usual_award"].exists()) return;
    std::vector<ActivityEntry> entries;
    for (const Json& element : data["usual_award"].items())
        if (element.isObject() && !element.empty()) entries.push_back(entryOf(element));
    setEntries(std::move(entries), data["active_type"]);

    // The list starts in the server's order, and the stable sort keeps that order among equals:
    // kinds a, b, c, d with urgency 0, 1, 0, 3 become d, b, a, c. The sort below then places each
    // entry by its kind's position in this list. While the list is still empty, all entries tie
    // and keep the server's order.
    if (order == Order::anew) {
        orderlist_.clear();
        for (const ActivityEntry& entry : entries_) orderlist_.push_back(entry.myId);
        std::ranges::stable_sort(orderlist_, std::greater(),
                                 [this](const std::string& kind) { return urgencyOf(kind); });
    }
    // A kind that has come since then stands last.
    std::ranges::stable_sort(entries_, {},
                             [this](const ActivityEntry& entry) { return std::ranges::find(orderlist_, entry.myId); });
}

BackAwardData::BackAwardData() : EntryStore("BackAwardDataTitle") {
    the<Replies>().take(*this, Merge::returnInfo, [this](const Json& data) { setAllActivityInfo(data); });
    the<Replies>().on(*this, {Req::ActiveGetReturnAward},
                      [](const Json& data) { showAwardsOneByOne(data["award_show"]); });
    the<Replies>().onRedPoint(*this, "return", [this](const Json& flags) { setRedTips(flags); });
}

void BackAwardData::setAllActivityInfo(const Json& data) {
    const Json info = data["return_info"];
    // Without this part the earlier entries stay.
    if (!info.exists()) return;
    std::vector<ActivityEntry> entries;
    // One element may hold several kinds, and each becomes an entry of its own. The end time
    // stands once beside the list, so it is copied into every value.
    for (const Json& element : info["award"].items())
        for (const auto& [kind, value] : element.members())
            entries.push_back(ActivityEntry::of(kind, getTitleWithId(kind), value.with("end_time", info["end_time"]),
                                                value["award"]));
    setEntries(std::move(entries));
}
