#pragma once

#include "app/Common/Buttons/TapControl.h"
#include "app/Common/Screens/Ui.h"
#include "app/Data/Guild/MonsTowerData.h"

// What the tower's rooms and boxes have in common: they shrink a little under the finger, and let the page hear it too.
class MonsTowerBtn : public TapControl {
public:
    void triggerTouch() override;

protected:
    explicit MonsTowerBtn(std::string_view layout)
        : TapControl({.wakeSeconds = 0.1, .travel = 40, .touch = TouchMode::shares}), layout_(layout) {}

    void init() override;
    virtual bool shrinks() const { return true; }

    Ui ui_;

private:
    Rect touchArea() const override;
    void pressChanged() override { setScale(pressed() && shrinks() ? 0.98f : 1); }

    std::string layout_;
};

// A room of the present floor, by its number from 1.
class MonsTowerRoomBtn final : public MonsTowerBtn {
public:
    explicit MonsTowerRoomBtn(int room) : MonsTowerBtn("CSB/MainCity/LaborUnion/MonsTowerRoom.csb"), room_(room) {}

    void updateUI();

private:
    void init() override;

    int room_;
};

// A place for a box; 0 is that of the free one. It follows the clock through `updateUI`.
class MonsTowerBoxBtn final : public MonsTowerBtn {
public:
    explicit MonsTowerBoxBtn(int slot) : MonsTowerBtn("CSB/MainCity/LaborUnion/MonsTowerBox.csb"), slot_(slot) {}

    void updateUI();
    TowerBoxState state() const { return *shown_; }

private:
    void showBoxWithType(TowerBoxState);
    bool shrinks() const override { return shown_ != TowerBoxState::empty; }

    int slot_;
    std::optional<TowerBoxState> shown_;
    std::string box_;
};
