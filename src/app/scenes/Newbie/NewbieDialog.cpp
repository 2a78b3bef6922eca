/*
 * Decides which offered step of the tutorial or of an open guide is due, and fires it. An offer
 * passes if its step and sub-step follow the stored place and no unlock pictures are playing. It
 * then goes through begin, afterPictures and point, which stores no progress itself: the sub-step
 * is written just before the pointer appears. The place lives in GuideState, where a sub-step
 * counts only for the step it was last asked for.
 */
#include "app/scenes/Newbie/NewbieDialog.h"

#include "app/Data/Player/User.h"
#include "app/Data/Player/UserData.h"
#include "app/Openers/Awards.h"
#include "app/Session.h"
#include "app/scenes/Newbie/GuideRecovery.h"
#include "app/scenes/Newbie/GuideState.h"
#include "engine/widgets/ScrollView.h"
#include "rules/battles/NightStrikeRules.h"

namespace NewbieDialog {
namespace {

// By the server's step. Up to 16, each is one below the sub-step that the city offers.
constexpr int startingSubSteps[]{0, 1, 2, 1, 2, 0, 0, 2, 0, 2, 0, 0, -3, 2, 1, 0, 2, 2, 2, 2, 0, 0, -1};

// The steps and sub-steps after which the player is free again.
constexpr std::pair<int, int> chainEnds[]{{2, 5}, {3, 1}, {7, 5}, {9, 5}, {13, 4}, {14, 5}, {16, 5}};

GuideState& state() {
    return the<GuideState>();
}

bool guideRuns() {
    return getOpenStep() != noGuide;
}

// What all steps do as they fire. Answers the hold on the list.
Lock::Token begin(const GuideStepParams& step) {
    step.cityMapScroll();
    // The list stays locked for as long as the token is held; without a list there is nothing to
    // hold.
    return step.tableView ? step.tableView->touchLock.hold() : nullptr;
}

// The rest waits for the pictures also when the screen goes meanwhile, or its blocker would stay.
void afterPictures(const GuideStepParams& step, Callback<> rest) {
    step.openNewId.empty() ? rest() : NewOpen(step.openNewId, the<Director>().running(), std::move(rest));
}

// The pointer keeps the completion, and so the hold on the list, until it goes. What three taps don't bring can't be
// had now.
void point(GuideStepParams step, Lock::Token listHold, Callback<> completion, int taps = 3) {
    // Runs when the watch finds that a tap changed nothing. `taps` goes 3, 2, 1, and after the
    // third vain tap the guide ends or the step begins anew. A target that is gone or hidden stops
    // the repeats. They carry no hold, so the list can be scrolled from then on.
    const auto pointAgain = [step, completion, taps] {
        if (!step.touchNode || !step.touchNode->shown()) return;
        if (taps > 1) return point(step, nullptr, completion, taps - 1);
        step.serverStep.isText() ? forceRemoveOpen() : startStepAnew();
    };
    step.callback = [listHold, completion, pointAgain]() mutable {
        listHold = nullptr;
        // The watch must start before the completion: it notes the present place, so that a step
        // fired by the completion counts as progress.
        watchTap(pointAgain);
        completion();
    };
    showTint(the<Director>().running(), std::move(step));
}

GuideStepParams tiedTo(const Mortal& screen, GuideStepParams step) {
    step.callback = screen.whileAlive(step.callback);
    // An empty openCallback is left empty, because one that is set replaces the target's action
    // and the completion.
    if (step.openCallback) step.openCallback = screen.whileAlive(step.openCallback);
    return step;
}

}  // namespace

void load(Session& session) {
    session.add<GuideState>();
}

void offer(const Mortal& screen, std::function<GuideSteps()> steps, double delay) {
    // Capturing the screen by reference is sound here because both delays drop the call once the
    // screen has gone.
    showNewbieDelay(screen, delay, [&screen, steps] {
        for (const GuideStepParams& step : steps())
            if (step.serverStep.isNumber()) showNewbieT(screen, step);
    });
    if (!guideRuns()) return;
    showOpenNewbieDelay(screen, delay, [&screen, steps] {
        for (const GuideStepParams& step : steps())
            if (step.serverStep.isText()) showOpenNewbie(screen, step);
    });
}

bool inTutorial() {
    return the<UserData>().getUserInfo().newbie_;
}

int getServerStep() {
    return the<UserData>().getUserInfo().newbie_step_;
}

int getMyStep() {
    return state().myStep.of(getServerStep());
}

void setMyStep(int subStep) {
    state().myStep.of(getServerStep()) = subStep;
}

void setStepStep() {
    // A step outside the table, below 0 or above 22, keeps its sub-step.
    if (const int step = getServerStep(); step >= 0 && step < std::ssize(startingSubSteps))
        setMyStep(startingSubSteps[step]);
}

bool letsHimGo() {
    return state().begunAnew.of(getServerStep()) > 1;
}

void showNewbieT(const Mortal& screen, GuideStepParams offered) {
    const int serverStep = getServerStep();
    if (!inTutorial() || offered.serverStep != Json(serverStep)) return;
    // With 3 stored and the usual addstep of 1, only sub-step 4 passes. The test for pictures
    // keeps out a second offer while the first still waits to store its sub-step.
    if (offered.myStep != getMyStep() + offered.addstep || state().showsPictures()) return;

    const GuideStepParams step = tiedTo(screen, std::move(offered));
    removeMyHand(step.touchNode.get());
    removeMyHand(std::exchange(state().freeStep, {}).get());
    // Raised before the pictures, so that no stray touch gets through between them and the
    // pointer.
    if (!step.stopNext) checkNewbieTouch(true);
    const Callback<> completion = [place = std::pair(serverStep, step.myStep), callback = step.callback] {
        // The blocker is dealt with before the callback, which may offer the next step and raise
        // it again.
        if (std::ranges::count(chainEnds, place) > 0) removeNewbieTouch();
        callback();
    };
    afterPictures(step, [=, listHold = begin(step)] {
        // The server's step may have moved on during the pictures; the sub-step would then be
        // written to the wrong step.
        if (getServerStep() == serverStep) setMyStep(step.myStep);
        // The target has gone, so no pointer will come and the blocker would have nothing to wait
        // for.
        if (!step.touchNode) return hideNewbieTouch();
        if (!step.stopNext) return point(step, listHold, completion);
        addMyHand(step.touchNode.get());
        state().freeStep = step.touchNode;
    });
}

const std::string& getOpenStep() {
    return state().openStep;
}

void setOpenStep(std::string_view id) {
    state().openStep = id;
    // Asking for the sub-step makes the new id reset it at once. Otherwise a change from one guide
    // to another and back, with no query between, would keep the old value.
    state().myOpenStep.of(getOpenStep());
}

int getMyOpenStep() {
    return state().myOpenStep.of(getOpenStep());
}

void setMyOpenStep(int subStep) {
    state().myOpenStep.of(getOpenStep()) = subStep;
}

void forceRemoveOpen() {
    setOpenStep(noGuide);
    removeOpenTouch();
}

std::vector<std::string> getMyOpenRoom() {
    std::vector<std::string> rooms{"2_5", "2_6", "2_8", "2_9", "2_10", "3_1", "3_4", "3_7",
                                   "3_8", "3_9", "4_2", "4_4", "4_9",  "5_4", "6_9", "8_2"};
    // It leads to the night caravans, whose door stays shut until then.
    if (the<UserData>().getShowFeaturesEN(2) && user().lv_ >= NightStrikeRules::lowestLv) rooms.emplace_back("10_1");
    return rooms;
}

void showOpenNewbie(const Mortal& screen, GuideStepParams offered) {
    if (!guideRuns() || offered.serverStep != Json(getOpenStep())) return;
    if (offered.myStep != getMyOpenStep() + 1 || state().showsPictures()) return;

    const GuideStepParams step = tiedTo(screen, std::move(offered));
    // The callback comes first and so still finds the guide's id in place; myEnd clears it only
    // afterwards.
    const Callback<> completion = [step] {
        step.callback();
        if (step.myEnd) forceRemoveOpen();
        if (step.myPotEnd) removeOpenTouch();
    };
    afterPictures(step, [=, listHold = begin(step)] {
        if (step.serverStep != Json(getOpenStep())) return;
        // Unlike in the tutorial, a missing target ends the whole guide here.
        if (!step.touchNode) return forceRemoveOpen();
        setMyOpenStep(step.myStep);
        point(step, listHold, completion);
    });
}

// A key that nobody has parked yet gives an empty Weak. The reference stays valid when other keys
// are added, as std::map doesn't move its entries.
Weak<Node>& newBieBtn(Parked key) {
    return state().newBieBtn[key];
}

bool& cleanCity() {
    return state().cleanCity;
}

}  // namespace NewbieDialog

bool isOpenGuideRunning(std::string_view id) {
    return NewbieDialog::getOpenStep() == id;
}
