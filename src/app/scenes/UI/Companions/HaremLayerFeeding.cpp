// The food of the companions' court: a tap serves one, a resting finger more and more.

#include <algorithm>

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Data/Companions/HaremData.h"
#include "app/scenes/UI/Companions/HaremLayer.h"

namespace {

// itemsOfTick() holds the same span as 80 milliseconds; change both together.
constexpr double tickSeconds = 0.08;

// The amount grows with each full second of holding. Ticks 0 to 12 lie within the first second and
// give 1 each; tick 25 is 2000 ms and gives 2; from tick 75, at 6000 ms, the last entry holds and
// each tick gives 30.
int64_t itemsOfTick(int tick) {
    constexpr std::array bySecond{1, 1, 2, 5, 8, 12, 30};
    return bySecond[std::min(size_t(tick * 80 / 1000), bySecond.size() - 1)];
}

int64_t ownedOf(std::string_view foodId) {
    const HaremItemModule* food = the<HaremData>().getHaremItemById(foodId);
    return food ? food->num_ : 0;
}

Feeding feedingOf(const HaremModule& companion, const HaremItemModule& food) {
    return {food.exp_, companion.foodKey_.contains(food.haremItem_)};
}

}  // namespace

void HaremLayer::addFoodList() {
    foodList_ = &ui_.grid("foods", {130, 146, Direction::horizontal}, "CSB/MainCity/Harem/HaremFoodCell.csb", foodIds_,
                          [this](const Ui& cell, const std::string& foodId) { fillFood(cell, foodId); });
}

void HaremLayer::showFoods(const HaremModule& companion) {
    foodIds_.clear();
    for (const HaremItemModule* food : the<HaremData>().getAllUserHaremsItem(companion.foodKey_))
        foodIds_.push_back(food->haremItem_);
    // The grid was set up on foodIds_, so the ids are replaced in place and the grid is then told
    // to refresh.
    foodList_->refresh();
}

void HaremLayer::fillFood(const Ui& cell, const std::string& foodId) {
    const HaremItemModule& food = *the<HaremData>().getHaremItemById(foodId);
    const Feeding feeding = feedingOf(*selected(), food);
    cell.text("foodName", food.name_ + " +" + std::to_string(feeding.expOf(1)), StageColor[food.stage_]);
    cell.show("favourite", feeding.isFavourite);

    ComStuffHead& icon = cell.keep<ComStuffHead>("food").updateUI(food).showLv(std::to_string(food.num_));
    icon.name = foodId;
    icon.lvLb().visible = food.num_ > 0;
    icon.headSp().grey = food.num_ > 0 ? Grey::none : Grey::stone;
    icon.onClick = [this, foodId] { tapFood(foodId); };
    icon.addLongCall([this, foodId, &icon] { holdFood(foodId, icon); });
    // Lifting the finger serves what was counted. wasHeld_ is cleared a moment later and not at
    // once, so that the click belonging to the same lift still finds it set in tapFood().
    icon.onPressed = [this](bool down) {
        if (down) return;
        endBatch();
        after(0, [this] { wasHeld_ = false; });
    };
}

// Looks at the first food only. The icon is found by the food id that fillFood() gave it as a
// name; null means that none is owned or that its cell isn't there.
ComStuffHead* HaremLayer::firstOwnedFood() const {
    if (foodIds_.empty() || ownedOf(foodIds_.front()) <= 0) return nullptr;
    Node* cell = foodList_->cellAt(0);
    return cell ? dynamic_cast<ComStuffHead*>(cell->seek(foodIds_.front())) : nullptr;
}

std::optional<HaremLayer::Batch> HaremLayer::batchOf(const std::string& foodId) const {
    const HaremModule& companion = *selected();
    const HaremItemModule& food = *the<HaremData>().getHaremItemById(foodId);
    const std::string atTop = getLanText("Text_GodWeaponLvUpNode2"), noMore = getLanText("Text_StarFaceHeroInfo2");
    if (companion.lv_ >= companion.maxlv_ || food.num_ <= 0) {
        showToast(companion.lv_ >= companion.maxlv_ ? atTop : noMore);
        return {};
    }
    const Feeding feeding = feedingOf(companion, food);
    // The cap is the smaller of what is owned and what is needed to reach the top. With 5 owned
    // and 12 needed it is 5, and the toast speaks of the food; with 12 owned and 5 needed it is
    // also 5, but the toast speaks of the level, as it does when both are equal.
    const int64_t toTop = feeding.itemsFor(companion.maxExp_ - companion.exp_);
    return Batch{foodId, feeding, food.num_, std::min(toTop, food.num_), food.num_ < toTop ? noMore : atTop};
}

void HaremLayer::tapFood(const std::string& foodId) {
    if (wasHeld_) return;
    if (!selected()->setGetOpenLv()) {
        if (ownedOf(foodId) > 0) showToast(getLanText("harmTipp"));
        return;
    }
    MusicDirector::playUISure();
    // The batch is made only as a test here: none means that the reason has been shown and nothing
    // is sent.
    if (!isSending(Req::UseDelicacy) && batchOf(foodId)) serve(foodId, 1);
}

void HaremLayer::holdFood(const std::string& foodId, ComStuffHead& icon) {
    if (!selected()->setGetOpenLv()) return;
    // Set before the checks that may fail, so that lifting after a failed hold doesn't count as a
    // tap and serve one or repeat the toast.
    wasHeld_ = true;
    if (isSending(Req::UseDelicacy) || !(batch_ = batchOf(foodId))) return;
    batch_->icon = icon;
    // The token lives in the batch, so dropping the batch also lets go of the list.
    batch_->listHold = foodList_->touchLock.hold();
    batchTimer_ = every(tickSeconds, [this] { tickBatch(); });
    tickBatch();
}

void HaremLayer::tickBatch() {
    Batch& batch = *batch_;
    // A vanished icon or a moved finger serves what was counted so far. endBatch() destroys the
    // batch behind this reference, so nothing may use it afterwards.
    if (!batch.icon || batch.icon->m_bMoved()) return endBatch();
    if (batch.count >= batch.cap) return QuickAlert::showDlg(batch.capToast, QuickAlert::Turn::oneAtATime);

    batch.count = std::min(batch.cap, batch.count + itemsOfTick(batch.ticks++));
    batch.icon->showLv(std::to_string(batch.owned - batch.count));
    // Works on a copy, leaving the store alone. The whole count is added to the stored experience
    // at each tick, not the tick's share to the last preview.
    HaremModule preview = *selected();
    showGrowth(preview.update({{"exp", preview.exp_ + batch.feeding.expOf(batch.count)}}));
}

// The preview stays until the answer redraws the screen.
void HaremLayer::endBatch() {
    if (batch_ && batch_->count > 0) serve(batch_->foodId, batch_->count);
    dropBatch();
}

void HaremLayer::dropBatch() {
    batchTimer_.stop();
    batch_.reset();
}

void HaremLayer::serve(const std::string& foodId, int64_t count) {
    send(Req::UseDelicacy, {{"beauty_id", selectedId_}, {"delicacy_id", foodId}, {"cnt", count}});
}
