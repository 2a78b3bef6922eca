#pragma once

#include "engine/scene/Scene.h"

// The start scene, at launch and after every restart: the title picture and the enter button.
class LogonScene final : public Scene {
public:
    void fit(Size visibleSize) override;

private:
    void init() override;
    void onEnter() override;
    void onExit() override;
    void initLogo();
    void initLogin();

    Node* logonLayer_ = nullptr;
    Node* logo_ = nullptr;
};
