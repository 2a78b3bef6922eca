#pragma once

#include "app/scenes/Fight/Skill/SkillRow.h"

namespace skills {

SkillRows catalogue();  // the rows of all the files here

SkillRows bosses();
SkillRows leaders();
SkillRows pets();

SkillRows heroes1to10();
SkillRows heroes11to20();
SkillRows heroes21to30();
SkillRows heroes31to40();
SkillRows heroes41to60();

}  // namespace skills
