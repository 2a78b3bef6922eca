#include <gmock/gmock.h>

#include <cstdlib>

#include "stage/AllCores.h"

// A small heap of freed memory and small stand-in stacks find the same faults, and touch far fewer fresh pages. Who
// aborts tells where.
extern "C" const char* __asan_default_options() {
    return "quarantine_size_mb=32:allocator_release_to_os_interval_ms=-1:max_uar_stack_size_log=16:handle_abort=1";
}

extern "C" const char* __ubsan_default_options() {
    return "print_stacktrace=1";
}

// By itself it runs all tests in this process, as GoogleTest does; `--all-cores REGEX` spreads those that match.
int main(int argc, char** argv) {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    const bool spread = argc == 3 && std::string_view(argv[1]) == "--all-cores";
    if (spread) GTEST_FLAG_SET(brief, true);
    testing::InitGoogleMock(&argc, argv);
    return spread ? runOnAllCores(argv[2]) : RUN_ALL_TESTS();
}
