#pragma once

#include "app/Common/Buttons/TapControl.h"
#include "engine/figure/Figure.h"

// A button whose picture is a figure playing an animation. It shares its touches unless told otherwise, so one without
// an `onClick` can lie over another button as a flag.
//     holder.add<ArmatureBtn>("Img/UiSpine/baocun/baocun.ExportJson", "baocun").onClick = [this] { save(); };
class ArmatureBtn : public TapControl {
public:
    struct TouchBox {
        Size size{100, 100};  // centred on the node
        bool isSwallow = false;
    };

    ArmatureBtn(std::string_view filePath, std::string_view armName) : ArmatureBtn(filePath, armName, TouchBox{}) {}
    ArmatureBtn(std::string_view filePath, std::string_view armName, TouchBox);

    void setClickSc(float pressedScale = 0.9f) { pressedScale_ = pressedScale; }
    Figure& armature() const { return *armature_; }

private:
    void init() override;
    void pressChanged() override;
    // Sideways on the screen: the maps that carry such buttons move along with the finger.
    Point travelOf(const Touch& finger) const override { return {finger.travel().x, TapControl::travelOf(finger).y}; }

    std::string filePath_, armName_;
    Size box_;
    float pressedScale_ = 0.9f;
    Figure* armature_ = nullptr;
};
