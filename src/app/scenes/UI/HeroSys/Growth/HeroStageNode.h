#pragma once

#include "app/scenes/UI/HeroSys/Growth/HeroStepNode.h"

// The stage page of the growth tab. At the low stages its button first offers to buy what is missing.
class HeroStageNode final : public HeroStepNode {
public:
    HeroStageNode(HeroLayerNew&, Callback<> onChange);

private:
    void initUI() override;
    void updateLabelString() override;
    bool canFill() const;
    void menuCallback();
    void cbFill();
};
