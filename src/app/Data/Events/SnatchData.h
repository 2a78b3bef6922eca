#pragma once

#include <vector>

#include "app/Data/Rules/StuffInfo.h"
#include "engine/base/Weak.h"

// One cycle of a good of the lottery: players buy shares until the goal is reached, and one share wins.
struct SnatchGood {
    void update(const Json& record);

    StuffInfo award;
    int64_t award_value = 0, cycle = 0, good_id = 0;
    std::string name, desc;
    int64_t now_pledged = 0, pledge_goal = 0;
    int64_t cost_coin = 0, cost_token = 0;  // of a share
    std::string end_time;                   // empty while the cycle is open
    bool my_hit = false;
};

struct SnatchDetails : SnatchGood {
    void update(const Json& record);

    int64_t my_pledged = 0;
    std::vector<int64_t> my_nums;
    std::vector<Json> tips;
    int64_t hit_num = 0;  // 0 until it is drawn
    std::string hit_username;
    int64_t hit_pledged = 0, latest_cycle = 0;
};

// The lottery: its goods, the player's entries, wins and tokens. The session owns it.
class SnatchData : public virtual Mortal {
public:
    struct Most {
        enum class Limit { max, coin, token };

        int64_t shares = 0;
        Limit limit = Limit::max;
        bool operator==(const Most&) const = default;
    };

    SnatchData();

    void setLotteryInfo(const Json& info);
    const std::vector<SnatchGood>& getLotteryInfoAward() const { return goods_; }
    const std::vector<Json>& getLotteryInfoRecord() const { return records_; }
    void setLotteryDetails(const Json& details);
    const SnatchDetails& getLotteryDetails() const { return details_; }
    void setMyLotteryInfo(const Json& entries);
    const std::vector<SnatchGood>& getMyLotteryInfo() const { return mine_; }
    void setMyHitLog(const Json& log) { hitLog_ = log.items(); }
    const std::vector<Json>& getMyHitLog() const { return hitLog_; }
    void setLotteryToken(int64_t count = 0) { tokens_ = count; }
    int64_t getLotteryToken() const { return tokens_; }

    // How many shares the player can buy, and what keeps them from more. A cost of 0 sets no limit.
    Most getMaxSnatchNumber(int64_t tokenCost, int64_t coinCost, int64_t cap) const;

private:
    std::vector<SnatchGood> goods_, mine_;
    SnatchDetails details_;
    std::vector<Json> records_, hitLog_;
    int64_t tokens_ = 0;
};
