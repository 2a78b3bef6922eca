/*
 * Builds the detail cards for a fashion and sends the request to wear it or take it off. An item
 * with a `belong_` counts as the leader's clothing and any other as the city's, and that decides
 * which worn item it is compared with and which type is named when it is taken off.
 */
#include "app/scenes/UI/Leader/Looks/MainHeroFashionAttributeTontrol.h"

#include "app/Data/Items/ItemData.h"
#include "app/Data/Player/User.h"

namespace {

bool isClothing(std::string_view itemId) {
    return !ItemModule(itemId).belong_.empty();
}

const std::string& wornOfItsKind(std::string_view itemId) {
    return isClothing(itemId) ? user().leader_fashion_ : user().city_fashion_;
}

}  // namespace

void MainHeroFashionAttributeDetailNode::initUI() {
    const ItemModule fashion(itemId_);
    setHeader(fashion.name_, fashion.quality_, fashion.min_user_lv_);
    if (!fashion.fashionAddTab_.empty()) addLine();
    for (const std::string& bonus : fashion.fashionAddTab_) addText(bonus, QualityColor::gold);
    addLine();
    addText(fashion.desc_, Color::white, 24);
}

void MainHeroFashionAttributeTontrol::initUI() {
    const std::string& worn = wornOfItsKind(itemId_);
    // The worn item's card is added first, and only while the player still owns that item.
    if (mode_ == Mode::wear && the<ItemData>().getAllUserItemsByItemId(worn))
        addCard<MainHeroFashionAttributeDetailNode>(worn).setWhoEq(true);

    DetailCard& card = addCard<MainHeroFashionAttributeDetailNode>(itemId_);
    card.setWhoEq(mode_ == Mode::takeOff);
    card.addLine();
    const auto takeOff = [this] {
        tab_.send(Req::BuyRemoveFashion, {{"fashion_type", isClothing(itemId_) ? "leader_fashion" : "city_fashion"}});
    };
    if (mode_ == Mode::wear)
        card.addButtons({{"btnWear", {anniu(1), getLanText("gwdWear")}, [this] { askToWear(); }}});
    else
        card.addButtons({{"btnTakeOff", {anniu(3), getLanText("gwdUnLoad")}, takeOff}});
}

void MainHeroFashionAttributeTontrol::askToWear() {
    if (tab_.isSending(Req::BuyUseItems)) return;
    // A form in use rules out clothing but not a city's look. These refusals come before the
    // question, so the player isn't asked to confirm what can't be done.
    if (!user().shaper_.empty() && isClothing(itemId_)) return showToast(getLanText("canNotEqFashion"));
    if (ItemModule(itemId_).min_user_lv_ > user().lv_) return showToast(getLanText("Text_GodWeaponPlaceFloor2"));
    if (itemId_ == wornOfItsKind(itemId_)) return showToast(getLanText("MHDFTip1"));
    open<TipNode>(*this, TipNode::okCancel(getLanText("MHDFTip2"), [this] {
        tab_.send(Req::BuyUseItems, {{"item_id", itemId_}, {"num", 1}});
    }));
}
