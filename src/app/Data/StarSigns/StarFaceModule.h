#pragma once

#include <string>
#include <vector>

#include "engine/base/Json.h"

// One kind of star piece with the count that the player holds. Pieces light constellations, and some compose a hero.
struct StarFaceHeroModule {
    explicit StarFaceHeroModule(std::string_view starId);
    StarFaceHeroModule& update(const Json& count);

    std::string star_id_;
    std::string name_, desc_;
    int stage_ = 1;
    std::string card_id_;  // the hero that `message_` of them compose; empty for none
    int64_t message_ = 0;
    std::string get_way_, get_way_name_;  // the room that drops it
    int64_t cost_soul_ = 0;               // the price of one; 0 when it can't be bought
    int64_t provide_ssoul_ = 0;           // the souls that breaking one gives

    int64_t num_ = 0;
};

// A constellation of a star room, lit with one of each of its pieces.
struct StarRelation {
    std::string relation_id;
    std::vector<std::string> stars;
    Json row;  // whole, with its name and bonus
};

// One star room.
struct StarFaceModule {
    enum class Pieces { all, forSale };

    explicit StarFaceModule(std::string_view roomId);
    // The pieces that it drops, owned or not, the best first.
    std::vector<const StarFaceHeroModule*> getMyHeroStar(Pieces = Pieces::all) const;

    std::string sroom_id_;
    std::string name_;
    std::vector<StarRelation> facescom_;
    int needLv_ = 0;         // of the player, to enter
    int needRelations_ = 0;  // lit in all rooms together, to enter
};
