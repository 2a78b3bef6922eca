#pragma once

#include "app/Common/Buttons/TapControl.h"

class Sprite;

// What item icons and hero portraits share: a square of 120 points around the node that clicks, shares its touches with
// the list that it lies on, and can show a tooltip under a resting finger.
class InfoIcon : public TapControl {
public:
    static constexpr float side = 120;

    // Arms the long press. Without an action of the caller's it shows the tooltip, and the release then is no tap.
    void addLongCall(Callback<> action = {});

    void setSwallow(bool swallows) { touch = swallows ? TouchMode::swallows : TouchMode::shares; }
    bool m_bMoved() const { return travelled(); }  // the touch under way is no tap any more

    void showLight(bool lit) { showGlow(lit, 1.4f); }  // the light that runs round a prize

protected:
    InfoIcon() : TapControl({.wakeSeconds = 0.1, .travel = 10, .touch = TouchMode::shares}) { passesOpacity = true; }

    virtual Owned<Node> makeTooltip() const = 0;  // hanging from its origin, and of its `size`; null for none

    static void setPictureOr(Sprite&, std::string_view file, std::string_view standIn = "IMGUI/Common/jntb.png");
    static std::string framePicture(int quality);
    void showGlow(bool lit, float scale);

    Rect touchArea() const override { return {{-side / 2, -side / 2}, {side, side}}; }
    void pressChanged() override;
    void touchMoved(const Touch&) override;

private:
    void showTooltip();
    void closeTooltip();

    Callback<> longCall_;
    Handle longTimer_;
    Weak<Node> tooltip_, glow_;
};
