// What the code asks of features that don't exist yet. An opener logs its name and calls back at once; a value is what
// holds without its feature. Who builds the feature deletes its lines.
//
// Many hands edit this file: write into the section of the feature that is missing, its includes too, and leave the
// headings where they are.

#include "app/NotBuilt.h"

#include "app/Openers.h"
#include "engine/base/Log.h"

namespace {

[[maybe_unused]] Owned<Scene> emptyScene(const std::string& name) {
    logInfo("not built: " + name);
    return make<Scene>();
}

}  // namespace

// ---- Login and accounts ----

void openCreatePlayer(std::function<void()> onCreated) {
    logInfo("not built: character creation");
    onCreated();
}

// ---- City and profile ----

#include "app/Openers/City.h"

void checkJumpWithType(std::string_view name, std::string_view) {
    logInfo("not built: city jump " + std::string(name));
}

// ---- Tutorial and guides ----

#include "app/scenes/Fight/FightCommon/FightOpeners.h"

Owned<Node> makeFightNewbie() {
    logInfo("not built: in-battle tutorial");
    return make<Node>();
}

// ---- Battles ----

#include "app/scenes/Fight/FightCommon/FightOpeners.h"
#include "app/scenes/Fight/NormalFight/NorFightLayer.h"
#include "app/scenes/Fight/Skill/Catalogue/Catalogue.h"
#include "app/scenes/Fight/Talent/GiftRow.h"

SkillRows skills::catalogue() {
    return {};
}

std::vector<GiftRow> talents::catalogue() {
    return {};
}

namespace {

Owned<FightLayer> plainBattle(const std::string& name) {
    logInfo("not built: " + name);
    return make<NorFightLayer>();
}

void leaveBattle(const std::string& resultScreen) {
    logInfo("not built: " + resultScreen);
    the<Director>().pop(the<Director>().running());
}

}  // namespace

Owned<FightLayer> makeNewbieFightLayer() {
    return plainBattle("scripted first battle");
}

// ---- Campaign ----

#include "app/Openers/DungeonRooms.h"

void refreshDungeonRooms() {}
void openNewHeroEnter(FightLayer&, std::string_view, Callback<> onClose) {
    logInfo("not built: introduction of a boss hero");
    onClose();
}

void openSettleWin(FightLayer&, const Json&) {
    leaveBattle("result screen of a win");
}

void openSettleFail(FightLayer&) {
    leaveBattle("result screen of a defeat");
}

Owned<Scene> makeDungeonScene() {
    return emptyScene("campaign map");
}

// ---- Heroes ----

#include "app/Openers/Heroes.h"
#include "app/Openers/KarmaUp.h"

void openGetWay(Mortal&, const StuffInfo&, GetWay) {
    logInfo("not built: where-to-obtain popup");
}

void openHeroKarmaUp(const Json&, Callback<> next) {
    logInfo("not built: bond-change popup");
    next();
}

// ---- Leader and god weapons ----

// ---- Arenas, challenges and the expedition ----

Owned<FightLayer> makePvpFightLayer() {
    return plainBattle("arena battle");
}

Owned<FightLayer> makeFuzionFightLayer() {
    return plainBattle("three-team battle");
}

Owned<FightLayer> makeKGFightLayer() {
    return plainBattle("kill-general battle");
}

Owned<FightLayer> makeNightFightLayer() {
    return plainBattle("night strike battle");
}

void openGodWeaponPalaceBattleWin(FightLayer&) {
    leaveBattle("god-weapon palace result");
}

void openStarFaceBattleWin(FightLayer&, const Json&) {
    leaveBattle("star-sign result");
}

void openTimeComeBattleWin(FightLayer&) {
    leaveBattle("time-limited dungeon result");
}

void openActivityDungeonResult(FightLayer&) {
    leaveBattle("daily dungeon result");
}

void openWarcraftBattleWin(FightLayer&) {
    leaveBattle("monster dungeon result");
}

void openAcherBattleWin(FightLayer&, const Json&, int, double) {
    leaveBattle("expedition result");
}

#include "app/Data/Campaign/OtherModes.h"

Deck OtherModes::getArenaDeck(ArenaDeck) {
    return {};
}

Deck OtherModes::getKillGeneralDeck() {
    return {};
}

void OtherModes::setKillGeneralDeck(const std::string&, int) {}

Deck OtherModes::getAcheronDeck() {
    return {};
}

Deck OtherModes::getWarcraftDeck() {
    return {};
}

void OtherModes::setWarcraftDeck(const std::string&, int) {}

void OtherModes::clearWarcraftDeck() {}

bool OtherModes::isWeakenedInTimeDungeon(std::string_view) {
    return false;
}

void NotBuilt::notePalaceFightLeft() {}

// ---- Draws and temple ----

void openGachaBattleWin(FightLayer&) {
    leaveBattle("temple trial result");
}

// ---- Bag, shops and top-up ----

void openFirstChargeAfterBattle(FightLayer&) {
    logInfo("not built: first top-up offer after a battle");
}

void NotBuilt::redeliverPurchase(std::string_view) {}

#include "app/Openers/Shops.h"

void openTopUp(Mortal&, Callback<> onClose, std::optional<int>) {
    logInfo("not built: top-up screen");
    onClose();
}

void openBuyTicket(Mortal&) {
    logInfo("not built: ticket purchase");
}

void openBuySStamina(Mortal&) {
    logInfo("not built: star-stamina purchase");
}

void loadPurchaseProduct() {
    logInfo("not built: app-store products");
}

// ---- Activities and awards ----

// Its tick is also what calls `FlowersAndEggs::doShowFlowerAndEgg`.
void NotBuilt::refreshRedGiftBanner(Node&) {}

// ---- Chat, friends and rankings ----

// ---- Guilds ----

int64_t NotBuilt::towerFightTime() {
    return 120;
}

Owned<FightLayer> makeMonsTowerFightLayer() {
    return plainBattle("monster tower battle");
}

void NotBuilt::setLoongInfo(const Json&) {}

// ---- World map ----

std::string NotBuilt::officeBadge(int) {
    return {};
}

void NotBuilt::setMyCityImmediatelyInfo(const Json&) {}

NotBuilt::OfficeBonus NotBuilt::officeBonus(int) {
    return {};
}

int64_t NotBuilt::mapResource(std::string_view) {
    return 0;
}
