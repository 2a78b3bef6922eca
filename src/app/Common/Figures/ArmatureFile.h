#pragma once

#include <string>
#include <string_view>

// Where the file of a figure lies, by its kind and id.
namespace ArmatureFile {

std::string unit(std::string_view id);
// A leader's fashions share their leader's two.
std::string skill(std::string_view unitId);
std::string shapeshift(std::string_view unitId);

std::string common(std::string_view effect);
std::string buff(std::string_view effect);
std::string templeSkill(std::string_view id);
std::string pet(std::string_view id);
std::string ui(std::string_view name);  // what the screens play

}  // namespace ArmatureFile
