/*
 * Shows up to nine prizes, and lets the player roll for one or have the grid renewed. Both
 * requests go through the host. After a roll the host calls runRollAction(), which moves the light
 * to the cell won and then calls back, whereupon the hub refreshes the page and shows the award.
 * The buttons rest from the request until the light has arrived.
 */
#include "app/scenes/UI/MainCity/Activity/Luck/LuckyGridMain.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Prompts/Shortfalls.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Activities/ActivityData.h"
#include "app/Data/Player/User.h"
#include "app/scenes/UI/MainCity/Activity/Luck/RunningLight.h"

namespace {

constexpr size_t cells = 9;

// One that the server says nothing of is left.
bool isLeft(const ClaimRow& prize) {
    return !prize["can_get"].exists() || prize.can_get;
}

}  // namespace

void LuckyGridMain::initUI() {
    LivelyPage::initUI();
    std::vector<Point> places;
    for (size_t cell = 1; cell <= cells; ++cell) {
        Node& place = ui_.get(formatText("cell%d", cell));
        places.push_back(place.pos);
        prizes_.push_back(&ui_.keep<ComStuffHead>(formatText("cell%d/icon", cell)));
        prizes_.back()->addLongCall();
        // Hidden until showEntry() knows which cells have a prize.
        place.visible = false;
    }
    // The places are positions within the parent of the cells, so the light has to be a child of
    // that same node.
    light_ = &ui_.get("cell1").parent()->add<RunningLight>(places);
    addButton("btnRoll", {anniu(5), getLanText("LuckyWheelLayerTip3")}, [this] { roll(); });
    addButton("btnRefresh", {anniu(2), getLanText("LuckyGridNodeTip1")}, [this] { renew(); });
}

bool LuckyGridMain::isSpent() const {
    // Also true for a grid without any rows, since none_of holds for an empty range.
    return std::ranges::none_of(entry_.myData, isLeft);
}

void LuckyGridMain::showEntry() {
    LivelyPage::showEntry();
    for (size_t cell = 0; cell < cells; ++cell) {
        const std::string name = formatText("cell%d", cell + 1);
        // A cell is shown only if it has a row with at least one award; front() below relies on
        // that.
        const bool filled = cell < entry_.myData.size() && !entry_.myData[cell].awardList.empty();
        ui_.show(name, filled);
        if (!filled) continue;
        const ClaimRow& prize = entry_.myData[cell];
        prizes_[cell]->updateUI(prize.awardList.front()).showNum().setDarkEx(!isLeft(prize));
        ui_.show(name + "/won", !isLeft(prize));
    }
    const bool spent = isSpent();
    for (const char* name : {"btnRoll", "rollPrice", "refreshPrice"}) ui_.show(name, !spent);
    ui_.show("spent", spent);
    ui_.amount("rollPrice", "coin", entry_.value["cost_coin"]);
    ui_.amount("refreshPrice", "coin", entry_.value["refresh_cost"]);
    // Set again at each refresh because the label depends on whether the grid is spent.
    ui_.button("btnRefresh", {anniu(2), getLanText(spent ? "LuckyGridNodeTip3" : "LuckyGridNodeTip1")},
               [this] { renew(); });
}

void LuckyGridMain::roll() {
    // Coins that just cover the price are enough: 50 will do for a price of 50, while 49 lead to
    // the shop.
    if (entry_.value["cost_coin"].toInt() > user().coin_) {
        ComFunc::jumpToCharge(*this);
        return;
    }
    // The buttons rest only if the request has really gone out; otherwise no answer would come to
    // wake them.
    if (host_.requestRollLuckyGrid(ActivityHost::Grid::roll, {entry_.value["cost_coin"].toInt()})) enableBtn(false);
}

void LuckyGridMain::renew() {
    // The price is fixed at the tap, so the amount passed on is the one that stood when the
    // question was asked. It is 0 for a spent grid.
    const auto goOn = [this, price = isSpent() ? 0 : entry_.value["refresh_cost"].toInt()] {
        if (host_.requestRollLuckyGrid(ActivityHost::Grid::refresh, {price})) light_->visible = false;
    };
    // A spent grid has no prizes to lose, so it is renewed without a question.
    if (isSpent()) return goOn();
    open<TipNode>(*this, TipNode::okCancel(getLanText("LuckyGridNodeTip4"), goOn));
}

// The light may rest only on cells that can still be won, so their indices are gathered first.
// They count from 0, unlike the names "cell1" to "cell9".
void LuckyGridMain::runRollAction(Callback<> done) {
    std::vector<int> left;
    for (int cell = 0; cell < std::ssize(entry_.myData); ++cell)
        if (entry_.myData[size_t(cell)].can_get) left.push_back(cell);
    const auto won = int(the<ActivityData>().rollLuckyAwardId);
    light_->go(LightPaths::roam(left, won, the<Random>()), left.size() < 2 ? 0 : 0.5, [this, done] {
        // The buttons wake before the callback, which lets the hub show what it has held back.
        enableBtn(true);
        done();
    });
}
