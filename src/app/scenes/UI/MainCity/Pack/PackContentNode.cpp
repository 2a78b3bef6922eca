/*
 * Shows one bag entry and offers the actions that its kind allows. The buttons lead to use,
 * useBatch or compose; use picks the request by item id and box type, first asking for a hero or a
 * prize where one is needed. Its requests go through spend, which drops them while an answer is
 * pending. The answer then marks the dialog as changed and closes it, for draws after the results
 * have been shown.
 */
#include "app/scenes/UI/MainCity/Pack/PackContentNode.h"

#include "app/Common/Awards/AwardShowInstance.h"
#include "app/Common/Awards/SelectAwardLayer.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Items/ItemData.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/Awards.h"
#include "app/scenes/UI/MainCity/Pack/PackBatchUse.h"
#include "app/scenes/UI/MainCity/Pack/PackComLayer.h"
#include "app/scenes/UI/MainCity/Pack/PackReborn.h"
#include "app/scenes/UI/MainCity/PrayGod/PrayOrderShow.h"
#include "rules/trade/Bag.h"

namespace {

bool isAnyOf(std::string_view id, std::initializer_list<std::string_view> ids) {
    return std::ranges::count(ids, id) > 0;
}

}  // namespace

void PackContentNode::initUI() {
    loadDialog("CSB/MainCity/Pack/PackContentNode.csb", Outside::tap);
    ui_.put<ComStuffHead>("icon", stuff_);
    ui_.text("name", stuff_.fullName(), QualityColor::StageColor[stuff_.quality_]);
    ui_.text("num", std::max<int64_t>(stuff_.num_, 1));
    ui_.show("tokenTitle", stuff_.exMessage_);
    ui_.text("desc", stuff_.exMessage_      ? getLanText("PackTip4")
                     : stuff_.desc_.empty() ? getLanText("Text_PackContentNode3")
                                            : stuff_.desc_);
    // Tokens pass null, which leads to the plain confirming button whatever their id is.
    addButtons(stuff_.exMessage_ ? nullptr : the<ItemData>().getAllUserItemsByItemId(stuff_.id_));
}

void PackContentNode::addButtons(const ItemModule* item) {
    const std::string& id = stuff_.id_;
    const ButtonLook useLook{anniu(2), getLanText("use")};
    // The first branch that fits wins. Boxes and the listed items can be used in bulk, pills and
    // the ten-draw order one at a time, and stage items can be composed; anything else just gets a
    // button that closes.
    if (item && (item->isBox() || isAnyOf(id, {"21_item", "22_item", "123_item", Bag::singleDrawOrder}))) {
        ui_.button("btnRight", useLook, [this] { use(); });
        ui_.button("btnLeft", {anniu(1), getLanText("batchUse"), 32}, [this] { useBatch(); });
    } else if (item && isAnyOf(id, {Bag::rebirthPill, Bag::phoenixPill, Bag::tenDrawOrder})) {
        ui_.button("btnMiddle", useLook, [this] { use(); });
    } else if (item && PackComLayer::nextGradeOf(id)) {
        ui_.button("btnMiddle", {anniu(1), getLanText("Text_HeroTemplePathNode1")}, [this] { compose(); });
    } else {
        ui_.button("btnMiddle", {anniu(2), getLanText("T_sure")}, [this] { dismiss(); });
    }
}

void PackContentNode::use(std::optional<int> batch) {
    // Looked up afresh at the press, since the item may be gone by then.
    const ItemModule* item = the<ItemData>().getAllUserItemsByItemId(stuff_.id_);
    if (!item || awaitsAnswer(*this)) return;
    const std::string id = stuff_.id_;
    if (id == Bag::singleDrawOrder || id == Bag::tenDrawOrder)
        return spend(Req::GachaCoinGacha, Bag::drawBy(id, batch.value_or(1)));
    if (id == Bag::rebirthPill || id == Bag::phoenixPill) {
        // Opening the hero list spends nothing. The pill is sent when the inner dialog confirms,
        // and spend checks again for a pending answer, as that dialog stays open and can confirm
        // twice.
        open<PackRebornLayer>(*this, stuff_, [this, id](const std::string& cid, Shown shown) {
            spend(Req::CardCardInit, {{"cid", cid}, {"use_item", id}}, shown);
        });
        return;
    }
    if (!item->isBox()) return spend(Req::BuyUseItems, {{"item_id", id}, {"num", batch.value_or(1)}});

    if (item->min_user_lv_ > user().lv_) return showToast(getLanText("ComFuncHeroLvOpen", item->min_user_lv_));
    // A single opening carries no box_num; a batch of 5 adds box_num 5. The choice, if the box has
    // one, is added to this same object.
    Json box = Json::object().with("box_id", id);
    if (batch) box = box.with("box_num", *batch);
    if (item->box_type_ != "player_choice") return spend(Req::PackOpenBox, box);
    std::vector<StuffInfo> prizes;
    for (const StuffCount& prize : item->choice_) prizes.push_back(ComFunc::getAwardInfo(prize));
    open<SelectAwardLayer>(*this, prizes, [this, box](const std::optional<std::string>& chosen) {
        if (chosen) spend(Req::PackOpenBox, box.with("player_choice", *chosen));
    });
}

void PackContentNode::useBatch() {
    auto& picker = open<PackBatchUse>(*this, stuff_.id_, [this](int count) { use(count); });
    // The cap applies to single-draw orders alone; other items are bounded by the stock.
    if (stuff_.id_ == Bag::singleDrawOrder) picker.setMax(Bag::mostOrdersAtOnce);
}

void PackContentNode::compose() {
    open<PackComLayer>(*this, stuff_.id_).onClose = [this](Changed changed) { deleteMe(changed); };
}

void PackContentNode::spend(Request request, const Json& data, Shown shown) {
    if (!awaitsAnswer(*this)) send(request, data, shown);
}

// A draw sends a second request for the draw info, whose answer comes back here too and must be
// ignored, or it would close the dialog under the open results. The dialog closes when those
// results do.
void PackContentNode::cbRequest(Request request, const Json& reply) {
    if (request == Req::GachaGetGachaInfo) return;
    markChanged();
    if (request == Req::GachaCoinGacha) {
        send(Req::GachaGetGachaInfo);
        open<PrayOrderShow>(*this).onClose = [this](Changed) { deleteMe(); };
        return;
    }
    if (request == Req::CardCardInit)
        AwardShowInstance::packShowWard(Json::array({reply["init_back"]}), AwardShowInstance::Force::list);
    deleteMe();
}
