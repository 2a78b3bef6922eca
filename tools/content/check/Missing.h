#pragma once

#include "engine/base/Files.h"

// What a project names literally and its built resources lack, a line each: `src/app/Shop.cpp:12: no file
// "IMGUI/a.png"`. It reads the code, content/wanted.json, the layouts, and the built figure and particle files.
std::vector<std::string> missingContent(const Path& project, const Path& res);
