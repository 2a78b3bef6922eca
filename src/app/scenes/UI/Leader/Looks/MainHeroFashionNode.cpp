/*
 * Shows the worn and spare fashions, keeps the leader's figure in step with them and watches for
 * expiry. Taps open a card that sends its requests through this page, so the replies arrive in
 * `cbRequest`, which closes the card and redraws from the store. A timer looks for times that have
 * run out and asks the server to refresh the items; that reply redraws the page too.
 */
#include "app/scenes/UI/Leader/Looks/MainHeroFashionNode.h"

#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Figures/ComHeroArmature.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Data/Companions/HaremData.h"
#include "app/Data/Items/ItemData.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/HFunc.h"
#include "app/Network/ServerClock.h"
#include "rules/leader/LeaderLooks.h"

Owned<LeaderPage> makeFashionPage(MainHeroLayer& screen) {
    return make<MainHeroFashionNode>(screen);
}

void MainHeroFashionNode::initUI() {
    const auto fill = [this](const Ui& cell, const StuffInfo& fashion) {
        ComStuffHead& icon = cell.keep<ComStuffHead>("icon").updateUI(fashion).showNum().setNumScale(1.2f);
        icon.name = fashion.id_;
        icon.onClick = [this, id = fashion.id_] { openCard(id, Mode::wear); };
        cell.text("name", fashion.name_, StageColor[fashion.quality_]);
    };
    list_ = &ui_.grid("spare", {137, 140}, "CSB/MainCity/MainHero/FashionCell.csb", spare_, fill);
    // Asks for the opposite of what the mark shows. The mark itself changes only when `updateUI`
    // reads the user's record again.
    ui_.onTap("weaponSwitch", [this] { send(Req::BuyUseFashionLgw, {{"use", !ui_.get("rightRight").visible}}); });
    ui_.made<TapArea>("weaponSwitch").isSwitch = true;
    updateUI();
    after(0, [this] { checkExpiry(); });
    every(0.5, [this] { checkExpiry(); });
}

void MainHeroFashionNode::updateUI() {
    showWorn("fCity", "cTimeText1", user().city_fashion_);
    showWorn("fCloth", "cTimeText2", user().leader_fashion_);
    // Follows the clothing, so `showWorn` must have set `fCloth` first.
    ui_.show("showNode", ui_.get("fCloth").visible);
    ui_.show("rightRight", user().use_fashion_lgw_);

    const std::vector<ItemModule>& spare = the<ItemData>().getFashion();
    spare_.assign(spare.begin(), spare.end());
    list_->refresh();
    ComFunc::shwNoTip(ui_.get("spare"), ui_.get("spare").size.center(), spare_.size());
    showFigure();
}

void MainHeroFashionNode::showWorn(std::string_view holder, std::string_view timeLabel, const std::string& itemId) {
    const ItemModule* fashion = the<ItemData>().getAllUserItemsByItemId(itemId);
    ui_.show(holder, fashion);
    ui_.show(timeLabel, fashion);
    if (!fashion) return;
    const Ui place = ui_.part(holder);
    place.keep<ComStuffHead>("icon").updateUI(*fashion).onClick = [this, itemId] { openCard(itemId, Mode::takeOff); };
    place.text("name", fashion->name_, StageColor[fashion->quality_]);

    const auto until = user().fashion_record_.find(itemId);
    // An item that lasts for ever gets no countdown, even with a recorded expiry. Without either,
    // the label is emptied so that no earlier text stays.
    if (fashion->other_message_["delay_time"].toInt() >= LeaderLooks::forEver)
        ui_.text(timeLabel, getLanText("MHDFTip5"));
    else if (until != user().fashion_record_.end())
        ui_.countdown(timeLabel, until->second);
    else
        ui_.text(timeLabel, "");
}

void MainHeroFashionNode::showFigure() {
    // The figure is made anew only when its id changes, while weapon and pet are set each time on
    // the one that stands there.
    if (const std::string id = HFunc::getMyLeaderAnimIdByFashion(); !figure_ || figure_->getId() != id) {
        figure_ = &ui_.put<ComHeroArmature>("showNod", id);
        figure_->showTitleGuild({0, 180});
    }
    figure_->changeWeapon(HFunc::getMyLeaderWeaponId());
    figure_->setPet(the<HaremData>().getMyPetId().value_or(""));
}

void MainHeroFashionNode::openCard(const std::string& itemId, Mode mode) {
    popup_ = open<MainHeroFashionAttributeTontrol>(*this, *this, itemId, mode);
}

// Once for each: a server whose clock is behind may go on reporting it.
void MainHeroFashionNode::checkExpiry() {
    // Nothing is marked as asked about on this way out, so an expiry met while hidden or sending
    // is picked up by a later check.
    if (!visible || isSending(Req::MainRefreshGoods) || isSending(Req::BuyUseFashionLgw)) return;
    bool expired = false;
    // `emplace` reports true only for a new pair, so the same expiry asks once, while a renewed
    // item with a later time can ask again. The loop doesn't stop at the first find, so all that
    // have expired share one request.
    for (const auto& [itemId, until] : user().fashion_record_)
        if (until < the<ServerClock>().getTimeStamp()) expired |= askedAbout_.emplace(itemId, until).second;
    if (!expired) return;
    if (popup_) popup_->deleteMe();
    send(Req::MainRefreshGoods, {{"refresh_good", Json::array({"item"})}});
}

void MainHeroFashionNode::cbRequest(Request request, const Json&) {
    if (request == Req::BuyUseItems || request == Req::BuyRemoveFashion) {
        showToast(request == Req::BuyUseItems ? getLanText("MHDFTip3") : getLanText("MHDFTip4"));
        if (popup_) popup_->deleteMe(Changed::yes);
    }
    MusicDirector::playMusic(MusicDirector::getMainCityMuisc());
    updateUI();
}
