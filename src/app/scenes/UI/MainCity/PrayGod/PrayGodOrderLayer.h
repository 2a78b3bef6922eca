#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Draws/PrayGodOrderData.h"

// The draw of a featured hero. Draws earn points, which open boxes and rank the players.
class PrayGodOrderLayer final : public CLayerBase {
public:
    PrayGodOrderLayer() : CLayerBase{{.bDark = true}} {}

private:
    void initUI() override;
    void updateUI() override;
    void showBands(const FeaturedDraw&);
    void showBoxes(const FeaturedDraw&);
    void showDownTime();
    void tapBox(size_t index);
    void drawHeroes(bool ten);
    void cbRequest(Request, const Json&) override;

    int64_t priceOfOne_ = 0, priceOfTen_ = 0;  // as they are drawn
};

// The players by their points.
class PrayOrderJiFenNode final : public CLayerBase {
public:
    PrayOrderJiFenNode() : CLayerBase{{.bDark = true}} {}

private:
    void initUI() override;

    std::vector<FeaturedDraw::Ranked> rows_;
};
