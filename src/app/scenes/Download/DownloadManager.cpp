/*
 * Leads the player from a question through the download of a list of packages to the close of the
 * dialog. One updater serves the packages in turn: fetch() starts the one at downloadIndex, and
 * the updater's callbacks draw the progress, move on to the next package or try again. After the
 * last, finish() closes the dialog, or first sends a merge request, whose reply closes it and
 * whose refusal brings up the retry button.
 */
#include "app/scenes/Download/DownloadManager.h"

#include "app/Common/Toolkit.h"
#include "app/MyApp.h"

namespace {

constexpr int attemptsAtOnce = 5;
constexpr double beat = 0.2, pauseAfterFailure = 2;  // seconds

std::string textOf(PackageUpdater::Error error) {
    switch (error) {
    case PackageUpdater::Error::noNewVersion: return "no new version";
    case PackageUpdater::Error::network: return getLanText("DownTip6");
    default: return getLanText("DownTipStorage");
    }
}

}  // namespace

DownloadManager::DownloadManager(std::vector<ResourcePackage> packages, SplitDownload type)
    : CLayerBase{{.bDark = true, .over = Over::levelUp}}, packages_(std::move(packages)), type_(type) {}

Path DownloadManager::folder() {
    return the<Files>().writable() / SPLIT_PACKAGE_FOLDER;
}

bool DownloadManager::checkDirOK(const Path& path) {
    std::error_code error;
    // create_directories answers true just when it has made a directory, so the iOS host is told
    // on creation and not at later calls. A folder that is already there gives false without an
    // error, which still counts as success below.
    if (create_directories(path, error) && the<HostBridge>().isIos())
        the<HostBridge>().call("ZQViewController.skipBackup", {{"updatePath", (path / "").string()}});
    return !error;
}

double DownloadManager::totalSize() const {
    double megabytes = 0;
    for (const ResourcePackage& package : packages_) megabytes += package.packageSize;
    return megabytes;
}

void DownloadManager::initUI() {
    // An empty list must leave here: fetch() indexes the list and showProgress() divides by its
    // size.
    if (packages_.empty()) return deleteMe();
    loadCsbFile("CSB/Download/DownloadLayer.csb");
    const char* question = type_ == SplitDownload::gacha     ? "DownTip11"
                           : type_ == SplitDownload::dungeon ? "DownTip10"
                                                             : "DownTip12";
    ui_.text("questionText", getLanText(question, totalSize()));
    ui_.button("btnSure", {anniu(2), getLanText("T_sure")}, [this] { startDownload(); });
    ui_.button("btnCancel", {.picture = anniu(3), .text = getLanText("T_cancel"), .sound = Click::recall},
               [] { showToast(getLanText("DownTip4")); });
}

void DownloadManager::startDownload() {
    ui_.show("question", false);
    ui_.show("progress");
    checkDirOK(folder());
    ui_.text("status", getLanText("DownTip8"));
    updater_.connectionTimeout = the<MyApp>().settings.downloadTimeout;
    updater_.onProgress = [this](int percent) { showProgress(percent); };
    updater_.onError = [this](PackageUpdater::Error error) { failed(error); };
    updater_.onSuccess = [this] { succeeded(); };
    fetch();
}

void DownloadManager::fetch() {
    updater_.versionUrl = packages_[downloadIndex].versionUrl;
    updater_.packageUrl = packages_[downloadIndex].packageUrl;
    updater_.forgetVersion();
    updater_.update();
}

void DownloadManager::showProgress(int percentOfPackage) {
    // Every package has an equal share of the bar, whatever its size. With two packages, the
    // second at 50 gives (50 + 100) / 2 = 75, and of 300 MB in total the text then shows 225. The
    // first package's own 100 gives 50, so the unpacking texts below wait for the last one.
    const int64_t percent = (percentOfPackage + 100 * int64_t(downloadIndex)) / std::ssize(packages_);
    ui_.bar("bar", percent, 100);
    ui_.text("size",
             getLanText("UpdateSceneTip10", std::round(double(percent) * totalSize() / 100), std::round(totalSize())));
    if (percent < 100) return ui_.text("status", getLanText("UpdateSceneTip5") + std::to_string(percent) + "%");

    ui_.text("status", getLanText("DownTip7"));
    // Runs until succeeded() or failed() stops it; otherwise it would overwrite their status text
    // at the next beat.
    unpackingTexts_ = every(beat, [this] {
        constexpr const char* texts[]{"DownTip14", "DownTip15", "DownTip16", "DownTip17"};
        ui_.text("status", getLanText(texts[uncompressIndex++ % 4]));
    });
}

void DownloadManager::succeeded() {
    if (downloadIndex + 1 < packages_.size()) {
        ++downloadIndex;
        return fetch();
    }
    unpackingTexts_.stop();
    ui_.text("status", getLanText("UpdateSceneTip6"));
    after(beat, [this] { finish(); });
}

void DownloadManager::failed(PackageUpdater::Error error) {
    unpackingTexts_.stop();
    // The count runs over all packages and is not reset by a success. Failures one to four fetch
    // again at once; from the fifth on, a failed unpacking drops the file and waits two seconds,
    // and any other error waits for the player's tap.
    if (++errorCount_ < attemptsAtOnce) {
        ui_.text("status", getLanText("UpdateSceneTip3"));
        fetch();
    } else if (error == PackageUpdater::Error::uncompress) {
        ui_.text("status", getLanText("UpdateSceneTip11"));
        updater_.deletePackageFile();
        after(pauseAfterFailure, [this] { fetch(); });
    } else {
        offerRetry(textOf(error), [this] { fetch(); });
    }
}

void DownloadManager::offerRetry(const std::string& status, Callback<> retry) {
    ui_.text("status", status);
    ui_.show("btnRetry");
    // The button hides before the retry runs, so a retry that fails at once can show it again.
    ui_.button("btnRetry", {anniu(2), getLanText("reTryNet")}, [this, retry] {
        ui_.show("btnRetry", false);
        ui_.text("status", getLanText("DownTip8"));
        retry();
    });
}

void DownloadManager::finish() {
    const auto merges = [](const ResourcePackage& package) {
        return package.packageUrl.find("updateC") != std::string::npos;
    };
    // Only a package with "updateC" in its address needs the server's merge; without one the
    // dialog is done.
    if (std::ranges::none_of(packages_, merges)) return deleteMe();
    send(Req::KREQMERGETAG);
}

// Repeats the merge request alone: the packages are already in place and are not fetched again.
void DownloadManager::cbRefused(Request) {
    offerRetry(getLanText("DownTip6"), [this] { finish(); });
}
