#pragma once

#include "app/Common/Screens/CLayerBase.h"

// The week's boxes, which decide what every worshipper gets. While a later day has none yet, the three to choose from
// show; else the whole week. Anybody may look, and only the strongest lord buys.
class WorshopAwardNode final : public CLayerBase {
public:
    explicit WorshopAwardNode(std::string lordUid) : CLayerBase{{.bDark = true}}, lordUid_(std::move(lordUid)) {}

private:
    void initUI() override;
    void updateUI() override;
    void cbRequest(Request, const Json&) override { updateUI(); }

    void showLevels(int day);
    void showWeek();
    void choose(size_t level, int day);

    std::string lordUid_;
};
