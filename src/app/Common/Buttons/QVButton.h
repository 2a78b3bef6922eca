#pragma once

#include "app/Common/Buttons/TapControl.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"

// The screens' general button: a sprite, perhaps with a text, that shrinks and shows a second picture under the finger.
//     holder.add<QVButton>("IMGUI/Common/anniu1.png", QVButton::Caption{text, 28}).onClick = [this] { buy(); };
// On a map that is dragged, call `setTouchSwallowed(false)`.
class QVButton : public TapControl {
public:
    struct Caption {
        std::string text;
        float size = 35;
        std::optional<Color> labOutLine;
        Color color;
        float labLinesize = 2;  // the outline is 2 points wider
        float room = 0;         // a wider text shrinks to this; 0: any width
    };
    // Touch areas for the "+" at the right end of a currency bar, so that the whole bar reacts.
    enum class ZoomType { square, bar, shortBar, worldMapBar };

    explicit QVButton(std::string_view image);  // with an empty caption
    QVButton(std::string_view image, Caption);
    QVButton(std::string_view imgNormal, std::string_view imgSelected);  // without a caption

    // With these two set, a finger that rests for 0.3 s is a long press instead of a click. They come in pairs, once
    // for a touch. The release stops all actions of the button.
    Callback<> onLongPress, onLongPressEnd;

    // Owners may change the sprite and hang things on it. Another normal picture, or `setBtnEnabled`, makes a new
    // sprite and a new label: such changes and children are gone then.
    Sprite& btnSp() const { return *btnSp_; }
    Label* textLb() const { return textLb_.get(); }

    Label& setText(Caption);
    Label* setTextEx(std::string_view text);  // nothing without a caption
    void setBtnTextOutColor(Color);

    void setNormalImage(std::string_view file);
    void setImgSelected(std::string_view file) { imgSelected_ = file; }
    void setImg(std::string_view file);                      // both
    void setOOP(uint8_t alpha) { btnSp_->opacity = alpha; }  // 0: unseen, and still a button

    void setSelectSacle(float pressedScale = 0.9f) { pressedScale_ = pressedScale; }
    void mysetScale(float both = 1) { setScale(both); }
    void mysetScaleX(float scale = 1) { scaleX = scale; }
    void mysetScaleY(float scale = 1) { scaleY = scale; }

    // A touch area in place of the sprite's box.
    void zoomRect(float scale = 2, Point middle = {});  // of the normal picture
    void zoomRectEx(Size, Point middle = {});
    void zoomRectByType(ZoomType);

    void setTouchSwallowed(bool);
    void setBtnEnabled(bool);  // off: grey and untouchable

    // Looks only: the button still clicks.
    void setDark(bool);  // dimmed by a tint
    void DarkBtn();      // stone grey
    void unDarkBtn();

protected:
    void init() override { rebuildSprite(); }
    Rect touchArea() const override { return btnSp_->box(); }
    void pressChanged() override;
    Point travelOf(const Touch& finger) const override { return finger.travel(); }

private:
    void rebuildSprite();
    void checkLongPress();
    void updateTouchMode();

    std::string imgNormal_, imgSelected_;
    std::optional<Caption> caption_;
    Sprite* btnSp_ = nullptr;
    Weak<Label> textLb_;
    float pressedScale_ = 0.9f;
    bool swallows_ = true;
    bool enabled_ = true;
    bool dark_ = false;
    bool hasLongPress_ = false;
};
