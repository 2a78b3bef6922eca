#pragma once

#include <array>
#include <optional>
#include <vector>

#include "app/Data/Rules/StuffInfo.h"
#include "engine/base/Weak.h"

// The draw of a featured hero, with its ranking by points.
struct FeaturedDraw {
    struct Ranked {
        void update(const Json& row);

        std::string username;
        int64_t score = 0;
        Json record;  // whole, for the avatar
    };
    struct Box {
        void update(const Json& row);

        int64_t jifen_id = 0;  // the points that it needs
        bool has_got = false, can_get = false;
        Json award;
    };

    void update(const Json& info);

    std::string current_card;
    int64_t single_cost = 0, ten_cost = 0;
    int64_t rank = -1, jifen = 0;  // the player's; -1: unranked
    Json award_top_6;              // texts of the first bands of ranks
    std::vector<Ranked> limit_gacha_top;
    std::array<std::vector<StuffInfo>, 10> awardTop30Data;  // by band, each with its best first
    std::vector<Box> awardBox7Data;
};

// The featured draw and its red dot. The session owns it.
class PrayGodOrderData : public virtual Mortal {
public:
    PrayGodOrderData();

    void setInfo(const Json& info);  // nothing keeps the last one
    const std::optional<FeaturedDraw>& getInfo() const { return info_; }
    void setRedTip(bool on = false) { red_ = on; }
    bool getRedTip() const { return red_; }

private:
    std::optional<FeaturedDraw> info_;
    bool red_ = false;
};
