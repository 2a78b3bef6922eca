#pragma once

#include "engine/text/DigitLabel.h"

// A digit of the jackpot that rolls to its end, ever slower. Its column is 120 points a digit; whoever holds it clips
// it.
class ZhaoCaiRoll final : public Node {
public:
    void goToRoll(int digit, std::function<void()> onDone);  // in (10 + digit)² / 100 seconds

private:
    void init() override;

    Node* column_ = nullptr;
    std::array<DigitLabel*, 2> labels_{};
};
