#pragma once

#include "app/Data/WorldMap/SLGData.h"
#include "app/scenes/Fight/TeamSetup/FightChooseLayer.h"

// Who marches over the world map: one to five heroes who are at home. It makes sure of a free march, offers to heal the
// wounded, and closes before it tells whom the player has chosen.
class SLGWallFightChooseLayer final : public FightChooseLayer {
public:
    using Chosen = Callback<const std::vector<std::string>&>;

    SLGWallFightChooseLayer(int64_t leastPower, Chosen chosen);

private:
    void saveAndStartFight() override;
    void cbRequest(Request, const Json& reply) override;
    void tellOpener() override { chosen_(deck_); }
    bool hasFreeMarch();
    void depart(const std::vector<std::string>& deck);

    int64_t power_;
    Chosen chosen_;
    std::vector<std::string> deck_;  // none while the player chooses
};

// One of the city's five defence decks. Its opener is given all five.
class SLGWallBuZDefChooseLayer final : public FightChooseLayer {
public:
    SLGWallBuZDefChooseLayer(int deck, Callback<const SLGData::Decks&> onSave);

private:
    void initBtns() override { addButtons("baocun", saveTeam); }
    void menuCallback(Button) override;

    int idx_;  // from 1
    Callback<const SLGData::Decks&> onSave_;
};
