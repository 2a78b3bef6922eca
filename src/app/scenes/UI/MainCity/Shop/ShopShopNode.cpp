/*
 * Draws one shop as a row of tabs over a grid of goods, a page of fashions and a refresh button. A
 * tap on a tab goes to showTab, which stores the tab and calls updateUI; that refills goodsIds_
 * from the shop's page and redraws the grid from it. Buying and refreshing are handed to the
 * screen, so nothing here talks to the server.
 */
#include "app/scenes/UI/MainCity/Shop/ShopShopNode.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/GameTime.h"
#include "app/Data/Rules/OwnedCount.h"
#include "app/Data/Rules/Purchases.h"
#include "app/scenes/UI/MainCity/Shop/ShopCellNode.h"
#include "app/scenes/UI/MainCity/Shop/ShopFashionNode.h"
#include "app/scenes/UI/MainCity/Shop/ShopLayer.h"

const ShopPage& ShopShopNode::page() const {
    return the<ShopData>().getShopDataByType(shopType_);
}

void ShopShopNode::initUI() {
    ui_.text("title", getLanText("ShopTitle_" + shopType_));
    ui_.button("btnRefresh", {anniu(5), getLanText("ShopRefresh"), 28, Click::sure, 0.8f},
               [this] { screen_.askToRefresh(shopType_, refreshPrice_); });
    list_ = &ui_.grid<ShopCellNode>(
        "list", ShopCellNode::shape, goodsIds_, [this](ShopCellNode& cell, const std::string& id) {
            cell.updateUI(page(), tab_, id, [this, id] { screen_.askToBuy(shopType_, tab_, id); });
        });
    // The tabs come after the grid because showTab works on list_.
    addTabs();
}

void ShopShopNode::addTabs() {
    const bool isNormal = shopType_ == "normal_shop";
    // The order must match ShopList, as a tab is known only by its place: the second has i = 1,
    // tag 2, x = 128 and opens ShopList(1).
    const std::pair<std::string, bool> tabs[]{
        {getLanText("ShopTabGoods"), true},
        {getLanText("ShopTabItems"), isNormal || shopType_ == "guild_shop"},
        {getLanText("ShopTabFashions"), isNormal && the<UserData>().checkShowShopFashion()}};
    BtnListNode::Items items;
    for (int i = 0; const auto& [text, isThere] : tabs) {
        items.push_back({.spOn = "IMGUI/Shop/tabOn.png",
                         .spOff = "IMGUI/Shop/tabOff.png",
                         .itag = i + 1,
                         .pt = {float(i) * 128, 0},
                         .text = text,
                         .visible = isThere,
                         .fucb = [this](int tag) { showTab(ShopList(tag - 1)); }});
        ++i;
    }
    ui_.put<BtnListNode>("tabs", std::move(items)).setState(1);
}

void ShopShopNode::showTab(ShopList tab) {
    tab_ = tab;
    ui_.get("fashions").removeChildren();
    updateUI();
    // updateUI alone keeps the list's place, so a change of tab needs a reload too.
    list_->reload();
    if (tab == ShopList::fashions) fashions_ = ui_.put<ShopFashionNode>("fashions", screen_);
}

void ShopShopNode::updateUI() {
    goodsIds_.clear();
    // On the fashions tab the ids stay empty and the grid is hidden; the fashion page draws
    // itself.
    if (tab_ != ShopList::fashions)
        for (const ShopModule& goods : page().list(tab_)) goodsIds_.push_back(goods.goods_id_);
    list_->refresh();
    ui_.show("list", tab_ != ShopList::fashions);
    if (fashions_) fashions_->updateUI();

    ui_.show("restock", tab_ == ShopList::goods);
    const int hour = ComFunc::getDateWithZone(ComFunc::stringToDate(page().next_refresh_time)).hour;
    ui_.text("nextRestock", getLanText("ShopResTip3", hour));
    updateRefreshBtn();
}

void ShopShopNode::updateRefreshBtn() {
    const int64_t tokens = ComFunc::getNumById(ShopLayer::refreshToken);
    // One token makes the refresh free: with 3 tokens the price is 0 and the label shows 3.
    // Without any, the label shows the very coin price that the button passes to askToRefresh.
    refreshPrice_ = tokens > 0 ? 0 : ComFunc::getNeedCoinByVip(shopType_).price;
    if (tokens > 0)
        ui_.amount("refreshCost", ShopLayer::refreshToken, tokens);
    else
        ui_.amount("refreshCost", "coin", refreshPrice_);
}
