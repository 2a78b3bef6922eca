#pragma once

class FightLayer;

// The ways out of a battle that has ended.
void exitFight();        // to the screen that started it
void exitFightToCity();  // past all of them; what a jump has left open in the city is closed
void exitGuidedTrial();  // the same, and the temple's screens are closed: the guide goes on in the city

// For a won battle that has no result screen: the word of victory for so many seconds, and the statistics, which lead
// out.
void leaveByStatistics(FightLayer& battle, double seconds);
