#pragma once

#include "server/families/map/Realm.h"

// Counts in `Account::today`.
inline constexpr char attacksToday[] = "map_attacks", scoutsToday[] = "map_scouts", dropsToday[] = "map_drops";

int64_t marchSlotsOf(const Call&);
void takeMarchSlot(Call&);  // for one more march of his, which counts as a deed; refuses when all his troops are out
void useAttack(Call&);      // one of the day's, or one that is bought
bool mayCollect(const Realm::City&, int64_t now);
bool isShielded(const Realm::City&, int64_t now);
bool endsPeace(Call&, const RealmPlace& target);  // of who marches there now
void endPeace(Realm::City&, int64_t now);
void settle(Call&, int kingdom);  // a newcomer
