/*
 * Builds the paths of armature files from a kind and an id. The battle kinds go through
 * ofBattle(), which uses the id both as folder and as file name; ui() follows the same pattern
 * under another root.
 */
#include "app/Common/Figures/ArmatureFile.h"

#include "app/Data/Rules/HFunc.h"
#include "engine/base/Format.h"

namespace {

std::string ofBattle(std::string_view kind, std::string_view id) {
    return formatText("Img/Fight/armature/%s/%s/%s.ExportJson", kind, id, id);
}

}  // namespace

std::string ArmatureFile::unit(std::string_view id) {
    return ofBattle("Hero", id);
}

std::string ArmatureFile::skill(std::string_view unitId) {
    // The suffix is joined to the mapped id, so it shows up in folder and file alike: a mapped id
    // of "a01" gives "Skill/a01skill/a01skill.ExportJson".
    return ofBattle("Skill", HFunc::getDefaultLeaderIdByAnimId(unitId) + "skill");
}

std::string ArmatureFile::shapeshift(std::string_view unitId) {
    return ofBattle("Shapeshift", HFunc::getDefaultLeaderIdByAnimId(unitId) + "Shapeshift");
}

std::string ArmatureFile::common(std::string_view effect) {
    return ofBattle("Common", effect);
}

std::string ArmatureFile::buff(std::string_view effect) {
    return ofBattle("Buff", effect);
}

std::string ArmatureFile::templeSkill(std::string_view id) {
    return ofBattle("TempleSkill", id);
}

std::string ArmatureFile::pet(std::string_view id) {
    return ofBattle("Pet", id);
}

std::string ArmatureFile::ui(std::string_view name) {
    return formatText("Img/UiSpine/%s/%s.ExportJson", name, name);
}
