#pragma once

#include "app/Common/Screens/CLayerBase.h"

// The results of a draw that was made outside the tavern. Its button comes when all have been shown.
class PrayOrderShow final : public CLayerBase {
    void initUI() override;
};
