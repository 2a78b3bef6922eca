#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/scenes/UI/MainCity/TimeCome/TimeCome.h"

// The timed trial: its featured hero, the time that its cycle has left, and today's tries. It stays open when the cycle
// ends.
class TimeComeLayer final : public CLayerBase {
public:
    TimeComeLayer() : CLayerBase{{.bDark = true}} {}

private:
    void initUI() override;
    void onEnter() override;
    void cbRequest(Request, const Json&) override;
    void updateUI() override;
    void update();
    void challenge();
    void swept();

    const TimeCome cycle_ = TimeCome::now();
    bool told_ = false;  // the server has told of today's tries
    bool pulses_ = false;
};
