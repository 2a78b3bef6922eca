/*
 * Shows the draws left today and, once the server has answered, puts the camera scene on top of
 * the hub. The two share the ActivityData store: restArCnt starts from this page's entry, and the
 * camera scene collects its winnings in gachaDataArr. onEnter() reads both when the player is
 * back.
 */
#include "app/scenes/UI/MainCity/Activity/Camera/ARGachaLayer.h"

#include "app/Common/Awards/AwardShowInstance.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Activities/ActivityData.h"
#include "app/scenes/UI/MainCity/Activity/Camera/ARIScene.h"

void ARGachaLayer::initUI() {
    constexpr double beat = 0.7;
    ui_.get("box").run(forever(seq(moveBy(beat, {0, 30}), moveBy(beat, {0, -30}))));
    ui_.get("shadow").run(forever(seq(scaleTo(beat, 0.9f), scaleTo(beat, 1.1f))));
    ui_.button("btnHelp", {.picture = "IMGUI/Common/helpIcon.png", .scale = 0.8f},
               [] { CommonRules::showDlg("arGacha"); });
    ui_.button("btnStart", {anniu(2), getLanText("ActivityTip2"), 26}, [this] { send(Req::ARGachaInfo); });
    // Stands only until showEntry() brings the real number.
    showLeft(1);
}

void ARGachaLayer::showEntry() {
    const int64_t left = entry_.value["daily_rest_cnt"].toInt();
    the<ActivityData>().restArCnt = left;
    showLeft(left);
}

void ARGachaLayer::showLeft(int64_t draws) {
    ui_.text("left", getLanText("ActivityTip4", std::max<int64_t>(draws, 0)));
}

void ARGachaLayer::cbRequest(Request, const Json&) {
    // Tells the next onEnter() that it is a return from the camera and not the page's first
    // appearance.
    away_ = true;
    the<Director>().push<ARIScene>();
}

void ARGachaLayer::onEnter() {
    // The flag is cleared as it is read, so each visit to the camera shows its awards once.
    if (!std::exchange(away_, false)) return;
    const ActivityData& store = the<ActivityData>();
    showLeft(store.restArCnt.value_or(0));
    if (store.gachaDataArr.empty()) return;
    after(0.1, [won = Json::array(store.gachaDataArr)] { AwardShowInstance::packShowWard(won); });
}
