/*
 * Offers draws from a wheel of up to twelve prizes, one at a time or several through
 * BuyWheelLayer. What a draw costs and yields depends on how many have been made, so the amounts
 * come from a DrawTable and the count now_cnt. The request goes through the host, which calls
 * rotateAnim() when the answer is in; the light's run ends with the callback that shows the
 * awards. The ranking is the one request that this page sends by itself.
 */
#include "app/scenes/UI/MainCity/Activity/Luck/LuckyWheelLayer.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Labels/NumAddNodeEasy.h"
#include "app/Common/Prompts/Shortfalls.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Activities/ActivityData.h"
#include "app/Data/Player/User.h"
#include "app/scenes/UI/MainCity/Activity/Luck/WheelRankLayer.h"
#include "rules/trade/DrawTable.h"

namespace {

constexpr int slots = 12;

}  // namespace

void LuckyWheelLayer::initUI() {
    LivelyPage::initUI();
    std::vector<Point> places;
    for (int slot = 1; slot <= slots; ++slot) {
        Node& place = ui_.get(formatText("slot%d", slot));
        places.push_back(place.pos);
        prizes_.push_back(&place.add<ComStuffHead>());
        prizes_.back()->addLongCall();
        place.visible = false;
    }
    Node& ring = *ui_.get("slot1").parent();
    // One light for each slot, since blink() lights them all at once, and one more that travels.
    // All are children of the slots' parent, in whose coordinates the places are given.
    for (int slot = 0; slot < slots; ++slot) lights_.push_back(&ring.add<RunningLight>(places));
    light_ = &ring.add<RunningLight>(places);

    addButton("btnExchange", {anniu(2), getLanText("LuckyWheelLayerTip1"), 28, Click::sure, 0.66f},
              [this] { host_.showActivity("lucky_wheel_sale"); });
    addButton("btnRank", {anniu(2), getLanText("LuckyWheelLayerTip2"), 28, Click::sure, 0.66f}, [this] {
        // The ranking opens when the answer arrives, in cbRequest(); until then further taps are
        // ignored.
        if (!isSending(Req::ActiveLuckyWheelRank)) send(Req::ActiveLuckyWheelRank);
    });
    addButton("btnOne", {anniu(5), getLanText("LuckyWheelLayerTip3")}, [this] { spinOnce(); });
    addButton("btnMany", {anniu(1), getLanText("LuckyWheelLayerTip4")}, [this] { spinMany(); });
}

void LuckyWheelLayer::showEntry() {
    LivelyPage::showEntry();
    const Json& wheel = entry_.value;
    // now_cnt counts the draws already made, so the one on offer is the next: after 4 draws, the
    // price and the points shown are those of the 5th.
    const int64_t next = wheel["now_cnt"].toInt() + 1, rank = wheel["rank"].toInt();
    ui_.text("points", getLanText("LuckyWheelLayerTip5", wheel["point"].toInt()));
    ui_.text("rankPoints", getLanText("LuckyWheelLayerTip6", wheel["rank_point"].toInt()));
    // A rank of 0 or less means that the player has none yet, and a text takes its place.
    ui_.text("rank", getLanText("LuckyWheelLayerTip7", rank > 0 ? std::to_string(rank) : getLanText("LuckUnranked")));
    ui_.text("nextPoints", getLanText("LuckyWheelLayerTip9", DrawTable(wheel["get_point"]).of(next)));
    const int64_t price = DrawTable(wheel["cost_coin"]).of(next);
    ui_.text("nextPrice", getLanText("LuckyWheelLayerTip8"));
    ui_.amount("price", "coin", price);
    for (size_t slot = 0; slot < slots; ++slot) {
        // A slot for which the entry has no award is hidden, and its icon left alone.
        prizes_[slot]->parent()->visible = slot < entry_.award.size();
        if (slot < entry_.award.size()) prizes_[slot]->updateUI(entry_.award[slot]).showNum().setNumScale(1.25f);
    }
}

void LuckyWheelLayer::cbRequest(Request request, const Json& reply) {
    // The base has to see each reply, since it handles those to its own regular looks.
    LivelyPage::cbRequest(request, reply);
    if (request == Req::ActiveLuckyWheelRank) open<WheelRankLayer>(*this);
}

