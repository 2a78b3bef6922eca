#pragma once

#include "server/States.h"

// A player's own side of the night strike. How often he has sent and robbed today are counts in `Account::today`.
struct NightStrike {
    SAVED_AS("nightStrike")

    // What happened to his caravans, or at those that he robbed. Without an attacker, one has arrived.
    struct Event {
        int64_t time = 0;
        Amounts award{};
        std::string att_uid{}, att_name{}, def_uid{}, def_name{};
        int ret = 0;  // 1: the robber won
        RECORD(time, award, att_uid, att_name, def_uid, def_name, ret)
    };

    std::string chest;                 // that his next caravan will carry; empty until he looks
    std::string lookedAt;              // the caravan that he thinks of robbing
    std::vector<std::string> offered;  // who would guard or help him
    std::vector<Event> events;         // the latest first
    Amounts arrived;                   // chests that he is given when he reads of them, or by mail at midnight
    bool hasNews = false;
    RECORD(chest, lookedAt, offered, events, arrived, hasNews)
};
