/*
 * Builds the top-up screen and switches it between the product list and the VIP pages. Entering
 * asks for the charge info: the first answer reveals the body, chooses the view and, on the app
 * store road, starts listening to the store, while later ones just redraw. Replies and refusals
 * are handed from here to the order methods. What onEnter holds or turns off has to be given back
 * in onExit.
 */
#include "app/scenes/UI/MainCity/Charge/ChargeLayer.h"

#include "app/Common/Icons/ComVipNode.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/TopUp/PaymentRoad.h"
#include "app/Data/TopUp/ReplacementOrder.h"
#include "app/Host/Channels.h"
#include "app/MyApp.h"
#include "app/Network/TeamHttpComm.h"
#include "app/Openers/Shops.h"
#include "app/Session.h"
#include "app/scenes/UI/MainCity/Charge/ChargeCellNode.h"
#include "app/scenes/UI/MainCity/Charge/VipPages.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"

namespace {
// These are widget names as well as channel names, and initChannelBar pairs them by position with
// the texts of ChargeLayerTip7, so the order must match that table.
constexpr std::string_view channelsToChoose[]{"paypal", "mycard", "alipay"};
}

void openTopUp(Mortal& opener, Callback<> onClose, std::optional<int> vipPage) {
    // The opener hears of the closing whether or not anything changed.
    open<ChargeLayer>(opener, vipPage).onClose = [onClose](Changed) { onClose(); };
}

CLayerBase* FromCity::topUp(Node& city, std::optional<int> vipPage) {
    return &open<ChargeLayer>(city, vipPage);
}

void ChargeLayer::initUI() {
    loadDialog("CSB/MainCity/Charge/ChargeLayer.csb", Outside::never);
    channel_ = PaymentRoad::current().channel;
    if (PaymentRoad::current().choosesChannel) initChannelBar();
    list_ = &ui_.grid<ChargeCellNode>(
        "productList", {508, 136}, products_, [this](ChargeCellNode& cell, const ChargeData::Product& product) {
            cell.name = product.id;
            // Captures the id by value: products_ is replaced on each redraw, so a reference to
            // the product would not last.
            cell.updateUI(product, channel_, [this, id = product.id] { productTapped(id); });
        });
    ui_.button("btnMorePayment", {anniu(2), getLanText("ChargeLayerMore"), 28, Click::sure, 0.85f},
               [this] { send(Req::MainSetChargeTag); });
    ui_.show("btnToggle", !the<Session>().GoToApple);
}

void ChargeLayer::initChannelBar() {
    ui_.show("channelBar");
    ui_.get("productList").size.height = 290;
    const Json names = Language::getLanTable("ChargeLayerTip7");
    size_t place = 0;
    for (const std::string_view channel : channelsToChoose) {
        ui_.text(std::string(channel) + "/name", names[place++]);
        ui_.onTap(channel, [this, channel] {
            // exchange returns the channel chosen before, so a tap on the current one redraws
            // nothing.
            if (std::exchange(channel_, channel) != channel) redraw();
        });
    }
}

void ChargeLayer::onEnter() {
    CLayerBase::onEnter();
    the<ReplacementOrder>().setOpenSaveProduct(false);
    the<MyApp>().setTimeoutRelogon(false);
    newsOff_ = the<TeamHttpComm>().broadcastDisable.hold();
    send(Req::MainGetChargeInfo);
}

void ChargeLayer::onExit() {
    CLayerBase::onExit();
    the<ReplacementOrder>().setOpenSaveProduct(true);
    // Not a plain mirror of onEnter: the timeout comes back on only where the channel arms it.
    if (Channel::current().armsRelogon) the<MyApp>().setTimeoutRelogon(true);
    // Dropping the tokens ends the holds, also when the screen closes while the store is still
    // asking.
    newsOff_ = sceneBlock_ = nullptr;
    confirmTimer_.stop();
}

