/*
 * Keeps the worship record as the server sends it and answers questions from it on demand: costs,
 * gifts, the day's box and the red dot. Only the ranking is worked out in advance, whenever a
 * record arrives.
 */
#include "app/Data/Events/WorshipData.h"

#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/Awards.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/Network/Replies.h"
#include "app/Openers/Awards.h"
#include "engine/base/Services.h"

namespace {

constexpr int ranks = 3, daysOfWeek = 7;

// An absent flag doesn't count.
bool isFalse(const Json& flag) {
    return flag.isBool() && !flag.toBool();
}

}  // namespace

WorshipData::WorshipData() {
    the<Replies>().on(*this,
                      {Req::WorshipWorshipInfo, Req::WorshipSetWeekAward, Req::WorshipKneelOther, Req::NewDayInfo},
                      [this](const Json& data) { setInfo(data["worship_info"]); });
    the<Replies>().on(*this, {Req::WorshipSetWeekAward, Req::WorshipKneelOther},
                      [](const Json& data) { showAwardsFittingly(data["award_show"]); });
}

void WorshipData::setInfo(const Json& record) {
    if (!record.exists()) return;
    info_ = record;
    top_.clear();
    for (int rank = 1; rank <= ranks; ++rank) {
        // Ranks are keyed "1" to "3" and each holds a list, of which the first holder counts.
        // Stopping at the first empty rank keeps the list without gaps, so that its index is the
        // rank less one.
        const std::vector<Json> holders = record["top_uids"][std::to_string(rank)].items();
        if (holders.empty()) break;
        top_.push_back(holders.front().with("leader_attr", {}).with("god_weapon_info", {}));
    }
    // With an empty ranking the former id remains, which is why redTip tests the ranking before it
    // compares ids.
    if (!top_.empty()) firstUid_ = top_.front()["uid"].toText();
}

WorshipData::Costs WorshipData::getCost() const {
    Costs costs;
    const Json config = info_["worship_config"];
    // Until a record with prices has come, the caller gets the placeholder costs of 99999.
    if (!config.exists()) return costs;
    for (size_t level = 0; level < myType.size(); ++level) {
        const std::vector<Json::Member> gains = config[myType[level]]["get"].members();
        costs.coins[level] = config[myType[level]]["cost"]["coin"].toInt();
        // The box is named by the key of the first gain, not by its value.
        costs.items[level] = gains.empty() ? "" : gains.front().key;
    }
    return costs;
}

std::vector<StuffInfo> WorshipData::geOtherGet(std::string_view level) const {
    return ComFunc::TidyAwardData(info_["worship_config"][level]["other_get"]);
}

std::vector<StuffInfo> WorshipData::geWorshipId(std::string_view level) const {
    return ComFunc::TidyAwardData(info_["worship_config"][level]["get"]);
}

WorshipData::Day WorshipData::getWorshipDayData() const {
    // The weekday serves as number and as key: on day 3 the box level is read from entry "3", and
    // that level then selects the gifts.
    const Json week = getSevenData(), today = week["today_week_num"];
    return {geOtherGet(week[today.toText()]["box_level"].toText()), int(today.toInt())};
}

// Looks only at days after today. If today is 3, day 4 is set and day 5 is not, the answer is 5;
// on day 7 there is no later day, so it is 0.
int WorshipData::getWorshipSetDay() const {
    const Json week = getSevenData();
    const int64_t today = week["today_week_num"].toInt();
    for (int day = 1; day <= daysOfWeek; ++day)
        if (day > today && isFalse(week[std::to_string(day)]["has_set"])) return day;
    return 0;
}

// The dot needs someone to worship, an explicit "not yet worshipped" from the server, the feature
// open, and a first in rank other than the player.
bool WorshipData::redTip() const {
    return !top_.empty() && isFalse(info_["has_worship"]) && ComFunc::checkOpen(Feature::leaderDec, Quiet::yes) &&
           firstUid_ != the<UserData>().getUserInfo().uid_;
}
