#pragma once

#include <string>
#include <vector>

// Toasts that follow each other and then stand together until the last has been read, such as what one has received.
// Answers how many seconds pass until the next could follow.
double showToasts(const std::vector<std::string>& lines);
