// The local game server on its own. It runs until it is interrupted; every change is saved as it happens.

#include <csignal>
#include <cstdio>
#include <cstdlib>

#include "server/GameServer.h"

namespace {

constexpr char usage[] = R"(usage: game-server FOLDER [PORT]
Serves the game on this machine and saves the accounts in FOLDER. PORT is 8184 unless given; 0 is any free one.
A new FOLDER takes the hours of this machine's time zone, or of the one in TZ, and keeps them.
Start the game with --set infoUrl=ADDRESS. GAME_SIGN_KEY in the environment replaces the request-signing key;
GAME_QX_KEY and GAME_QX_PASSWORD_KEY replace those of the account platform, whose mobile codes are printed here;
GAME_MYCARD_KEY replaces that of the payment platform.
)";
constexpr int usualPort = 8184;

// Sleeps in `sigwait` until SIGINT or SIGTERM comes. The server is a local, so returning from here
// is what shuts it down.
void serveUntilInterrupted(GameServer::Options options) {
    // Blocked before the server's thread starts, so that only this one hears them.
    sigset_t ends;
    sigemptyset(&ends);
    sigaddset(&ends, SIGINT);
    sigaddset(&ends, SIGTERM);
    // New threads inherit this mask. Without it, either signal would end the process at once, and
    // the server's destructor wouldn't run.
    pthread_sigmask(SIG_BLOCK, &ends, nullptr);

    const GameServer server(std::move(options));
    std::printf("Serving at %s\n", server.address().c_str());
    // Output to a pipe or a file is held back in a buffer, so whoever waits there for the address
    // wouldn't see it while this thread sleeps.
    std::fflush(stdout);
    int signal = 0;
    sigwait(&ends, &signal);
}

}  // namespace

int main(int argc, char** argv) {
    // Text that isn't a number becomes -1 and so ends in the usage text below, as 70000 does.
    const int64_t port = argc == 3 ? Json(argv[2]).toInt(-1) : usualPort;
    // The count is tested first, so `argv[1]` is read only when it is there. A leading hyphen, as
    // in --help, is not taken for a folder.
    if (argc < 2 || argc > 3 || argv[1][0] == '-' || port < 0 || port > 65535) {
        std::fputs(usage, stderr);
        return 2;
    }
    GameServer::Options options{.saves = argv[1], .port = int(port)};
    if (const char* key = std::getenv("GAME_SIGN_KEY")) options.signKey = key;
    if (const char* key = std::getenv("GAME_QX_KEY")) options.platformKey = key;
    if (const char* key = std::getenv("GAME_QX_PASSWORD_KEY")) options.passwordKey = key;
    if (const char* key = std::getenv("GAME_MYCARD_KEY")) options.myCardKey = key;
    try {
        serveUntilInterrupted(std::move(options));
    } catch (const std::exception& error) {
        // What the server throws ends as one line and status 1; wrong arguments give 2.
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
