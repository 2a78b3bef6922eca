#pragma once

#include "app/Common/Screens/Ui.h"

// The box of the lottery's latest results, the last of them in view.
class SnatchRecord final : public UiNode {
public:
    SnatchRecord() : UiNode("CSB/MainCity/Snatch/SnatchRecord.csb") {}

    void updateUI();

private:
    void initUI() override;

    std::vector<Json> results_;
    GridView* list_ = nullptr;
};
