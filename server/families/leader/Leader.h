#pragma once

#include "server/States.h"

class Content;

// A player's leader: its decorations, equipment, god weapons and companions. Gear is kept by unique id.
struct Leader {
    SAVED_AS("leader")

    using Holes = std::vector<Json>;  // a gem's item id, 0 for an empty hole, -1 for a locked one

    struct Decoration {
        int lv = 1;
        bool need_break = false;
        Holes hole = Holes(3, -1);
        RECORD(lv, need_break, hole)
    };
    struct Piece {
        struct Attribute {
            std::string key;
            int64_t grade = 1, amount = 0;
            RECORD(key, grade, amount)
        };
        std::string lwid;
        int star = 0;
        std::vector<Attribute> attributes{};
        RECORD(lwid, star, attributes)
    };
    struct GodWeapon {
        struct Attribute {
            std::string key;
            int64_t grade = 0, exp = 0;  // of refining
            int64_t roll = 100;          // percent of the table's value
            RECORD(key, grade, exp, roll)
        };
        std::string lgw_id;
        int lv = 0, max_lv = 0;     // the highest that it has had
        Holes hole{0, -1, -1, -1};  // each opens after the one before it
        std::vector<Attribute> attributes{};
        RECORD(lgw_id, lv, max_lv, hole, attributes)
    };
    struct Companion {
        int64_t exp = 0;
        std::string name{};  // empty until the player gives one
        int status = 0;
        bool unlocked = false;
        RECORD(exp, name, status, unlocked)
    };

    std::vector<Decoration> decorations = std::vector<Decoration>(6);  // position 1 first
    std::map<std::string, Piece> pieces;
    std::vector<std::string> deck = std::vector<std::string>(6);  // the worn pieces, then empty slots
    std::map<std::string, GodWeapon> godWeapons;
    std::string lgw_deck, default_lg;
    std::map<std::string, Companion> companions;
    int64_t lastId = 0;

    RECORD(decorations, pieces, deck, godWeapons, lgw_deck, default_lg, companions, lastId)

    // Each draws the secondary attributes, answers the unique id, and throws a DataError for an id that the tables
    // lack. The first god weapon is the default one, and is equipped.
    std::string addPiece(const std::string& lwid, const Content&);
    std::string addGodWeapon(const std::string& lgwId, const Content&);
};

// For the full account: the gem of a colour that comes halfway down the item table's.
Json middlingGem(const Json& colour, const Content&);
