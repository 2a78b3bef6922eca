/*
 * Runs the board of eggs: showEntry() draws it from the entry, and taps send requests through the
 * host. An accepted smash() locks the buttons until smashEggAnim() has played the breaking or the
 * request is refused. smashId_ carries the tapped egg from the request to that animation. The
 * exchange layer opened from here gets each new entry passed on while it exists.
 */
#include "app/scenes/UI/MainCity/Activity/Luck/SmashEggLayer.h"

#include "app/Common/Figures/ArmatureFile.h"
#include "app/Common/Hub/ActivityTitleBar.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Prompts/Shortfalls.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/Awards.h"
#include "app/Data/Rules/OwnedCount.h"
#include "app/scenes/UI/HeroSys/Growth/HeroItemInfo.h"
#include "app/scenes/UI/MainCity/Activity/Pages/NewActiveMainLayer.h"
#include "app/scenes/UI/MainCity/PrayGod/PayGodAwardListLayer.h"
#include "engine/figure/Figure.h"
#include "engine/scene/Input.h"

namespace {

constexpr int eggCount = 6;
constexpr char hammer[] = "95_item";

}  // namespace

SmashEggBtn::SmashEggBtn() : TapControl({.wakeSeconds = 0.1, .travel = 40, .touch = TouchMode::swallows}) {}

void SmashEggBtn::init() {
    egg_ = &add<Figure>(ArmatureFile::ui("GoldEgg"));
    // Only the end of the breaking matters here. done_ is emptied first, because setHasGot() does
    // nothing while it is set, and the callback runs last, when the egg already lies broken.
    egg_->onComplete = [this](const std::string& ended) {
        if (ended != "GoldEggOpen") return;
        const Callback<> done = std::exchange(done_, {});
        setHasGot(true);
        done();
    };
}

void SmashEggBtn::setHasGot(bool broken) {
    if (done_) return;  // it is breaking: a new day may redraw the board meanwhile
    const std::string_view rest = broken ? "GoldEggDead" : "GoldEggIdle";
    // The board is redrawn often, and playing the same animation again would start it from the
    // beginning.
    if (egg_->animation() != rest) egg_->play(rest);
}

void SmashEggBtn::setBoxOpen(Callback<> done) {
    // done_ must be set before the egg is told to play, as it also marks the egg as breaking and
    // holds off setHasGot().
    done_ = std::move(done);
    egg_->play("GoldEggOpen");
    MusicDirector::playUIEffect("eggBreaks");
}

void SmashEggLayer::initUI() {
    for (int egg = 1; egg <= eggCount; ++egg) {
        eggs_.push_back(&ui_.get(formatText("egg%d", egg)).add<SmashEggBtn>());
        // Eggs count from 1 here, in the layout names and in the request, but from 0 in the
        // vectors and the arrays of the board.
        eggs_.back()->onClick = [this, egg] { smash(egg); };
        eggs_.back()->visible = false;
        // The eggs are in buttons_ too, so enableBtn() locks them along with the ordinary buttons.
        buttons_.push_back(eggs_.back());
        prizes_.push_back(&ui_.keep<ComStuffHead>(formatText("prize%d", egg)));
        prizes_.back()->addLongCall();
        prizes_.back()->visible = false;
    }
    const auto add = [this](std::string_view path, const ButtonLook& look, Callback<> onClick) {
        buttons_.push_back(&ui_.button(path, look, std::move(onClick)));
    };
    add("btnBuy", {anniu(5), getLanText("buyText"), 28, Click::sure, 0.66f}, [this] { buyHammers(); });
    add("btnAll", {anniu(5), getLanText("SmashEggTip1")}, [this] { smashAll(); });
    add("btnExchange", {anniu(2), getLanText("SmashEggTip2")},
        [this] { exchange_ = open<SmashEggExchangeLayer>(*this, host_, entry_); });
    add("btnHelp", {.picture = "IMGUI/Common/helpIcon.png", .scale = 0.8f}, [] { CommonRules::showDlg("smashEgg"); });
    add("btnPreview", {"IMGUI/MainCityRes/ActivityRes/eggRes/eggPreview.png"},
        [this] { open<PayGodAwardListLayer>(*this, DrawPool::egg); });
    add("btnRefresh", {"IMGUI/MainCityRes/ActivityRes/eggRes/eggRefresh.png"}, [this] { renew(); });
    // This takes the button added last, so it must directly follow the line that adds
    // "btnRefresh".
    renewal_ = buttons_.back();
}

void SmashEggLayer::enableBtn(bool enabled) {
    for (TapControl* button : buttons_) button->setBtnDisable(!enabled);
}

