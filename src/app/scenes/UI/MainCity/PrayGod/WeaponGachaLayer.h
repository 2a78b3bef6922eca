#pragma once

#include "app/Common/Screens/CLayerBase.h"

class ComStuffHead;
class Figure;

// The weapon draw: one or ten at a time, for free, for a forge order or for diamonds.
class WeaponGachaLayer final : public CLayerBase {
public:
    WeaponGachaLayer() : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}} {}

private:
    void initUI() override;
    void refresh();
    void cbRequest(Request, const Json&) override;
};

// What the last weapon draw brought, out of its chest; and the same draw once more.
class WeaponGachaShow final : public CLayerBase {
    void initUI() override;
    void showOffer();
    void initArmature();
    void replaceBone();
    void ended();
    bool touchBegan(const Touch&) override;
    void cbRequest(Request, const Json&) override { initArmature(); }

    Figure* armature_ = nullptr;
    std::vector<Weak<ComStuffHead>> icons_;
    bool isTen = false, lock = false;
};
