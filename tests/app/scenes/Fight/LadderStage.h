#pragma once

#include "app/scenes/Fight/BattleStage.h"
#include "rules/battles/ArenaTraits.h"

// Has all that a keen one of the server's made-up players has.
TestAccount madeUpPlayer(int level, uint64_t seed);

// Arena battles against the local server's players, through its real requests but without the arenas' screens.
class LadderStage : public BattleStage {
public:
    using BattleStage::BattleStage;

    // The offer becomes one made-up player of about that level, and the player needn't wait.
    void offerOneOfLevel(Arena, int level);
    void challenge(Arena, int placeInOffer);  // until both sides stand

private:
    Json ask(Request, const Json& fields = {});
    void startSingle(int place);
    void startWarlords(int place);
    void startFuzion(int place);
};
