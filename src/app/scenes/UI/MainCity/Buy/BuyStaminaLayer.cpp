/*
 * Two dialogs, for stamina and for star stamina, run on one class here; a constant row per
 * resource supplies the item, the request and the texts. The player either uses items from the
 * bag, with the number picked in PackBatchUse, or buys, with the number picked in ShopItemInfo
 * from a record built here. Both ways end in a request whose reply marks the dialog as changed and
 * redraws the price and counts. The countdown runs apart from that, on its own timer.
 */
#include "app/scenes/UI/MainCity/Buy/BuyStaminaLayer.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Prompts/PaidAction.h"
#include "app/Common/Prompts/Shortfalls.h"
#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Items/ItemModule.h"
#include "app/Data/Rules/GameTime.h"
#include "app/Data/Rules/OwnedCount.h"
#include "app/Data/Rules/Purchases.h"
#include "app/Data/Rules/Timers.h"
#include "app/Openers/Shops.h"
#include "app/scenes/UI/MainCity/Buy/DailyPurchaseLayer.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "app/scenes/UI/MainCity/Pack/PackBatchUse.h"
#include "app/scenes/UI/MainCity/Shop/ShopItemInfo.h"

// One row per resource. The layer keeps a reference to its row, so a row must outlive every
// dialog; the constants below do, being at namespace scope. stuffId is looked up in the item's
// offer_ and must be spelled as the data spells it.
struct BuyStaminaLayer::Resource {
    const char *kind, *stuffId, *itemId, *goodsId;
    Request request;
    int64_t (*secondsToNext)();
    const char *title, *offer, *description, *timeSuffix;  // keys of texts
};

namespace {

constexpr BuyStaminaLayer::Resource stamina{
    "stamina",         "statima",        "21_item",        "2_goods",       Req::BuyBuyStamina, ComFunc::updateStamTime,
    "BuyStaminaTitle", "BuyStaminaTip6", "BuyStaminaTip7", "BuyStaminaTip8"};
constexpr BuyStaminaLayer::Resource starStamina{"sstamina",         "StarStamina",       "22_item",
                                                "3_goods",          Req::BuyBuySStamina, ComFunc::updateStamTimeStar,
                                                "BuySStaminaTitle", "BuyStaminaTip1",    "BuyStaminaTip2",
                                                "BuyStaminaTip5"};

// Cuts one field out of a table and keeps the row keys. Rows whose field is empty as text are left
// out: {"1": {"f": 4}, "2": {"f": ""}} with "f" gives {"1": 4}.
Json columnOf(const Json& table, std::string_view field) {
    std::vector<Json::Member> column;
    for (const auto& [key, row] : table.members())
        if (!row[field].toText().empty()) column.push_back({key, row[field]});
    return Json::object(column);
}

}  // namespace

void openBuyStamina(Mortal& opener) {
    open<BuyStaminaLayer>(opener);
}

void openBuySStamina(Mortal& opener) {
    open<BuySStaminaLayer>(opener);
}

CLayerBase* FromCity::buyStamina(Node& city) {
    return &open<BuyStaminaLayer>(city);
}

BuyStaminaLayer::BuyStaminaLayer() : BuyStaminaLayer(stamina) {}

BuySStaminaLayer::BuySStaminaLayer() : BuyStaminaLayer(starStamina) {}

BuyStaminaLayer::BuyStaminaLayer(const Resource& resource)
    : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}}, resource_(resource) {}

void BuyStaminaLayer::initUI() {
    loadDialog("CSB/MainCity/BuyStamina/BuyStaminaLayer.csb");
    const ItemModule item(resource_.itemId);
    ui_.put<ComStuffHead>("itemNode", item);
    ui_.text("title", getLanText(resource_.title));
    ui_.text("offerLb", getLanText(resource_.offer) + item.offer_[resource_.stuffId].toText());
    ui_.text("descLb", description());
    ui_.button("btnUse", {anniu(1), getLanText("use")}, [this] { useItems(); });
    ui_.button("btnBuy", {anniu(5), getLanText("buyText")}, [this] { askHowMany(); });
    showTime();
    // Five looks a second keep the shown time at most about 0.2 s behind.
    every(0.2, [this] { showTime(); });
    whenOutdated(*this, [this] { updateUI(); });
}

