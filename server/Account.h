#pragma once

#include "server/Army.h"
#include "server/Leader.h"

using Amounts = std::map<std::string, int64_t, std::less<>>;

int64_t amountIn(const Amounts&, std::string_view key);  // 0 when it isn't there
std::string_view typeWordOf(std::string_view stuffId);   // "item" of "5_item", "card_patch" of "19_card_patch"

// The members of a reply's "property" that are kept as they are sent.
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

    bool newbie = false, has_put_gem = false;
    int newbie_step = 0;  // 0 until the leader is created
    int next_guide_step = 0;
    Amounts shop_refresh_time;

    RECORD(username, leader, lv, refresh_time, refresh_ticket_time, skill_point_update_time, pelu_vip, has_charged,
           this_viplv_now_coin, shaper, city_fashion, leader_fashion, use_title, owned_shaper, fashion_record,
           use_fashion_lgw, avatar_info, guild_id, guild_name, popular_king, room_id, apply_guid, can_join_guild_active,
           can_red_gift, gift, newbie, has_put_gem, newbie_step, next_guide_step, shop_refresh_time)
};

// The gods that the player has called, and how far their trial has come.
struct Temple {
    struct God {
        int lv = 1, star = 1;
        std::vector<std::string> gitem{};  // what lies in the slots of its level
        RECORD(lv, star, gitem)
    };

    std::map<std::string, God> gods;
    std::vector<std::string> god_deck{"", "", ""};
    std::string current_god = "1_god";
    int current_lv = 1, clear_status = 0;
    std::map<std::string, std::string> deck;  // the heroes of the trial
    Amounts clear_award;

    RECORD(gods, god_deck, current_god, current_lv, clear_status, deck, clear_award)
};

struct StarSigns {
    std::map<std::string, std::set<std::string>> faces;  // the lit constellations by room
    std::map<std::string, std::string> star_deck;
    int64_t left_star_cnt = 0, refresh_left_star_cnt_time = 0;
    int64_t refresh_time = 0;  // of star stamina

    RECORD(faces, star_deck, left_star_cnt, refresh_left_star_cnt_time, refresh_time)
};

// What a request that changed the account answered; a resend is given this instead of acting again.
struct Receipt {
    int64_t retrytime = 0;
    std::string method;
    Json data;
    RECORD(retrytime, method, data)
};

// One character in one area: all that the server knows of a player there. A feature adds its state as a member.
struct Account {
    std::string uid, openId, areaId;
    int64_t lastLogin = 0;
    int64_t day = 0;  // the game day of `today`

    Property property;
    int64_t exp = 0;  // within the level
    int vipLv = 0;
    Amounts purse;  // currencies and what grows back with time, by stuff id
    Amounts today;  // what was bought or done on this game day, by kind
    Amounts stuff;  // items, shards, hero tokens, god items, star pieces, souls and food, by stuff id
    Army army;
    Leader leader;
    Temple temple;
    StarSigns starSigns;
    std::set<std::string> titles, usedGiftCodes;
    std::vector<Receipt> receipts;  // the latest last

    RECORD(uid, openId, areaId, lastLogin, day, property, exp, vipLv, purse, today, stuff, army, leader, temple,
           starSigns, titles, usedGiftCodes, receipts)

    bool hasLeader() const { return !property.leader.empty(); }

    // Stuff by id. An id that no inventory holds is a fault of the content, and throws a DataError.
    int64_t& amountOf(std::string_view stuffId);
    int64_t countOf(std::string_view stuffId) const;    // 0 for any id that is not held
    void give(const Json& award, const Content&);       // a map from stuff id to count
    void pay(std::string_view stuffId, int64_t count);  // refuses when there is too little

    int64_t starStaminaCap(const Content&) const;

    // Brings it up to `now`: stamina, tickets, skill points and star fights grow back, and a new day clears the day's
    // counts.
    void catchUp(int64_t now, const Content&);
};
