#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Openers.h"
#include "engine/net/PackageUpdater.h"

struct ResourcePackage {
    std::string packageUrl, versionUrl;
    double packageSize = 0;  // MB
};

// Over every screen, asks to fetch the art that this edition ships without, and downloads and unpacks it package by
// package. It can't be declined, and closes only when all is in place.
class DownloadManager final : public CLayerBase {
public:
    explicit DownloadManager(std::vector<ResourcePackage>, SplitDownload = SplitDownload::login);

    static Path folder();
    static bool checkDirOK(const Path&);  // it is there, or could be made

private:
    void initUI() override;
    void startDownload();
    void fetch();
    void showProgress(int percentOfPackage);
    void succeeded();
    void failed(PackageUpdater::Error);
    void offerRetry(const std::string& status, Callback<> retry);
    void finish();
    void cbRequest(Request, const Json&) override { deleteMe(); }
    void cbRefused(Request) override;
    double totalSize() const;

    const std::vector<ResourcePackage> packages_;
    const SplitDownload type_;
    PackageUpdater updater_{folder()};
    size_t downloadIndex = 0;
    int uncompressIndex = 1;
    int errorCount_ = 0;
    Handle unpackingTexts_;
};
