#pragma once

#include "app/Common/Screens/CLayerBase.h"

// The switches of music, sounds, voices and the reminders. Each takes effect at once, and is kept on the device.
class SettingLayer final : public CLayerBase {
public:
    SettingLayer() : CLayerBase{{.bDark = true}} {}

private:
    void initUI() override;
    void updateUI() override;
    void onExit() override;
};
