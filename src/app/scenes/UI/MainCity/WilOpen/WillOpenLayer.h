#pragma once

#include "app/Common/Screens/CLayerBase.h"

// Tells of the feature that the player's next guide step will open. Without one it never shows.
class WillOpenLayer final : public CLayerBase {
public:
    WillOpenLayer() : CLayerBase{{.bDark = true}} {}

private:
    void initUI() override;
};
