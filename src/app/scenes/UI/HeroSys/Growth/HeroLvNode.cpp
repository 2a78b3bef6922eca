/*
 * Feeds experience items to a hero, by single taps or by a held press that speeds up. During a
 * press `feeding_` counts items that are not yet sent, and `predicted()` adds them to a copy of
 * the hero, so `redraw()` shows the outcome ahead of time. Lifting the finger sends the whole
 * count through `feed()`, as a tap does with one. `feeding_` then stays until the reply or
 * refusal, so that the numbers don't jump back in between.
 */
#include "app/scenes/UI/HeroSys/Growth/HeroLvNode.h"

#include "app/Common/Figures/ComArmature.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Heroes/KarmaOrigin.h"
#include "app/Data/Items/ItemData.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/HeroSys/Growth/HeroItemInfo.h"
#include "rules/heroes/HeroGrowth.h"

namespace {

using HeroGrowth::expItems;

// At this pace the second step of `itemsOfTick()`, tick 25, comes after 2 seconds and the last,
// tick 75, after 6.
constexpr double tickSeconds = 0.08;

// Items added by one tick of a held press: 1 up to tick 24, 2 from tick 25, and 30 from tick 75.
// The first match wins, so the table must run from the highest tick down.
int64_t itemsOfTick(int tick) {
    constexpr std::pair<int, int64_t> fromTick[] = {{75, 30}, {63, 12}, {50, 8}, {38, 5}, {25, 2}};
    for (const auto& [first, items] : fromTick)
        if (tick >= first) return items;
    return 1;
}

int64_t ownedOf(std::string_view item) {
    return the<ItemData>().returnItemNumById(item);
}

int64_t expOf(std::string_view item) {
    return the<DICT>().getBaseItemByItemId(item)["offer"]["card_exp"].toInt();
}

LevelCurve curveOf(const CardModule& hero) {
    return {the<DICT>().serverCardLvTypeCfg[hero.card_lv_type_], "exp"};
}

std::string placeOf(size_t index) {
    return "item" + std::to_string(index + 1);
}

}  // namespace

void HeroLvNode::initUI() {
    for (size_t i = 0; i < std::size(expItems); ++i) addItem(ui_.part(placeOf(i)), std::string(expItems[i].id));
    redraw();
    NewbieDialog::offer(*this, [this] {
        return GuideSteps{{7, 5, ui_.get("item1/button"), getLanText("HeroLvNodeTip1")}};
    });
}

void HeroLvNode::addItem(const Ui& place, const std::string& id) {
    const int64_t quality = the<DICT>().getBaseItemByItemId(id)["quality"].toInt(1);
    auto& button =
        place.button("button", {formatText("IMGUI/Stuff/StuffCase/scase%d.png", quality)}, [this, id] { tap(id); });
    button.onLongPress = [this, id] { longPressCallback(id); };
    button.onLongPressEnd = [this] { longEndCallBack(); };
    place.picture("picture", ImgGet::getStuffImg(id));
    place.text("gives", formatText("EXP+%d", expOf(id)));
}

// Nothing of a held press that ends this way is sent.
void HeroLvNode::onExit() {
    // Ticks run only while the finger is down. If it has been lifted, the items are already sent
    // and `feeding_` must wait for the reply.
    if (!ticks_.running()) return;
    ticks_.stop();
    feeding_.reset();
}

// Works on a copy and leaves the stored hero alone. Without held items, or when they belong to a
// hero other than the one on screen, it returns the hero as stored.
CardModule HeroLvNode::predicted() const {
    CardModule after = hero();
    if (!feeding_ || feeding_->ucid != after.ucid_ || feeding_->addTimes == 0) return after;
    const LevelCurve curve = curveOf(after);
    after.exp_ += feeding_->addTimes * expOf(feeding_->item);
    // Held to the player's level, and never below the level the hero already has.
    after.lv_ = std::max(after.lv_, curve.levelAt(after.exp_, user().lv_));
    const auto bar = HeroGrowth::ExpBar::of(curve, after.lv_, after.exp_);
    after.now_lv_exp_ = bar.now_lv_exp;
    after.next_lv_gap_ = bar.next_lv_gap;
    // Comes last, as the attributes have to follow the new level.
    after.updateAttributes();
    return after;
}

void HeroLvNode::redraw() {
    const CardModule shown = predicted();
    // A negative value marks a hero with no further level; the bar is then drawn full, as 1 of 1.
    const bool top = shown.now_lv_exp_ < 0;
    const int64_t span = shown.now_lv_exp_ + shown.next_lv_gap_;
    ui_.text("level", shown.lv_);
    ui_.text("exp", top ? "max" : formatText("%d/%d", shown.now_lv_exp_, span));
    ui_.bar("expBar", top ? 1 : shown.now_lv_exp_, top ? 1 : span);
    for (size_t i = 0; i < std::size(expItems); ++i) showItem(ui_.part(placeOf(i)), std::string(expItems[i].id));
    screen_.showNumbers(shown);
}

