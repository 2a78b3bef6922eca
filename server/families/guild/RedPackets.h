#pragma once

#include "server/families/guild/Guilds.h"

// The red packets that a guild's members have sent each other, for as long as they lie there.
struct RedPackets {
    SAVED_AS("guildRedPackets")

    struct Packet {
        std::string type;  // "gold_1": a row of the packets' table
        std::string sender;
        int64_t time = 0;
        std::vector<int64_t> shares;                          // still there; the next one is the last
        std::map<std::string, int64_t, std::less<>> grabbed;  // by whom
        RECORD(type, sender, time, shares, grabbed)

        // Whether there is a share for that member to grab.
        bool waitsFor(std::string_view uid, int64_t now) const;
    };
    std::map<std::string, Packet, std::less<>> packets;
    int64_t lastId = 0;
    RECORD(packets, lastId)
};

// `total` in `count` parts of at least 1, by chance.
std::vector<int64_t> sharesOf(int64_t total, int64_t count, Random&);
void sendPacket(Call&, Guild&, const std::string& uid, const std::string& type, Random&);
// Answers the award; nothing when there is no share left or he has had his.
Json grabShare(Call&, Guild&, const std::string& uid, std::string_view packetId);
