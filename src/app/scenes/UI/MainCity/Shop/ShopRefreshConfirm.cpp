/*
 * Shows the price of a restock and calls onConfirm_ when the player agrees and the diamond check
 * lets him through. The tick is stored as soon as it is tapped, so it holds even if he then
 * cancels.
 */
#include "app/scenes/UI/MainCity/Shop/ShopRefreshConfirm.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Rules/GameTime.h"
#include "app/Data/Rules/ResIcons.h"

void ShopRefreshConfirm::initUI() {
    loadDialog("CSB/MainCity/Shop/ShopRefreshConfirm.csb");
    auto& question = ui_.put<ColorLabel>("question");
    question.addString(getLanText("ShopResTip1"), QualityColor::white, 24);
    question.addSprite(ComFunc::getResSmallIcon("coin"));
    question.addString(getLanText("ShopResTip2", price_), QualityColor::white, 24);
    question.setCenter();

    ui_.onTap("tickBox", [this] {
        ComFunc::setNoShowToday(todayFlag, !ComFunc::getNoShowToday(todayFlag));
        updateUI();
    });
    ui_.made<TapArea>("tickBox").isSwitch = true;
    ui_.button("btnCancel", {anniu(3), getLanText("T_cancel"), 30, Click::recall}, [this] { dismiss(); });
    ui_.button("btnSure", {anniu(2), getLanText("T_sure")}, [this] {
        // If this check fails the dialog stays open and nothing is confirmed, so the player can
        // still cancel.
        if (!QuickAlert::showDlgCoin(price_)) return;
        onConfirm_();
        deleteMe();
    });
}

void ShopRefreshConfirm::updateUI() {
    ui_.show("tick", ComFunc::getNoShowToday(todayFlag));
}
