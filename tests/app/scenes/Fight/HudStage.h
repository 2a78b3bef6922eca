#pragma once

#include "app/scenes/Fight/BattleStage.h"
#include "app/scenes/Fight/Crystals/EnergyData.h"
#include "app/scenes/Fight/FightUI/NorFightUIBoard.h"

// A battle with its real HUD, of a player who owns heroes of all three crystal colours.
class HudStage : public BattleStage {
public:
    explicit HudStage(const TestAccount& player = account().full().lv(60)) : BattleStage(player) {}

    // An owned hero of that colour, never the one who charges.
    static std::string heroOf(enumCrystalType);
    // The leader and heroes of these colours, against one enemy who is out of their reach and hard to kill.
    static BattlePlan planWith(const Crystals& colours);
    void startFrozen(const BattlePlan&);

    NorFightUIBoard& board() { return *layer().board(); }
    NorFightHead& headOf(enumCrystalType);
    static const Crystals& crystals() { return the<EnergyData>().getEnergyArr(); }
    void give(const Crystals&);  // and lets them arrive
};
