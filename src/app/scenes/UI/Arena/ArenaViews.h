#pragma once

#include "app/Common/Icons/ComLeaderHead.h"
#include "app/Common/Lists/RankRow.h"
#include "app/Common/Screens/Ui.h"
#include "app/Data/Campaign/Deck.h"
#include "app/Data/Campaign/DungeonType.h"
#include "rules/battles/ArenaTraits.h"

// What the arenas' screens do alike. Heroes go into a layout's nodes "hero1", "hero2" and so on, for as far as it
// has them; a place without a hero shows no head.
namespace ArenaViews {

enum class Names { hidden, shown };

void showHeroes(const Ui&, const Json& heroes, Names = Names::hidden);  // from the left
void showHeroesByPosition(const Ui&, const Json& deck, Names = Names::hidden);
void showTeams(const Ui&, const Json& teams);  // into the parts "team1" to "team3"

PlayerHead headOf(const Json& player);    // his leader, when he has chosen no avatar
PlayerHead leaderOf(const Json& player);  // in the form that he fights in
PlayerHead ownLeader();

constexpr RankArt rankArt{"IMGUI/MainCityRes/PvpRes/rank%d.png", "IMGUI/MainCityRes/PvpRes/rankBg%d.png"};

Json cardRequest(Arena, const Json& player);       // the data of `MainUserDeckMessage`
void enterFight(DungeonType, const Deck& heroes);  // of an arena without team setup, once its start is answered

}  // namespace ArenaViews
