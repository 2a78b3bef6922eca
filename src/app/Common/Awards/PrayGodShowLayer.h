#pragma once

#include "app/Common/Screens/CLayerBase.h"

// Reveals a hero that the player has just received, over every screen: its figure before its country, its stars, its
// partners and its role. A tap closes it; a sequence opens the next one from `onClose`.
//     open<PrayGodShowLayer>(*this, award.id_).onClose = [this](Changed) { showNext(); };
class PrayGodShowLayer final : public CLayerBase {
public:
    explicit PrayGodShowLayer(std::string_view cid) : CLayerBase{{.bDark = true, .over = Over::award}}, cid_(cid) {}

private:
    void initUI() override;
    void showCard(const Json& row);
    void showStars(int count);
    bool touchBegan(const Touch&) override;
    void touchEnded(const Touch&) override;

    std::string cid_;
    bool needsSplitRes_ = false;
    bool awake_ = false, touchCounts_ = false;
};
