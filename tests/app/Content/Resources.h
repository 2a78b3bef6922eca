#pragma once

#include <algorithm>

#include "engine/base/Files.h"

// The names of the built resources that have one of the endings, sorted.
inline std::vector<std::string> resourcesEndingIn(std::initializer_list<Path> endings) {
    const Path res = programFolder() / "res/";
    std::vector<std::string> names;
    for (const auto& file : std::filesystem::recursive_directory_iterator(res))
        if (std::ranges::count(endings, file.path().extension()))
            names.push_back(file.path().lexically_relative(res).string());
    std::ranges::sort(names);
    return names;
}
