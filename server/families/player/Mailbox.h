#pragma once

#include "server/Account.h"
#include "server/Area.h"

struct Call;

struct Letter {
    std::string key;  // known by it for a while, so that it never comes twice; without one it is always new
    std::string title, from, text;
    std::vector<Json> award;  // maps of stuff, until they are claimed
    bool fireworks = false;
    int64_t id = 0;               // in its mailbox
    int64_t sent = 0, until = 0;  // it is gone a while after it was first seen, however long it had to wait
    bool seen = false;
    RECORD(key, title, from, text, award, fireworks, id, sent, until, seen)
};

struct Mailbox {
    SAVED_AS("mailbox")
    std::vector<Letter> letters;  // the latest first
    int64_t lastId = 0;
    Amounts known;  // when those that have come were sent, by their keys
    RECORD(letters, lastId, known)
};

// What waits in an area for its players, by their uids.
struct Post {
    SAVED_AS("post")
    std::map<std::string, std::vector<Letter>> waiting;
    RECORD(waiting)

    // How much of a stuff lies unclaimed in that player's letters.
    static int64_t unclaimed(const Account&, const Area&, std::string_view stuffId);
};

// Mails what a player had earned in something that has just ended, and not claimed in time, if that is anything. It
// comes once for each `cause` and end. `where` stands inside a sentence: "the Carnival".
void mailUnclaimed(Call&, const std::string& uid, const std::string& cause, const std::string& where,
                   const std::vector<Json>& awards);
// The same for clockworks, which have no `Call` to mail by: into the player's own mailbox, also a full one.
void mailUnclaimed(Account&, const std::string& cause, const std::string& where, const std::vector<Json>& awards,
                   int64_t ended);

// Hands over what waits there for the player, as far as his mailbox has room. Answers whether anything did.
bool collectMail(Account&, Area&, int64_t now);
