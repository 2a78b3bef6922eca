/*
 * Declares the store of the group buy, which holds the general record as raw data and the award
 * rows as typed ones.
 */
#pragma once

#include <vector>

#include "app/Data/Rules/StuffInfo.h"
#include "engine/base/Json.h"
#include "engine/base/Weak.h"

// The guild's group buy. The session owns it.
class GroupBuyData : public virtual Mortal {
public:
    struct Row {
        void update(const Json& record);

        std::string award_id;
        int64_t need_cnt = 0, now_cnt = 0;
        bool can_get = false, has_got = false;
        std::vector<StuffInfo> awardList;
    };

    GroupBuyData();

    void setGroupBuyInfo(const Json& groupon_info);
    const Json& getGroupBuyInfo() const { return info_; }  // all but its rows
    // Pointers to single rows end when `setGroupBuyInfo` replaces the list.
    const std::vector<Row>& myData() const { return rows_; }

private:
    Json info_;
    std::vector<Row> rows_;
};
