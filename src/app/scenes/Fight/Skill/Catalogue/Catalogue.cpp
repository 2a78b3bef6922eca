/*
 * Joins the rows of bosses, leaders, pets and heroes into one list, in the order of the array.
 */
#include "app/scenes/Fight/Skill/Catalogue/Catalogue.h"

SkillRows skills::catalogue() {
    constexpr SkillRows (*files[])() = {
        bosses, leaders, pets, heroes1to10, heroes11to20, heroes21to30, heroes31to40, heroes41to60,
    };
    SkillRows all;
    for (const auto file : files) std::ranges::move(file(), std::back_inserter(all));
    return all;
}
