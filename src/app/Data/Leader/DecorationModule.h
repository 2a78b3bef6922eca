#pragma once

#include <string>

#include "app/Data/Leader/GemHole.h"
#include "app/Data/Rules/Cost.h"
#include "engine/base/Json.h"

// One of the leader's six decorations. The leader builds a new one for every record that a reply brings.
struct DecorationModule {
    explicit DecorationModule(int position) : ldid_(position) {}
    DecorationModule& update(const Json& record);

    std::string picture() const;
    bool isLvMax() const { return cost_.empty(); }

    int ldid_;  // its position, 1 to 6
    std::string name_;
    int lv_ = 1;
    int stage_ = 1;     // 1 to 5: the colour of name and frame
    int stageDec_ = 1;  // 1 to 16: the picture
    GemHoles hole;

    std::string property_;  // what it raises: "attack_add"
    double add_ = 0;
    double addNext_ = 0;  // what the next level adds to that

    Cost cost_;  // of the next level
    int64_t costGold_ = 0;
    bool need_break_ = false;  // it waits for a break-through
    Cost costBreak_;
    int lead_lv_ = 1;  // the player level that the break-through needs; 0 between two break levels

private:
    void findBonus();
    void findStage();
};
