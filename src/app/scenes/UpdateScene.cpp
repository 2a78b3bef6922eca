/*
 * Offers the player a package of new resources, fetches it and starts the program over on the new
 * files. init reads the package's address and size from the saved settings and connects the
 * updater's callbacks, so it has to run before onEnter. After the player's consent the updater
 * drives the screen through showProgress, succeeded and failed, and failed decides whether to try
 * again or to quit.
 */
#include "app/scenes/UpdateScene.h"

#include <cmath>

#include "app/Common/Toolkit.h"
#include "app/MyApp.h"
#include "app/Openers.h"
#include "engine/Engine.h"
#include "engine/base/Log.h"
#include "engine/base/Settings.h"

namespace {

constexpr int attemptsAtOnce = 5;
constexpr double pauseAfterSuccess = 0.5, pauseAfterFailure = 2;

Path updateFolder() {
    return the<Files>().writable() / UPDATE_FOLDER;
}

// With an error code the failure comes back as a value and not as an exception, so the caller can
// go on without the update.
bool makeUpdateFolders() {
    std::error_code error;
    create_directories(updateFolder() / "res", error);
    if (error) logWarning("the update is skipped, its folder can't be made: " + error.message());
    return !error;
}

// The program is compiled: a package brings new resources, never new logic.
void restartOnNewFiles() {
    // The saved block is emptied and flushed before the restart, or the next start would find the
    // package's address again and offer the same update.
    the<Settings>().set(SERVERUPDATAINFO, "{}");
    the<Settings>().flush();
    the<MyApp>().startOver([] {
        // Loaded files are forgotten before the logon scene is made, so that it is built from the
        // new ones.
        Engine::forgetLoadedFiles();
        return makeLogonScene();
    });
}

void quit() {
    the<HostBridge>().exit();
}

}  // namespace

Owned<Scene> makeUpdateScene() {
    return make<UpdateScene>();
}

UpdateScene::UpdateScene() : updater_(updateFolder()) {}

void UpdateScene::init() {
    const Json block = Json::parse(the<Settings>().getText(SERVERUPDATAINFO));
    megabytes_ = block["size"].toReal();
    updater_.packageUrl = block["package_url"].toText();
    updater_.versionUrl = block["version_url"].toText();
    updater_.connectionTimeout = the<MyApp>().settings.downloadTimeout;
    updater_.onProgress = [this](int percent) { showProgress(percent); };
    updater_.onError = [this](PackageUpdater::Error error) { failed(error); };
    updater_.onSuccess = [this] { succeeded(); };
}

void UpdateScene::onEnter() {
    // Without an address there is no update to offer, and the logon scene follows at once.
    if (updater_.packageUrl.empty()) return the<MyApp>().startOver(makeLogonScene);
    if (!makeUpdateFolders()) return restartOnNewFiles();
    ask();
}

void UpdateScene::ask() {
    Layout::load(content(), "CSB/Logon/LogonLayer.csb");
    ui_ = Layout::load(content(), "CSB/Logon/UpdateLayer.csb");
    ui_.text("questionText", getLanText("UpdateSceneTip7") + Json(megabytes_).toText() + getLanText("UpdateSceneTip8"));
    ui_.button("btnSure", {anniu(2), getLanText("T_sure"), 32}, [this] {
        ui_.show("question", false);
        ui_.show("progress");
        download();
    });
    ui_.button("btnCancel", {anniu(3), getLanText("T_cancel"), 32, Click::close}, quit);
}

// The server has said that there is an update, whatever version was unpacked last.
void UpdateScene::download() {
    updater_.forgetVersion();
    updater_.update();
}

void UpdateScene::showProgress(int percent) {
    setStatus(getLanText("UpdateSceneTip5") + std::to_string(percent) + "%");
    ui_.bar("bar", percent, 100);
    // At 40 percent of 12.5 megabytes this shows 5 of 13, as both numbers are rounded.
    ui_.text("size", getLanText("UpdateSceneTip10", std::round(percent * megabytes_ / 100), std::round(megabytes_)));
}

void UpdateScene::setStatus(std::string_view text) {
    ui_.text("status", text);
}

void UpdateScene::succeeded() {
    setStatus(getLanText("UpdateSceneTip6"));
    after(pauseAfterSuccess, restartOnNewFiles);
}

void UpdateScene::failed(PackageUpdater::Error error) {
    // The first four failures start the download again at once. From the fifth on the kind of
    // error decides: a package that can't be unpacked is deleted and fetched again after 2
    // seconds, while other errors end the program after the same pause.
    if (++errorCount_ < attemptsAtOnce) {
        setStatus(getLanText("UpdateSceneTip3"));
        download();
    } else if (error == PackageUpdater::Error::uncompress) {
        setStatus(getLanText("UpdateSceneTip11"));
        // Deleted before the next try, so that the broken package isn't used again.
        updater_.deletePackageFile();
        after(pauseAfterFailure, [this] { download(); });
    } else {
        setStatus(getLanText("UpdateSceneTip4"));
        after(pauseAfterFailure, quit);
    }
}
