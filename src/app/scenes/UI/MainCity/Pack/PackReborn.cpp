/*
 * Lets the player pick a hero for a pill and confirm after seeing what comes back. The first
 * dialog lists the heroes and opens the second, which asks the server for a preview with the same
 * request as the real one but marked "show". The answer fills in the returned goods and the price,
 * and confirm then passes the card id and the price on to the callback.
 */
#include "app/scenes/UI/MainCity/Pack/PackReborn.h"

#include "app/Common/Awards/AwardListNode.h"
#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Icons/ComHeroHead.h"
#include "app/Common/Icons/ComHeroHeadEx.h"
#include "app/Common/Prompts/Shortfalls.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Rules/Awards.h"
#include "app/Data/Rules/OwnedCount.h"
#include "rules/trade/Bag.h"

void PackRebornLayer::initUI() {
    loadDialog("CSB/MainCity/Pack/PackRebornLayer.csb", Outside::tap);
    auto& header = ui_.get("header").add<ColorLabel>();
    header.addString(getLanText("PackTip7"), QualityColor::StageColor[1], 26);
    header.addString(pill_.name_, QualityColor::StageColor[5], 26);
    header.addString(getLanText("PackTip8"), QualityColor::StageColor[1], 26);
    header.setCenter();

    // Ids are kept rather than hero records, so a cell looks its hero up when it is drawn.
    for (const CardModule& hero : the<CardData>().getAllUserCardsSort()) cids_.push_back(hero.cid_);
    ComFunc::shwNoTip(ui_.get("empty"), {}, cids_.size());
    ui_.grid(
        "list", {140, 160}, "CSB/MainCity/Pack/NamedIcon.csb", cids_, [this](const Ui& cell, const std::string& cid) {
            auto& head = cell.keep<ComHeroHead>("icon").updateUI(the<CardData>().getAllUserCardsByUcid(cid)).showName();
            head.onClick = [this, cid] {
                MusicDirector::playUISure();
                open<PackRebornConfirmLayer>(*this, cid, pill_.id_, onConfirmed_);
            };
        });
}

// The list above leaves inSmithy_ at its default of false, so a pill used from there names no
// price.
bool PackRebornConfirmLayer::namesPrice() const {
    return inSmithy_ && itemId_ == Bag::phoenixPill;
}

void PackRebornConfirmLayer::initUI() {
    const CardModule* hero = the<CardData>().getAllUserCardsByUcid(cid_);
    // The hero may have gone since the list was built; the dialog then closes without asking for a
    // preview.
    if (!hero) return deleteMe();
    loadDialog("CSB/MainCity/Pack/PackRebornConfirmLayer.csb");
    ui_.put<ComHeroHeadEx>("hero").updateUI(*hero, ComHeroHeadEx::Kind::owned);
    ui_.button("btnCancel", {.picture = anniu(3), .text = getLanText("T_cancel"), .sound = Click::recall},
               [this] { dismiss(); });
    ui_.button("btnSure", {anniu(2), getLanText("T_sure")}, [this] { confirm(); });
    send(Req::CardCardInit, {{"cid", cid_}, {"show", true}, {"use_item", itemId_}});
}

void PackRebornConfirmLayer::cbRequest(Request, const Json& preview) {
    std::vector<StuffInfo> back = ComFunc::NotCloneTidyAwardData(preview["init_back"]);
    // Whole heroes come first, then tokens, shards and everything else, higher quality first
    // within a group. A hero of quality 5 gives {0, -5} and precedes one of quality 4 with {0,
    // -4}; equal keys stay in the server's order.
    std::ranges::stable_sort(back, {}, [](const StuffInfo& stuff) {
        const int group = !stuff.isCard() ? 3 : stuff.exPatch_ ? 2 : stuff.exMessage_ ? 1 : 0;
        return std::pair{group, -stuff.quality_};
    });
    returned_ = back.size();
    cost_coin = preview["cost_coin"].toInt();
    ui_.get("awards").add<AwardListNode>(back, AwardListNode::Params{.width = 570 / 0.8f, .centred = true});
    ui_.show("priceRow", namesPrice());
    ui_.amount("price", "coin", cost_coin);
}

void PackRebornConfirmLayer::confirm() {
    // returned_ is 0 until the preview arrives, so a press before that ends here too and confirms
    // nothing.
    if (returned_ <= 1)  // the hero itself
        showToast(getLanText("PackTip6"));
    else if (namesPrice() && ComFunc::getNumById("coin") < cost_coin)
        ComFunc::jumpToCharge(*this);
    else
        onConfirm_(cid_, Shown{namesPrice() ? cost_coin : 0});
}
