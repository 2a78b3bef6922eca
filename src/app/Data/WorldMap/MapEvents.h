#pragma once

#include <map>
#include <vector>

#include "app/Data/WorldMap/MapPlace.h"

// What is on its way on the world map, as the player's screens list it. Times are of the server's clock.

using MarchDeck = std::map<std::string, int64_t>;  // a hero's fight power by its id
int64_t powerOf(const MarchDeck&);

// A player's troops that march together: a rally, or the reinforcements of one city.
struct Muster {
    enum class Kind { rally, reinforcement };

    struct Member {
        std::string uid, name, troop_id;
        int64_t join_time = 0;
        int lv = 0;
        std::string leaderPic;
    };

    bool isRally() const { return kind == Kind::rally; }

    Kind kind = Kind::rally;
    std::string troop_id;                  // the rally's; or that of the player's own troop among the reinforcements
    std::string teamleaderlord, teamname;  // who has called the rally, or is reinforced
    MapCell teamleaderPos;                 // his city
    MapPlace goal;                         // the rally's target, or the reinforced city; unknown when it isn't loaded
    MapCell from, target;
    // Of a rally, or of the player's own reinforcement.
    int64_t start_stamp = 0, attack_stamp = 0, end_stamp = 0, back_stamp = 0;
    int64_t allpower = 0;
    std::vector<Member> userinfo;  // in the order in which they came
    bool haveMe = false;
    MarchDeck myDeck;
};

struct EventLine {
    enum class Kind {
        attack,      // marching out
        liveIn,      // staying on an ore
        back,        // marching home
        defence,     // an enemy's march against the own city
        look,        // a scout
        marshaling,  // a rally that gathers
        help,        // staying in a mate's city
    };
    enum class With { nobody, rally, reinforcement };

    bool marches() const {
        return eventType != Kind::liveIn && eventType != Kind::marshaling && eventType != Kind::help;
    }

    std::string idx;  // requests take it as "troop_id" or "muster_id"
    Kind eventType = Kind::attack;
    With doWhat = With::nobody;
    MapCell startPt, endPt;
    int64_t startTime = 0, endTime = 0;
    std::string msg;  // the state, in words
    MarchDeck deck;
    std::string name;  // over the marching figure
    MapPlace farCell;  // at the other end; unknown when it isn't loaded
    // Of a rally.
    MapCell teamleaderPos;
    std::string teamleaderlord;
};

std::string getEventLinePic(EventLine::Kind, bool line);
