/*
 * Holds the carnival as the last replies described it: the days with their categories, the
 * standing and the final award. All of it enters through `setAllHappySkyInfo`, and the replies to
 * claims also show what was won. The flag of the whole carnival is pushed by the server, while
 * those of a day or category are worked out here from the claim rows.
 */
#include "app/Data/Activities/HappySkyData.h"

#include "app/Data/Rules/Awards.h"
#include "app/Network/Replies.h"
#include "app/Openers/Awards.h"
#include "engine/base/Services.h"

HappySkyData::HappySkyData() {
    the<Replies>().on(*this,
                      {Req::ActiveGetJoyInfo, Req::ActiveGetJoyAward, Req::ActiveGetJoyFinalAward, Req::NewDayInfo},
                      [this](const Json& data) { setAllHappySkyInfo(data["joy_info"]); });
    the<Replies>().on(*this, {Req::ActiveGetJoyAward, Req::ActiveGetJoyFinalAward},
                      [](const Json& data) { showAwardsFittingly(data["award_show"]); });
    the<Replies>().onRedPoint(*this, "joy_point", [this](const Json& on) { redServerTip_ = on.toBool(); });
}

void HappySkyData::setAllHappySkyInfo(const Json& joy) {
    // This stands before the check on the days, so a reply that brings just the final award still
    // updates it.
    if (const Json last = joy["final_point_info"]; last.exists()) {
        const std::vector<StuffInfo> awards =
            ComFunc::TidyAwardData({{last["award_item"].toText(), last["max_value"]}});
        final_ = {last, awards.empty() ? StuffInfo() : awards.front()};
    }
    // Without both day fields the former days and standing stay as they are.
    if (!joy["day_joy"].exists() || !joy["day_name"].exists()) return;
    standing_ = {joy["award_time"].toInt(), joy["day"].toInt(), joy["point"].toInt()};
    days_.clear();
    for (const Json& name : joy["day_name"].items()) {
        Day day{name.toText(), getTitleWithId(name.toText())};
        // The day is pushed at the end of the loop, so `days_.size()` is still its own index: the
        // second name goes with `day_joy[1]`.
        for (const Json& category : joy["day_joy"][days_.size()].items()) {
            const std::string kind = category["name"].toText();
            day.myData.push_back(ActivityEntry::of(kind, getTitleWithId(kind), category, category["award"]));
        }
        days_.push_back(std::move(day));
    }
}

const HappySkyData::Day* HappySkyData::getAllHappySkyInfoByItag(int64_t day) const {
    // The pointer leads into `days_`, which the next full reply rebuilds, so it mustn't be kept.
    return day >= 1 && day <= std::ssize(days_) ? &days_[day - 1] : nullptr;
}

bool HappySkyData::getRedTip(std::string_view day, std::string_view category) const {
    const auto tab = std::ranges::find(days_, day, &Day::myId);
    // The index counts from 0 and the standing from 1: on day 3, indices 0 to 2 pass and 3 is
    // refused.
    if (tab == days_.end() || tab - days_.begin() >= standing_.day) return false;
    return std::ranges::any_of(tab->myData, [&](const ActivityEntry& tasks) {
        return (category.empty() || tasks.myId == category) && std::ranges::any_of(tasks.myData, &ClaimRow::claimable);
    });
}
