#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Guild/MonsTowerData.h"

class Slider;

// Unlocks a box, or opens it at once for diamonds.
class MonsTowerOpenLayer final : public CLayerBase {
public:
    enum class Wish { unlock, open };

    MonsTowerOpenLayer(int slot, Callback<Wish, Shown> onWish)
        : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}}, slot_(slot), onWish_(std::move(onWish)) {}

private:
    void initUI() override;
    void update();
    int64_t secondsLeft() const;
    void act();

    int slot_;
    Callback<Wish, Shown> onWish_;
    TowerBoxInfo box_;
};

// The guild's master chooses the floor of the next day.
class MonsTowerSetLayer final : public CLayerBase {
public:
    explicit MonsTowerSetLayer(Callback<int> onFloor)
        : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}}, onFloor_(std::move(onFloor)) {}

private:
    void initUI() override;
    void choose(double floor);  // or the highest that is open

    Callback<int> onFloor_;
    Slider* slider_ = nullptr;
    int floor_ = 1;
};
