#pragma once

#include "app/Common/Screens/CLayerBase.h"

struct ItemModule;

// Composes stage items into those of the next grade. It closes as changed once it has.
class PackComLayer final : public CLayerBase {
public:
    explicit PackComLayer(std::string_view itemId) : CLayerBase{{.bDark = true}}, itemId_(itemId) {}

    static const ItemModule* nextGradeOf(std::string_view itemId);  // null at the top, and for other items

private:
    void initUI() override;
    void updateUI() override;
    void cbRequest(Request, const Json&) override;

    std::string itemId_;
};
