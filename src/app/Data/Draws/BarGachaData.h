#pragma once

#include <optional>
#include <vector>

#include "app/Data/Rules/StuffInfo.h"
#include "engine/base/Weak.h"

// The prices and the free draws of the gold draw or the diamond draw. Times are the server's.
struct DrawInfo {
    void update(const Json& info);
    bool isFree() const;

    int64_t single_cost = 0, ten_cost = 0;
    std::optional<int64_t> next_free_gacha_time;
    std::optional<int> rest_cnt;  // the free draws left today, where they are counted
    int total_cnt = 0;
    std::optional<int> need_gacha_cnt;  // the draws before the one that is sure to bring a hero
    int discount = 10;                  // the price in tenths, until `end_stamp`
    int64_t end_stamp = 0;
};

// The VIP draw, whose heroes change every `period_hour` hours from `start_date` on.
struct VipDrawInfo {
    int64_t vip_cost = 999'999;
    int64_t start_date = 0, period_hour = 0;
    std::vector<StuffInfo> pathData;  // the heroes of the day, the humblest first
    std::vector<StuffInfo> weekData;  // the hero of the week
};

// The hero draws: what they cost, when they are free, and what the last one brought. The session owns it.
class BarGachaData : public virtual Mortal {
public:
    struct FreeDraws {
        bool gold = false, coin = false;
        bool operator==(const FreeDraws&) const = default;
    };

    BarGachaData();

    void setBaseInfo(const Json& infos);  // replaces all three; nothing changes nothing
    const DrawInfo& getGoldGachaInfo() const { return gold_; }
    const DrawInfo& getCoinGachaInfo() const { return coin_; }
    const VipDrawInfo& getVipGachaInfo();

    const std::vector<StuffInfo>& getResultInfo() const { return aWarddata_; }
    const std::string& getResultExInfo() const { return exText_; }  // about its extra gift, if it had one

    FreeDraws getRedTip() const;
    bool getRedBiDeTip() const { return coin_.need_gacha_cnt == 0; }  // the next diamond draw is sure to bring a hero

private:
    void takeResult(const Json& data);

    DrawInfo gold_, coin_;
    Json vipInfo_;
    std::optional<VipDrawInfo> vip_;  // made from it when it is first asked for
    std::vector<StuffInfo> aWarddata_;
    std::string exText_;
};
