#pragma once

#include "app/scenes/UI/HeroSys/Growth/HeroStepNode.h"

// The star page of the growth tab. The step from five stars to six is the awakening.
class HeroStarNode final : public HeroStepNode {
public:
    HeroStarNode(HeroLayerNew&, Callback<> onChange);

private:
    void updateLabelString() override;
    std::string gainText() const;
    bool awakens() const { return hero().star_ == 5; }
    void menuCallback();
};
