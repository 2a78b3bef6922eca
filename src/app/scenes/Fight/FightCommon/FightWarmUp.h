#pragma once

class Mortal;
struct Wave;

// Reads beforehand what would otherwise be read from disk between two blows. The figures are `FightPreload`'s.
namespace FightWarmUp {

void forBattle(const Mortal& scene);  // numbers, bars, lights, particles and sounds; the pictures in the background
void forWave(const Wave&);            // its drops, its traps' particles, and the weapons of its reinforcements

}  // namespace FightWarmUp
