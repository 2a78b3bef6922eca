#pragma once

#include "server/Call.h"
#include "server/records/Rows.h"

// What is said in an area: the latest lines of each channel. The chat room (server/services/ChatRoom.h) tells them to
// whoever is connected.
struct Chat {
    SAVED_AS("chat")

    static constexpr std::string_view world = "world", guild = "guild";

    struct Line {
        int64_t id = 0, time = 0;
        std::string listener;  // "world", "guild" or the uid of the one it is for
        std::string say;
        Json line_id;   // the sender's own name for it
        Json gContent;  // the guild that it asks to join
        Json speaker;   // as he was when he spoke
        RECORD(id, time, listener, say, line_id, gContent, speaker)

        std::string uid() const { return speaker["uid"].toText(); }
        Json frame() const;
    };
    using Lines = std::vector<Line>;
    struct Channel {
        Lines lines;
        RECORD(lines)
    };

    int64_t latest = 0;  // the last line's id
    Lines worldLines;
    Rows<Channel> guildLines, privateLines;  // by guild; by each of the two who talk
    RECORD(latest, worldLines, guildLines, privateLines)

    // All that this player hears, by id, after the line of that id.
    std::vector<const Line*> heardBy(const Account&, int64_t after = 0) const;

    // Says it in the area of the call, whoever speaks: `Chat::say(call, speaker, {.listener = "world", .say = text})`.
    // The time is that of the call unless the line has its own.
    static void say(Call&, const Account& speaker, Line);
};
