#pragma once

#include "app/scenes/Fight/Skill/SkillRow.h"

namespace skills {

// The rows of all skills. One that only the tables know plays its animation and does nothing else.
SkillRows catalogue();

}  // namespace skills
