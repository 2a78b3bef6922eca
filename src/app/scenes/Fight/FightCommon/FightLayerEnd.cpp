/*
 * Takes a battle from its last blow to the result screen. Victory and defeat each arrange the
 * units and then share endAfterKO, which halts the ticking, plays the KO sign and goes on to
 * winEnd or failEnd. Whether the server hears of the result depends on the BattleMode; if it does,
 * the reply comes back through cbRequest, otherwise showSettleLayer is called with an empty reply.
 */
#include "app/Common/Sound/MusicDirector.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Network/Replies.h"
#include "app/scenes/Fight/FightCommon/BattleModes.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/FightHud.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/FightCommon/FightOpeners.h"
#include "app/scenes/Fight/FightCommon/FightScene.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"
#include "app/scenes/Popups/CampaignStory.h"
#include "app/scenes/Popups/ReplyPopups.h"

namespace {

constexpr double failSlowMotion = 0.4;
constexpr double angerOfVictors = -500;
constexpr double timeToReadWhy = 2.1;

}  // namespace

void FightLayer::showKOAction() {
    // Comes first, so that it cuts off old actions only and nothing that endAfterKO starts below.
    stopAllActions();
    setEnemyAllDead();
    for (BaseSoldier* unit : the<FightDirector>().getLiveArmyArr()) {
        unit->cancelActions();
        unit->doEvent(SoldierEvent::towin);
    }
    hideHinder();
    endAfterKO("winBg", [this] { winEnd(); });
    if (fightInfoUI) fightInfoUI->visible = false;
}

// The leader is spared when the rest of the army is killed. The slow motion set here lasts until
// endAfterKO puts the time scale back to 1.
void FightLayer::showFailAction() {
    const FightDirector& director = the<FightDirector>();
    for (BaseSoldier* unit : director.getLiveArmyArr())
        if (!unit->getBLeader()) unit->kill();
    for (BaseSoldier* enemy : director.getLiveEnemyArr()) {
        enemy->doEvent(SoldierEvent::towin);
        enemy->addAnger(angerOfVictors);
    }
    FightDirector::setTimeScale(failSlowMotion);
    endAfterKO("failBg", [this] { failEnd(); });
}

void FightLayer::endAfterKO(std::string_view groundTip, Callback<> end) {
    setTickBPause(true);
    if (fightUIBoard) fightUIBoard->visible = false;
    playDiTuTip(groundTip);
    playKOAnim([this, end] {
        after(0.5, [end] {
            FightDirector::setTimeScale(1);
            end();
        });
    });
}

// A lost battle skips the server unless its mode always reports. In the campaign the closing story
// is told first, and the request leaves when the dialog is done.
void FightLayer::settleRequest() {
    const BattleMode& mode = BattleMode::current();
    if (getState() != FightState::win && !mode.alwaysReports) return showSettleLayer({});
    if (!mode.isCampaign) return sendEndRequest();
    ComFunc::showFightDialog(the<DungeonData>().getCurRoomId(), StoryTime::after, *this, [this] { sendEndRequest(); });
}

void FightLayer::sendEndRequest() {
    const auto report = BattleMode::current().won;
    if (!report) return;
    const auto [request, fields] = report();
    send(request, fields);
}

void FightLayer::failEnd() {
    BattleMode::current().alwaysReports ? sendEndRequest() : showSettleLayer({});
}

void FightLayer::cbRequest(Request, const Json& reply) {
    // The level-up notice goes before the result. The reply is captured by value, since the
    // reference may be gone when the player closes the notice.
    ComFunc::showUserLvUp(the<Replies>().userLvUpInfo, {*this, [this, reply] { showSettleLayer(reply); }});
}

// The field has no button left by now. The timer is a new node's, since an expedition that is left stays paused.
void FightLayer::cbRefused(Request) {
    NewbieDialog::forceRemoveOpen();  // one that waits for the result screen
    FightScene* scene = the<FightDirector>().getFightScene();
    if (scene) scene->content().add<Node>().after(timeToReadWhy, [scene] { the<Director>().pop(*scene); });
}

void FightLayer::showSettleLayer(const Json& reply) {
    const BattleMode& mode = BattleMode::current();
    // The result screen needs the field at rest, so a zoom or light still running is ended first.
    stopMieScale();
    // Modes that always report go on to showWin even after a defeat, and showWin has to tell the
    // two apart if it matters.
    if (getState() != FightState::win && !mode.alwaysReports) return openSettleFail(*this);
    if (!mode.alwaysReports) MusicDirector::stopMusic();
    MusicDirector::playEffect("sound/win.mp3");
    if (mode.showWin) mode.showWin(*this, reply);
    // chargeArmy_ is set only when a lent hero was fielded.
    if (chargeArmy_) openFirstChargeAfterBattle(*this);
}
