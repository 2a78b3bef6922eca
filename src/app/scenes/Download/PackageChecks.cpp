/*
 * Decides from the edition and from marker files whether a package has to be fetched, and opens
 * the download dialog for it. The split package's check takes the rest of the caller's work as a
 * callback and runs it at once or when the dialog closes. The rest package's check answers true to
 * hold the caller back, asks in a notice first, and reports through its callback after the
 * download.
 */
#include "app/scenes/Download/PackageChecks.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/MyApp.h"
#include "app/Session.h"
#include "app/scenes/Download/DownloadManager.h"

namespace {

constexpr std::string_view splitEditions[]{"android_en", "android_weben", "ios_en"};
constexpr RoomId firstRoomOfTheRest{2, 8};

// One marker found in any of the three places means that nothing is lacking. The error code keeps
// `exists` from throwing, so a path that can't be read counts as missing.
bool lacksSplitPackage() {
    constexpr char ofFullBuilds[] = "encodeRes/Img/Fight/armature/Hero/3/30.png";
    std::error_code unreadable;
    return std::ranges::count(splitEditions, the<MyApp>().MYPlatform) > 0 && !the<Files>().exists(ofFullBuilds) &&
           !exists(programFolder() / ofFullBuilds, unreadable) &&
           !exists(DownloadManager::folder() / "res" / "IMGUI/Card/Head/60_card.png", unreadable);
}

void showDownloadLayer(ResourcePackage package, SplitDownload type, Callback<> done) {
    auto& dialog = open<DownloadManager>(the<Director>().running(), std::vector{std::move(package)}, type);
    dialog.onClose = [done](Changed) { done(); };
}

ResourcePackage restPackage() {
    const MyApp& app = the<MyApp>();
    // A host left empty in the settings falls back to the info server.
    const auto orInfoServer = [&](const std::string& host) { return host.empty() ? app.INFOURL : host; };
    return {orInfoServer(app.settings.restContentUrl) + "cdn/game_zip/updateRes.zip",
            orInfoServer(app.settings.restUpdateUrl) + "package_version_url/1.204/", app.settings.restPackageSize};
}

}  // namespace

// A server that names no package leaves nothing to wait for.
void checkDownloadSplitRes(std::function<void()> goOn, SplitDownload type) {
    const MyApp& app = the<MyApp>();
    const Json offered = the<Session>().SplitPackageData;
    const ResourcePackage package{offered["package_b_url"].toText(),
                                  app.INFOURL + "package_version/" + app.GAME_VERSION + "/",
                                  offered["package_b_size"].toReal()};
    const Callback<> done = std::move(goOn);
    // `goOn` runs in either case: within this call if nothing is to be fetched, otherwise when the
    // dialog closes.
    lacksSplitPackage() && !package.packageUrl.empty() ? showDownloadLayer(package, type, done) : done();
}

// Both files must be there; if one is missing, the package is fetched again.
bool HFunc::getBNeedUpdateRestRes() {
    const MyApp& app = the<MyApp>();
    return std::ranges::count(app.settings.restEditions, app.MYPlatform) > 0 &&
           !(the<Files>().exists("IMGUI/BattleField/fightBg/5.jpg") &&
             the<Files>().exists("Img/Fight/armature/Hero/3/3.ExportJson"));
}

bool HFunc::checkDownloadRestRes(WeakCallback<> done) {
    // False lets the tap go on. A current room that sorts before {2, 8} passes even while the art
    // is missing.
    if (!getBNeedUpdateRestRes() || RoomId::of(the<DungeonData>().getNowRoom()) < firstRoomOfTheRest) return false;
    const auto download = [done](TipNode::Answer) { showDownloadLayer(restPackage(), SplitDownload::login, done); };
    open<TipNode>(the<Director>().running(), TipNode::Params{.mytype = TipNode::typeOne,
                                                             .myContent = getLanText("TiYanText"),
                                                             .btnTextOne = getLanText("T_sure"),
                                                             .bSideClose = false,
                                                             .fncb = download});
    return true;
}
