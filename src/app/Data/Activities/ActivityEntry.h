#pragma once

#include <optional>

#include "app/Data/Rules/StuffInfo.h"
#include "engine/base/Json.h"

// One award of a list: `row["now_cnt"]` reads what only its kind has.
struct ClaimRow {
    Json fields;
    Json award_id;  // goes back as it came
    bool can_get = false, has_got = false;
    std::vector<StuffInfo> awardList;

    static std::vector<ClaimRow> listOf(const Json& rows);

    Json operator[](std::string_view field) const { return fields[field]; }
    bool claimable() const { return can_get && !has_got; }
    bool ahead() const { return !can_get && !has_got; }
};

// What a hub lists, and hands to the page of its kind.
struct ActivityEntry {
    std::string myId;       // its kind
    std::string myName;     // may hold a line break
    std::string myNameNew;  // on one line
    std::vector<ClaimRow> myData;
    Json value;  // as the server sent it, for the fields of its kind: `entry.value["end_time"]`

    std::vector<ClaimRow> myFullData;  // the sign-in's chests
    std::vector<StuffInfo> award;      // the lucky wheel's fields
    std::vector<std::string> record;   // who has won what, of the wheel, the grid and the sales

    static ActivityEntry of(std::string_view kind, std::string_view title, const Json& value, const Json& rows);
};

// The entries of a hub, and their red flags: the base of the hubs' stores.
class EntryStore {
public:
    const std::vector<ActivityEntry>& getAllActivityInfo() const { return entries_; }
    const ActivityEntry* getAllActivityInfoById(std::string_view kind) const;
    int getActivityIndex(std::string_view kind) const;                    // counted from 0; 0 for one that isn't listed
    const std::string& getActivityFirstKey() const { return firstKey_; }  // of the last list that had any
    std::string getTitleWithId(std::string_view kind) const { return titleIn(titles_, kind); }
    std::string getAllActivityStateByTag(std::string_view kind) const;  // its corner tag, or "normal"

    void setRedTip(std::string_view kind, bool on);
    bool getRedTip(std::string_view kind) const;
    bool getRedTip() const { return !redTips_.empty(); }

    static std::string titleIn(std::string_view titles, std::string_view kind);

protected:
    explicit EntryStore(std::string_view titles) : titles_(titles) {}

    // In the server's order, which `tags` are in.
    void setEntries(std::vector<ActivityEntry>, const Json& tags = {});
    void setRedTips(const Json& flagsByKind);

    std::vector<ActivityEntry> entries_;

private:
    std::string titles_;  // the key of a table of texts
    std::string firstKey_;
    Json tags_;  // by kind
    std::vector<std::string> redTips_;
};
