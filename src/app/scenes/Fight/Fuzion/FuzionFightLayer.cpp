/*
 * Plays a match as a chain of rounds inside one layer. A decided round is counted in winEv() or
 * failEv(), its score is shown, and checkFuzionWinFail() then either settles the match or goes to
 * the next round. That way leads through a cover, clearFuzionRound(), showLoading() and
 * loadOver(), whose event starts the fight again. won_ and lost_ outlive the clearing, and
 * roundIndex(), which picks the decks, is derived from them.
 */
#include "app/scenes/Fight/Fuzion/FuzionFightLayer.h"

#include "CommDef.h"
#include "app/Common/Figures/ArmatureFile.h"
#include "app/Common/Sound/MusicDirector.h"
#include "app/Data/Arena/FuzionData.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Openers/Arena.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/FightHud.h"
#include "app/scenes/Fight/FightCommon/FightOpeners.h"
#include "app/scenes/Fight/FightCommon/FightScene.h"
#include "app/scenes/Fight/FightCommon/FightWarmUp.h"
#include "app/scenes/Fight/FightPreload.h"
#include "app/scenes/Fight/Fuzion/RoundAnim.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"

namespace {

constexpr int roundsToWin = 2;
constexpr int bannerZ = 10000;                // in the fight node
// The cover lies above the loading screen, so it can hide the change until that is in place.
constexpr int coverZ = 10000, loadingZ = 10;  // in the scene
constexpr double longestLoad = 4;

FightScene& battleScene() {
    return *the<FightDirector>().getFightScene();
}

std::vector<std::string> getCidsArrByDeck(const Deck& own, const BattleTeam& enemy) {
    std::vector<std::string> ids;
    const auto want = [&ids](const std::string& cid) {
        // Cuts off what follows the first underscore: "12_3" gives "12". An id without one is
        // taken whole, as substr() then runs to the end.
        if (!cid.empty()) ids.push_back(cid.substr(0, cid.find('_')));
    };
    for (const std::string& unit : own) want(unit);
    for (const Json& record : enemy) want(record["cid"].toText());
    return ids;
}

}  // namespace

Owned<FightLayer> makeFuzionFightLayer() {
    return make<FuzionFightLayer>();
}

void FuzionFightLayer::init() {
    // Set before the base's init(), so that the type is in place for whatever that builds.
    the<DungeonData>().setFightType(FightType::Normal);
    PvpFightLayer::init();
}

Deck FuzionFightLayer::ownDeck() const {
    Deck deck = the<FuzionData>().getMyDefendDeckByIndex(roundIndex());
    // The leader's slot is emptied, not removed, so the other units keep their places.
    for (int slot = 1; slot <= Deck::slots; ++slot)
        if (deck[slot] == Deck::leader) deck[slot].clear();
    return deck;
}

BattleTeam FuzionFightLayer::enemyTeam() const {
    // Rounds count from 1 and the array from 0. Records without a cid become empty ones instead of
    // being erased, which keeps the positions behind them.
    BattleTeam team = the<FuzionData>().getOppDeckInfoArr().at(size_t(roundIndex() - 1));
    std::ranges::replace_if(
        team, [](const Json& record) { return !record["cid"].exists(); }, Json());
    return team;
}

RoundAnim& FuzionFightLayer::addRoundAnim() {
    battleScene().dropAtExit({ArmatureFile::common("Round")});
    auto& banner = fightNode().add<RoundAnim>();
    banner.pos = GS_SCREEN_CENTER;
    banner.z = bannerZ;
    return banner;
}

void FuzionFightLayer::playReadyAnim() {
    addRoundAnim().playRoundAnim(roundIndex(), [this] { do1stRoundStartFight(); });
}

void FuzionFightLayer::winEv() {
    // Counted before the base goes on, so that the score is already right for all that follows
    // from it.
    ++won_;
    PvpFightLayer::winEv();
}

void FuzionFightLayer::failEv() {
    ++lost_;
    PvpFightLayer::failEv();
}

void FuzionFightLayer::settleResult() {
    addRoundAnim().showVSNum(won_, lost_, [this] { checkFuzionWinFail(); });
}

// Who wins the last round wins the match, so the layer's state is the result.
void FuzionFightLayer::checkFuzionWinFail() {
    // After 2:0 or 2:1 the match is settled; 1:1 leads to a third round. Every round has a winner
    // here, so there are at most three.
    std::max(won_, lost_) >= roundsToWin ? settleRequest() : nextFuzionRound();
}

void FuzionFightLayer::showWin(const Json& reply) {
    // The sum is the number of rounds played, not the index of the next, which is what
    // roundIndex() would give by now.
    openArenaBattleWin(*this, arena(), reply, won_ + lost_);
}

// The units go a frame before the figures, so that their pictures are free by then.
void FuzionFightLayer::nextFuzionRound() {
    // The screen is fully covered after one second, and only then is the old round taken down.
    addCover(0, coverZ).run(seq(fadeIn(1), call(whileAlive([this] { clearFuzionRound(); })), delay(0.05),
                                call(whileAlive([this] { showLoading(); })), removeSelf()));
}

void FuzionFightLayer::clearFuzionRound() {
    FightDirector& director = the<FightDirector>();
    // Actions are cancelled while the units are still listed; after clearAllSoldier() the list
    // couldn't reach them.
    for (BaseSoldier* unit : director.getAllSoldierArr()) unit->cancelActions();
    director.clearAllSoldier();
    director.resistHp = {};
    fightNode().removeChildren();
    if (fightUIBoard) fightUIBoard->remove();
}

void FuzionFightLayer::showLoading() {
    FightScene& scene = battleScene();
    // The last round's figures go before the next are loaded, so the two sets don't fill memory
    // together. The decks asked for below are already those of the new round.
    scene.dropFigures();
    const FightPreload::Cast cast{.units = getCidsArrByDeck(ownDeck(), enemyTeam())};
    auto& loading =
        scene.addHomeChild(make<FightPreload>(cast, whileAlive([this] { loadOver(); }), longestLoad), loadingZ);
    scene.dropAtExit(loading.files());
}

void FuzionFightLayer::loadOver() {
    FightWarmUp::forBattle(battleScene());
    MusicDirector::resumeMusic();  // a KO has paused it
    // Comes last, since the warm-up has to be done before the round starts.
    doEvent(FightEvent::torestart);
}
