#pragma once

#include "server/States.h"

struct Account;
struct Call;

// The battle that a player has started and not ended, in whichever mode. A new start takes its place: leaving a
// battle sends nothing.
struct RunningBattle {
    SAVED_AS("battle")

    int64_t id = 0;    // the "dungeon_id" of its start and end
    std::string mode;  // empty: none runs
    std::string room;
    Json deck, drops;
    bool canRevive = false;
    int64_t revives = 0;
    int64_t factor = 1;       // of its awards, as it was when the battle started
    int64_t staminaBack = 0;  // for who loses it, or leaves it for another

    RECORD(id, mode, room, deck, drops, canRevive, revives, factor, staminaBack)
};

// The nine slots of a deck field. Refuses a hero whom the player lacks, anyone twice, and too large a team.
Json deckNamedBy(const Call&, std::string_view field = "card_deck", size_t largestTeam = 5);
Json deckOf(const Account&, const Json& written, size_t largestTeam);

// Begins a battle, in place of the one that he has left.
const RunningBattle& replaceBattle(Call&, RunningBattle);
// Begins one, and answers the room's waves of "dungeonstepmonsterconfig", with the battle's drops dealt out among the
// monsters.
//     startBattle(call, {.mode = "campaign", .room = id, .deck = deckNamedBy(call), .drops = rolled});
// `wavesOf` is the room whose waves they are, if it has none of its own.
void startBattle(Call&, RunningBattle, const std::string& wavesOf = {});
// The battle of that mode which "dungeon_id" names. It is over then; any other is refused.
RunningBattle endBattle(Call&, std::string_view mode);

// What a battle teaches the leader and the heroes of the deck.
void gainBattleExp(Call&, const Json& deck, int64_t leaderExp, int64_t cardExp);
// Gives the gold and the lessons of any battle that takes stamina, and answers them, for the reply's "stamina_bonus".
Json rewardForStamina(Call&, const Json& deck);
