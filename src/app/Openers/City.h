#pragma once

#include <string_view>

// Opens a feature by a name of the city's jump table, "goToShop", as a tap on its building or button does.
void checkJumpWithType(std::string_view name, std::string_view argument = {});
void setPoPRootSceneJump(std::string_view name, std::string_view argument = {});  // back in the city, from any scene
