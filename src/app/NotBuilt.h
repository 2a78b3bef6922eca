#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "rules/Requests.h"

class Node;

// Values of stores, and widgets of features, that don't exist yet. Each answers what holds without its feature. Who
// builds the feature makes the callers ask it, and deletes the lines here and in NotBuilt.cpp.
namespace NotBuilt {

// Whether the guide that this room's first win starts would lead into a feature that isn't there.
bool lacksGuideOf(std::string_view roomId);

// What a hero's office gives once the world map is open.
struct OfficeBonus {
    double share = 0;   // of each main stat's growth
    double attack = 0;  // on top
};
OfficeBonus officeBonus(int officeLevel);
struct OfficeSkills {
    double criticalFix = 0;  // the second one's share of critical damage
    double suppression = 0;  // the third one's rate against lower offices
};
OfficeSkills getSLGPosAdd(int officeLevel);
std::string officeBadge(int officeLevel);  // the picture over a unit as it starts to fight; empty for none

void aimMapAt(int x, int y);  // the cell in the middle when the world map opens next

int64_t mapResource(std::string_view kind);  // "wood", "iron", "stone" or "herb"

// The banner that counts down to the next red gift: in the content of every scene at `Over::redGift`, afresh at each
// entry.
void refreshRedGiftBanner(Node& content);

// What a battle's HUD asks of other modes.
void notePalaceFightLeft();  // the god-weapon palace is to fetch its state when it shows again

bool lacksScreenOf(Request);  // of the city's; a toast says so

// What the background poll hands on.
void setMyCityImmediatelyInfo(const Json& property);

}  // namespace NotBuilt
