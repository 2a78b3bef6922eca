/*
 * Walks one caravan along the road by the server's clock. initUI() builds the figure, startMove()
 * sends it along a curve that takes exactly the seconds left, and update() then runs every half
 * second to refresh the timer, the depth and the facing. Once no seconds are left, update() stops
 * both handles and hides the node. A tap ends in press(), which answers it with a message, the
 * hurry dialog or `onAttack`.
 */
#include "app/scenes/UI/MainCity/Acheron/NightStrike/NightACrowNode.h"

#include "app/Common/Figures/ComHeroArmature.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/GameTime.h"
#include "app/Network/ServerClock.h"
#include "rules/battles/NightStrikeRules.h"

namespace {

constexpr double tickTime = 0.5;
constexpr int64_t usualTime = 1200;
constexpr int frontZ = 999;
constexpr char leadersWeapon[] = "99999_lgweapon";

// From the road's end to its beginning, as the map shows it.
constexpr std::array<Point, 18> mapPt{{{270, 379},
                                       {150, 295},
                                       {115, 170},
                                       {265, 105},
                                       {430, 96},
                                       {610, 135},
                                       {710, 255},
                                       {555, 345},
                                       {555, 465},
                                       {720, 470},
                                       {848, 400},
                                       {900, 275},
                                       {895, 143},
                                       {930, 80},
                                       {1065, 80},
                                       {1214, 145},
                                       {1209, 263},
                                       {1055, 335}}};

// Both bounds are strict, so a level or upright leg, such as {930, 80} to {1065, 80}, matches no
// point, and the caravan keeps the facing it had.
bool isBetween(Point a, Point at, Point b) {
    const auto between = [](float one, float it, float other) {
        return it > std::min(one, other) && it < std::max(one, other);
    };
    return between(a.x, at.x, b.x) && between(a.y, at.y, b.y);
}

}  // namespace

// A time of zero or less falls back to `usualTime`, as startMove() divides by it.
NightACrowNode::NightACrowNode(Caravan caravan, int64_t allTime)
    : UiNode("CSB/MainCity/Acheron/NightACrowNode.csb"),
      caravan_(std::move(caravan)),
      allTime_(allTime > 0 ? allTime : usualTime) {}

bool NightACrowNode::isMe() const {
    return caravan_.uid == user().uid_;
}

int64_t NightACrowNode::secondsLeft() const {
    return caravan_.end_stamp - the<ServerClock>().getTimeStamp();
}

void NightACrowNode::initUI() {
    name = "caravan" + caravan_.uid;
    leader_ = &ui_.get("leader").add<ComHeroArmature>(caravan_.anim, ComHeroArmature::Options{.isload = false});
    leader_->changeWeapon(leadersWeapon);
    leader_->move();
    ui_.text("name", caravan_.name);
    ui_.picture("chest", "IMGUI/Stuff/Item/" + caravan_.pic + ".png");
    ui_.show("safe", NightStrikeRules::isSafe(caravan_.chest_cnt));
    ui_.show("timer", isMe());
    face();
    startMove();
    // update() may stop `movement_` and `tick_`, so both are set before it is first called.
    tick_ = every(tickTime, [this] { update(); });
    update();
}

void NightACrowNode::startMove() {
    const int64_t left = std::max<int64_t>(secondsLeft(), 1), legs = std::ssize(mapPt) - 1;
    // The legs still to go, rounded up: with 600 of 1200 seconds left, 600 * 17 / 1200 = 8.5 gives
    // 9, so the walk starts at mapPt[9]. At least one second keeps two points in the way, and the
    // upper limit keeps the index inside the map when more than the whole time is left.
    const int64_t start = std::min((left * legs + allTime_ - 1) / allTime_, legs);
    std::vector<Point> way(mapPt.begin(), mapPt.begin() + start + 1);
    std::ranges::reverse(way);
    pos = way.front();
    movement_ = run(catmullRomTo(double(left), way));
}

void NightACrowNode::update() {
    if (isMe()) {
        ui_.text("time", ComFunc::getHourMinSec(secondsLeft()).text());
        // The price follows the clock while the dialog is open.
        if (question_) question_->upDateNeedCoin(NightStrikeRules::priceOfArrival(secondsLeft()));
    }
    if (hasArrived()) {
        movement_.stop();
        tick_.stop();
        visible = false;
        if (isMe()) showToast(getLanText("CorwTip7"));
        return;
    }
    // Those lower on the map cover those higher up. The player's own gets another 999, which lifts
    // it over all others.
    z = frontZ - int(pos.y) + (isMe() ? frontZ : 0);
    for (size_t i = mapPt.size() - 1; i > 0; --i) {
        if (!isBetween(mapPt[i], pos, mapPt[i - 1])) continue;
        goesLeft_ = mapPt[i - 1].x < pos.x;
        return face();
    }
}

// The cart trails behind.
void NightACrowNode::face() {
    // The absolute value lets face() be called again without flipping the figure back.
    ui_.get("leader").scaleX = std::abs(ui_.get("leader").scaleX) * (goesLeft_ ? -1.f : 1.f);
    Node& cart = ui_.get("cart");
    cart.scaleX = ui_.get("safe").scaleX = goesLeft_ ? 1 : -1;  // whose words stay readable
    cart.pos.x = std::abs(cart.pos.x) * (goesLeft_ ? 1.f : -1.f);
}

bool NightACrowNode::hits(Point world) const {
    // The box reaches further to the side where the cart is: 100 behind the leader and 40 before
    // him.
    return Rect{{goesLeft_ ? -40.f : -100.f, 0}, {140, 100}}.contains(fromWorld(world));
}

void NightACrowNode::press() {
    if (hasArrived()) return showToast(getLanText("CorwMessageTip9"));
    if (isMe()) return askToHurry();
    if (NightStrikeRules::isSafe(caravan_.chest_cnt)) return showToast(getLanText("CorwTip6"));
    onAttack();
}

void NightACrowNode::askToHurry() {
    question_ = open<TipNode>(*this, TipNode::okCancel({}, [this] {
        // The price is taken anew when he confirms, and nothing is paid if the caravan has arrived
        // meanwhile.
        if (!hasArrived()) onHurry(Shown{NightStrikeRules::priceOfArrival(secondsLeft())});
    }));
    question_->crowIs = true;
    question_->upDateNeedCoin(NightStrikeRules::priceOfArrival(secondsLeft()));
}
