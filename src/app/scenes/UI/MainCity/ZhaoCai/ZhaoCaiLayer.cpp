/*
 * Runs the jackpot from the payment to the last digit. `roll` checks whether a roll is possible
 * and pays; the reply starts `doRollNum`, and `reveal` then goes from place to place, each step
 * called by the end of the roller's run before it. `rolling_` holds touches back meanwhile, so
 * every way out of a roll, a refusal too, has to clear it. The figures are read from ZhaoCaiData
 * and refreshed only after the reveal, so that they don't give the result away.
 */
#include "app/scenes/UI/MainCity/ZhaoCai/ZhaoCaiLayer.h"

#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Labels/DaysLeft.h"
#include "app/Common/Prompts/PaidAction.h"
#include "app/Common/Prompts/Shortfalls.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Events/ZhaoCaiData.h"
#include "app/Data/Player/User.h"
#include "app/Data/Player/UserData.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "app/scenes/UI/MainCity/ZhaoCai/ZhaoCaiRoll.h"
#include "app/scenes/UI/MainCity/ZhaoCai/ZhaoRecoder.h"
#include "engine/figure/Figure.h"
#include "engine/figure/Particles.h"

namespace {

// The labels place1 to place5, of which place1 holds the units. There is room for a win of up to
// 99999.
constexpr int places = 5;

const Json& jackpot() {
    return the<ZhaoCaiData>().getInfo();
}

bool isOver() {
    return jackpot()["show_max"].toInt() == -1;
}

std::string nameOf(int place) {
    return "place" + std::to_string(place);
}

}  // namespace

CLayerBase* FromCity::jackpot(Node& city) {
    return &open<ZhaoCaiLayer>(city);
}

void ZhaoCaiLayer::initUI() {
    loadDialog("CSB/MainCity/ZhaoCai/ZhaoCaiLayer.csb", Outside::never);
    ui_.text("tip1", getLanText("ZhaoCaiTip1"));
    horse_ = &ui_.get("horse").add<Figure>("Img/UiSpine/HorseRace/HorseRace.ExportJson");
    horse_->play("HorseRace02");
    ComFunc::runTimeTextAction(ui_.get("leftTime"));
    auto& button = ui_.keep<QVButton>("btnRoll", "IMGUI/MainCityRes/ZhaoCaiRes/zhCaiBtn1.png",
                                      "IMGUI/MainCityRes/ZhaoCaiRes/zhCaiBtn2.png");
    button.setSelectSacle(1);
    button.onClick = [this] { roll(); };
    ui_.keep<ZhaoRecoder>("wins", ui_.get("wins").size);
    roller_ = &ui_.get("numPanel").add<ZhaoCaiRoll>();
    // The roller stays hidden until `reveal` moves it to the place of a digit.
    roller_->visible = false;
    showDownTime();
    every(1, [this] { showDownTime(); });
}

void ZhaoCaiLayer::updateUI() {
    // Both branches need one type, hence the `Json` around the text.
    ui_.text("mostNum", isOver() ? Json(getLanText("ZhaoCaiTip2")) : jackpot()["show_max"]);
    ui_.text("needNum", isOver() ? Json("--") : jackpot()["cost_coin"]);
    ui_.text("restNum", user().coin_);
    ui_.text("leftNum", jackpot()["left_cnt"].toInt());
    ui_.made<ZhaoRecoder>("wins").updateUI();
}

void ZhaoCaiLayer::showDownTime() {
    showDaysLeft(ui_, the<UserData>().checkShowTimeZhaoCai().value_or(0));
}

void ZhaoCaiLayer::roll() {
    MusicDirector::playUISure();
    // This comes before the count of rolls: once nothing is left to win, a hint at more rolls
    // through VIP would be of no use.
    if (isOver()) return showToast(getLanText("ZhaoCaiTip2"));
    if (jackpot()["left_cnt"].toInt() == 0)
        return ComFunc::tellVipWithMore("jackpot_cnt", "ZhaoCaiTip3", "ZhaoCaiTip2");
    pay(*this, {.price = jackpot()["cost_coin"].toInt(),
                .request = Req::ActiveRollJackpot,
                .then = [this](Shown) { rolling_ = true; },
                .afterTopUp = [this] { updateUI(); }});
}

void ZhaoCaiLayer::doRollNum() {
    // Places that the win doesn't reach keep this 0: a win of 345 leaves place4 and place5 at 0.
    for (int place = 1; place <= places; ++place) ui_.text(nameOf(place), "0");
    horse_->play("HorseRace03");
    reveal(1, the<ZhaoCaiData>().getResultInfo());
}

// `digits` are those that are still to come.
void ZhaoCaiLayer::reveal(int place, int64_t digits) {
    // A win of 208 shows 8, 0 and 2, and ends at place 4 with no digits left. The 0 in the middle
    // doesn't end it, because 2 is still to come. A win of 0 still rolls its one digit, thanks to
    // `place > 1`.
    if (place > places || (digits == 0 && place > 1)) {
        horse_->play("HorseRace02");
        // When the event is over, the screen leaves with the first touch that it takes.
        if (the<UserData>().checkShowTimeZhaoCai())
            rolling_ = false;
        else
            after(3, [this] { rolling_ = false; });
        doParticle();
        return updateUI();
    }
    Node& label = ui_.get(nameOf(place));
    // The label has its digit already while it is hidden. When the roller stops on the same digit,
    // the two change places unnoticed.
    ui_.text(nameOf(place), digits % 10);
    label.visible = false;
    roller_->pos = label.pos;
    roller_->visible = true;
    roller_->goToRoll(int(digits % 10), [this, place, digits, &label] {
        label.visible = true;
        roller_->visible = false;
        reveal(place + 1, digits / 10);
    });
}

void ZhaoCaiLayer::doParticle() {
    // The burst is made at the first win and only restarted at later ones, so the nodes don't pile
    // up.
    if (burst_) return burst_->restart();
    burst_ = &ui_.get("horse").add<Particles>("Particle/yuanbao.plist");
}

// Who has rolled all that there is need not see the city's button any more.
void ZhaoCaiLayer::tellOpener() {
    // The window is closed before the opener is told, so that he finds the new state when he
    // looks.
    if (isOver()) the<UserData>().closeWindow("jackpot");
    CLayerBase::tellOpener();
}
