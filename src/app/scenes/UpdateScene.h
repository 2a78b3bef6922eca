#pragma once

#include "app/Common/Buttons/UIButtonEx.h"
#include "engine/net/PackageUpdater.h"
#include "engine/scene/Scene.h"
#include "engine/widgets/Layout.h"

// Every restart passes through here to the start scene. When the stored update block names a package, it first asks
// the player and fetches it; to refuse, or to fail five times, ends the program.
class UpdateScene final : public Scene {
public:
    UpdateScene();

private:
    void init() override;
    void onEnter() override;

    void ask();
    UIButtonEx& addButton(std::string_view holder, int picture, std::string_view textKey);
    void download();
    void showProgress(int percent);
    void setStatus(std::string_view text);
    void succeeded();
    void failed(PackageUpdater::Error);

    PackageUpdater updater_;
    double megabytes_ = 0;
    int errorCount_ = 0;
    Layout ui_;
};
