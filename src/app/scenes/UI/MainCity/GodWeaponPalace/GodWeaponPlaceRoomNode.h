#pragma once

#include "app/Common/Screens/CLayerBase.h"

class GodAminRoomBtn;
class GodBoxBtn;
class Sprite;
struct PalaceRoom;

// A court of a palace: six guards, to be beaten in their order, and the box behind them. Leaving it leads back to the
// hall; the opened box closes it, and the floor's screen hears of that.
class GodWeaponPlaceRoomNode final : public CLayerBase {
public:
    GodWeaponPlaceRoomNode(std::string key, WeakCallback<> toHall)
        : CLayerBase({.bDark = true}), key_(std::move(key)), toHall_(std::move(toHall)) {}

private:
    void initUI() override;
    void updateUI() override;
    void onEnter() override;  // also after a guard's battle
    void cbRequest(Request, const Json&) override;
    void cbRefused(Request) override;
    bool letsTouchBelow(const Touch&) override { return !closing() && !opening_; }
    void addPlaces(const PalaceRoom&);
    void tapGuard(int guard);
    void openBox();
    void leave();
    int beaten() const;

    const std::string key_;
    WeakCallback<> toHall_;
    std::vector<GodAminRoomBtn*> guards_;
    GodBoxBtn* box_ = nullptr;
    Sprite* arrow_ = nullptr;
    bool opening_ = false;  // the box, until its content shows
};
