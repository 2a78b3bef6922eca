// Openers of screens that don't exist yet: each logs its name and calls back at once. Who builds the screen deletes
// its lines here. At the end, what NotBuilt.h declares.

#include "app/NotBuilt.h"

#include "app/Data/Campaign/OtherModes.h"
#include "app/Openers.h"
#include "engine/base/Log.h"

namespace {

Owned<Scene> emptyScene(const std::string& name) {
    logInfo("not built: " + name);
    return make<Scene>();
}

}  // namespace

void openCreatePlayer(std::function<void()> onCreated) {
    logInfo("not built: character creation");
    onCreated();
}

void checkDownloadSplitRes(std::function<void()> goOn, SplitDownload) {
    logInfo("not built: split-package check");
    goOn();
}

void loadPurchaseProduct() {
    logInfo("not built: app-store products");
}

Owned<Scene> makeDungeonScene() {
    return emptyScene("campaign map");
}

Owned<Scene> makeFightScene() {
    return emptyScene("battle scene");
}

void showUserLvUp(const Json&) {
    logInfo("not built: level-up popup");
}

void showFightPowerChange(int64_t oldPower, int64_t newPower, PowerOf) {
    logInfo("not built: fight power " + std::to_string(oldPower) + " to " + std::to_string(newPower));
}

void showKarmaChange(const Json&) {
    logInfo("not built: bond-change popup");
}

// The stores of the arena, the kill-general chain and the expedition.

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

MainStats NotBuilt::titleBonus() {
    return {};
}

NotBuilt::OfficeBonus NotBuilt::officeBonus(int) {
    return {};
}

int64_t NotBuilt::smashTokens() {
    return 0;
}

int64_t NotBuilt::mapResource(std::string_view) {
    return 0;
}

void NotBuilt::refreshRedGiftBanner(Node&) {}
