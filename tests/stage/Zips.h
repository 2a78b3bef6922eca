#pragma once

#include <string>
#include <utility>
#include <vector>

// The bytes of a zip archive of these names and contents. Names are taken as they are, however wrong.
std::string zipOf(const std::vector<std::pair<std::string, std::string>>& files);
