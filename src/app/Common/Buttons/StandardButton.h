#pragma once

#include "app/Common/Buttons/QVButton.h"

// The sound of a tap.
enum class Click { sure, close, recall, award, silent };

// "IMGUI/Common/anniu1.png" to "anniu6.png": jade, azure, vermilion, moss, amber and ash.
std::string anniu(int number);

struct ButtonLook {
    std::string picture;
    std::string text;  // shrinks to fit the picture
    float size = 30;
    Click sound = Click::sure;
    float scale = 1;
    std::optional<Color> outline;  // none: the one that goes with an `anniu` picture, else ink

    bool operator==(const ButtonLook&) const = default;
};

// The button that `Ui::button` makes: it plays its sound before `onClick`.
class StandardButton final : public QVButton {
public:
    explicit StandardButton(ButtonLook look) : QVButton(look.picture, look.picture), look_(std::move(look)) {}

    void setLook(const ButtonLook&);
    void triggerTouch() override;

private:
    void init() override;
    void showLook();

    ButtonLook look_;
};

// The unseen control that `Ui::onTap` lays over a node. It shares its touches, so a page or map under it is dragged on.
class TapArea final : public TapControl {
public:
    TapArea() : TapControl({.wakeSeconds = 0.1, .travel = 10, .touch = TouchMode::shares}) { z = -1; }

    Click sound = Click::sure;

    void cover(Size area) { setTouchBox({-area.center(), area}); }
    void triggerTouch() override;

private:
    void pressChanged() override {}
};
