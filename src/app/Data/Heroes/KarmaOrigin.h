#pragma once

#include <cstdint>
#include <string>

// What the player last did that may change a hero's bonds, `the<KarmaOrigin>()`: only that hero's changes are shown,
// and the bond popup says what caused them. It stays until the next such action.
struct KarmaOrigin {
    enum class Type { card, weapon, treasure };
    enum class Method { level, stage, star, refine, equip };

    std::string karmaChangeCard;  // the unique id of the hero, or of the hero who wears the item
    Type karmaChangeType = Type::card;
    Method karmaChangeMethod = Method::level;
    int64_t karmaChangeOld = 0;     // the level, stage, stars or refine level before
    std::string karmaChangeUnload;  // equipping: the unique id of what was taken off
};

namespace ComFunc {
void setKarmaOrg(KarmaOrigin);  // just before the request
}
