#include "app/Common/Sound/MusicDirector.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Network/Replies.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/FightHud.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/FightCommon/FightMode.h"
#include "app/scenes/Fight/FightCommon/FightOpeners.h"
#include "app/scenes/Fight/FightCommon/FightScene.h"
#include "app/scenes/Fight/FightCommon/StarGetFunc.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"
#include "app/scenes/Popups/CampaignStory.h"
#include "app/scenes/Popups/ReplyPopups.h"

namespace {

constexpr double failSlowMotion = 0.4;
constexpr double angerOfVictors = -500;
constexpr double timeToReadWhy = 2.1;

}  // namespace

void FightLayer::showKOAction() {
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

void FightLayer::settleRequest() {
    if (fightMode() == DungeonType::Acheron) return dungeonAcheronEnd();
    if (getState() != FightState::win) return showSettleLayer({});
    if (fightMode() != DungeonType::Normal) return sendEndRequest();
    ComFunc::showFightDialog(the<DungeonData>().getCurRoomId(), StoryTime::after, *this, [this] { sendEndRequest(); });
}

void FightLayer::sendEndRequest() {
    using enum DungeonType;
    DungeonData& dungeon = the<DungeonData>();
    const Json::Member id{"dungeon_id", dungeon.getDungeonId()};
    switch (fightMode()) {
    case Normal:
        if (chargeArmy_) dungeon.setAllNowDeck(dungeon.getPre31Deck());
        send(Req::DungeonEnd, {id, {"star", StarGetFunc::getStar()}, {"card_deck", dungeon.getNowDeck().toJson()}});
        break;
    case GodWeapon: send(Req::GodPalceFightEnd, {id, {"result", 1}}); break;
    case Star: send(Req::StarDungeonEnd, {id, {"res", 1}}); break;
    case Special:
    case Warcraft: send(Req::DungeonSpecialEnd, {id, {"star", StarGetFunc::getStarFunc1()}}); break;
    case Time: send(Req::TimeDungeonEnd, {id, {"star", StarGetFunc::getStar()}}); break;
    case Loong: send(Req::GuildLoongFightEnd); break;
    case GodTemple: send(Req::GodEnd, {id, {"ret", 1}}); break;
    default: break;
    }
}

void FightLayer::dungeonAcheronEnd() {
    double leftHp = 0;
    for (const auto& unit : initArmyArr_)
        if (unit) leftHp += unit->curHp;
    send(Req::DungeonSpecialEnd, {{"dungeon_id", the<DungeonData>().getDungeonId()},
                                  {"cost_time", countTime()},
                                  {"cross_step", succorsBeaten()},
                                  {"star", 3},
                                  {"left_hp", leftHp}});
}

int FightLayer::succorsBeaten() const {
    return getSuccorIdx() - (getState() != FightState::win);
}

double FightLayer::countTime() const {
    return fightUIBoard ? fightUIBoard->getCountTime() : 0;
}

void FightLayer::cbRequest(Request, const Json& reply) {
    ComFunc::showUserLvUp(the<Replies>().userLvUpInfo, {*this, [this, reply] {
                                                            if (fightMode() != DungeonType::Acheron)
                                                                return showSettleLayer(reply);
                                                            MusicDirector::playEffect("sound/win.mp3");
                                                            openAcherBattleWin(*this, reply, succorsBeaten(),
                                                                               countTime());
                                                        }});
}

// The field has no button left by now. The timer is a new node's, since an expedition that is left stays paused.
void FightLayer::cbRefused(Request) {
    NewbieDialog::forceRemoveOpen();  // one that waits for the result screen
    FightScene* scene = the<FightDirector>().getFightScene();
    if (scene) scene->content().add<Node>().after(timeToReadWhy, [scene] { the<Director>().pop(*scene); });
}

void FightLayer::showSettleLayer(const Json& reply) {
    stopMieScale();
    if (getState() != FightState::win)
        return fightMode() == DungeonType::Acheron ? dungeonAcheronEnd() : openSettleFail(*this);
    MusicDirector::stopMusic();
    MusicDirector::playEffect("sound/win.mp3");
    showWinScreen(reply);
}

void FightLayer::showWinScreen(const Json& reply) {
    using enum DungeonType;
    switch (fightMode()) {
    case Normal:
        openSettleWin(*this, reply);
        if (chargeArmy_) openFirstChargeAfterBattle(*this);
        return;
    case GodWeapon: return openGodWeaponPalaceBattleWin(*this);
    case Star: return openStarFaceBattleWin(*this, reply);
    case Special: return openActivityDungeonResult(*this);
    case GodTemple: return openGachaBattleWin(*this);
    case Time:
    case Loong: return openTimeComeBattleWin(*this);
    case Warcraft: return openWarcraftBattleWin(*this);
    default: return;
    }
}
