/*
 * Shows the shops as pages to swipe through, with the currency of the one in view on top, and does
 * the buying and restocking for them. A purchase goes from askToBuy through the ShopItemInfo
 * dialog to buy, which checks again and sends; a restock goes from askToRefresh through pay.
 * Replies come to cbRequest, which redraws the currencies and the built pages. inView_ holds the
 * shop in view and decides which currency is shown, so it must be set before updateUI.
 */
#include "app/scenes/UI/MainCity/Shop/ShopLayer.h"

#include "app/Common/Buttons/LateTaps.h"
#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Prompts/PaidAction.h"
#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Screens/JumpFunc.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Rules/Awards.h"
#include "app/Data/Rules/GameTime.h"
#include "app/Data/Rules/OwnedCount.h"
#include "app/Data/Rules/ResIcons.h"
#include "app/Openers/Heroes.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "app/scenes/UI/MainCity/Shop/GoodsDisplay.h"
#include "app/scenes/UI/MainCity/Shop/ShopItemInfo.h"
#include "app/scenes/UI/MainCity/Shop/ShopRefreshConfirm.h"
#include "app/scenes/UI/MainCity/Shop/ShopShopNode.h"

namespace {

// Shops that aren't listed here, such as normal_shop, are shown with gold by currency().
constexpr std::pair<std::string_view, std::string_view> shopTokens[]{
    {"general_shop", "generalToken"}, {"guild_shop", "guildToken"}, {"pvp_shop", "pvpToken"},
    {"war_shop", "featsToken"},       {"chaos_shop", "chaosToken"},
};

const ShopData& shops() {
    return the<ShopData>();
}

// Says so when it isn't.
bool isRoomFor(const ShopModule& goods) {
    // Only these two kinds go into bags that can be full; other goods always pass.
    switch (goods.stuffInfo_.kind_) {
    case StuffKind::leaderEquipment: return !ComFunc::checkGodWeaponFull(GearBag::leaderEquipment);
    case StuffKind::godWeapon: return !ComFunc::checkGodWeaponFull(GearBag::godWeapons);
    default: return true;
    }
}

}  // namespace

CLayerBase* FromCity::shop(Node& city, const std::string& shopType) {
    return &open<ShopLayer>(city, shopType);
}

bool CityTips::shop(std::string_view shopType) {
    return shops().checkShopRedTip(shopType);
}

void ShopLayer::initUI() {
    const int count = int(shops().getShopData().size());
    // Leaves before any page is built, since there would be no shop to open at.
    if (count == 0) {
        showToast(getLanText("ShopClosed"));
        return deleteMe();
    }
    loadCsbFile("CSB/MainCity/Shop/ShopLayer.csb");
    ComFunc::shrinkInFlatWindow(ui_.root());
    addCloseButton(ui_.get("closeBtnNode"));
    pages_ = &ui_.get("pages").add<ComPageView>(
        ComPageView::Params{.maxCnt = count,
                            .curIndex = shops().getShopIdxByType(openedAt_) - 1,
                            .bLoop = count > 1,
                            .verticalTouch = true,
                            .fncb = [this](const ComPageView::Page& page) { fillPage(page); }});
    for (const bool isLeft : {true, false}) {
        const char* arrow = isLeft ? "arrowLeft" : "arrowRight";
        ui_.button(arrow, {"IMGUI/Common/arrow1.png"}, [this, isLeft] { pages_->setPosRightOrLeft(isLeft); });
        ui_.show(arrow, count > 1);
    }
    // The reply comes to cbRequest, which redraws everything but doesn't count this request as a
    // change.
    whenOutdated(*this, [this] { send(Req::ShopShopInfo); });
    if (openedAt_ == "normal_shop") ui_.onTap("currency", [this] { showWaysToCurrency(); });
}

// curIndex is the page in view and index the one being filled, which may be a neighbour. The visit
// and inView_ therefore follow curIndex, while the new node's shop follows index.
void ShopLayer::fillPage(const ComPageView::Page& page) {
    inView_ = shops().getShopTypeByIdx(page.curIndex + 1);
    shops().noteVisit(inView_);
    // The container is used again for other shops, so the old page has to go first. Pointers to it
    // are invalid from here on.
    page.node.removeChildren();
    page.node.add<ShopShopNode>(*this, shops().getShopTypeByIdx(page.index + 1)).pos = designSize.center();
    if (page.isChanged) updateUI();
}

std::string ShopLayer::currency() const {
    for (const auto& [type, token] : shopTokens)
        if (type == inView_) return std::string(token);
    return "gold";
}

void ShopLayer::updateUI() {
    ui_.picture("currencyIcon", ComFunc::getResSmallIcon(currency()));
    ui_.text("currencyNum", ComFunc::getNumById(currency()));
    ui_.picture("coinIcon", ComFunc::getResSmallIcon("coin"));
    ui_.text("coinNum", ComFunc::getNumById("coin"));
}

Callback<> ShopLayer::redraw() {
    return [this] { redrawAll(); };
}

