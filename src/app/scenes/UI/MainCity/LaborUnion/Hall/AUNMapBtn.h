#pragma once

#include "app/Common/Buttons/TapControl.h"

class Figure;
class Sprite;

// An animated building of the guild's hall. It stirs now and then, and under the finger.
class AUNMapBtn final : public TapControl {
public:
    struct Look {
        int id;
        std::string_view rest, active, nameImage;
        Rect touchRect;
        Point place, namePlace;
    };

    explicit AUNMapBtn(const Look&);

    Sprite& nameSp() const { return *nameSp_; }
    void setClick();
    void setNormal();

private:
    void init() override;
    void pressChanged() override {
        if (pressed()) setClick();
    }
    // Sideways on the screen: the map moves along with the finger.
    Point travelOf(const Touch& finger) const override { return {finger.travel().x, TapControl::travelOf(finger).y}; }

    const Look& look_;
    Figure* body_ = nullptr;
    Sprite* nameSp_ = nullptr;
};
