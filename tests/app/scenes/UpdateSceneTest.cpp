/*
 * Runs the game's resource update against a local HTTP server, from the question to the player,
 * through download, retries and unpacking, to the restart at the login scene. The Update fixture
 * is test and stage in one. offer() sets up the server's answers and announces a package, after
 * which a test taps and waits for a status text or for the login scene. The tests cover fresh
 * files replacing loaded ones, the version rule and the limit on failures. The last one restarts
 * the game fifty times and looks for anything left alive.
 */
#include <gmock/gmock.h>

#include <atomic>

#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/HFunc.h"
#include "app/Language/Language.h"
#include "app/TestStage.h"
#include "app/scenes/UI/Login/LogonScene.h"
#include "app/scenes/UpdateScene.h"
#include "engine/base/Settings.h"
#include "engine/base/Zip.h"
#include "engine/draw/ProgressBar.h"
#include "engine/net/WebSocket.h"
#include "server/net/HttpServer.h"

using Language::getLanText;
using testing::HasSubstr;

namespace {

// The game beside a server whose answers to the downloads are given in order; the last one is repeated.
struct Update : testing::Test, TestStage {
    // Atomic, because the server's handler counts while the test reads. It is declared before the
    // server, so the server and its handler are destroyed first.
    std::atomic<size_t> downloads = 0;
    std::optional<HttpServer> server;

    void offer(std::vector<HttpServer::Answer> answers) {
        server.emplace(HttpServer::Handlers{.onRequest = [this, answers](const HttpServer::Request& request) {
            if (request.path() == "/version") return HttpServer::Answer{.body = "2"};
            // The index stops at the last answer: with two answers, the third download gets min(2,
            // 1) = 1. The list must not be empty, as size() - 1 would wrap round. The count is not
            // reset by a further offer(), so tests that offer more than once give a single answer
            // each time. Version requests are not counted.
            return answers[std::min(downloads++, answers.size() - 1)];
        }});
        the<MyApp>().updateRes({{"package_verison", 2},
                                {"size", 20},
                                {"package_url", server->address() + "package.zip"},
                                {"version_url", server->address() + "version"}});
        wait(0.2);
    }

    void waitForStatus(std::string_view key) {
        waitUntil([&] { return get<Label>("status").text() == getLanText(key); });
    }
    // The login scene must also be the only one, so a scene left beneath it would be noticed.
    bool atStartScene() { return dynamic_cast<LogonScene*>(&scene()) && the<Director>().sceneCount() == 1; }
};

HttpServer::Answer packageWithLogoOf(int width) {
    // The width goes into a picture, a layout and a text, so each kind of file shows by its number
    // which package it was read from.
    const std::string layout = formatText(R"({"node": "layout%d"})", width);
    return {.body = zipOf({{"res/IMGUI/LogonRes/logo1.png", Image(width, 8, Color::white).toPng()},
                           {"res/CSB/Logon/LogonLayer.json", layout},
                           {"res/texts/en/new.json", Json{{"NewWord", width}}.dump()}})};
}

// Two kinds of failure: one download that fails on the network, and one that arrives but cannot be
// unpacked.
const HttpServer::Answer notFound{.status = 404}, damaged{.body = "no zip"};

}  // namespace

TEST_F(Update, NothingThatWasLoadedHidesAPackagesFiles) {
    // The game runs once with its shipped files, so whatever it keeps in memory is filled. The
    // second package then has to displace the first as well.
    the<MyApp>().run();
    frame().shot();
    for (const int width : {30, 40}) {
        offer({packageWithLogoOf(width)});
        EXPECT_THAT(get<Label>("questionText").text(), HasSubstr(" 20 MB"));
        if (width == 30) shot("update-question");
        tap("btnSure");
        waitForStatus("UpdateSceneTip6");
        EXPECT_FALSE(shows("question"));
        // After the success message the old scene stays a moment: no logo yet at 0.4 seconds, but
        // there by 0.6.
        ASSERT_FALSE(wait(0.4).find("logo"));
        ASSERT_TRUE(wait(0.2).find("logo"));

        EXPECT_EQ(get("logo").size.width, width);
        EXPECT_TRUE(find(formatText("layout%d", width)));
        EXPECT_EQ(getLanText("NewWord"), std::to_string(width));
        // The announcement is cleared, so the same update is not pending any more.
        EXPECT_EQ(the<Settings>().getText(SERVERUPDATAINFO), "{}");
    }
}

TEST_F(Update, APackageRaisesTheVersionButNeverBelowTheShippedOne) {
    // Versions are written with four decimals. The second package, with 0.9, is older than the
    // shipped 1.0001, so that one counts. The 1.0020 from the package before does not live on.
    const std::pair<std::string, std::string> cases[]{{"1.002", "1.0020"}, {"0.9", "1.0001"}};
    for (const auto& [packaged, version] : cases) {
        offer({{.body = zipOf({{"res/config.json", R"({"GAME_VERSION": )" + packaged + "}"}})}});
        tap("btnSure").waitUntil([&] { return atStartScene(); });
        EXPECT_EQ(the<MyApp>().GAME_VERSION, version);
    }
}

TEST_F(Update, ShowsHowFarADownloadHasCome) {
    // The header promises 2000 bytes but only 1000 follow, so the bar stands at 50 percent, shown
    // as 10 of the announced 20 MB. The second answer is delayed by a minute, which keeps this
    // state on screen for the checks.
    const std::string half = "HTTP/1.1 200 OK\r\nContent-Length: 2000\r\n\r\n" + std::string(1000, 'x');
    offer({{.body = half, .kind = HttpServer::Answer::raw}, {.delay = 60}});
    tap("btnSure").waitUntil([&] { return downloads == 2; });
    EXPECT_EQ(get<ProgressBar>("bar").percent(), 50);
    EXPECT_EQ(get<Label>("size").text(), "10 MB of 20 MB");
    EXPECT_EQ(get<Label>("status").text(), getLanText("UpdateSceneTip3"));
    shot("update-progress");
}

