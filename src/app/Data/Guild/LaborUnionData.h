#pragma once

#include <map>
#include <optional>
#include <vector>

#include "app/Data/Player/Walker.h"
#include "engine/base/Color.h"
#include "engine/base/Json.h"
#include "engine/base/Weak.h"

// By their numbers in a member's record.
enum class GuildPost { master = 1, deputy, godOfWar, tiger, member };

struct GuildMember {
    void update(const Json& record);
    bool isAtLeast(GuildPost post) const { return position <= int(post); }

    std::string uid, name;
    int position = int(GuildPost::member);
    Json player;  // the whole record, for heads, cards and menus
};

// The player's own guild, or one of a list.
struct GuildInfo {
    struct ApplyCondition {
        void update(const Json& record);

        bool on = false;  // whoever is strong enough joins at once
        int64_t total_strength = 0;
    };

    void update(const Json& record);

    std::string guid, name, notice, introduce;
    std::string uid, leader_name;  // the master's
    Json leader;                   // his whole record
    int top = 0, lv = 0, people = 0, total_people = 0;
    int64_t exp = 0, next_exp = 0;
    std::map<std::string, int64_t> del_member_times;  // today, by who has expelled so many
    int apply_state = 0;                              // in a list: 1, the player may apply; 2, he has
    ApplyCondition apply_condition;
};

// The last list of guilds, and the player's own guild: its record, members, posts and applications. What its events
// keep stands in the stores beside this one. The session owns it.
class LaborUnionData : public virtual Mortal {
public:
    LaborUnionData();

    // "current_page", "total_page" and "guilds". Nothing keeps the last list.
    void setUnListData(const Json& list) { unList_ = list.orElse(unList_); }
    const Json& getUnListData() const { return unList_; }

    // From a reply's "guild"; a block that it lacks stays as it was.
    void setMyUnInfo(const Json& guild);
    const GuildInfo& getMyUnInfo() const { return info_; }
    void setMyUnMberMessage(const Json& guild);
    const std::vector<GuildMember>& getMyUnMyMberMessage() const { return members_; }  // by post
    const std::vector<Json>& getMyUnAppleMberMessage() const { return applications_; }

    const GuildMember* getMyPosInUnByUid(std::string_view uid) const;  // null for who isn't a member
    const GuildMember* getMyself() const;
    bool isGuildMenmber(int post) const;  // whether somebody holds it
    static std::string getPerPos(int post);
    static Color getPerColorPos(int post);

    // Applications wait for this player, who is the master or his deputy.
    bool getGuildApplicationRed() const;
    void setGuildRed(bool red) { guildRed_ = red; }
    bool getGuildRed() const { return guildRed_; }

    int64_t PostTime = 0;  // when the player last advertised the guild

    // Who walks about in the hall: the player first, then up to seven others, the highest posts before the rest.
    std::vector<Walker> getMyUnMberAnmate() const;

private:
    Json unList_ = Json::object();
    GuildInfo info_;
    std::vector<GuildMember> members_;
    std::vector<Json> applications_;
    bool guildRed_ = false;
};
