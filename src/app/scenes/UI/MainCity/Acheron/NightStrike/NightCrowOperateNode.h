#pragma once

#include "app/Common/Screens/CLayerBase.h"

class NightACrowNode;

// Asks which of several caravans was meant that passed under the finger.
class NightCrowOperateNode final : public CLayerBase {
public:
    explicit NightCrowOperateNode(const std::vector<NightACrowNode*>& caravans);

private:
    void initUI() override;
    void choose(size_t index);

    std::vector<Weak<NightACrowNode>> caravans_;
};
