#pragma once

#include <vector>

#include "app/Data/Rules/StuffInfo.h"
#include "engine/base/Weak.h"
#include "rules/leader/Gems.h"

// The player's standing in the gem mine.
struct MineInfo {
    void update(const Json& block);
    bool isTop() const { return next_lv_exp <= 0; }
    double fill() const { return isTop() ? 0 : 100 * double(now_lv_exp) / double(next_lv_exp); }  // per cent

    int lv = 1;
    int64_t now_lv_exp = 0, next_lv_exp = 0;
    int64_t mine_cnt = 0, last_recover_time = 0;  // the free digs as they stood at that time
};

// A player as the mine shows him.
struct MineVisitor {
    void update(const Json& record);

    std::string armatureId, lgwid;  // his figure, and the weapon in its hand
    std::string name, use_title, guild_name;
    int miner_lv = 1;
};

// The gem mine: the miner's level and free digs, who is there, and what the last dig found. The session owns it.
class GemDigData : public virtual Mortal {
public:
    GemDigData();

    static Gems::Digs terms();

    void setMineInfo(const Json& block);
    const MineInfo& getMineInfo() const { return mineInfo; }
    int64_t getCurFreeCount() const;

    void setPlayerInfo(const Json& list) { playerInfo = list; }
    std::vector<MineVisitor> getPlayerInfo() const;  // the player himself first

    void setAwardInfo(const Json& awardShow);
    const std::vector<StuffCount>& getAwardInfo() const { return awardInfo; }
    const std::vector<StuffInfo>& getShowAwardInfo() const { return showAwardInfo; }  // the best gems first

private:
    MineInfo mineInfo;
    Json playerInfo;
    std::vector<StuffCount> awardInfo;
    std::vector<StuffInfo> showAwardInfo;
};
