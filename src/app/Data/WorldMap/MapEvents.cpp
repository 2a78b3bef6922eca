/*
 * Adds up a deck's fight power and picks an event line's pictures, where all kinds but `defence`
 * share the attack ones.
 */
#include "app/Data/WorldMap/MapEvents.h"

int64_t powerOf(const MarchDeck& deck) {
    int64_t sum = 0;
    for (const auto& [cid, power] : deck) sum += power;
    return sum;
}

std::string getEventLinePic(EventLine::Kind kind, bool line) {
    if (kind == EventLine::Kind::defence) return line ? "IMGUI/SLGRes/defLine.png" : "IMGUI/SLGRes/defbg.png";
    return line ? "IMGUI/SLGRes/attactLine.png" : "IMGUI/SLGRes/attackbg.png";
}
