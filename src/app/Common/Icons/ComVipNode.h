#pragma once

#include "app/Common/Labels/ColorLabel.h"

// A VIP level as a small badge: "VIP" and its digits, or "SVIP". Inside a `ColorLabel` it wants `Align::left`.
class ComVipNode : public Node {
public:
    // `space` is how far the digits move back over the end of "VIP".
    explicit ComVipNode(int64_t vipLv = 0, Align align = Align::center, float space = 0)
        : firstLevel_(vipLv), align_(align), space_(space) {}

    void setString(int64_t vipLv);
    ColorLabel& colorLabel() const { return *colorLabel_; }

private:
    void init() override;

    int64_t firstLevel_;
    Align align_;
    float space_;
    ColorLabel* colorLabel_ = nullptr;
};
