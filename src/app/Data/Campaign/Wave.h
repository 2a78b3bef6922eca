#pragma once

#include <array>
#include <optional>
#include <string>
#include <vector>

#include "app/Data/Campaign/DungeonType.h"
#include "engine/base/Json.h"

struct WaveMonster {
    std::string cid;  // names its figure and its kind: "m01", "29_card"
    Json cfg;         // its row of the monster table
    Json monDrop;     // the stuff ids that it drops
    bool bBoss = false;
    int hpLine = 0;  // a boss's number of hit point bars
};

// How reinforcements enter: onto random free cells, or from the sides in turn.
enum class SuccorType { none, dropIn, walkIn };
// When the next group of them comes: after a delay, or when the field has been cleared.
enum class SuccorAppearType { none, onTimer, whenCleared };

// One wave of a battle. Its three arrays are in the order of a formation's slots, so slot 1 is at index 0.
struct Wave {
    // From a step of a start reply. A monster that the mode's table lacks is left out.
    static Wave of(const Json& step, DungeonType monsterTable = DungeonType::None);

    std::vector<std::string> armatureIds() const;  // of monsters, reinforcements, obstacles and traps

    int scene = 1;  // the number of its background
    std::array<std::optional<WaveMonster>, 9> monArr;
    std::array<std::string, 9> hinderArr, pitfallArr;  // empty: none

    std::vector<std::vector<WaveMonster>> succorArr;
    SuccorType succor_type = SuccorType::none;
    SuccorAppearType appearType = SuccorAppearType::none;
    double appearDelay = 0;  // seconds

    Json sent;  // the step itself, for what single modes add to it
};
