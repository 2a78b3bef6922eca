#pragma once

#include "engine/scene/Node.h"

class ProgressBar;

// The loading screen: one of three landscapes, a tip, and a bar with a light on the end of its fill. It takes all
// touches. Scenes show it through `BaseScene::loadProgress`.
class LoadLayer final : public Layer {
public:
    void setProgress(double percent);
    void glideTo(double percent);
    void fit();  // keeps bar and texts above the lower edge of a flat window

private:
    void init() override;
    void placeLight();

    Node* foot_ = nullptr;
    ProgressBar* fill_ = nullptr;
    Node* light_ = nullptr;
};
