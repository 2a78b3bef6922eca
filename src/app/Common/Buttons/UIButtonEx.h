#pragma once

#include "config.h"
#include "engine/widgets/Button.h"

// The game's push button: a picture with a caption, which shrinks under the finger.
//     holder.add<UIButtonEx>("IMGUI/Common/anniu2.png", UIButtonEx::Caption{text}).onClick = [this] { buy(); };
// It springs back to the scale that was set through `mysetScale`, not to one set on the node.
class UIButtonEx : public Button {
public:
    struct Caption {
        std::string text;
        float size = 28;
        std::optional<Color> labOutLine;
        Color color;
        float labLinesize = 3;  // the outline is 2 points wider
        std::optional<Color> enableGlowc4b;
        std::string font = FONTFAMILYNAME;
    };

    explicit UIButtonEx(std::string_view image);
    UIButtonEx(std::string_view image, Caption);

    // The resting scale. Negative mirrors, also while pressed.
    void mysetScale(float both = 1);
    void setSelectSacle(float both = 1) { mysetScale(both); }
    void mysetScaleX(float scale = 1) { scaleX = myscaleX_ = scale; }
    void mysetScaleY(float scale = 1) { scaleY = myscaleY_ = scale; }
    float mygetScale() const { return myscale_; }
    float mygetScaleX() const { return myscaleX_; }
    float mygetScaleY() const { return myscaleY_; }

protected:
    void init() override;
    void pressChanged() override;

private:
    Caption caption_;
    float myscale_ = 1, myscaleX_ = 1, myscaleY_ = 1;
};
