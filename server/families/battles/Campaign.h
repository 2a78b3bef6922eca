#pragma once

#include "server/States.h"

struct Account;
struct Call;
class Content;

// How far a player has come in the campaign. Today's fights and resets of a room are counts in `Account::today`.
struct Campaign {
    SAVED_AS("campaign")

    struct Result {
        int star = 0;
        bool has_enter = false;  // entered again after a win: its talks are heard until then
        RECORD(star, has_enter)
    };

    std::map<std::string, Result, std::less<>> rooms;  // those that were entered
    std::set<std::string> openedChests;                // floor and stars: "2_15"
    Json deck = Json::object();

    RECORD(rooms, openedChests, deck)

    int starsOf(std::string_view roomId) const;
};

// The request's "card_deck", which is kept as the campaign's: the modes without a team of their own share it, and the
// player finds it again at his next login.
const Json& takeSharedDeck(Call&);

// Sets the lowest guide number whose first win or tutorial step, as "guidehelpconfig" names them, is still to come.
// Until the first call all features are open.
void startGuide(Account&, const Content&);
bool hasFeature(const Account&, int guideNumber);
// Refuses while the feature of that guide number is closed.
void requireFeature(const Account&, int guideNumber, const Content&);

// As one who has won every normal room before that one with three stars, and has the level that it is made for.
void standAtRoom(Account&, const Content&, std::string_view roomId);
