#pragma once

#include "app/Data/Activities/ActivityEntry.h"
#include "engine/base/Weak.h"

// The running activities, the last results of their draws, and the chain of awards for time spent in the game, whose
// countdown it keeps on the device. The session owns it.
class ActivityData final : public EntryStore, public virtual Mortal {
public:
    static constexpr int64_t noTimeAwardLeft = -1, noCountdown = 999999;

    ActivityData();

    void setAllActivityInfo(const Json& data);

    // A time award's id is its waiting time in seconds; the first row is the one that counts down.
    void setTimeAward(const Json& list);
    const ActivityEntry* getTimeAward() const { return timeAward_ ? &*timeAward_ : nullptr; }
    // The seconds to wait as of the reading before, or one of the two marks above. Each reading counts the wait down.
    int64_t getTimeAwardTime();
    void setTimeAwardNone(const Json& awardId);
    static constexpr int64_t getHuNextTime() { return 0; }
    const std::vector<StuffInfo>& getTimeResultAward() const { return resultInfo_; }

    // The draw by camera.
    Json getARGachaAward(std::string_view marker) const { return arGachaInfo_[marker]; }
    Json awardShowData;  // the last draw's whole reply
    std::optional<int64_t> restArCnt;
    std::vector<Json> gachaDataArr;  // the award maps won since the camera was started
    int simulatedVisits = 0;         // to the view that stands in for a camera

    // The last results: award lists, and where the wheel and the grid stopped.
    Json eggAward, luckyAward, rollLuckyAwardInfo;
    std::vector<int> luckyAwardIds;  // a place for each spin
    int64_t rollLuckyAwardId = -1;
    Json wheelRank = Json::object();

private:
    ActivityEntry entryOf(const std::string& kind, const Json& value) const;
    void takeResults();

    std::optional<ActivityEntry> timeAward_;
    int64_t Pro = 0;  // the device's clock at the last reading
    std::vector<StuffInfo> resultInfo_;
    Json arGachaInfo_;
};
