#pragma once

#include "app/Common/Screens/BaseScene.h"
#include "app/Host/HostCamera.h"

class ARArmature;

// The view through the phone's camera. Each marker that it finds draws a prize, in a box that lies on the marker. Where
// the host has no such camera, two markers come by in a landscape.
class ARIScene final : public BaseScene {
    void init() override;
    void simulate();
    void seen(const Host::Marker&);
    void leave();
    void cbRequest(Request, const Json&) override;

    Weak<ARArmature> box_;
    bool simulated_ = false;
};
