/*
 * Draws one god's page from the temple store: picture, deck place, stars, level, skill, bonus,
 * star cost and item slots. updateUI keeps the id that the redraw and lastSlot look up, so it has
 * to run before updateUIEx or lastSlot. Slot taps leave through onSlot. gatherItems leaves the
 * slot row moved and shrunk, and the next showSlots puts it back.
 */
#include "app/scenes/UI/MainCity/HeroTemple/HeroTempleDetailListCellNode.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Temple/TempleData.h"
#include "app/scenes/UI/MainCity/HeroTemple/TempleViews.h"

using namespace TempleViews;

void HeroTempleDetailListCellNode::updateUI(std::string godId) {
    godId_ = std::move(godId);
    TempleData& temple = the<TempleData>();
    temple.setAllRedTip();
    UIRedTipEx::extend(ui_.get("lvUpBtnNode"), {88, 28}, temple.getLvUpRedTip(godId_));
    UIRedTipEx::extend(ui_.get("starUpBtnNode"), {88, 28}, temple.getStarRedTip(godId_));

    const TempleModule& one = god(godId_);
    ui_.text("title", one.name_);
    ui_.picture("heroTempleSp", picture(godId_ + ".png"));
    showDeckPlace(ui_, "heroTemplePos", godId_);
    showStars(ui_, "heroTemplestar", one.star_);
    showStarCost();
    showBonus(ui_, one.hero_add_);
    showSkill(ui_, one, one.lv_);
    ui_.text("godLv", formatText("Lv.%d", one.lv_));
    showSlots();
}

void HeroTempleDetailListCellNode::showStarCost() {
    // Asks for the row of the next star: a god at star 3 looks up star 4. Without such a row the
    // max sprite takes the place of the cost.
    const auto cost = the<TempleData>().getTempleStarInfoByGidAndStar(godId_, god(godId_).star_ + 1);
    ui_.show("starUpNode", cost.has_value());
    ui_.show("maxStarSprite", !cost);
    if (!cost) return;
    ui_.keep<ComStuffHead>("templeUpLvitem").updateUI(item(cost->gitemId));
    ui_.text("templeHaveNum", cost->havenum, cost->canUp ? QualityColor::green : QualityColor::white);
    ui_.text("templeNeedItemNum", formatText("/%d", cost->num));
}

void HeroTempleDetailListCellNode::showSlots() {
    Node& items = ui_.get("costNode");
    // A flight begun by gatherItems may still be running or have ended at scale 0. It is stopped
    // before the reset, or it would go on moving the row afterwards.
    items.stopAllActions();
    items.pos = {};
    items.setScale(1);

    const TempleModule& one = god(godId_);
    // Slots beyond the god's list are hidden: with three items, itemNode1 to itemNode3 show and
    // the rest do not.
    for (size_t slot = 0; slot < maxSlots; ++slot) {
        const Ui place = ui_.part(formatText("itemNode%d", slot + 1));
        place.root().visible = slot < one.slots().size();
        if (!place.root().visible) continue;
        const SlotState state = slotState(one, slot);
        auto& icon = place.keep<ComStuffHead>("icon").updateUI(item(one.slots()[slot]));
        icon.setDarkEx(state != SlotState::filled);
        icon.onClick = [this, slot] { onSlot(slot); };
        place.show("state", state != SlotState::filled);
        if (state == SlotState::placeable) place.text("state", getLanText("gwdWear"), QualityColor::green);
        if (state == SlotState::composable) place.text("state", getLanText("HeroTempleTip2"), QualityColor::gold);
        if (state == SlotState::lacking) place.text("state", getLanText("HeroTempleTip1"), QualityColor::white);
        UIRedTipEx::extend(place.root(), {40, 40}, state == SlotState::placeable || state == SlotState::composable,
                           0.8f);
    }
}

void HeroTempleDetailListCellNode::gatherItems() {
    // The row rests at zero, so its target is the difference of the two positions: a god at x 300
    // and "items" at x 100 give 200.
    const Point toGod = ui_.get("heroTempleSp").pos - ui_.get("items").pos;
    ui_.get("costNode").run(together(moveTo(gatherSeconds, toGod), scaleTo(gatherSeconds, 0)));
}

Node* HeroTempleDetailListCellNode::lastSlot() const {
    // Node names count from one, so the number of slots is also the name of the last one: four
    // slots give itemNode4.
    const size_t slots = std::min(god(godId_).slots().size(), maxSlots);
    return slots == 0 ? nullptr : &ui_.get(formatText("itemNode%d/icon", slots));
}
