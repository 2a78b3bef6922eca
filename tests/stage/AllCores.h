#pragma once

#include <string>

// Runs the tests whose names match on all cores, and answers the program's exit code: 0 when all have passed, 1 when
// one has failed, `noneMatch` when there was none. The tests of a folder share a process, so that what they all read is
// read once; a core that has run out of folders takes over half of what waits for another. A test that crashes or hangs
// ends its process, and the rest go on in a fresh one.
constexpr int noneMatch = 3;
int runOnAllCores(const std::string& pattern);
