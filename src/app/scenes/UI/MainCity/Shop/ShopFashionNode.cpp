/*
 * Runs the fashion tab: a list of fashions, a preview of the chosen one and the button that buys
 * or gives it. Choosing a tab or a cell goes through select, which refills the list by updateUI
 * and then redraws the details. Only ids are kept between calls, and the goods are looked up anew
 * each time. Buying is handed to the ShopLayer, while a gift first asks the server for the players
 * and then opens SendFashionNode.
 */
#include "app/scenes/UI/MainCity/Shop/ShopFashionNode.h"

#include "app/Common/Figures/ComHeroArmature.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Prompts/Shortfalls.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Companions/HaremData.h"
#include "app/Data/Items/ItemData.h"
#include "app/Data/Player/User.h"
#include "app/scenes/UI/MainCity/Shop/SendFashionNode.h"
#include "app/scenes/UI/MainCity/Shop/ShopCellNode.h"
#include "app/scenes/UI/MainCity/Shop/ShopLayer.h"
#include "rules/leader/LeaderLooks.h"

namespace {

constexpr char fashionShop[] = "normal_shop";

const ShopPage& page() {
    return the<ShopData>().getShopDataByType(fashionShop);
}

// Owning a fashion is not enough: one whose delay_time is below forEver runs out, so it may be
// bought again.
bool isOwnedForEver(const std::string& itemId) {
    return the<ItemData>().returnItemNumById(itemId) > 0 &&
           ItemModule(itemId).other_message_["delay_time"].toInt() >= LeaderLooks::forEver;
}

}  // namespace

void ShopFashionNode::initUI() {
    // The list has to exist before the tabs are made, since their callback reaches it through
    // showTab.
    list_ = &ui_.grid<ShopCellNode>("fashionList", ShopCellNode::shape, goodsIds_,
                                    [this](ShopCellNode& cell, const std::string& id) {
                                        cell.updateUI(page(), ShopList::fashions, id, [this, id] { select(id); });
                                        cell.setSelected(id == selected_);
                                    });
    const auto show = [this](int tab) { showTab(Tab(tab)); };
    ui_.put<BtnListNode>(
           "subTabs",
           BtnListNode::Items{{.itag = leader, .text = getLanText("ShopFashionLeader"), .fucb = show},
                              {.itag = city, .pt = {180, 0}, .text = getLanText("ShopFashionCity"), .fucb = show},
                              {.itag = gift, .pt = {360, 0}, .text = getLanText("ShopFashionGift"), .fucb = show}})
        .setState(leader);
}

// tab_ is set first, because select refills the list and words the button by it. The old choice is
// dropped, as the new tab may not hold it.
void ShopFashionNode::showTab(Tab tab) {
    tab_ = tab;
    select({});
    list_->reload();
}

void ShopFashionNode::updateUI() {
    const ShopData& shops = the<ShopData>();
    const std::string shownLeader = ComFunc::getShowLeader(user().leader_id_, user().shaper_);
    goodsIds_.clear();
    for (const ShopModule& fashion : tab_ == leader ? shops.getFashionLeader(shownLeader)
                                     : tab_ == city ? shops.getFashionCity()
                                                    : shops.getAllFashion())
        goodsIds_.push_back(fashion.goods_id_);
    list_->refresh();
    ui_.show("youHope", tab_ == leader && goodsIds_.empty());
}

// Null when the page has no fashion of the chosen id, so callers must test it. The pointer isn't
// stored, because the page's data can be replaced.
const ShopModule* ShopFashionNode::selection() const {
    return page().find(ShopList::fashions, selected_);
}

void ShopFashionNode::select(const std::string& goodsId) {
    selected_ = goodsId;
    // Redraws the cells after selected_ has changed, so that the mark moves from the old cell to
    // the new one.
    updateUI();
    const ShopModule* goods = selection();
    ui_.show("chosen", goods != nullptr);
    ui_.show("chooseTip", !goods);
    // With nothing chosen, the preview goes back to the player's own leader.
    if (!goods) return showHero(ComFunc::getLeaderArmId(user().leader_id_, "", user().shaper_));

    const ItemModule fashion(goods->offerId_);
    std::string bonuses;
    for (const std::string& line : fashion.fashionAddTab_) bonuses += (bonuses.empty() ? "" : "\n") + line;
    ui_.put<ComStuffHead>("fashionIcon", goods->stuffInfo_).addLongCall();
    ui_.text("fashionName", goods->name_, StageColor[goods->quality_]);
    ui_.text("bonuses", bonuses);
    ui_.button("btnFashion", {anniu(5), tab_ == gift ? getLanText("SendText") : getLanText("buyText")},
               [this] { buyOrGive(); });
    // A fashion that belongs to no leader has no figure here, so the preview keeps the one it had.
    if (!fashion.belong_.empty()) showHero(fashion.type_);
}

void ShopFashionNode::showHero(const std::string& armature) {
    auto& hero = ui_.put<ComHeroArmature>("hero", armature);
    hero.changeWeapon(armature + "FB");
    // The pet is the player's own, so a figure on the gift tab goes without it and without the
    // guild title.
    if (tab_ == gift) return;
    hero.showTitleGuild({0, 190});
    hero.setPet(the<HaremData>().getMyPetId().value_or(""));
}

// The order of the tests matters. Owning the fashion for ever stops a purchase but not a gift, and
// the diamonds are checked before either path goes on. A price of 500 passes with exactly 500
// diamonds.
void ShopFashionNode::buyOrGive() {
    const ShopModule* goods = selection();
    if (!goods || isSending(Req::GuildGuildAndFriends)) return;
    if (tab_ != gift && isOwnedForEver(goods->offerId_)) {
        showToast(getLanText("ShopResTip6"));
    } else if (goods->priceNum_ > user().coin_) {
        ComFunc::jumpToCharge(*this, Lack::diamonds, [this] { screen_.updateUI(); });
    } else if (tab_ == gift) {
        // Remembers which fashion the request was for, as the player may choose another before the
        // reply comes.
        gift_ = selected_;
        send(Req::GuildGuildAndFriends);
    } else {
        screen_.askToBuy(fashionShop, ShopList::fashions, selected_);
    }
}

void ShopFashionNode::cbRequest(Request, const Json& reply) {
    // The callback holds the screen and not this node, so it doesn't depend on the node still
    // being there when a gift is sent.
    if (const ShopModule* goods = page().find(ShopList::fashions, gift_))
        open<SendFashionNode>(screen_, *goods, reply, [&screen = screen_] { screen.updateUI(); });
}
