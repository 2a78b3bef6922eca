#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/base/Files.h"

// Small helpers that all parts of the content tool share.

// The files below a folder by their relative names, sorted, without hidden ones. A missing folder has none.
std::vector<std::string> filesBelow(const Path& folder, std::string_view extension = {});
// The bytes of a file that must be there.
std::string readSource(const Path&);
// A short text that differs when the bytes do.
std::string digestOf(std::string_view bytes);
// A short text that differs when one of the files, or a file below one of the folders, was added, changed or removed.
std::string stampOf(const std::vector<Path>&);
// In C++ or JSON: the place of the last sign of the comment, text or character that starts at `at`; `at` itself for
// anything else.
size_t endOfAside(std::string_view source, size_t at);

// Runs `work` and puts "origin: " before the message of what it throws.
void withOrigin(const std::string& origin, const std::function<void()>& work);
// The message for a name that was taken already, at the origin `first`.
std::string givenTwice(const std::string& what, const std::string& first);
// Throws one DataError with a line for each fault.
void refuseIfAny(const std::vector<std::string>& faults);
// Calls `work` with 0 to count - 1, side by side. Returns the messages of what it threw.
[[nodiscard]] std::vector<std::string> onAllCores(size_t count, const std::function<void(size_t)>& work);
