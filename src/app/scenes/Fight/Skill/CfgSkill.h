#pragma once

#include <array>

#include "app/scenes/Fight/Skill/SkillRecord.h"

struct SkillRow;

// The catalogue of skills: the built-in rows of Catalogue/, with the numbers of this login's tables laid over them.
namespace CfgSkill {

using Slots = std::array<std::optional<SkillRecord>, 5>;  // from `Kong` to `Shen`

const SkillRow* rowOf(SkillId);
std::vector<SkillId> allIds();

std::optional<SkillRecord> getSkCfgById(SkillId);  // without a level yet
// What a hero ("4"), boss ("b01") or leader ("a01") has in its slots; nothing for any other key.
Slots getHeroCfgSkById(std::string_view key);

}  // namespace CfgSkill
