#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Arena/Bans.h"

// Before a nine-position fight: the player bans four of the opponent's heroes, and loses one of his own for each. The
// first ban spends the challenge, for good; after the fourth he starts the battle, and this closes. Who leaves before
// that may come back for the same fight.
class WarlordsSelectLayer final : public CLayerBase {
public:
    // The opponent's place in the offer, and his card.
    WarlordsSelectLayer(int place, Json opponent);

private:
    void initUI() override;
    void updateUI() override;
    void cbRequest(Request, const Json& reply) override;
    void cbRefused(Request) override;
    void showSide(std::string_view part, const Bans::Side& now, const Bans::Side& atFirst);
    void cbForbiden(int position);
    bool canStart() const { return bans_.complete() && time_id_.exists(); }
    void start();

    int place_;
    Json opponent_, time_id_;
    const Bans noBans_;
    Bans bans_;
};
