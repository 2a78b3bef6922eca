#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Temple/TempleModule.h"

// A god and the leader's fight power, before and after a new level or star.
struct GodRise {
    TempleModule before, after;
    int64_t powerBefore, powerAfter;
};

// The result of a new star.
class UpConfirmLayer : public CLayerBase {
public:
    explicit UpConfirmLayer(GodRise rise)
        : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}}, rise_(std::move(rise)) {}

protected:
    void showRise(std::string_view layout);

    GodRise rise_;

private:
    void initUI() override { showRise("CSB/MainCity/HeroTemple/UpConfirmLayer.csb"); }
};

// The result of a new level, which is the skill's too.
class LevelUpConfirmLayer final : public UpConfirmLayer {
public:
    using UpConfirmLayer::UpConfirmLayer;

private:
    void initUI() override;
    void cbEnterAnim() override;
};

// Where the item that a god's next star takes is found.
class HeroTempleStarPath final : public CLayerBase {
public:
    HeroTempleStarPath(std::string_view itemId, int64_t needed)
        : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}}, item_(itemId), needed_(needed) {}

private:
    void initUI() override;

    TempleItemModule item_;
    int64_t needed_;
};
