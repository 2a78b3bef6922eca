#pragma once

#include "app/Common/Screens/CLayerBase.h"

struct CardModule;

// A hero as the catalogue describes it, owned or not. It closes with `Changed::yes` when the player has recruited a
// hero from it, or has been away for shards.
class HeroBookLayer final : public CLayerBase {
public:
    explicit HeroBookLayer(std::string_view cid) : CLayerBase{{.bDark = true}}, cid_(cid) {}

    void hideGoToBtn();

private:
    void initUI() override;
    void onEnter() override;
    const CardModule& hero() const;
    void showPartners();
    void showAbilities();
    void addShardButton(std::string_view holder, const std::string& caption, const std::string& cid);

    std::string cid_;
    int entries_ = 0;
};
