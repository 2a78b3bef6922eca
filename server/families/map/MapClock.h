#pragma once

#include "server/families/map/Realm.h"

// What the clock brings about, each at its own stamp: MapClock.cpp calls these in their order.
void arriveWith(Call&, const std::string& troop);
void arriveHome(Call&, const std::string& troop);
void marchOff(Call&, const std::string& rally);
void arriveTogether(Call&, const std::string& rally);
void comeHomeTogether(Call&, const std::string& rally);
void reportScout(Call&, const std::string& lord, const std::string& target);
void letOthersAct(Call&, const std::string& lord);
void planEvents(Call&, const std::string& lord);  // when they do so first

// What several kinds of marches share.
void sendTroop(Call&, Realm::Troop);  // from its lord's city, now or at its own start
void turnBack(Call&, const std::string& troop);
void startRally(Call&, const std::string& leader, const RealmPlace& target, Realm::Team);
void halveTime(Call&, int64_t& start, int64_t& end, int64_t& back);  // of the present way, for diamonds
// What it takes to set out against somebody: a war on a city's lord, one of the day's attacks, and the own peace.
// Monsters and free ores take nothing. Who joins a rally only gives up his peace, when it marches off.
void setOutAgainst(Call&, const RealmPlace&);
std::string written(const Call&, const Amounts& stuff);  // for reports
