#pragma once

#include <map>
#include <optional>

#include "app/Data/Campaign/Deck.h"

// The bans before a nine-position fight. Each enemy hero who is banned takes with him the player's hero who holds the
// same place in the order of power.
class Bans {
public:
    static constexpr int needed = 4;

    struct Side {
        Deck deck;                      // a banned position is empty
        std::map<int, int64_t> powers;  // by position, of those who may still be banned

        int64_t power() const;
    };

    // The opponent's battle records; the player's deck and the power of each of its heroes. All are by position.
    Bans(const Json& enemyRecords, const Deck& ownDeck, const Json& ownPowers);

    const Side& enemy() const { return enemy_; }
    const Side& own() const { return own_; }
    int count() const { return count_; }
    bool complete() const { return count_ == needed; }
    bool canComplete() const;  // both sides have enough heroes

    // Answers the player's position that goes with it; nothing when that ban isn't possible.
    std::optional<int> ban(int enemyPosition);

private:
    Side enemy_, own_;
    int count_ = 0;
};
