#pragma once

// How much anger a unit holds, and what it gains. The gains that have a range are drawn with the battle's dice.
namespace AngerGet {

double getMaxAnger();
double getAttackAnger();  // for a finished normal attack
double getDamageAnger();  // for dealing one percent of a unit's hit points
double getHurtAnger();    // for losing one percent
double getKillAnger();

}  // namespace AngerGet