std::string BuyStaminaLayer::description() const {
    return getLanText(resource_.description, ItemModule(resource_.itemId).name_);
}

void BuyStaminaLayer::updateUI() {
    // The quote is fetched at each redraw and not stored, so the price and the number left follow
    // the data after a purchase.
    const Quote quote = ComFunc::getNeedCoinByVip(resource_.kind);
    ui_.amount("costNode", "coin", quote.price);
    showCountLine(ui_, "leftNode", getLanText("BuyStaminaTip3"), quote.left());
    showCountLine(ui_, "haveNode", getLanText("BuyStaminaTip4"), ComFunc::getNumById(resource_.itemId));
}

// A negative time means there is nothing to count down to: the time label is emptied and the
// description moves to 15. Zero still counts as a running time.
void BuyStaminaLayer::showTime() {
    const int64_t seconds = resource_.secondsToNext();
    const bool isFull = seconds < 0;
    ui_.text("timeLb", isFull ? "" : ComFunc::getMinSec(seconds).text() + getLanText(resource_.timeSuffix));
    ui_.get("descLb").pos.y = isFull ? 15 : 0;
}

void BuyStaminaLayer::useItems() {
    if (isSending(Req::BuyUseItems)) return;
    if (ComFunc::getNumById(resource_.itemId) <= 0) return showToast(getLanText("notEnoughItem"));
    // The callback reads quantity_, which is assigned when open returns, so it may run only after
    // that, once the player has confirmed a number.
    quantity_ = &open<PackBatchUse>(*this, resource_.itemId, [this](int count) {
        send(Req::BuyUseItems, {{"item_id", resource_.itemId}, {"num", count}});
        quantity_->deleteMe();
    });
}

// Dresses the daily purchase up as shop goods, so that ShopItemInfo can offer it like any other
// article. One purchase yields one item. The limits and prices go along as whole columns of the
// config tables, beside the number already bought.
ShopModule BuyStaminaLayer::purchaseRecord() const {
    const PurchaseKind kind = PurchaseKind::of(resource_.kind);
    const Quote quote = ComFunc::getNeedCoinByVip(resource_.kind);
    return ShopModule().update({{"goods_id", resource_.goodsId},
                                {"name", ItemModule(resource_.itemId).name_},
                                {"desc", description()},
                                {"offer", {{resource_.itemId, 1}}},
                                {"price", {{"coin", quote.price}}},
                                {"bought_times", quote.bought},
                                {"buy_times", columnOf(the<DICT>().serverVipCfg, kind.limitField)},
                                {"buy_times_price", columnOf(the<DICT>().serverBuyTimesCfg, kind.priceField)},
                                {"buy_type", "once_per_day"},
                                {"quality", 5},
                                {"recommend", 1}});
}

void BuyStaminaLayer::askHowMany() {
    if (isSending(resource_.request)) return;
    const auto redraw = [this] { updateUI(); };
    // With nothing left today the quantity dialog would have nothing to offer, so the player is
    // told of the daily limit instead.
    if (ComFunc::getNeedCoinByVip(resource_.kind).left() == 0) {
        ComFunc::jumpToCharge(*this, Lack::dailyLimit(PurchaseKind::of(resource_.kind).limitField), redraw);
        return;
    }
    // The dialog hands back the count together with the price it showed, and buyStamina passes on
    // that very price without working out a new one.
    open<ShopItemInfo>(*this, ShopItemInfo::Form::quantity, purchaseRecord(), [this](int64_t count, Shown price) {
        buyStamina(count, price);
    }).afterTopUp = redraw;
}

void BuyStaminaLayer::buyStamina(int64_t count, Shown price) {
    pay(*this, {.kind = resource_.kind,
                .price = price.coins,
                .request = resource_.request,
                .data = {{"num", count}},
                .afterTopUp = [this] { updateUI(); }});
}

// Using items and buying are answered alike, so the request is not looked at.
void BuyStaminaLayer::cbRequest(Request, const Json&) {
    markChanged();
    updateUI();
}
