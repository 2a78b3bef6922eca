#pragma once

#include <utility>

#include "app/Data/Campaign/DungeonType.h"
#include "engine/base/Json.h"
#include "engine/scene/Node.h"
#include "rules/Requests.h"

class FightLayer;
Owned<FightLayer> makeNorFightLayer();

// What a mode of battle has of its own. BattleModes.cpp has a row for each; what a row leaves out is as in most battles
// against the computer. Nothing else in this room names a mode, but for the start requests of the older ones at the
// team setup.
struct BattleMode {
    using Report = std::pair<Request, Json>;

    static const BattleMode& of(DungeonType);
    static const BattleMode& current();  // of the battle that runs or is about to

    // The battlefield. One whose layer reports and shows the end by itself needs nothing of the next group.
    Owned<FightLayer> (*layer)() = makeNorFightLayer;

    // The end. What isn't reported has no request; the reply to a reported win brings the result window.
    Report (*won)() = nullptr;
    Report (*lost)() = nullptr;
    void (*showWin)(FightLayer&, const Json& reply) = nullptr;
    bool alwaysReports = false;  // as a win, also when it is lost or left: the player is shown how far he has come
    bool offersRevival = false;  // after a defeat, for diamonds

    // The HUD.
    bool autoKey = true, pauseKey = true, speedKey = true;
    bool countsDown = false;             // whatever the fight type
    bool countsUp = false;               // beside what the box shows
    bool hidesWaves = false;             // where the box would count them
    int64_t (*seconds)() = nullptr;      // of a count-down; 90 unless given
    const char* leaveWarning = nullptr;  // the text that the pause dialog asks before the battle is left
    void (*left)() = nullptr;            // the player has agreed to it

    // The story.
    bool isCampaign = false;       // with its rooms' talks, its preview of enemies and its lent hero
    bool isFirstBattle = false;    // whose figures are those of its story
    bool introducesBosses = true;  // heroes who are new to the player

    // Against other players. Each of these answers a question of its own.
    bool meetsDeck = false;        // the other side is another player's deck: `getBPvpMode`
    bool isDuel = false;           // hit points last longer, and the stronger side hits harder
    bool againstPlayer = false;    // the other side's skills have the levels of its records
    bool crystalsForBoth = false;  // each side has a store of its own
    bool marksSides = false;       // a ground and a bar in its side's colour tell each fighter
    bool showsLuck = false;        // at the team setup

    // Skills and stats.
    bool allFromRecords = false;     // those of both sides have the levels of their records
    bool foesFromRecords = false;    // those of the other side's heroes alone
    bool oneCrystalStrikes = false;  // of the army only heroes of today's colour use their skills
    bool weakens = false;            // some of the player's heroes, as the mode's rule says
};
