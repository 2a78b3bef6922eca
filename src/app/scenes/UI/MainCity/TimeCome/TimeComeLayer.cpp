/*
 * Runs the main screen of the timed trial, from which the difficulties, the team setup and the
 * sweep's spoils open. The cycle is read once, when the layer is made, while the tries come from
 * live data. The texts wait until the server has answered the first request, whereas the countdown
 * starts at once and is refreshed each second. A challenge goes from here to TimeComeDifficulty
 * and, through its callback, to TimeComeFightChooseLayer.
 */
#include "app/scenes/UI/MainCity/TimeCome/TimeComeLayer.h"

#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Labels/DaysLeft.h"
#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/Awards.h"
#include "app/Openers/Shops.h"
#include "app/scenes/Fight/Result/TimeComeBattleWin.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "app/scenes/UI/MainCity/TimeCome/TimeComeDifficulty.h"
#include "app/scenes/UI/MainCity/TimeCome/TimeComeFightChooseLayer.h"
#include "rules/Calendar.h"

CLayerBase* FromCity::timeDungeon(Node& city) {
    return &open<TimeComeLayer>(city);
}

void TimeComeLayer::initUI() {
    loadDialog("CSB/MainCity/TimeCome/TimeComeLayer.csb", Outside::never);
    ui_.picture("cardBody", formatText("IMGUI/Card/Body/%s.png", cycle_.row["come_card"]));
    ui_.text("timesText", getLanText("WPvp6"));
    ui_.button("btnChallenge", {anniu(2), getLanText("Text_GodWeaponPlaceFloor1"), 35}, [this] { challenge(); });
    // Set before the first update(), which stops the animation when no time is left.
    pulses_ = cycle_.secondsLeft() > 0;
    if (pulses_) ComFunc::runTimeTextAction(ui_.get("leftTime"));
    update();
    every(1, [this] { update(); });
    afterMerge(*this, {Req::NewDayInfo}, [this] { updateUI(); });
    afterMerge(*this, {Req::DungeonTimeClear}, [this] { swept(); });
    // The answer sets told_. Until then updateUI() shows nothing and challenge() ignores taps.
    send(Req::DungeonSpecialDungeonInfo);
}

// A battle is over.
void TimeComeLayer::onEnter() {
    if (told_) updateUI();
}

void TimeComeLayer::cbRequest(Request, const Json&) {
    told_ = true;
    updateUI();
}

void TimeComeLayer::updateUI() {
    // The new day's message can arrive before the first answer, and then there are no tries to
    // show yet.
    if (!told_) return;
    ui_.text("dungeonName", cycle_.row["desc"]);
    for (int line = 1; line <= 4; ++line) {
        const std::string name = formatText("desc%d", line);
        ui_.text(name, cycle_.row[name]);
    }
    // The screen shows the stamina, level and drops of the easiest room, as does the check in
    // challenge().
    const Json room = cycle_.room(1);
    ui_.text("stamina", room["stamina"].toInt());
    ui_.text("needLevel", getLanText("TimeComeTip2", room["need_lv"].toInt()));
    ui_.show("needLevel", user().lv_ < room["need_lv"].toInt());
    std::vector<StuffInfo> drops;
    for (const Json& id : room["drop_show"].items()) drops.push_back(ComFunc::getAwardInfo({id.toText(), 1}));
    Node& row = ui_.get("dropNode");
    // This method runs again after each battle, sweep and new day, so the old icons go first.
    row.removeChildren();
    ComFunc::showItem(row, drops, 8);
    ui_.text("challengeTimes", std::max<int64_t>(0, cycle_.triesLeft()));
}

void TimeComeLayer::update() {
    const int64_t left = std::max<int64_t>(0, cycle_.secondsLeft());
    // The exchange lets this run only once, at the first tick with no time left. The scale is
    // reset because the animation may be stopped halfway.
    if (left == 0 && std::exchange(pulses_, false)) {
        ui_.get("leftTime").stopAllActions();
        ui_.get("leftTime").setScale(1);
    }
    showDaysLeft(ui_, left);
}

void TimeComeLayer::challenge() {
    if (!told_) return;
    // The checks go from tries to level to stamina, and the first that fails is the one the player
    // hears of. Missing stamina leads to its purchase instead of a toast.
    if (cycle_.triesLeft() <= 0) return showToast(getLanText("ComFuncDayTimeOver"));
    const Json easiest = cycle_.room(1);
    if (const int64_t needLv = easiest["need_lv"].toInt(); user().lv_ < needLv)
        return showToast(getLanText("TimeComeTip2", needLv));
    if (user().stamina_ < easiest["stamina"].toInt()) return openBuyStamina(*this);
    const auto fight = [this](const Json& room) { open<TimeComeFightChooseLayer>(*this, room, cycle_.row); };
    // The callback is bound to this layer, and the team setup opens on it, not on the difficulty
    // layer, which closes after the pick.
    open<TimeComeDifficulty>(*this, cycle_, WeakCallback<const Json&>{*this, fight});
}

void TimeComeLayer::swept() {
    // The sweep has used up tries, so the count is redrawn before the window covers it.
    updateUI();
    open<TimeComeBattleWin>(*this, AwardWindow::Of::sweep);
}
