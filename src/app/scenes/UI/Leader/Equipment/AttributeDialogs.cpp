/*
 * Runs two paid operations on a worn and a loose piece: swapping their attributes, and washing,
 * which draws one from the loose piece into the worn one. Both dialogs load through loadPair, keep
 * the ids and look the pieces up again when needed. A wash goes from choose to wash, then from the
 * reply through roll to showResult, which opens the dialog that offers the old attribute back.
 * What it needs after the reply is saved beforehand, because the loose piece is used up by then.
 */
#include "app/scenes/UI/Leader/Equipment/AttributeDialogs.h"

#include "app/Common/Buttons/LateTaps.h"
#include "app/Common/Dialogs/QuickAlert.h"
#include "app/Common/Prompts/PaidAction.h"
#include "app/Common/Screens/NewbieTouchLayer.h"
#include "app/Data/Dict/DICT.h"
#include "app/scenes/UI/Leader/Equipment/PieceViews.h"
#include "rules/leader/LeaderEquipment.h"

using LeaderEquipment::attributeSlots;
using PieceViews::rowOf;

namespace {

// Returns slot indexes in rising order: a filled, an empty and a filled slot give 0 and 2. Rows
// and slots therefore differ, and callers have to translate between them.
std::vector<size_t> filledSlots(const LWeaponModule& piece) {
    std::vector<size_t> filled;
    for (size_t slot = 0; slot < piece.second_attr_.size(); ++slot)
        if (piece.second_attr_[slot]) filled.push_back(slot);
    return filled;
}

}  // namespace

// Looked up afresh on each call and null once the piece is gone, so callers check it or rely on
// loadPair having done so.
const LWeaponModule* PiecePairDialog::worn() const {
    return PieceViews::leader().getOneLWeapon(wornId_);
}

const LWeaponModule* PiecePairDialog::loose() const {
    return PieceViews::leader().getOneLWeapon(looseId_);
}

// A caller must return at once on false, since no layout was loaded and a piece may be null. The
// member pointer lets each dialog name the gold field that applies to it.
bool PiecePairDialog::loadPair(std::string_view layout, int64_t LWeaponModule::*priceOfPiece) {
    if (!worn() || !loose()) {
        deleteMe();
        return false;
    }
    loadDialog(layout);
    PieceViews::showColumnHead(ui_.part("worn"), *worn());
    PieceViews::showColumnHead(ui_.part("loose"), *loose());
    price_ = std::max(worn()->*priceOfPiece, loose()->*priceOfPiece);
    ui_.amount("price", "gold", price_, {}, 26);
    return true;
}

void MainHeroEqAttributeChangeNode::initUI() {
    if (!loadPair("CSB/MainCity/MainHero/MainHeroEqAttributeChangeNode.csb", &LWeaponModule::exchange_attr_gold_))
        return;
    ui_.button("btnMove", {anniu(5), getLanText("moveAttr")}, [this] {
        // The loose piece goes as master_ulwid and the worn one as salve_ulwid; the wash sends
        // them the other way round.
        if (QuickAlert::showDlgGold(price_))
            send(Req::LeaderExchangeAttr, {{"master_ulwid", looseId_}, {"salve_ulwid", wornId_}});
    });
}

void MainHeroEqAttributeChangeNode::updateUI() {
    if (worn()) PieceViews::showColumnRows(ui_.part("worn"), *worn());
    if (loose()) PieceViews::showColumnRows(ui_.part("loose"), *loose());
}

void MainHeroEqAttributeChangeNode::cbRequest(Request, const Json&) {
    markChanged();
    updateUI();
    // Takes the offer away and puts a closing button in its place, so a second swap can't be
    // started from here.
    ui_.show("offer", false);
    ui_.button("btnSure", {anniu(2), getLanText("T_sure")}, [this] { dismiss(); });
}

void MainHeroEqAttributeWashNode::initUI() {
    if (!loadPair("CSB/MainCity/MainHero/MainHeroEqAttributeWashNode.csb", &LWeaponModule::choose_attr_gold_)) return;
    // Saved before any wash, because showResult compares it with the store after the reply. The
    // resize makes slots missing at the end count as vacant ones, so all indexes below
    // attributeSlots are valid.
    before_ = worn()->second_attr_;
    before_.resize(attributeSlots);
    materialSlots_ = filledSlots(*loose());
    materialStars_ = loose()->star_;
    PieceViews::showColumnRows(ui_.part("loose"), *loose());
    listWornRows();
    ui_.button("btnDoWash", {anniu(5), getLanText("washAttr")}, [this] { wash(); });
}

// Lists the filled slots and then at most one vacant slot, the first, which is chosen in advance.
// With four slots of which 0 and 2 are filled, the rows stand for slots 0, 2 and 1, and row 2 is
// chosen. Without a vacant slot nothing is chosen, and wash asks the player to pick.
void MainHeroEqAttributeWashNode::listWornRows() {
    slotsOfRows_ = filledSlots(*worn());
    if (const auto vacant = std::ranges::find_if(before_, std::logical_not{}); vacant != before_.end()) {
        slotsOfRows_.push_back(size_t(vacant - before_.begin()));
        choose(slotsOfRows_.size() - 1);
    }
    for (size_t index = 0; index < attributeSlots; ++index) {
        const Ui row = rowOf(ui_.part("worn"), index);
        row.text("text", "Empty", {150, 150, 150});
        // Rows beyond the listed slots keep the text "Empty" and get neither a dot nor a tap.
        if (index >= slotsOfRows_.size()) continue;
        if (const auto& slot = before_[slotsOfRows_[index]]) row.text("text", slot->_text, StageColor[slot->_stage]);
        row.show("dot");
        row.onTap("area", [this, index] { choose(index); });
    }
}

