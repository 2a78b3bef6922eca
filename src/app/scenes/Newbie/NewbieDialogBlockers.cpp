#include "app/Common/Screens/BaseScene.h"
#include "app/Network/HttpComm.h"
#include "app/scenes/Newbie/GuideRecovery.h"
#include "app/scenes/Newbie/GuideState.h"
#include "engine/base/Format.h"
#include "engine/base/Log.h"
#include "engine/scene/Director.h"

namespace NewbieDialog {
namespace {

constexpr double patience = 6, patienceAfterRefusal = 1;  // seconds

// Between steps that belong together nothing may be touched until the next pointer is up.
bool sticky() {
    constexpr std::pair<int, int> whileBelow[]{{4, 5}, {7, 5}, {9, 5}, {11, 3}, {13, 5}, {14, 5}, {16, 4}};
    if (!inTutorial() || letsHimGo()) return false;
    if (getServerStep() <= 2) return getMyStep() < 5;
    if (screenOfTheLesson()) return false;
    return std::ranges::any_of(
        whileBelow, [](const auto& row) { return row.first == getServerStep() && getMyStep() < row.second; });
}

void tutorialStalled() {
    hideNewbieTouch();
    if (inTutorial()) startStepAnew();
}

// A guide that stalls twice at one step has lost its way.
void openGuideStalled() {
    const std::string step = getOpenStep() + " " + std::to_string(getMyOpenStep());
    std::exchange(the<GuideState>().stalledAt, step) == step ? forceRemoveOpen() : removeOpenTouch();
}

void lower(Node& blocker) {
    blocker.visible = false;
    blocker.removeChildren();
}

// Its child keeps watch for as long as it is up. Its guide may end while another scene covers it, and an open guide's
// next step doesn't come when what it needs is refused.
void raise(Node& blocker, void (*giveWay)()) {
    blocker.visible = true;
    blocker.removeChildren();
    blocker.add<Node>().everyFrame(
        [&blocker, giveWay, idle = 0.0, before = the<HttpComm>().refusals](double dt) mutable {
            idle = guideGoesOn() ? 0 : idle + dt;
            if (idle > 0 && !inTutorial() && getOpenStep() == noGuide) return lower(blocker);
            if (!inTutorial() && the<HttpComm>().refusals != before && idle >= patienceAfterRefusal) return giveWay();
            if (idle < patience) return;
            logWarning(formatText("a guide has stalled: step %d.%d, guide %s.%d", getServerStep(), getMyStep(),
                                  getOpenStep(), getMyOpenStep()));
            giveWay();
        });
}

// Waits while the scene is covered, and ends with it.
void afterDelay(double delay, std::function<void()> task) {
    BaseScene* scene = BaseScene::current();
    (scene ? scene->touchLayer() : the<Director>().running()).after(delay, std::move(task));
}

}  // namespace

void showNewbieDelay(const Mortal& screen, double delay, Callback<> makeOffers) {
    if (!inTutorial()) return;
    checkNewbieTouch(true);
    afterDelay(delay, [makeOffers = Callback<>(screen.whileAlive(makeOffers))] {
        removeNewbieTouch();
        makeOffers();
    });
}

void showOpenNewbieDelay(const Mortal& screen, double delay, Callback<> makeOffers) {
    checkOpenTouch(true);
    afterDelay(delay, [screen = Weak<const Mortal>(screen), makeOffers] {
        if (screen) makeOffers();
        const GuideState& state = the<GuideState>();
        const bool points = state.view && state.view->running();
        if (!points && !state.showsPictures()) removeOpenTouch();  // the guide waits for another screen
    });
}

void checkNewbieTouch(bool raised) {
    BaseScene* scene = BaseScene::current();
    if (!scene) return;
    (raised && inTutorial()) || sticky() ? raise(scene->touchLayer(), tutorialStalled) : lower(scene->touchLayer());
}

void removeNewbieTouch() {
    checkNewbieTouch(false);
}

void hideNewbieTouch() {
    if (BaseScene* scene = BaseScene::current()) lower(scene->touchLayer());
}

void checkOpenTouch(bool raised) {
    removeNewbieTouch();
    BaseScene* scene = BaseScene::current();
    if (scene && raised && !inTutorial() && getOpenStep() != noGuide) raise(scene->touchLayer1(), openGuideStalled);
}

void removeOpenTouch() {
    if (BaseScene* scene = BaseScene::current()) lower(scene->touchLayer1());
}

}  // namespace NewbieDialog
