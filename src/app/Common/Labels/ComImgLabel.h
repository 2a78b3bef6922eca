#pragma once

#include "app/Common/Labels/ColorLabel.h"

// An icon and a text on one line, such as a price.
//     ComImgLabel::create(ui.get("cost"), {.text = "40", .imgPath = "IMGUI/Common/diamond.png", .space = -5});
class ComImgLabel : public Node {
public:
    struct Params {
        std::string text;
        std::string imgPath = "IMGUI/Common/gold.png";
        Color color;
        float size = 24;
        float space = 0;  // negative widens the gap after the icon
        Align align = Align::center;
    };

    explicit ComImgLabel(Params params) : params_(std::move(params)) {}
    // Gives `holder` exactly one: later calls only change its text.
    static ComImgLabel& create(Node& holder, const Params&, Point pos = {});

    // Without a text they show the one that it was made with.
    void setString(std::optional<std::string_view> text = {}) { setStringAndColor(text, params_.color); }
    void setStringAndColor(std::optional<std::string_view> text, Color);

private:
    void init() override;

    Params params_;
    ColorLabel* line_ = nullptr;
};
