#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Social/OrderData.h"

// What the most popular player of the week also gets, and his guild. It closes by a touch beside it.
class AVSBoxNode final : public CLayerBase {
public:
    explicit AVSBoxNode(Leaderboard board) : board_(std::move(board)) {}

private:
    void initUI() override;

    Leaderboard board_;
};