TEST_F(Update, CancelEndsTheProgram) {
    offer({notFound});
    tap("btnCancel");
    EXPECT_TRUE(host().exited);
    EXPECT_EQ(downloads, 0u);
}

TEST_F(Update, FourFailuresAreForgiven) {
    // Network errors and damaged packages count together here. The fifth attempt succeeds just
    // before the limit.
    offer({notFound, damaged, notFound, notFound, packageWithLogoOf(30)});
    tap("btnSure").waitUntil([&] { return atStartScene(); });
    EXPECT_EQ(downloads, 5u);
    EXPECT_FALSE(host().exited);
}

TEST_F(Update, AFifthNetworkErrorEndsTheProgramTwoSecondsLater) {
    offer({notFound});
    tap("btnSure");
    waitForStatus("UpdateSceneTip4");
    // The message stays for two seconds: no exit at 1.9, exit by 2.1. The count of five shows that
    // no sixth attempt was made meanwhile.
    wait(1.9);
    EXPECT_FALSE(host().exited);
    wait(0.2);
    EXPECT_TRUE(host().exited);
    EXPECT_EQ(downloads, 5u);
}

TEST_F(Update, APackageThatCannotBeUnpackedIsFetchedAgainAndLeavesNothing) {
    // The second entry points out of the target folder, so the whole package must be rejected,
    // including the first entry, which is harmless by itself.
    const HttpServer::Answer escaping{.body = zipOf({{"res/a.txt", "a"}, {"../b.txt", "b"}})};
    offer({damaged, damaged, damaged, damaged, escaping, damaged, packageWithLogoOf(30)});
    tap("btnSure");
    waitForStatus("UpdateSceneTip11");
    wait(1.9);
    EXPECT_EQ(downloads, 5u);
    // Any .txt or archive still lying under the writable folder would fail here, so neither
    // partial contents nor downloads may remain.
    for (const auto& entry : std::filesystem::recursive_directory_iterator(the<Files>().writable()))
        EXPECT_THAT(entry.path().extension().string(), testing::AnyOf("", ".json")) << entry.path();
    waitUntil([&] { return atStartScene(); });
    // Unlike five network errors, five failures ending in a bad package do not end the program.
    // After the pause the count begins anew, so one more damaged package is forgiven and the
    // seventh download succeeds.
    EXPECT_EQ(downloads, 7u);
}

TEST_F(Update, IsSkippedWhenItsFolderCannotBeMade) {
    // A plain file takes the place of the folder the update needs. The game must go on to the
    // login without a question and drop the announcement, not get stuck on it.
    ASSERT_TRUE(writeFile(the<Files>().writable() / "dunMar", "in the way"));
    offer({notFound});
    EXPECT_TRUE(atStartScene());
    EXPECT_EQ(the<Settings>().getText(SERVERUPDATAINFO), "{}");
}

// The leak checker watches over what this test doesn't.
TEST_F(Update, FiftyRestartsLeaveNoTimerSocketOrObjectBehind) {
    std::atomic<int> openSockets = 0;
    // The long delay keeps the HTTP request under way while the game restarts, so the restart has
    // something to cancel.
    const HttpServer peer({.onRequest = [](const auto&) { return HttpServer::Answer{.delay = 60}; },
                           .onOpen = [&](const auto&) { ++openSockets; },
                           .onClose = [&](const auto&) { --openSockets; }});
    struct Client : Mortal {
        explicit Client(const std::string& url) : socket(url) {}
        WebSocket socket;
    };
    MyApp& app = the<MyApp>();
    // Each callback below holds a copy. The use count is back at 1 only when all of them have been
    // destroyed.
    const auto held = std::make_shared<int>();
    for (int restart = 0; restart < 50; ++restart) {
        const Weak<Client> client = the<Session>().add<Client>(peer.address("ws"));
        the<Http>().send(*client, {.url = peer.address(), .onDone = [held](const auto&) {}});
        // One timer belongs to the background and one to the scene, as a restart must end both
        // kinds.
        the<Director>().background().every(1, [held] {});
        the<Director>().push<Scene>().every(1, [held] {});
        the<Session>().HASLOGIN = true;
        the<UserData>().getUserInfo().uid_ = "7";
        HFunc::setWorldTimeScale(2);
        // Without this wait the restart could come before the connection, and a closing socket
        // would never be tested.
        waitUntil([&] { return openSockets == 1; });

        const auto restartFromACallback = [&] {
            // The three ways of restarting take turns. The update without addresses must also end
            // at the login scene.
            if (restart % 3 == 0) app.reLogon();
            if (restart % 3 == 1) app.reLogin();
            if (restart % 3 == 2) app.updateRes({{"package_verison", 2}});
        };
        // The restart is called from a timer of the very scene that it destroys, the hardest
        // moment for it: the running callback's owner goes away beneath it.
        scene().after(0, restartFromACallback);
        frames(2).waitUntil([&] { return openSockets == 0; });

        ASSERT_TRUE(atStartScene());
        ASSERT_FALSE(client);
        ASSERT_EQ(held.use_count(), 1);
        ASSERT_EQ(the<Http>().underWay(), 0u);
        ASSERT_FALSE(the<Session>().HASLOGIN);
        ASSERT_EQ(the<UserData>().getUserInfo().uid_, "");
        ASSERT_EQ(HFunc::worldTimeScale(), 1);
    }
}
