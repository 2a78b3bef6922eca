#pragma once

#include "app/Common/Buttons/TapControl.h"
#include "engine/draw/Sprite.h"

// A tab made of two pictures, a plate and a label on it. Its screen keeps track of which tab is current, and shows
// that one disabled and with its selected pictures.
class QVButtonEx : public TapControl {
public:
    struct Faces {
        std::string plate, label;
    };
    struct Params {
        Faces normal;
        Faces selected;  // under the finger
        bool isDisable = false;
    };

    explicit QVButtonEx(Params);

    Sprite& btnSp() const { return *plate_; }
    Sprite& btnSp1() const { return *label_; }

    // Each makes a new sprite, also for the same file.
    void setNormalImage(std::string_view plate);
    void setNormalImageLb(std::string_view label);
    // Makes these the pressed pictures, keeping the old one for an empty name, and shows them at once.
    void upState(const Faces& selected, bool disable = false);

private:
    void init() override;
    Rect touchArea() const override { return plate_->box(); }
    void pressChanged() override;
    void showFaces(const Faces&);

    Faces normal_, selected_;
    Sprite* plate_ = nullptr;
    Sprite* label_ = nullptr;
};
