#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Heroes/CardModule.h"

// A hero before and after its new stage or star. As it closes, the bonds that the step has changed are shown.
class HeroStepConfirm final : public CLayerBase {
public:
    HeroStepConfirm(std::string_view layout, CardModule before, CardModule after)
        : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}},
          layout_(layout),
          oldData(std::move(before)),
          newData(std::move(after)) {}

private:
    void initUI() override;
    void tellOpener() override;

    std::string layout_;
    CardModule oldData, newData;
};
