#pragma once

#include "server/States.h"

struct Call;

// Whom a player has befriended and blocked. Friendship is kept by both sides; a made-up player keeps nothing.
struct Friends {
    SAVED_AS("friends")

    static constexpr int guideNumber = 14;
    static constexpr size_t most = 50;  // that he chooses himself; with so many he is open to nobody else

    std::vector<std::string> uids;  // the latest last
    std::set<std::string> unasked;  // those of them who have befriended him
    std::set<std::string> blocked;
    std::vector<std::string> offered;  // as the player last saw them: recommended, or found
    std::set<std::string> fought;      // today
    bool hasNews = false;              // somebody has made friends with him since he last looked
    int64_t readAtLogin = 0;           // the login whose own request has read the list

    RECORD(uids, unasked, blocked, offered, fought, hasNews, readAtLogin)

    bool has(std::string_view uid) const;
    bool isOpenTo(const std::string& uid) const { return uids.size() < most && !blocked.contains(uid); }
    void welcome(const std::string& uid);  // who comes unasked
    bool remove(const std::string& uid);   // false when they were no friends
};

// Both begin or end it at once for both sides; `befriend` refuses when either has too many, or has blocked the other.
void befriend(Call&, const std::string& uid);
void unfriend(Call&, const std::string& uid);
