#pragma once

#include <map>
#include <string>

// What a side's companions give it in battle.
struct HaremBonuses {
    struct Buff {
        double damage = 0, counter = 0;
        bool operator==(const Buff&) const = default;
    };
    struct PetSkill {
        double cooldown = 0, valueRate = 0, duration = 0;
        bool operator==(const PetSkill&) const = default;
    };

    std::map<std::string, Buff, std::less<>> companions;  // of the unlocked ones, by id
    std::map<std::string, PetSkill, std::less<>> pets;    // of the one that follows, by the pet's id
};
