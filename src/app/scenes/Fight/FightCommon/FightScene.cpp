/*
 * Carries a battle from loading to leaving, and can hold several battles one after another.
 * `goFight` clears away the previous battle, renews the director and loads the figures; when they
 * are there, `initLayer` warms up the rest, starts the clock and makes the layer. The names of
 * loaded figure files gather in one set, which is emptied between rounds by `dropFigures` or gone
 * through when the scene is left. The layer and the loading cover are held weakly, so both may be
 * null.
 */
#include "app/scenes/Fight/FightCommon/FightScene.h"

#include "app/Common/Sound/MusicDirector.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Rules/HFunc.h"
#include "app/Openers.h"
#include "app/Session.h"
#include "app/scenes/Fight/Crystals/EnergyData.h"
#include "app/scenes/Fight/FightCommon/BattleModes.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/FightHud.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/FightCommon/FightWarmUp.h"
#include "app/scenes/Fight/FightCommon/Stats/FightRules.h"
#include "app/scenes/Fight/FightPreload.h"
#include "engine/draw/Pictures.h"
#include "engine/figure/Figures.h"

namespace {

constexpr int layerZ = 10;

FightPreload::Cast castOfBattle() {
    if (BattleMode::current().isFirstBattle) return FightPreload::Cast::ofTutorial();
    const DungeonData& dungeon = the<DungeonData>();
    std::vector<std::string> gods;
    for (const auto& ofLeader : dungeon.getOppGodLvData())
        for (const DeckGod& god : ofLeader) gods.push_back(god.god_id);
    return FightPreload::Cast::of(dungeon.getAllCidArr(), gods);
}

}  // namespace

Owned<Scene> makeFightScene() {
    return make<FightScene>();
}

// The mode is looked up when the layer is made, not when the scene is, so a further battle in this
// scene gets the layer of its own mode.
FightScene::FightScene() : FightScene([] { return BattleMode::current().layer(); }) {}

FightScene::FightScene(LayerMaker maker) : makeLayer_(std::move(maker)) {
    bFightScene = true;
}

// The next battle's scene may have taken the director over already. After the scripted battle it stays.
FightScene::~FightScene() {
    const FightDirector* director = theIfAny<FightDirector>();
    if (director && !director->getFightScene() && !FightRules::current().firstBattle) renew<FightDirector>();
}

void FightScene::init() {
    goFight();
}

void FightScene::goFight() {
    if (fightLayer_) {
        fightLayer_->remove();
        // The HUD is reached through the old director, so it has to go before the director is
        // renewed below.
        if (FightBoard* board = the<FightDirector>().getFightUIBoard()) board->remove();
    }
    // A cover that is still loading is taken away before a new one is made.
    if (fightPreload_) fightPreload_->remove();
    renew<FightDirector>().setFightScene(*this);
    EnergyData::clear();
    MusicDirector::playMusic(BattleMode::current().isDuel ? "sound/pvpFight.mp3" : "sound/normalFight.mp3");
    auto& preload = addHomeChild(make<FightPreload>(castOfBattle(), [this] { initLayer(); }), layerZ);
    dropAtExit(preload.files());
    fightPreload_ = preload;
}

void FightScene::initLayer() {
    the<FightDirector>().setFightScene(*this);
    // While a layer lives, another call makes no second one and only hands over the buff.
    // `setBFBuffId` alone merely stores the id.
    if (!fightLayer_) {
        FightWarmUp::forBattle(*this);  // not before the entry, which drops unused pictures
        startClock();
        fightLayer_ = addHomeChild(makeLayer_(), layerZ);
    }
    if (bfBuffId_) fightLayer_->setBFBuff(*bfBuffId_);
}

// In step with the layer, so that the time that loading took changes nothing in the battle.
void FightScene::startClock() {
    clock_.stop();
    // Just one timer may add ticks, or battle time would run too fast. The count is kept: 50 ticks
    // make one second, and a second round goes on from where the first stopped.
    clock_ = every(tickTime, [this] { ++ticks_; });
}

void FightScene::dropAtExit(const std::vector<std::string>& figureFiles) {
    figureFiles_.insert(figureFiles.begin(), figureFiles.end());
}

void FightScene::dropFigures() {
    // The set is emptied as it is read, so `onExit` doesn't drop the same files again.
    for (const std::string& file : std::exchange(figureFiles_, {})) the<Figures>().drop(file);
    the<Pictures>().dropUnused();
}

void FightScene::onEnter() {
    BaseScene::onEnter();
    the<Pictures>().dropUnused();
}

// Escape taps "Pause", where the battle has that key.
bool FightScene::backKeyPressed() {
    leavesBy("pauseBtn");
    return BaseScene::backKeyPressed();
}

void FightScene::onExit() {
    // A battle may end at another speed, which would otherwise carry over to the next screen.
    HFunc::setWorldTimeScale(1);
    BaseScene::onExit();
    if (FightRules::current().firstBattle) return;  // the next screen still shows its figures
    for (const std::string& file : figureFiles_) the<Figures>().drop(file);
}