void HeroLvNode::showItem(const Ui& place, const std::string& id) {
    // Items of a held press still count as owned until they are sent, so they are taken off here.
    const int64_t left = ownedOf(id) - (feeding_ && feeding_->item == id ? feeding_->addTimes : 0);
    const bool none = left <= 0;
    place.text("count", none ? "" : std::to_string(left));
    place.show("plus", none);
    UISpriteEx::setDimmed(place.get("picture"), none);
    static_cast<QVButton*>(place.get("button").children().front())->setDark(none);
}

// Only the level bound is explained by a toast. While an earlier feeding is under way the answer
// is a silent no.
bool HeroLvNode::mayFeed() {
    if (hero().lv_ >= user().lv_) showToast(getLanText("Text_HeroLvUp4"));
    return hero().lv_ < user().lv_ && !isSending(Req::CardEatItem);
}

void HeroLvNode::tap(const std::string& id) {
    if (!ComFunc::checkOpen(Feature::heroUp) || !mayFeed()) return;
    // Buying is offered only after `mayFeed()`, so not for a hero who couldn't eat the item
    // anyway.
    ownedOf(id) == 0 ? offerPurchase(id) : feed(screen_.ucid(), id, 1);
}

void HeroLvNode::offerPurchase(const std::string& id) {
    const int buyLevel = HeroGrowth::expItem(id)->buyLevel;
    if (buyLevel > user().lv_) return showToast(getLanText("heroLvCanBuy", buyLevel));
    if (isSending(Req::BuyBuyCardExpItems)) return;
    const auto buy = [this, id](int64_t count, Shown shown) {
        send(Req::BuyBuyCardExpItems, {{"item", id}, {"num", count}}, shown);
    };
    open<HeroItemInfo>(*this, id, WeakCallback<int64_t, Shown>{*this, buy});
}

void HeroLvNode::longPressCallback(const std::string& id) {
    MusicDirector::playUISure();
    if (!ComFunc::checkOpen(Feature::heroUp)) return;
    if (ownedOf(id) == 0) return showToast(getLanText("notEnoughExtItem"));
    if (!mayFeed()) return;

    // The press ends at the need or the stock, whichever is smaller, and the toast names the one
    // that stopped it. With 40 needed and 25 owned it stops at 25 for want of items; with 10
    // needed it stops at 10 because of the level.
    const int64_t needed = HeroGrowth::itemsUpTo(curveOf(hero()), user().lv_, hero().exp_, expOf(id));
    feeding_ = {.ucid = screen_.ucid(),
                .item = id,
                .maxNum = std::min(needed, ownedOf(id)),
                .alertBuff = needed <= ownedOf(id) ? getLanText("Text_HeroLvUp4") : getLanText("notEnoughExtItem")};
    ticks_ = every(tickSeconds, [this] { longPress(); });
}

// Once the limit is reached the ticks go on, but they only bring up the toast. The last step is
// cut to fit: at 24 of 25, a tick worth 2 adds 1.
void HeroLvNode::longPress() {
    Feeding& feeding = *feeding_;
    if (feeding.addTimes >= feeding.maxNum) return QuickAlert::showDlg(feeding.alertBuff, QuickAlert::Turn::oneAtATime);
    feeding.addTimes = std::min(feeding.addTimes + itemsOfTick(++feeding.scheduleTimes), feeding.maxNum);
    redraw();
}

void HeroLvNode::longEndCallBack() {
    // A press that was turned down, or ended by `onExit()`, has no ticks and nothing to send.
    if (!ticks_.running()) return;
    ticks_.stop();
    // A finger lifted before the first tick has added nothing, so the press is simply dropped.
    if (feeding_->addTimes > 0 && running())
        feed(feeding_->ucid, feeding_->item, feeding_->addTimes);
    else
        feeding_.reset();
}

void HeroLvNode::feed(const std::string& ucid, const std::string& item, int64_t count) {
    // Read by id, as a held press may belong to a hero who is no longer on screen. `cbRequest()`
    // compares with it to see whether a level was gained.
    oldLv = the<CardData>().getAllUserCards().at(ucid).lv_;
    ComFunc::setKarmaOrg({ucid, KarmaOrigin::Type::card, KarmaOrigin::Method::level, oldLv});
    send(Req::CardEatItem, {{"ucid", ucid}, {item, count}});
}

void HeroLvNode::cbRequest(Request request, const Json&) {
    if (request != Req::CardEatItem) return redraw();
    // Must go before anything is drawn again, or the eaten items would be added to the hero a
    // second time.
    feeding_.reset();
    onChange_();
    // The effects belong to the hero who ate, so they are left out if another is shown by now.
    if (sent()["ucid"].toText() != screen_.ucid()) return;
    if (hero().lv_ > oldLv) ui_.get("lvExpLight").run(seq(fadeIn(0.1), fadeOut(0.1)));
    MusicDirector::playUIEffect("ui_card_shengji");
    ui_.get("effect").add<ComArmature>("Img/UiSpine/heroExp/heroExp.ExportJson").playAnim("heroUp");
}

void HeroLvNode::cbRefused(Request request) {
    // Dropping the held items first makes the redraw fall back to the hero and stock as stored.
    if (request == Req::CardEatItem) feeding_.reset();
    redraw();
}
