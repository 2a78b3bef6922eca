/*
 * Lets the player send one of three gifts to another player, or throw one of three eggs at him,
 * and lists what that player got. One screen serves both, told apart by firstId_. The reply about
 * the target sets canSend_ and the history and brings up the offers; after a sending the same
 * question is asked again. SocialGift decides what is offered, what it yields and what it costs,
 * from canSend_ and the sender's current state.
 */
#include "app/scenes/UI/MainCity/RecordAndOrder/GiftSendLayer.h"

#include "app/Common/Prompts/PaidAction.h"
#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/GameTime.h"
#include "app/Data/Rules/LeaderLook.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/Openers/Players.h"

namespace {

// Built anew for each question, so that VIP level, gifts left and the free flower are those of
// this moment.
SocialGift::Sender sender() {
    return {int(user().viplv_), user().left_gift_times_, user().has_send_free_flower_};
}

constexpr char staminaIcon[] = "IMGUI/MainCityRes/City/stamine.png", heroismIcon[] = "IMGUI/Common/heroism.png";

void showCount(const Ui& ui, std::string_view path, std::string_view icon, int64_t count) {
    auto& line = ui.keep<ColorLabel>(path);
    // The label is kept between calls, so the old icon and number have to go before new ones are
    // added.
    line.cleanUp();
    line.addSprite(icon, -4);
    line.addString(std::to_string(count), {}, 24);
    line.setCenter();
}

template <class T>
void openSender(Mortal& opener, const Json& player, Callback<> onClose) {
    // With the feature locked no screen opens, and onClose is then never called.
    if (ComFunc::checkOpen(Feature::gift))
        open<T>(opener, player).onClose = [onClose = std::move(onClose)](Changed) { onClose(); };
}

}  // namespace

void openGiftSender(Mortal& opener, const Json& player, Callback<> onClose) {
    openSender<GiftSendGiftLayer>(opener, player, std::move(onClose));
}

void openEggSender(Mortal& opener, const Json& player, Callback<> onClose) {
    openSender<GiftSendEggLayer>(opener, player, std::move(onClose));
}

SocialGift GiftLook::of(int id) {
    return {id, the<DICT>().giftsConfig[std::to_string(id)]};
}

Color GiftLook::colorOf(const SocialGift& gift) {
    // The colours are shifted by two against the tiers: tier 1 takes StageColor[3]. A new tier
    // needs an entry that far along.
    return StageColor[gift.tier() + 2];
}

void GiftSendLayer::initUI() {
    loadDialog("CSB/MainCity/RecordAndOrder/GiftSendLayer.csb");
    ui_.text("title", getLanText(throwsEggs() ? "GiftEggTitle" : "GiftSendTitle"));
    ui_.button("ruleNode", {"IMGUI/Common/helpIcon.png"},
               [this] { CommonRules::showDlg(throwsEggs() ? "sendEgg" : "sendGift"); });
    ui_.text("userName", target_["name"]);
    ComFunc::updatePlayerBody(&ui_.get<Sprite>("cPlayer1"), target_["leader_id"].toText(), target_["shaper"].toText());
    list_ = &ui_.grid("history", {630, 32}, "CSB/MainCity/RecordAndOrder/GiftHistoryRow.csb", received_,
                      [this](const Ui& row, const Json& gift) { fillHistory(row, gift); });
    // Stays hidden until the first reply, as canSend_ isn't known before.
    ui_.show("offers", false);
    whenOutdated(*this, [this] { ask(); });
    ask();
}

void GiftSendLayer::ask() {
    send(Req::GiftOtherGiftInfo, {{"other_uid", target_["uid"].toText()}});
}

// Handles two replies. The one to a sending only confirms it; popularity and history come with the
// one to ask, which is sent again for that reason.
void GiftSendLayer::cbRequest(Request request, const Json& reply) {
    if (request == Req::GiftGiveGift) {
        showToast(getLanText(throwsEggs() ? "GiftSendEggLayerTip1" : "RGiftTip9"));
        canSend_ = false;  // each player's gift yields something once a day
        updateUI();
        return ask();
    }
    canSend_ = reply["can_send"].toBool();
    received_ = reply["has_get"].items();
    ui_.show("offers");
    ui_.text("userHot", getLanText("FrindTip1") + reply["popular"].toText("0"));
    list_->refresh();
    updateUI();
}

void GiftSendLayer::updateUI() {
    showPurse();
    // The three ids follow each other from firstId_: gifts are 1, 2 and 3, eggs begin at firstEgg.
    for (int id = firstId_; id < firstId_ + offers; ++id) showOffer(GiftLook::of(id));
}

