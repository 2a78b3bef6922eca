#pragma once

#include "server/States.h"

struct Account;
class Content;

// The gods that the player has called, and how far their trial has come.
struct Temple {
    SAVED_AS("temple")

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
    Json clear_award = Json::array();         // the chests of the last sweep

    RECORD(gods, god_deck, current_god, current_lv, clear_status, deck, clear_award)
};

// For the tutorial: one who has no god gets the first, in his deck.
void sendTheFirstGod(Account&, const Content&);
