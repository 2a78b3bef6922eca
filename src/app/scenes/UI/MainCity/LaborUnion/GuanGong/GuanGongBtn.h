#pragma once

#include "engine/figure/Figure.h"

// The statue of one kind of donation.
class GuanGongBtn final : public Node {
public:
    explicit GuanGongBtn(int slot = 1) : slot_(slot) {}

    void setNormal(Callback<> blessed);  // plays its thanks once

private:
    void init() override;

    int slot_;
    Figure* body_ = nullptr;
};