// The same closing step serves both the jump from the prompt and the clearing of the city's
// screens, so this layer doesn't stay behind on either way out.
void ShopLayer::showWaysToCurrency() {
    const auto leave = [this] { deleteMe(); };
    ComFunc::setClearCityFunc({*this, leave});
    openGetWay(*this, ComFunc::getAwardInfo({currency(), ComFunc::getNumById(currency())}), {.onJump = leave});
}

void ShopLayer::askToBuy(const std::string& shopType, ShopList list, const std::string& goodsId) {
    const ShopModule* goods = shops().getShopDataByType(shopType).find(list, goodsId);
    // Goods that have left the page and a trade still under way both end here without a word, so
    // no second purchase is begun before the first is answered.
    if (!goods || isTrading()) return;
    const auto form = list == ShopList::items ? ShopItemInfo::Form::quantity : ShopItemInfo::Form::single;
    // The shop type and the id are copied, not the pointer, because the shop's data may be
    // replaced while the dialog is open. buy looks the goods up again.
    open<ShopItemInfo>(*this, form, *goods, [=, this](int64_t count, Shown price) {
        buy(shopType, list, goodsId, count, price);
    }).afterTopUp = redraw();
}

void ShopLayer::buy(const std::string& shopType, ShopList list, const std::string& goodsId, int64_t count,
                    Shown price) {
    const ShopPage& page = shops().getShopDataByType(shopType);
    const ShopModule* goods = page.find(list, goodsId);
    if (!goods || !mayBuy(page, *goods)) return;
    send(Req::ShopBuy, {{"shop_type", shopType}, {"buy_type", wordOf(list)}, {"buy_id", goodsId}, {"buy_num", count}},
         price);
}

// The tests run in order and the first that fails gives the only message: guild lock, guild stock,
// daily limit, room in the bag, then the two currencies. A full bag is thus told before a lack of
// money. Both currency tests use the price of one purchase, since the count was fitted to the
// money in the dialog.
bool ShopLayer::mayBuy(const ShopPage& page, const ShopModule& goods) {
    if (page.locks(goods))
        showToast(getLanText("ShopResTip4"));
    else if (goods.cellType_ == ShopCell::guildGoods && goods.left_times_ <= 0)
        showToast(getLanText("ShopResTip5"));
    else if (goods.buy_type_ == "once_per_day" && GoodsDisplay::purchasesLeft(goods) == 0)
        GoodsDisplay::tellLimit(*this, goods, redraw());
    else if (!isRoomFor(goods))
        return false;
    else if (ComFunc::getNumById(goods.priceType_) < goods.priceNum_)
        GoodsDisplay::tellShortage(*this, goods.priceType_, redraw());
    else if (ComFunc::getNumById(goods.priceType2_) < goods.priceNum2_)
        GoodsDisplay::tellShortage(*this, goods.priceType2_, redraw());
    else
        return true;
    return false;
}

// A price of 0 means that a token pays. No question is then set, nor when the player has ticked it
// away for today, and the action goes to pay without one. At a price of 50 without the tick,
// ShopRefreshConfirm opens first.
void ShopLayer::askToRefresh(const std::string& shopType, int64_t price) {
    if (isTrading()) return;
    PaidAction refresh{.kind = shopType,
                       .price = price,
                       .asksOnlyWhoCanPay = true,
                       .request = Req::ShopRefreshGood,
                       .data = {{"shop_type", shopType}},
                       .afterTopUp = redraw()};
    if (price > 0 && !ComFunc::getNoShowToday(ShopRefreshConfirm::todayFlag))
        refresh.ask = [this](int64_t asked, Callback<> yes) { open<ShopRefreshConfirm>(*this, asked, yes); };
    pay(*this, std::move(refresh));
}

void ShopLayer::cbRequest(Request request, const Json&) {
    shops().noteVisit(inView_);  // midnight may have brought other goods
    // A purchase or a restock is a change that the opener must hear of; fresh shop data alone is
    // not.
    if (request != Req::ShopShopInfo) markChanged();
    redrawAll();
    // The handler isn't told which page asked for the restock, so the button is covered on every
    // page that is built.
    if (request == Req::ShopRefreshGood)
        for (const ShopShopNode* page : pages()) ignoreLateTaps(page->ui(), {"btnRefresh"});
}

void ShopLayer::redrawAll() {
    updateUI();
    for (ShopShopNode* page : pages()) page->updateUI();
}

// Gathered anew at each call, because fillPage removes nodes as the player swipes and a stored
// list would point at dead ones. Children of another type are skipped.
std::vector<ShopShopNode*> ShopLayer::pages() const {
    std::vector<ShopShopNode*> found;
    for (Node* container : {&pages_->leftNode(), &pages_->centerNode(), &pages_->rightNode()})
        for (const auto& child : container->drawOrder())
            if (auto* page = dynamic_cast<ShopShopNode*>(child.get())) found.push_back(page);
    return found;
}
