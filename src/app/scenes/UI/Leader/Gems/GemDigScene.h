#pragma once

#include "app/Common/Screens/BaseScene.h"

// The gem mine, which the city pushes once `GemMineInfo` is answered.
class GemDigScene final : public BaseScene {
public:
    GemDigScene() { RedGiftFig = true; }

private:
    void init() override;
};
