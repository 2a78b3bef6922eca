#pragma once

#include "app/Common/Screens/Ui.h"

// Who has lately won how many diamonds from the jackpot, a line for each.
class ZhaoRecoder final : public Node {
public:
    explicit ZhaoRecoder(Size view) : view_(view) {}

    void updateUI();

private:
    void init() override;

    Size view_;
    std::vector<Json> wins_;
    TableView* list_ = nullptr;
};
