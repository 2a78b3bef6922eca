#pragma once

#include "app/Common/Toolkit.h"

// Asks for a companion's new name, which is free. Tells its opener whether she has one.
class HaremNameChangeNode final : public CLayerBase {
public:
    explicit HaremNameChangeNode(std::string companionId)
        : CLayerBase{{.bDark = true}}, companionId_(std::move(companionId)) {}

private:
    void initUI() override;
    void cbRequest(Request, const Json&) override { deleteMe(Changed::yes); }

    std::string companionId_;
};
