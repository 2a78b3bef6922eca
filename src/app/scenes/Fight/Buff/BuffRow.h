#pragma once

#include <optional>
#include <span>
#include <vector>

#include "app/scenes/Fight/Buff/CfgBuff.h"

class BaseBuff;
class FightFactor;

// One buff of the catalogue: where it shows, and what it does to its holder.
struct BuffRow {
    // It adds so much to one factor of the stat sheet: a constant, and multiples of its value and of its base value.
    struct Add {
        void (FightFactor::*factor)(double);
        double fixed = 0, perValue = 0, perBase = 0;
    };
    enum class Anchor { none, head, body, badge, feet };
    enum class Fanfare { none, up, down };  // its particles and sound
    using Act = void (*)(BaseBuff&);

    BuffType id;
    std::string_view name;
    Anchor anchor = Anchor::none;
    float lift = 0;      // above the anchor
    bool opens = false;  // with an animation of its own, at the feet
    Fanfare fanfare = Fanfare::none;
    bool interrupts = false;
    bool dot = false;      // it counts as damage over time
    bool charges = false;  // its time is a count of hits
    std::vector<Add> adds;
    Act start = nullptr, tick = nullptr;
    Act expire = nullptr;  // only when its time runs out
    Act end = nullptr;     // however it ends

    // The later buffs have a figure of their own and a word that jumps up; the earlier ones share one figure.
    bool isAnimated() const { return id >= (CfgBuff::isBad(id) ? BuffType::Drowning : BuffType::Hero36_a); }
};

namespace CfgBuff {

std::span<const BuffRow> all();
const BuffRow* getCfg(BuffType);  // null for a number that no buff has

}  // namespace CfgBuff
