#pragma once

#include "app/Common/Screens/Ui.h"
#include "engine/net/PackageUpdater.h"
#include "engine/scene/Scene.h"

// Every restart passes through here to the start scene. When the stored update block names a package, it first asks
// the player and fetches it; to refuse, or to fail five times, ends the program.
class UpdateScene final : public Scene {
public:
    UpdateScene();

private:
    void init() override;
    void onEnter() override;

    void ask();
    void download();
    void showProgress(int percent);
    void setStatus(std::string_view text);
    void succeeded();
    void failed(PackageUpdater::Error);

    PackageUpdater updater_;
    double megabytes_ = 0;
    int errorCount_ = 0;
    Ui ui_;
};