void MainHeroEqAttributeWashNode::choose(size_t row) {
    chosenRow_ = row;
    lightRow("worn", row);
}

void MainHeroEqAttributeWashNode::lightRow(std::string_view column, size_t row) const {
    for (size_t index = 0; index < attributeSlots; ++index)
        for (const char* part : {"lit", "dotLit"}) rowOf(ui_.part(column), index).show(part, index == row);
}

void MainHeroEqAttributeWashNode::wash() {
    if (!chosenRow_) return showToast(getLanText("Text_MainHeroEqAttributeWash2"));
    if (!QuickAlert::showDlgGold(price_)) return;
    // The request counts positions from 1, the slots from 0. The position is fixed here, before
    // the question below is answered.
    const auto go = [this, pos = slotsOfRows_[*chosenRow_] + 1] {
        send(Req::LeaderChooseSecondAttr, {{"master_ulwid", wornId_}, {"pos", pos}, {"salve_ulwid", looseId_}});
    };
    if (materialStars_ >= LeaderEquipment::stonesReturnFrom)
        open<TipNode>(*this, TipNode::okCancel(getLanText("Text_MHEqAttributeWashSureNode5"), go));
    else
        go();
}

void MainHeroEqAttributeWashNode::cbRequest(Request, const Json& reply) {
    markChanged();
    // Without attributes on the material there is nothing to draw, and roll would take a remainder
    // by zero.
    if (materialSlots_.empty()) return deleteMe();
    roll(size_t(reply["pos"].toInt() - 1));
}

// The light runs four times round the material's attributes and on to the drawn one, ever slower.
void MainHeroEqAttributeWashNode::roll(size_t drawnSlot) {
    const size_t count = materialSlots_.size();
    const size_t drawn = size_t(std::ranges::find(materialSlots_, drawnSlot) - materialSlots_.begin());
    // The last lit step is steps - 1, which must land on the drawn row: with 3 attributes and the
    // second drawn, steps is 12 + 2 = 14, and 13 % 3 = 1. If the slot isn't found, drawn equals
    // count, and the cap makes the light end on the last row.
    const size_t steps = 4 * count + std::min(drawn + 1, count);
    double time = 0;
    lightRow("loose", materialSlots_[0]);
    for (size_t step = 1; step < steps; ++step) {
        // All steps are scheduled at once, so time adds up from the start. The gap grows with each
        // step to nearly 0.2, and the first step waits at least 0.1.
        time = std::max(time + 0.2 * double(step) / double(steps), 0.1);
        after(time, [this, row = materialSlots_[step % count]] { lightRow("loose", row); });
    }
    // The capture adds the cover now, not when the callback runs, so it lies over the dialog
    // during the whole roll.
    after(time + 0.5, [this, &cover = addLBChild(make<NewbieTouchLayer>()), slot = slotsOfRows_[*chosenRow_]] {
        cover.remove();
        showResult(slot);
    });
}

void MainHeroEqAttributeWashNode::showResult(size_t slot) {
    // The new attribute comes from the store, the old one from before_. A worn piece that has gone
    // is treated as having empty slots.
    Slots now = worn() ? worn()->second_attr_ : Slots{};
    now.resize(attributeSlots);
    // Closing the result closes this dialog too, since its material is used up.
    open<MainHeroEqAttributeWashSureNode>(*this, before_[slot], now[slot]).onClose = [this](Changed) { deleteMe(); };
}

void MainHeroEqAttributeWashSureNode::initUI() {
    loadCsbFile("CSB/MainCity/MainHero/MainHeroEqAttributeWashSureNode.csb");
    showSlot("oldText", before_);
    showSlot("newText", after_);
    // The price depends on the stage of the old attribute; a slot that was empty counts as stage 1
    // and gets a notice instead of the button to recover.
    const int64_t price = LeaderEquipment::recoverPrice(the<DICT>().serverMainCfg, before_ ? before_->_stage : 1);
    ui_.amount("recoverPrice", "coin", price);
    ui_.show("noRecover", !before_);
    if (before_) {
        ui_.button("btnRecover", {anniu(5), getLanText("Text_MHEqAttributeWashSureNode1")},
                   [this, price] { pay(*this, {.price = price, .request = Req::LeaderLeqRecover}); });
        ignoreLateTaps(ui_, {"btnRecover"});
    }
    leavesBy(ui_.button("btnKeep", {anniu(2), getLanText("T_sure")}, [this] { dismiss(); }));
}

void MainHeroEqAttributeWashSureNode::showSlot(std::string_view label, const Slot& slot) const {
    if (slot)
        ui_.text(label, slot->_text, StageColor[slot->_stage]);
    else
        ui_.text(label, getLanText("Text_MHEqAttributeWashSureNode4"));
}
