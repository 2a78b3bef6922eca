/*
 * Updates a folder in a chain of callbacks: `update` compares versions, `download` saves the zip,
 * `unpack` extracts it on a thread and `finish`, back on the loop, stores the version. That comes
 * last, so an update that breaks off is tried again next time. `busy_` is cleared before the final
 * callback, which may start anew.
 */
#include "engine/net/PackageUpdater.h"

#include "engine/base/Log.h"
#include "engine/base/Zip.h"
#include "engine/scene/Director.h"

std::optional<std::string> PackageUpdater::version() const {
    return readFile(versionFile());
}

void PackageUpdater::forgetVersion() {
    std::error_code ignored;
    std::filesystem::remove(versionFile(), ignored);
}

void PackageUpdater::deletePackageFile() {
    std::error_code ignored;
    std::filesystem::remove(packageFile(), ignored);
}

void PackageUpdater::update() {
    if (std::exchange(busy_, true)) return;
    const auto compare = [this](const Http::Reply& reply) {
        if (!reply.ok()) return fail(Error::network);
        // Cuts trailing blanks and line ends. For a blank body `npos + 1` wraps to 0, which leaves
        // an empty version.
        const std::string offered = reply.body.substr(0, reply.body.find_last_not_of(" \t\r\n") + 1);
        if (offered == version()) return fail(Error::noNewVersion);
        download(offered);
    };
    the<Http>().send(
        *this,
        {.url = versionUrl, .timeout = connectionTimeout, .silenceTimeout = connectionTimeout, .onDone = compare});
}

void PackageUpdater::download(const std::string& version) {
    // Tried before the download, so that an unwritable folder is reported as such and not as a
    // network error.
    if (!writeFile(packageFile(), "")) return fail(Error::createFile);
    percent_ = -1;
    const auto arriving = [this](int64_t bytes, int64_t total) {
        // 100 is kept for the complete download: 199 of 200 bytes are 99.
        progress(total > 0 ? int(std::min<int64_t>(bytes * 100 / total, 99)) : 0);
    };
    const auto arrived = [this, version](const Http::Reply& reply) {
        if (reply.ok()) return unpack(version);
        deletePackageFile();
        fail(Error::network);
    };
    the<Http>().send(*this, {.url = packageUrl,
                             .timeout = 0,
                             .silenceTimeout = connectionTimeout,
                             .saveTo = packageFile(),
                             .onProgress = arriving,
                             .onDone = arrived});
}

void PackageUpdater::progress(int percent) {
    if (std::exchange(percent_, percent) != percent) onProgress(percent);
}

void PackageUpdater::unpack(const std::string& version) {
    const auto done = whileAlive([this, version](const Status& unpacked) { finish(version, unpacked); });
    // The thread gets copies and never touches `this`; `done` checks on the loop whether the
    // updater still lives.
    unpacker_ = std::jthread(
        [done, director = &the<Director>(), package = packageFile(), folder = storage_](std::stop_token stop) {
            director->post(std::bind_front(done, unpackZip(package, folder, std::move(stop))));
        });
    // Comes last because the handler may destroy the updater. The result can't overtake it, as
    // that is posted to the loop.
    progress(100);
}

void PackageUpdater::finish(const std::string& version, const Status& unpacked) {
    if (!unpacked) {
        logWarning(unpacked.error());
        return fail(Error::uncompress);
    }
    deletePackageFile();
    if (!writeFile(versionFile(), version)) return fail(Error::createFile);
    busy_ = false;
    onSuccess();
}

void PackageUpdater::fail(Error error) {
    busy_ = false;
    onError(error);
}
