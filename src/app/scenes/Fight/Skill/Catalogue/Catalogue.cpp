#include "app/scenes/Fight/Skill/Catalogue/Catalogue.h"

SkillRows skills::catalogue() {
    constexpr SkillRows (*files[])() = {
        bosses,
        leaders,
        pets,  //
        heroes1to10,
    };
    SkillRows all;
    for (const auto file : files) std::ranges::move(file(), std::back_inserter(all));
    return all;
}
