#pragma once

#include "server/States.h"

class Content;

// The members of a reply's "property" that are kept as they are sent. A feature adds more through `Routes::property`.
struct Property {
    struct Avatar {
        std::string avatar;
        std::string frame = "normal";
        RECORD(avatar, frame)
    };
    struct Gift {
        int64_t heroism = 0, popular = 0, left_gift_times = 0;
        bool has_send_free_flower = false;
        RECORD(heroism, popular, left_gift_times, has_send_free_flower)
    };

    std::string username, leader;
    int lv = 1;
    int64_t refresh_time = 0, refresh_ticket_time = 0, skill_point_update_time = 0;
    int pelu_vip = 0, has_charged = 0;
    int64_t this_viplv_now_coin = 0;

    std::string shaper, city_fashion = "-1", leader_fashion = "-1", use_title;
    std::set<std::string> owned_shaper;
    Amounts fashion_record;
    bool use_fashion_lgw = true;
    Avatar avatar_info;

    std::string guild_id, guild_name, popular_king, room_id;
    std::set<std::string> apply_guid;
    bool can_join_guild_active = true, can_red_gift = false;
    Gift gift;

    static constexpr int pastTheTutorial = 17;

    bool newbie = false, has_put_gem = false;
    int newbie_step = 0;  // 0 until the leader is created
    int next_guide_step = 0;
    Amounts shop_refresh_time;

    RECORD(username, leader, lv, refresh_time, refresh_ticket_time, skill_point_update_time, pelu_vip, has_charged,
           this_viplv_now_coin, shaper, city_fashion, leader_fashion, use_title, owned_shaper, fashion_record,
           use_fashion_lgw, avatar_info, guild_id, guild_name, popular_king, room_id, apply_guid, can_join_guild_active,
           can_red_gift, gift, newbie, has_put_gem, newbie_step, next_guide_step, shop_refresh_time)
};

// What a request that changed the account answered; a resend is given this instead of acting again.
struct Receipt {
    int64_t retrytime = 0;
    std::string method;
    Json data;
    RECORD(retrytime, method, data)
};

// What a player has done, counted by kind for tasks and achievements.
struct Deeds {
    Amounts today, total;
    RECORD(today, total)
};

// One character in one area: what all features know of a player there. What one feature keeps is a `state<T>()`.
struct Account : States {
    std::string uid, openId, areaId;
    int64_t lastLogin = 0;
    int64_t day = 0;               // the game day of `today`
    int64_t caughtUpTo = 0;        // in seconds
    bool changedByOthers = false;  // since its player was last told of all of it

    Property property;
    int64_t exp = 0;  // within the level
    int vipLv = 0;
    Amounts purse;  // currencies and what grows back with time, by stuff id
    Amounts today;  // what was bought or used up on this game day, by kind; the client is sent it as "vip_info"
    Amounts stuff;  // items, shards, hero tokens, god items, star pieces, souls and food, by stuff id
    Deeds deeds;
    std::set<std::string> titles, usedGiftCodes;
    Rows<Receipt> receipts;  // by number, the latest last

    RECORD(uid, openId, areaId, lastLogin, day, caughtUpTo, changedByOthers, property, exp, vipLv, purse, today, stuff,
           deeds, titles, usedGiftCodes, receipts)

    bool hasLeader() const { return !property.leader.empty(); }

    // Stuff by id. An id that no inventory holds is a fault of the content, and throws a DataError.
    int64_t& amountOf(std::string_view stuffId);
    int64_t countOf(std::string_view stuffId) const;  // 0 for any id that is not held
    // A map from stuff id to count; "leader_exp" is experience. Answers what it has become, to tell the player: a hero
    // that he has already comes as a token.
    Json give(const Json& award, const Content&);
    void pay(std::string_view stuffId, int64_t count);  // refuses when there is too little

    void gainExp(int64_t amount, const Content&);  // and the levels that it is worth
    int64_t expOfLevel(const Content&) const;      // what the present level takes in all; 0 at the top
    void deed(std::string_view kind, int64_t times = 1);

    void addReceipt(const Receipt&);  // forgets the oldest when there are many

    // Brings it up to `now`: the days turn over, and what grows back with time does so.
    void catchUp(int64_t now, const Content&);
};
