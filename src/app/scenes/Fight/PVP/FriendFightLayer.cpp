#include "app/Data/Arena/PvpData.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/scenes/Fight/FightCommon/FightOpeners.h"
#include "app/scenes/Fight/PVP/PvpFightLayer.h"
#include "app/scenes/Fight/Result/BattleExits.h"

namespace {

constexpr double winTipTime = 1.6;

// A duel with a friend, whose start is kept like the single arena's. Nothing is won.
class FriendFightLayer final : public PvpFightLayer {
    Deck ownDeck() const override { return the<DungeonData>().getNowDeck(); }
    void settleRequest() override {
        send(Req::FriendFightEnd,
             {{"result", int(getState() == FightState::win)}, {"other_uid", the<PvpData>().getFriendUid()}});
    }
    void showWin(const Json&) override { leaveByStatistics(*this, winTipTime); }
};

}  // namespace

Owned<FightLayer> makeFriendFightLayer() {
    return make<FriendFightLayer>();
}
