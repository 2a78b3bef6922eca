/*
 * Runs a PackageUpdater against a local HttpServer that looks up its answers by request path,
 * while a Stage turns the frames. The fixture's update() points the updater at two of those paths
 * and waits until it is idle; a test then compares the recorded errors, percents and successes
 * with the files in the folder. These records pile up over several update() calls, so a test that
 * loops has to empty them itself.
 */
#include <gmock/gmock.h>

#include "engine/base/Zip.h"
#include "engine/net/PackageUpdater.h"
#include "server/net/HttpServer.h"
#include "stage/Stage.h"

namespace {

using Error = PackageUpdater::Error;
using testing::ElementsAre;

struct PackageUpdaterTest : testing::Test {
    Stage stage;
    const Path folder = the<Files>().writable() / "update/";
    const std::string package = zipOf({{"res/a.txt", "new"}});
    // "/missing" carries a whole package, so the status alone marks it as failed. "/half" arrives
    // complete as a download and fails on unpacking, whereas "/cut" announces 999 bytes and ends
    // after 2.
    const std::map<std::string, HttpServer::Answer> answers{
        {"/version", {.body = "1.2\n"}},
        {"/package", {.body = package}},
        {"/half", {.body = package.substr(0, package.size() / 2)}},
        {"/missing", {.status = 404, .body = package}},
        {"/silent", {.delay = 60}},
        {"/cut", {.body = "HTTP/1.1 200 OK\r\nContent-Length: 999\r\n\r\nPK", .kind = HttpServer::Answer::raw}},
    };
    HttpServer server{{.onRequest = [this](const HttpServer::Request& request) { return answers.at(request.target); }}};
    std::optional<PackageUpdater> updater{folder};
    std::vector<Error> errors;
    std::vector<int> percents;
    int successes = 0;

    PackageUpdaterTest() {
        updater->onError = [this](Error error) { errors.push_back(error); };
        updater->onProgress = [this](int percent) { percents.push_back(percent); };
        updater->onSuccess = [this] { ++successes; };
    }

    void update(const std::string& versionName = "version", const std::string& packageName = "package") {
        updater->versionUrl = server.address() + versionName;
        updater->packageUrl = server.address() + packageName;
        updater->update();
        // A callback may have reset the updater during the wait, so an empty optional counts as
        // finished.
        stage.waitUntil([this] { return !updater || !updater->busy(); });
    }
};

TEST_F(PackageUpdaterTest, FetchesAVersionOnceUnlessItIsForgotten) {
    update();
    EXPECT_EQ(readFile(folder / "res/a.txt"), "new");
    EXPECT_EQ(percents.back(), 100);
    EXPECT_FALSE(exists(updater->packageFile()));
    // A second updater on the same folder can know the version only from what was stored there,
    // without the line break that the server sent.
    EXPECT_EQ(PackageUpdater(folder).version(), "1.2");

    update();
    EXPECT_THAT(errors, ElementsAre(Error::noNewVersion));
    EXPECT_EQ(successes, 1);

    updater->forgetVersion();
    update();
    EXPECT_EQ(successes, 2);
}

TEST_F(PackageUpdaterTest, AFailureIsNamedAndStoresNothing) {
    const std::tuple<std::string, std::string, Error> cases[]{
        {"missing", "package", Error::network},
        {"version", "missing", Error::network},
        {"version", "cut", Error::network},
        {"version", "half", Error::uncompress},
    };
    for (const auto& [versionName, packageName, error] : cases) {
        update(versionName, packageName);
        EXPECT_THAT(std::exchange(errors, {}), ElementsAre(error)) << versionName << " " << packageName;
        // A package that arrived whole but could not be unpacked stays on disk. That case comes
        // last, so its file cannot disturb the checks of the others.
        EXPECT_EQ(exists(updater->packageFile()), error == Error::uncompress);
        EXPECT_FALSE(updater->version() || exists(folder / "res") || successes);
    }
}

TEST_F(PackageUpdaterTest, GivesUpOnASilentServer) {
    updater->connectionTimeout = 0.05;
    update("silent");
    EXPECT_THAT(errors, ElementsAre(Error::network));
}

TEST_F(PackageUpdaterTest, SaysWhenItsFolderCannotBeMade) {
    // Without its trailing slash the folder's path names a plain file now, so no directory can be
    // made there.
    ASSERT_TRUE(writeFile(folder.parent_path(), "a file"));
    update();
    EXPECT_THAT(errors, ElementsAre(Error::createFile));
}

TEST_F(PackageUpdaterTest, AnErrorHandlerMayTryAgain) {
    updater->onError = [this](Error) {
        updater->packageUrl = server.address() + "package";
        // Called from inside onError, so the updater has to be ready for a new run by then; busy()
        // then keeps the wait in update() going until the second run ends.
        updater->update();
    };
    update("version", "half");
    EXPECT_EQ(successes, 1);
}

TEST_F(PackageUpdaterTest, DestroyedWhileUnpackingItFallsSilent) {
    updater->onProgress = [this](int percent) {
        // Destroys the updater from within its own callback, after the download and before success
        // is reported. The three frames below give a late callback time to show up.
        if (percent == 100) updater.reset();
    };
    update();
    stage.frames(3);
    EXPECT_TRUE(errors.empty() && successes == 0);
}

}  // namespace
