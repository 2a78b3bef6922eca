#pragma once

#include "app/Common/Screens/CLayerBase.h"

// A hero's story and its four secondary stats, with their chart. Any touch closes it.
class HeroTipNode final : public CLayerBase {
public:
    explicit HeroTipNode(std::string ucid) : ucid_(std::move(ucid)) {}

private:
    void initUI() override;
    void touchEnded(const Touch&) override { deleteMe(); }

    std::string ucid_;
};