void LuckyWheelLayer::spinOnce() {
    // The same reckoning as in showEntry(), so that the price tested and passed on is the one
    // displayed.
    const int64_t price = DrawTable(entry_.value["cost_coin"]).of(entry_.value["now_cnt"].toInt() + 1);
    if (price > user().coin_) {
        ComFunc::jumpToCharge(*this);
        return;
    }
    if (host_.requestLuckyWheel(1, {price})) enableBtn(false);
}

void LuckyWheelLayer::spinMany() {
    // The callback is bound weakly to this page, because the dialog may outlast it.
    open<BuyWheelLayer>(*this, entry_.value, WeakCallback<int64_t, Shown>{*this, [this](int64_t count, Shown shown) {
                                                                              if (host_.requestLuckyWheel(count, shown))
                                                                                  enableBtn(false);
                                                                          }});
}

// Without ids the run ends at once. With one, the light spins from where it stands to that slot.
// With several it makes two rounds, all slots blink twice, and the light comes to rest on the last
// one won: ids 3, 7 and 5 end on slot 5, counted from 0.
void LuckyWheelLayer::rotateAnim(Callback<> done) {
    const std::vector<int>& won = the<ActivityData>().luckyAwardIds;
    const auto end = [this, done] {
        enableBtn(true);
        done();
    };
    if (won.empty()) return end();
    if (won.size() == 1) return light_->go(LightPaths::spin(light_->place(), won.front(), slots), 0.7, end);
    // The last id is copied now, because the list belongs to the store and may have changed by the
    // time the run is over.
    light_->go(LightPaths::twoRounds(light_->place(), slots), 0, [this, last = won.back(), end] {
        light_->visible = false;
        blink(2, [this, last, end] {
            light_->standOn(last);
            end();
        });
    });
}

void LuckyWheelLayer::blink(int times, Callback<> then) {
    // call() puts the switching off until its turn in the sequence; done directly, it would happen
    // while the sequence is still being built.
    const auto showAll = [this](bool on) {
        return call([this, on] {
            for (int slot = 0; slot < slots; ++slot) on ? lights_[size_t(slot)]->standOn(slot) : void();
            for (RunningLight* light : lights_) light->visible = on;
        });
    };
    // For two times this lasts 2 x (0.1 + 0.5) + 0.4 = 1.6 seconds before `then` is called.
    run(seq(repeat(times, seq(delay(0.1), showAll(true), delay(0.5), showAll(false))), delay(0.4),
            call([then] { then(); })));
}

void BuyWheelLayer::initUI() {
    loadDialog("CSB/MainCity/Activity/BuyWheelLayer.csb", Outside::never);
    ui_.keep<NumAddNodeEasy>("numNode", [this](int64_t proposed) { choose(proposed); });
    ui_.button("sure", {anniu(5), getLanText("batchGacha"), 35}, [this] {
        if (count_ == 0) return showToast(getLanText("PackBatchUseTip2"));
        // A second tap while the dialog is closing must not buy again.
        if (closing()) return;
        deleteMe();
        // count_, entry_ and onChosen_ are read after deleteMe(), so the layer has to outlive this
        // call.
        onChosen_(count_, Shown{DrawTable(entry_["cost_coin"]).ofNext(count_, entry_["now_cnt"].toInt())});
    });
}

// The totals cover the draws that follow those already made: with 4 made and 3 chosen, they are
// for the 5th to the 7th. The number field is set from count_, so a proposal that was cut down is
// corrected on the screen too.
void BuyWheelLayer::updateUI() {
    const int64_t made = entry_["now_cnt"].toInt();
    ui_.made<NumAddNodeEasy>("numNode").setMyNum(count_);
    ui_.amount("coin", "coin", DrawTable(entry_["cost_coin"]).ofNext(count_, made));
    ui_.text("activity", count_);
    ui_.text("scoreLabel", DrawTable(entry_["get_point"]).ofNext(count_, made));
}

// Holds the count between 0 and what the player's coins pay for. If they pay for 9 draws, a
// proposal of 12 becomes 9 and opens the way to the shop, while -1 becomes 0. std::clamp needs
// `most` to be no less than 0.
void BuyWheelLayer::choose(int64_t proposed) {
    const int64_t most = DrawTable(entry_["cost_coin"]).affordable(user().coin_, entry_["now_cnt"].toInt());
    count_ = std::clamp<int64_t>(proposed, 0, most);
    updateUI();
    // On the way back from the shop only the display is renewed; count_ keeps its lowered value
    // until a new number is proposed.
    if (proposed > most) ComFunc::jumpToCharge(*this, Lack::diamonds, [this] { updateUI(); });
}
