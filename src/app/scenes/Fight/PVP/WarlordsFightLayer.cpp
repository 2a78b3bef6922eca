#include "app/Data/Arena/WarlordsData.h"
#include "app/scenes/Fight/FightCommon/FightOpeners.h"
#include "app/scenes/Fight/PVP/PvpFightLayer.h"

namespace {

// The nine-position arena: up to five heroes a side are left after the bans, and no leader.
class WarlordsFightLayer final : public PvpFightLayer {
    Arena arena() const override { return Arena::warlords; }
    Deck ownDeck() const override { return the<WarlordsData>().getMyAttackDeck(); }
    BattleTeam enemyTeam() const override { return the<WarlordsData>().getOppDeckInfo(); }
};

}  // namespace

Owned<FightLayer> makeWarlordsFightLayer() {
    return make<WarlordsFightLayer>();
}