void GiftSendLayer::showPurse() {
    ui_.amount("coinNum", "coin", user().coin_);
    // With eggs only the coins stay in sight. The hidden counts are filled all the same.
    for (const char* part : {"tiliNum", "goldNum", "heroism", "sendsLeft"}) ui_.show(part, !throwsEggs());
    showCount(ui_, "tiliNum", staminaIcon, user().stamina_);
    ui_.amount("goldNum", "gold", user().gold_);
    showCount(ui_, "heroism", heroismIcon, user().heroism_);
    ui_.text("sendGiftNum", user().left_gift_times_);
}

void GiftSendLayer::showOffer(const SocialGift& gift) {
    // Turns the id into the place on the screen: gift 2 with firstId_ 1 goes to "offer2", and the
    // first egg to "offer1".
    const Ui card = ui_.part(formatText("offer%d", gift.id() - firstId_ + 1));
    const bool offered = gift.isOfferedTo(sender(), canSend_);
    card.picture("icon", formatText("IMGUI/MainCityRes/RecordAndOrderRes/gift%d.png", gift.id()));
    card.text("name", gift.name(), GiftLook::colorOf(gift));

    auto& effect = card.keep<ColorLabel>("effect");
    effect.cleanUp();
    // One of three lines: the popularity an egg takes, the stamina and heroism a gift yields now,
    // or a red text when it yields nothing.
    if (gift.isEgg()) {
        effect.addString(getLanText("GiftEggTakes", gift.popularityLost()), Palette::bad, 28);
    } else if (gift.yieldsTo(sender(), canSend_)) {
        effect.addString(getLanText("RGiftTip5") + std::to_string(gift.stamina()), {}, 28);
        effect.addSprite(staminaIcon, -6);
        effect.addString(std::to_string(gift.heroism()), {}, 28);
        effect.addSprite(heroismIcon, -6);
    } else {
        effect.addString(getLanText("RGiftTip6"), Color{255, 0, 0}, 26);
    }
    effect.setCenter();

    // Worked out once and copied into the button, so a tap uses the price that was shown and not
    // one changed since.
    const SocialGift::Price price = gift.priceFor(sender());
    card.show("price", offered && price.count > 0);
    card.amount("price", price.stuffId, price.count);
    // Says why no price is seen, either because the gift isn't offered or because it is free for
    // this sender; otherwise it is cleared.
    card.text("free", !offered                   ? getLanText("RGiftTip7")
                      : gift.isFreeFor(sender()) ? getLanText("RGiftTip8", SocialGift::freeFlowerVip)
                                                 : "");
    card.show("btnNode", offered);
    card.button("btnNode",
                {anniu(2), getLanText(gift.isEgg() ? "GiftSendEggLayerTip4" : "SendText"), 30, Click::sure, 0.8f},
                [this, gift, price] { give(gift, price); });
}

void GiftSendLayer::fillHistory(const Ui& row, const Json& record) {
    const SocialGift gift = GiftLook::of(int(record["gift_id"].toInt()));
    // The history mixes gifts and eggs on both screens, so the wording depends on the screen and
    // on the record.
    const char* joint = throwsEggs() ? (gift.isEgg() ? "GiftSendEggLayerTip3" : "GiftSendEggLayerTip2")
                                     : (gift.isEgg() ? "RGiftTipEx2" : "RGiftTipEx1");
    auto& line = row.keep<ColorLabel>("line");
    line.cleanUp();
    line.addString(record["name"].toText(), QualityColor::gold, 22);
    line.addString(getLanText(joint), {}, 22);
    line.addString(target_["name"].toText() + ": ", QualityColor::gold, 22);
    line.addString(gift.name(), GiftLook::colorOf(gift), 22);
    // Comes last, since it has to fit the whole line, however long the names are.
    line.fitInto(470);
    row.text("when", ComFunc::getTimeAgo(record["time"].toInt()));
}

// Checks in this order: no sending under way, VIP level high enough, then the price. Coins go
// through pay, which also handles a top-up; any other price is taken as gold and compared here. A
// price of 0 passes the gold check.
void GiftSendLayer::give(const SocialGift& gift, SocialGift::Price price) {
    // Keeps a second tap from sending the gift twice before the first reply has come.
    if (isSending(Req::GiftGiveGift)) return;
    if (user().viplv_ < gift.needVip()) return showToast(getLanText("GiftNeedsVip", gift.needVip()));
    const Json data{{"gift_id", gift.id()}, {"other_uid", target_["uid"].toText()}};
    if (price.stuffId == "coin")
        return pay(*this, {.price = price.count, .request = Req::GiftGiveGift, .data = data, .afterTopUp = [this] {
                               // Only the purse is drawn again after a top-up, not the offers.
                               showPurse();
                           }});
    if (user().gold_ < price.count) return showToast(getLanText("T_noGold"));
    send(Req::GiftGiveGift, data);
}
