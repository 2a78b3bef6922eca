/*
 * Fills the card of a gem and sends what the player chooses on it. A tap on a hole leads to one
 * card, with buttons to take the gem out or upgrade it. A gem from the list gets its own card with
 * buttons to embed or combine, preceded by that of the gem of its type which the bearer already
 * holds. All requests pass through sendOnce, and the reply closes the popup and reports a change
 * to its opener.
 */
#include "app/scenes/UI/Leader/Gems/GemDetailLayer.h"

#include "app/Data/Dict/DICT.h"
#include "app/Data/Items/ItemData.h"
#include "app/Data/Player/UserData.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/Leader/Gems/GemComLayer.h"
#include "app/scenes/UI/Leader/Gems/GemLayer.h"

std::string describeHeroBonus(const GemHeroAdd& bonus) {
    // ctype counts from 1, so type 1 reads entry 0. num is a fraction: 0.012 is shown as 1.2.
    const ItemData& items = the<ItemData>();
    return getLanText("GemDetailTip1", items.gemCtypeArr[size_t(bonus.ctype - 1)].toText(),
                      items.gemAddType[bonus.attr].toText(), Json(bonus.num * 100).toText());
}

void GemDetailNode::initUI() {
    const ItemModule* gem = the<ItemData>().getAllUserItemsByItemId(gemId_);
    if (!gem) return;
    setHeader(gem->name_, gem->quality_, gem->min_user_lv_);
    addLine();
    for (const auto& [key, value] : gem->offer_.members()) addText(DICT::getTypeText(key) + ":+" + value.toText());
    if (gem->gem_card_offer_) addText(describeHeroBonus(*gem->gem_card_offer_), Palette::goldLight);
}

void GemDetailLayer::initUI() {
    const ItemModule* gem = the<ItemData>().getAllUserItemsByItemId(gemId_);
    if (!gem) return deleteMe();
    // Hole numbers start at 1, which leaves 0 to mean a gem from the list.
    if (hole_ > 0) return addSetCard(hole_);
    if (const std::optional<int> rival = bearer_.holeHolding(gem->type_)) addSetCard(*rival);
    addOwnedCard(*gem);
}

void GemDetailLayer::addSetCard(int hole) {
    const ItemModule* gem = bearer_.gemIn(hole);
    if (!gem) return deleteMe();
    // Makes the click handler for a request on this hole. Request and hole are copied, since the
    // click comes after this method has returned.
    const auto change = [this, hole](Request request) {
        return [=, this] { sendOnce(request, {{"change_id", bearer_.id()}, {"change_hole", hole}}); };
    };
    std::vector<DetailCard::Button> buttons{
        {"btnTakeOut", {anniu(3), getLanText("gwdUnLoad")}, change(Req::GemGemOut)}};
    if (the<ItemData>().hasBetterGem(*gem))
        buttons.push_back({.name = "btnUpgrade",
                           .look = {anniu(5), getLanText("Text_HTDetaillistcellNode3")},
                           .onClick = change(Req::GemGemBestSuit),
                           .shines = true});
    auto& card = addCard<GemDetailNode>(gem->item_id_);
    card.setWhoEq(true);
    card.addButtons(std::move(buttons));
}

void GemDetailLayer::addOwnedCard(const ItemModule& gem) {
    std::vector<DetailCard::Button> buttons{{"btnEmbed", {anniu(1), getLanText("GemDetailTip2")}, [this] { embed(); }}};
    if (gem.gem_lv_ < the<ItemData>().getGemMaxLv().configured)
        buttons.push_back(
            {"btnCombine", {anniu(2), getLanText("Text_HeroTemplePathNode1")}, [this] { goOn<GemComLayer>(gemId_); }});
    // The embed button must stay first in the list: front() takes it here as the guide's target.
    StandardButton* btnEmbed = addCard<GemDetailNode>(gemId_).addButtons(std::move(buttons)).front();

    if (the<UserData>().getUserInfo().has_put_gem_) return;
    // Step 2 of the guide that GemLayer starts. The gem list comes from where GemLayer parked it;
    // a node that isn't a ScrollView gives a null tableView.
    const auto steps = [btnEmbed] {
        Node* list = NewbieDialog::newBieBtn(NewbieDialog::Parked::GemList).get();
        return GuideSteps{{.serverStep = GemLayer::guide,
                           .myStep = 2,
                           .touchNode = *btnEmbed,
                           .text = getLanText("GemDetailTip9"),
                           .tableView = dynamic_cast<ScrollView*>(list),
                           .myEnd = true}};
    };
    NewbieDialog::offer(*this, steps, 0.3);
}

void GemDetailLayer::embed() {
    const ItemModule* gem = the<ItemData>().getAllUserItemsByItemId(gemId_);
    if (gem->min_user_lv_ > the<UserData>().getUserInfo().lv_) return showToast(getLanText("GemDetailTip3"));
    const bool inWeapon = bearer_.isGodWeapon();
    const std::optional<int> hole = bearer_.holeFor(gem->type_);
    if (!hole) return showToast(getLanText(inWeapon ? "GemDetailTip4" : "GemDetailTip5"));
    sendOnce(inWeapon ? Req::GemLgwPutGem : Req::GemDecorationPutGem,
             {{"pos", *hole}, {inWeapon ? "ulgw_id" : "decoration_pos", bearer_.id()}, {"use_gem", gemId_}});
}

// Whatever answers it closes the popup.
void GemDetailLayer::sendOnce(Request request, const Json& data) {
    // waiting_ stays set once a send succeeds, so a second tap sends nothing. After a send that
    // returned false the next tap may try again.
    if (!waiting_) waiting_ = send(request, data);
}

void GemDetailLayer::cbRequest(Request request, const Json&) {
    if (request == Req::GemGemOut)
        showToast(getLanText("GemDetailTip8"));
    else
        showToast(getLanText(request == Req::GemGemBestSuit ? "GemDetailTip7" : "GemDetailTip6"));
    deleteMe(Changed::yes);
}
