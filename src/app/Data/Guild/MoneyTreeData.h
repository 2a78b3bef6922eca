#pragma once

#include <string>

#include "engine/base/Json.h"
#include "engine/base/Weak.h"

// The guild's money tree, and what the player's last shake and pick brought. The session owns it.
class MoneyTreeData : public virtual Mortal {
public:
    struct Tree {
        void update(const Json& record);

        int lv = 0;
        int64_t current_exp = 0, next_exp = 0, will_get_gold = 0, has_got_gold = 0;
        int64_t tree_times = 0, cost_coin = 0;  // shakes left today, and what the next costs
        double extra_add = 0;
        bool tree_got = false;  // the day's gold is gathered
    };

    MoneyTreeData();

    void setMyMoneyTreeInfo(const Json& guild);  // from "tree_system", when it is there
    const Tree& getMyMoneyTreeInfo() const { return tree_; }

    void setMonyShakeInfo(const Json& award_show);
    const std::string& getMonyShakeInfo() const { return shaken_; }
    void setHaveMoneyInfo(const Json& award_show);
    const std::string& getHaveMoneyInfo() const { return picked_; }

    void setMoneyOrderInfo(const Json& ranking) { ranking_ = ranking; }
    const Json& getMoneyOrderInfo() const { return ranking_; }

private:
    Tree tree_;
    std::string shaken_, picked_;
    Json ranking_;
};
