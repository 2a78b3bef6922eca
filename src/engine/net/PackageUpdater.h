#pragma once

#include <thread>

#include "engine/net/Http.h"

// Brings a folder up to date: reads a version file and, when that differs from the stored version, downloads a zip
// and unpacks it over the folder. Callbacks run on the loop; they may start it again or destroy it. Destroying it
// ends whatever it is doing.
class PackageUpdater final : public virtual Mortal {
public:
    enum class Error { noNewVersion, network, uncompress, createFile };

    explicit PackageUpdater(Path storage) : storage_(std::move(storage)) {}

    // Ignored while it is busy. What goes wrong is reported to `onError`.
    void update();
    bool busy() const { return busy_; }

    std::optional<std::string> version() const;  // of the last package that was unpacked
    void forgetVersion();

    // The download lies here until it is unpacked; one that can't be stays.
    Path packageFile() const { return storage_ / "package.download"; }
    void deletePackageFile();

    std::string versionUrl, packageUrl;
    double connectionTimeout = 30;  // also for a download that stands still

    Callback<int> onProgress;  // of the download, in percent, whenever that changes; always ends with 100
    Callback<Error> onError;
    Callback<> onSuccess;

private:
    Path versionFile() const { return storage_ / "package.version"; }
    void download(const std::string& version);
    void progress(int percent);
    void unpack(const std::string& version);
    void finish(const std::string& version, const Status& unpacked);
    void fail(Error);

    Path storage_;
    bool busy_ = false;
    int percent_ = -1;
    std::jthread unpacker_;
};