void SmashEggLayer::showEntry() {
    const Json& board = entry_.value;
    // After a renewal that was asked for, the button rests one more second from the moment the new
    // board is drawn. Clearing the flag keeps later redraws from starting that timer again.
    if (std::exchange(renews_, false)) after(1, [this] { renewal_->setBtnDisable(false); });
    ui_.keep<ActivityTitleBar>("titleBar").show(entry_);
    ui_.amount("refreshPrice", "coin", diamondsIn("refresh_cost"));
    ui_.text("hammers", formatText("x %d", ComFunc::getNumById(hammer)));
    ui_.text("points", board["smashToken"].toInt());
    for (size_t i = 0; i < eggCount; ++i) {
        const std::vector<StuffInfo> prize = ComFunc::TidyAwardData(board["award_preview"][i]);
        prizes_[i]->visible = !prize.empty();
        // A prize already won stays in view but is darkened. This is separate from the eggs, whose
        // state comes from "smashed".
        if (!prize.empty()) prizes_[i]->updateUI(prize.front()).showNum().setDarkEx(board["has_got"][i].toInt() == 1);
        // An egg without an entry in "smashed" is hidden; 1 means broken, and other values leave
        // it whole.
        eggs_[i]->visible = board["smashed"][i].exists();
        eggs_[i]->setHasGot(board["smashed"][i].toInt() == 1);
    }
    if (exchange_) exchange_->show(entry_);
}

void SmashEggLayer::smash(int egg) {
    MusicDirector::playUISure();
    if (entry_.value["smashed"][size_t(egg - 1)].toInt() == 1) return;
    if (ComFunc::getNumById(hammer) < 1) return showToast(getLanText("SmashEggTip3"));
    // Noted before the request goes out, since smashEggAnim() gets no egg number and reads it from
    // here.
    smashId_ = egg;
    // Locked only if the request was accepted; otherwise no animation would come to unlock the
    // buttons.
    if (host_.requestSmashEgg(egg)) enableBtn(false);
}

void SmashEggLayer::smashAll() {
    if (ComFunc::getNumById(hammer) < 1) return showToast(getLanText("SmashEggTip3"));
    host_.requestSmashEgg(ActivityHost::allEggs);
}

void SmashEggLayer::smashEggAnim(Callback<> done) {
    // The buttons come back before `done` runs, so whatever `done` does to them has the last word.
    eggs_[size_t(smashId_ - 1)]->setBoxOpen([this, done] {
        enableBtn(true);
        done();
    });
}

void SmashEggLayer::renew() {
    if (user().coin_ < diamondsIn("refresh_cost"))
        ComFunc::jumpToCharge(*this);
    else
        renewal_->setBtnDisable(renews_ = host_.requestRefreshEgg({diamondsIn("refresh_cost")}));
}

void SmashEggLayer::buyHammers() {
    const int64_t price = diamondsIn("hammer_cost");
    // The check covers the price once; the count is chosen in the dialog, which hands it back
    // through the callback. That callback is bound to this page.
    if (user().coin_ < price) {
        ComFunc::jumpToCharge(*this);
        return;
    }
    open<HeroItemInfo>(*this, hammer,
                       WeakCallback<int64_t, Shown>{
                           *this, [this](int64_t count, Shown shown) { host_.requestBuyHammer(count, shown); }},
                       price);
}

void SmashEggExchangeLayer::initUI() {
    loadDialog("CSB/MainCity/Activity/SmashEggExchangeLayer.csb", Outside::never);
    list_ = &ui_.grid("list", {720, 190}, "CSB/MainCity/Activity/dayByDayNode.csb", entry_.myData,
                      [this](const Ui& cell, const ClaimRow& row) {
                          cell.root().name = "offer" + row.award_id.toText();
                          NewActiveRows::show(cell, entry_.myId, row, [this, row] {
                              // After a claim the rows may shift, so a repeated tap is let through
                              // only for the row claimed last.
                              if (the<Input>().repeatsDeed() && row.award_id != lastClaimed_) return;  // moved up
                              NewActiveRows::claim(*this, row, [this, id = row.award_id](const Json& choice) {
                                  // Set only when the claim really goes ahead, after the checks of
                                  // cost and any choice of award in NewActiveRows::claim().
                                  lastClaimed_ = id;
                                  host_.requestToGetAward({"smash_egg_exchange", id, false, choice});
                              });
                          });
                      });
}

void SmashEggExchangeLayer::updateUI() {
    ui_.text("points", getLanText("SmashEggTip4") + entry_.value["smashToken"].toText("0"));
    list_->refresh();
    const std::vector<ClaimRow>& rows = entry_.myData;
    auto next = std::ranges::find_if(rows, &ClaimRow::claimable);
    if (next == rows.end()) next = std::ranges::find_if(rows, &ClaimRow::ahead);
    // It scrolls only if the row found is not already the first; with none found the list stays
    // where it is.
    if (next != rows.end() && next != rows.begin()) list_->scrollToItem(int(next - rows.begin()));
}

void SmashEggExchangeLayer::show(const ActivityEntry& entry) {
    // The new entry must be stored first, because updateUI() reads the points and the rows from
    // it.
    entry_ = entry;
    updateUI();
}
