#pragma once

#include <optional>

class BaseSoldier;

// Chooses, whenever a boss may attack, whether he casts one of his skills instead. The boss owns it.
class BossSkillAi {
public:
    explicit BossSkillAi(BaseSoldier& boss) : owner_(boss) {}

    bool checkSkill();  // false: he is to attack normally

private:
    std::optional<bool> followScript();  // of the tutorial; nothing where there is none

    BaseSoldier& owner_;
    int index_ = 0;  // of his turn in the script
};
