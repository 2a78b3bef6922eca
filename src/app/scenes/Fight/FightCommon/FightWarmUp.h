#pragma once

class FightScene;
struct Wave;

// Reads beforehand what would otherwise be read from disk between two blows. The cast is `FightPreload`'s.
namespace FightWarmUp {

// Numbers, bars, lights, buffs, summoned units, particles and sounds, and the renderer. Art is read in the background.
void forBattle(FightScene&);
void forWave(const Wave&);  // its drops, its traps' particles, and the weapons of its reinforcements

}  // namespace FightWarmUp
