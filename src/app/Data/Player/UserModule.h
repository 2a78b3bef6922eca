#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/Json.h"

// One server of the server list.
struct AreaInfo {
    std::string id;
    std::string name;
    std::string showName;  // as the server-choice screen shows it
    int area_pos_show = 0;
    int state = 0;
    std::string url, ws_url, charge_url;
};

// A head picture: whose head, in which frame.
struct AvatarInfo {
    std::string avatar;
    std::string frame = "normal";

    // What `info` lacks is the leader's own head and the plain frame.
    static AvatarInfo of(const Json& info, std::string_view leaderId);
    bool operator==(const AvatarInfo&) const = default;
};

// The account's character on one server.
struct OwnCharacter {
    std::string area_id;
    std::string username;
    int lv = 1;
    int vip_lv = 0;
    AvatarInfo avatar_info;
    std::optional<AreaInfo> areaInfo;  // none when the server list lacks the area
};

// The player's record, filled only by replies. `UserData` owns the one there is.
struct UserModule {
    static constexpr std::string_view noFashion = "-1";

    // Merges a reply's data block. With an open id it also chooses the area and sets the application's addresses.
    void update(const Json& data, std::optional<int> maxVipLevel = {});
    void setAreaId(std::string_view areaId);  // an empty id changes nothing
    void enterArea(std::string_view areaId);  // sets its addresses too; an area that is not listed changes nothing
    const AreaInfo* getAreaInfo(std::string_view areaId) const;  // null when the server list lacks it
    const AreaInfo* getAreaInfo() const { return getAreaInfo(areaid_); }

    // The account and its servers.
    std::string uid_;
    std::string openid_;
    bool is_new_ = false;
    std::string areaid_ = "1";
    std::string recent_login_ = "0";
    std::map<std::string, AreaInfo, std::less<>> allserverlist_;  // by area id
    std::map<int, AreaInfo> newServerList_;                       // by display position
    std::vector<OwnCharacter> myserverlist_;

    // Who the player is.
    std::string name_ = "Nameless Lord";
    std::string title_;
    std::string leader_id_;
    int lv_ = 1;
    int maxlv_ = 100;
    int64_t next_lv_gap_ = 800;  // experience still missing to the next level
    int64_t now_lv_exp_ = 200;   // gathered within this level

    // VIP.
    int viplv_ = 0;
    Json vipInfo_ = Json::object();  // today's purchases by kind ("buy_statima_times"), and the meals claimed
    int pelu_vip_ = 0;               // on the partner's social platform
    int64_t next_viplv_need_coin_ = 0;
    int64_t this_viplv_now_coin_ = 0;
    int has_charged_ = 0;  // 0 never topped up, 1 the first top-up's award waits, 2 it is collected

    // Currencies.
    int64_t gold_ = 0, coin_ = 0, food_ = 0;
    int64_t generalToken_ = 0, taskToken_ = 0, pvpToken_ = 0, featsToken_ = 0;
    int64_t chaosToken_ = 0, gachaToken_ = 0, guildToken_ = 0;
    Json shop_refresh_time_ = Json::object();

    // What grows back with time, each with the server time of its last step.
    int64_t stamina_ = 0, refresh_time_ = 0;
    int64_t ticket_ = 0, refresh_ticket_time_ = 0;
    int64_t skill_point_ = 0, skill_point_update_time_ = 0;

    // Looks.
    std::string shaper_;  // the shapeshift form in use; empty for none
    std::vector<std::string> owned_shaper_;
    std::string city_fashion_{noFashion};
    std::string leader_fashion_{noFashion};
    std::map<std::string, int64_t> fashion_record_;  // when each fashion expires
    bool use_fashion_lgw_ = true;                    // a fashion shows the god weapon instead of its own
    std::string use_title_;
    AvatarInfo avatar_info_;

    // Guild and company.
    std::string guild_id_, guild_name_;
    std::vector<std::string> apply_guid_;
    bool can_join_guild_active_ = true;
    bool can_red_gift_ = true;
    std::string room_id_;       // the team room in the god-weapon palace; empty for none
    std::string popular_king_;  // a uid
    int64_t heroism_ = 0, popular_ = 0, left_gift_times_ = 0;
    bool has_send_free_flower_ = false;

    // Tutorial.
    bool newbie_ = false;
    bool first_newbie_ = false, second_newbie_ = false;
    int newbie_step_ = -1;      // 0: no leader has been created yet
    int next_guide_step_ = -2;  // above 0: that guide picture is due
    bool has_put_gem_ = false;

private:
    void takeServers(const Json& partition);
    void takeCharacters(const Json& uids);
    void chooseArea();
    void takeProperty(const Json&);
    void takeAmounts(const Json& property);
    void takeLooks(const Json& property);
    void takeCompany(const Json& property);
    void setNewBieEnd();

    bool rdNew = false;  // the tutorial flag of the last property block
};
