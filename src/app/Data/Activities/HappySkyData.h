#pragma once

#include "app/Data/Activities/ActivityEntry.h"
#include "engine/base/Weak.h"

// The carnival of an area's first days: a tab for each day with its categories of tasks, and a final award for the
// points that they bring. The session owns it.
class HappySkyData final : public virtual Mortal {
public:
    struct Day {
        std::string myId, myName;
        std::vector<ActivityEntry> myData;  // its categories
    };
    struct Standing {
        int64_t award_time = 0;  // from when the final award can be claimed
        int64_t day = 0;         // the one reached, counted from 1
        int64_t point = 0;
    };
    struct FinalAward {
        Json fields = Json::object();
        StuffInfo awardinfo;
    };

    HappySkyData();

    void setAllHappySkyInfo(const Json& joy);
    const std::vector<Day>& getAllHappySkyInfo() const { return days_; }
    const Day* getAllHappySkyInfoByItag(int64_t day) const;  // counted from 1
    const Standing& getAllHappySkyExInfo() const { return standing_; }
    const FinalAward& getHappySkyLastInfo() const { return final_; }
    static std::string getTitleWithId(std::string_view name) { return EntryStore::titleIn("HappySkyDataTitle", name); }

    bool getRedTip() const { return redServerTip_; }
    // A task can be claimed on that day, if it has been reached; without a category, in any.
    bool getRedTip(std::string_view day, std::string_view category = {}) const;

private:
    std::vector<Day> days_;
    Standing standing_;
    FinalAward final_;
    bool redServerTip_ = false;
};
