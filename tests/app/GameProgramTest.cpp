/*
 * Runs the built game headless in a child process, steered by taps and awaited nodes on its
 * command line, and judges it by its exit code and by what it leaves in a temporary folder. Runs
 * that share a `device` folder follow one another like starts on one device, which is how coming
 * back to a character is tested. The last test needs no child: it drives an Autopilot on a stage
 * in this process.
 */
#include <fcntl.h>
#include <gmock/gmock.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include "app/TestStage.h"
#include "program/Autopilot.h"
#include "server/Call.h"

namespace {

// Runs the real program to its end, and answers its exit code. What it prints may go into a file.
int runGame(std::vector<std::string> words, const Path& output = {}) {
    words.insert(words.begin(), {programFolder() / "game", "--headless", "--window", "667x375"});
    std::vector<char*> arguments;
    // The pointers lead into the strings of `words`, so that vector must not change until the
    // child has been started.
    for (std::string& word : words) arguments.push_back(word.data());
    arguments.push_back(nullptr);

    posix_spawn_file_actions_t streams;
    posix_spawn_file_actions_init(&streams);
    if (!output.empty()) {
        posix_spawn_file_actions_addopen(&streams, STDOUT_FILENO, output.c_str(), O_WRONLY | O_CREAT, 0600);
        // Comes after the opening, because it copies the descriptor on which the file was opened;
        // so errors and output share one file.
        posix_spawn_file_actions_adddup2(&streams, STDOUT_FILENO, STDERR_FILENO);
    }
    pid_t game = 0;
    int status = 0;
    const int failure = posix_spawn(&game, arguments[0], &streams, nullptr, arguments.data(), environ);
    posix_spawn_file_actions_destroy(&streams);
    if (failure) return -1;
    // A game killed by a signal gives -1 as well, so a check for 0 also catches a crash.
    return waitpid(game, &status, 0) == game && WIFEXITED(status) ? WEXITSTATUS(status) : -1;
}

}  // namespace

TEST(GameProgram, ReachesAVeteransCityOnItsOwnServerWithoutAWarningOrALeak) {
    const TempFolder folder;
    const int code =
        runGame({"--data", folder / "device", "--tap", "areaBtn", "--tap", "group2", "--tap", "area11", "--tap",
                 "enterBtn", "--await", "cityLeaderNode", "--frames", "3", "--shot", folder / "main.png"},
                folder / "log");
    const std::string log = *readFile(folder / "log");
    EXPECT_EQ(code, 0) << log;
    EXPECT_THAT(log, testing::Not(testing::ContainsRegex("(^|\n)(error|warning): ")));
}

TEST(GameProgram, PicksAServerFetchesNewerTablesReachesTheMainSceneAndComesBackToItsCharacter) {
    const TempFolder folder;
    GameServer server({.saves = folder / "accounts"});
    const std::string newer[]{"cardconfig", "itemconfig", "mainconfig"};
    server.withWorld([&](World& world) {
        for (const std::string& name : newer) world.content.replaceTable(name, *world.content.tableText(name) + "\n");
        const Json areas = world.content.own("areas");
        world.content.replaceOwn("areas", areas.with("7", areas["7"].with("full_account", true)));
    });
    const auto play = [&](std::vector<std::string> steps) {
        steps.insert(steps.end(), {"--tap", "enterBtn", "--await", "cityLeaderNode", "--data", folder / "device",
                                   "--set", "infoUrl=" + server.address()});
        return runGame(steps);
    };

    ASSERT_EQ(play({"--tap", "areaBtn", "--tap", "group1", "--tap", "area7"}), 0);
    for (const std::string& name : newer) EXPECT_TRUE(exists(folder / "device" / UPDATE_FOLDER / TABLES_FOLDER / name));

    // From here downloads answer 404 and no area is tapped, so the second run has to manage with
    // the device folder of the first.
    server.failDownloads(Fault::httpStatus(404));
    ASSERT_EQ(play({}), 0);
    const auto accounts = server.withWorld([](World& world) { return world.accounts.byUid(); });
    ASSERT_EQ(accounts.size(), 1u);
    EXPECT_EQ(accounts.begin()->second.areaId, "7");
}

TEST(GameProgram, AGuestOfTheAccountPlatformComesBackToHisCharacterWithoutTyping) {
    const TempFolder folder;
    // Both rounds use one device folder, so the single account counted at the end shows that
    // `loginBtn` led back to the guest's character.
    for (const std::string button : {"guestBtn", "loginBtn"})
        ASSERT_EQ(runGame({"--set", "defaultEdition=android_qx", "--data", folder / "device", "--tap", button, "--tap",
                           "areaBtn", "--tap", "group2", "--tap", "area11", "--tap", "enterBtn", "--await",
                           "cityLeaderNode"}),
                  0);
    EXPECT_EQ(Accounts(folder / "device/accounts").byUid().size(), 1u);
}

TEST(Autopilot, GivesUpOnANodeThatNeverShows) {
    Stage stage;
    stage.add<Node>().name = "hidden";
    // The node exists but is invisible, which must not count as shown. The wait of 2 outlasts the
    // limit of 1, and the end is told once.
    stage.get("hidden").visible = false;
    std::vector<bool> ends;
    const Autopilot pilot(
        {{Autopilot::Step::Kind::await, "hidden"}}, [&](bool done) { ends.push_back(done); }, 1);
    stage.wait(2);
    EXPECT_THAT(ends, testing::ElementsAre(false));
}
