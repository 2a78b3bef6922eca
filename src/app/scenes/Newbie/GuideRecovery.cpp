/*
 * Gets a guide moving again after a tap that led nowhere or a detour of the player. watchTap hangs
 * a node in the running scene that notes the guide's place and the front screen, and calls back if
 * both are unchanged after a spell of quiet. startStepAnew takes the tutorial back to the sub-step
 * at which the city resumes. showTheWayBack and resumeInTheCity act only while no guide goes on by
 * itself.
 */
#include "app/scenes/Newbie/GuideRecovery.h"

#include "app/Common/Screens/CLayerBase.h"
#include "app/Network/HttpComm.h"
#include "app/scenes/Fight/Result/BattleExits.h"
#include "app/scenes/Newbie/GuideState.h"
#include "app/scenes/UI/MainCity/City/City.h"
#include "engine/scene/Director.h"

namespace NewbieDialog {
namespace {

constexpr double secondChanceAfter = 1.5;  // seconds

CLayerBase* frontScreenIn(Node& node) {
    if (!node.visible) return nullptr;
    // Goes backwards through the drawing order and asks children before the node itself, so the
    // deepest screen of the topmost branch wins. A hidden node rules out its whole subtree.
    for (auto child = node.drawOrder().rbegin(); child != node.drawOrder().rend(); ++child)
        if (CLayerBase* screen = frontScreenIn(**child)) return screen;
    return dynamic_cast<CLayerBase*>(&node);
}

auto placeOnTheRoad() {
    return std::tuple(getServerStep(), getMyStep(), getOpenStep(), getMyOpenStep());
}

class TapWatch final : public Node {
public:
    explicit TapWatch(Callback<> cameToNothing) : cameToNothing_(std::move(cameToNothing)) {}

private:
    void init() override {
        if (const CLayerBase* screen = frontScreenIn(the<Director>().running())) screen_.emplace(*screen);
        everyFrame([this](double dt) { look(dt); });
    }
    void onExit() override { remove(); }

    void look(double dt) {
        if (placeOnTheRoad() != place_) return remove();
        // Only unbroken quiet counts: a request that takes 5 seconds sets this back to 0, and the
        // 1.5 seconds start when it ends.
        idle_ = guideGoesOn() ? 0 : idle_ + dt;
        if (idle_ < secondChanceAfter) return;
        remove();
        const CLayerBase* front = frontScreenIn(the<Director>().running());
        // Without the test of `front`, a noted screen that has gone and no screen now would
        // compare as two nulls and pass for unchanged.
        if (screen_ ? front && front == screen_->get() : !front) cameToNothing_();
    }

    Callback<> cameToNothing_;
    const decltype(placeOnTheRoad()) place_ = placeOnTheRoad();
    std::optional<Weak<const CLayerBase>> screen_;
    double idle_ = 0;
};

}  // namespace

bool guideGoesOn() {
    const GuideState& state = the<GuideState>();
    return (state.view && state.view->running()) || state.showsPictures() || the<HttpComm>().isHttpConn ||
           the<HttpComm>().getIsHttpBusy();
}

void watchTap(Callback<> cameToNothing) {
    the<Director>().running().content().add<TapWatch>(std::move(cameToNothing));
}

void startStepAnew() {
    City* city = ComFunc::getCity();
    if (!city) return;
    // The count belongs to the current server step and restarts with the next one. From 2 on,
    // letsHimGo() answers true.
    ++the<GuideState>().begunAnew.of(getServerStep());
    city->closeScreens();
    setStepStep();
    city->running() ? city->myNewBie() : exitFightToCity();
}

// Who has won the next rooms already skips their steps.
CLayerBase* screenOfTheLesson() {
    constexpr std::pair<int, int> afterALesson[]{{3, 1}, {4, 0},  {5, 0},  {7, 0},  {8, 0},
                                                 {9, 0}, {10, 0}, {11, 0}, {15, 0}, {16, 0}};
    if (!inTutorial() || std::ranges::count(afterALesson, std::pair(getServerStep(), getMyStep())) == 0) return nullptr;
    const City* city = ComFunc::getCity();
    return city && city->running() ? frontScreenIn(the<Director>().running()) : nullptr;
}

void showTheWayBack() {
    CLayerBase* screen = guideGoesOn() ? nullptr : screenOfTheLesson();
    Node* wayOut = screen && !screen->seek("guideHand") ? screen->wayOut() : nullptr;
    if (wayOut && wayOut->shown()) addMyHand(wayOut);
}

void resumeInTheCity() {
    if (!inTutorial() || guideGoesOn() || frontScreenIn(the<Director>().running())) return;
    // At server step 3 the city resumes at 1: a player who had reached 2 stays at 2, one who had
    // reached 4 goes back to 1.
    const int reached = getMyStep();
    setStepStep();
    if (reached == getMyStep() + 1) setMyStep(reached);  // the city's own sub-step, whose hand is still there
}

}  // namespace NewbieDialog
