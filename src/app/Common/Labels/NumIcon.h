#pragma once

#include "engine/text/Label.h"

// The counter box of the top bars: an icon and a number on a frame that is centred on the node.
class NumIcon : public Node {
public:
    struct Params {
        int64_t num = 0;
        std::string iconname = "IMGUI/Common/diamond.png";
        float sc = 1;  // of the icon
        bool isLong = false;
    };

    explicit NumIcon(Params params) : params_(std::move(params)) {}

    void setString(int64_t num) { number_->setText(std::to_string(num)); }

private:
    void init() override;

    Params params_;
    Label* number_ = nullptr;
};
