#include <gmock/gmock.h>

#include <cstdlib>

extern "C" const char* __ubsan_default_options() {
    return "print_stacktrace=1";
}

// The sanitizer guesses the size of a loaded library's thread-local blocks. Now and then it guesses wrong for the
// graphics driver's, and its leak check crashes on them.
extern "C" const char* __lsan_default_options() {
    return "intercept_tls_get_addr=0";
}

int main(int argc, char** argv) {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    testing::InitGoogleMock(&argc, argv);
    return RUN_ALL_TESTS();
}
