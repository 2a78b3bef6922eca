#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Activities/ActivityEntry.h"

class Figure;

// An activity chest in one of three looks. It bursts open when its row turns claimed, and bears a mark while it can be.
class DailyTaskBoxBtn final : public TapControl {
public:
    explicit DailyTaskBoxBtn(int look)
        : TapControl({.wakeSeconds = 0.1, .travel = 40, .touch = TouchMode::swallows}), look_(look) {}

    void updateUI(const ClaimRow&);

private:
    enum Lid { closed = 1, opening, opened };

    void init() override;
    void pressChanged() override { setScale(pressed() ? 0.9f : 1); }
    void play(Lid);

    int look_;
    std::optional<Lid> lid_;
    Figure* figure_ = nullptr;
    Node* mark_ = nullptr;
};

// What such a chest holds. It closes as changed when the player claims it.
class DailyTaskBoxInfo final : public CLayerBase {
public:
    explicit DailyTaskBoxInfo(ClaimRow chest)
        : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}}, chest_(std::move(chest)) {}

private:
    void initUI() override;

    ClaimRow chest_;
};
