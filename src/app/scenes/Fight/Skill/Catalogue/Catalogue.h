#pragma once

#include "app/scenes/Fight/Skill/SkillRow.h"

namespace skills {

SkillRows catalogue();  // the rows of all the files here

SkillRows bosses();
SkillRows leaders();
SkillRows pets();

SkillRows heroes1to10();

}  // namespace skills