void ChargeLayer::cbRequest(Request request, const Json& reply) {
    switch (request) {
    case Req::MainGetChargeInfo: return hasInfo_ ? redraw() : firstInfoArrived();
    // The product id is taken from the request that was sent, not from the reply.
    case Req::MainCreate_Order: return orderCreated(sent()["item_id"].toText());
    case Req::MainSetChargeTag: return openMorePayment();
    case Req::KREQ_ChargeApple: return receiptAnswered(reply);
    // What remains are the two kinds of check that startConfirming sends.
    default: return checkAnswered(reply);
    }
}

void ChargeLayer::cbRefused(Request request) {
    // Without the first info the body was never shown, so the screen closes. A later refusal
    // leaves the products already drawn.
    if (request == Req::MainGetChargeInfo && !hasInfo_) deleteMe();
    // On the app store road no timer frees the list, so a refused order has to do it here.
    if (request == Req::MainCreate_Order) listLock_ = nullptr;
    // An empty reply has no success status and so takes the failure path of receiptAnswered.
    if (request == Req::KREQ_ChargeApple) receiptAnswered({});
}

void ChargeLayer::firstInfoArrived() {
    hasInfo_ = true;
    ui_.show("body");
    redraw();
    showView(vipPage_.has_value());
    if (PaymentRoad::current().kind != PaymentRoad::Kind::appStore) return;
    GameStore::getInstance().events.listen(
        *this, [this](GameStore::Event event, const Json& transaction) { storeAnswered(event, transaction); });
}

void ChargeLayer::redraw() {
    // Replaces the products, which ends the life of pointers got from productOf. The list must be
    // refreshed right after, as it draws from this vector.
    products_ = the<ChargeData>().getChargeItemInfo(channel_);
    list_->refresh();
    for (const std::string_view channel : channelsToChoose)
        ui_.show(std::string(channel) + "/tick", channel == channel_);
    showVipBar();
    // The pages exist only once the privileges have been opened.
    if (pages_) pages_->showPack();
}

void ChargeLayer::showVipBar() {
    const ChargeData::Info& info = the<ChargeData>().getChargeInfo();
    const int level = the<UserData>().getUserInfo().viplv_;
    // A next level of -1 marks the top, where there is no progress to show.
    ui_.show("topLevel", info.next_viplv == -1);
    ui_.show("progress", info.next_viplv != -1);
    ui_.keep<ComVipNode>("ownVip").setString(level);
    ui_.bar("vipBar", info.this_viplv_now_coin, info.next_viplv_need_coin);
    ui_.text("vipFigure", formatText("%d/%d", info.this_viplv_now_coin, info.next_viplv_need_coin));
    auto& line = ui_.put<ColorLabel>("toNextVip");
    // With 300 of 1000 the figure reads 300/1000 and this line names the 700 still wanted.
    line.addString(getLanText("ChargeLayerTip6", info.next_viplv_need_coin - info.this_viplv_now_coin), {}, 22);
    line.addVipNode(make<ComVipNode>(level + 1, Align::left));
    line.setCenter();
}

void ChargeLayer::showView(bool privileges) {
    // Made on first use, at the level the opener gave or else the player's own. Later toggles find
    // the same pages, still at the level last looked at.
    if (privileges && !pages_)
        pages_ = &ui_.put<VipPages>("privileges", vipPage_.value_or(the<UserData>().getUserInfo().viplv_));
    ui_.show("privileges", privileges);
    ui_.show("products", !privileges);
    ui_.show("btnMorePayment", !privileges && the<UserData>().getShowMorePayment() == 1);
    ui_.text("title", getLanText(privileges ? "ChargeLayerPrivileges" : "ChargeLayerTitle"));
    // Bound again at each switch, since its look, its text and the view it leads to depend on the
    // view now shown.
    ui_.button("btnToggle",
               {anniu(privileges ? 5 : 1), getLanText(privileges ? "ComFuncRecharge" : "ChargeLayerPrivileges"), 28,
                Click::sure, 0.85f},
               [this, privileges] { showView(!privileges); });
}
