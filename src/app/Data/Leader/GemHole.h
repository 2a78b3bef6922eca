#pragma once

#include <string>
#include <vector>

#include "engine/base/Json.h"

// One hole of a god weapon or a decoration. Servers write a gem's item id, 0 for an empty hole, -1 for a locked one.
struct GemHole {
    std::string gem;  // empty while none is set
    bool locked = false;

    void update(const Json& entry) {
        locked = entry.toInt() < 0;
        gem = entry.toText().find('_') == std::string::npos ? "" : entry.toText();
    }
    bool isEmpty() const { return !locked && gem.empty(); }
    bool operator==(const GemHole&) const = default;
};

using GemHoles = std::vector<GemHole>;

// The share that a set gem adds to one stat ("attack", "hp") of the heroes of one crystal type.
struct GemHeroAdd {
    int ctype = 0;
    std::string attr;
    double num = 0;

    void update(const Json& offer) {
        *this = {int(offer["ctype"].toInt()), offer["attr"].toText(), offer["num"].toReal()};
    }
    bool operator==(const GemHeroAdd&) const = default;
};
