/*
 * Composes gems of one kind into the next level, once or as often as possible, and holds a small
 * confirming dialog besides. compose checks the count and the level the result needs before it
 * sends; the reply marks the change and redraws, so the dialog stays open for another go. nextGem
 * finds the result for both the drawing and the check.
 */
#include "app/scenes/UI/Leader/Gems/GemComLayer.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Items/ItemData.h"
#include "app/Data/Player/User.h"
#include "rules/leader/Gems.h"

void GemComLayer::initUI() {
    loadDialog("CSB/MainCity/Gem/GemComLayer.csb");
    ui_.button("btnCompose", {anniu(1), getLanText("Text_HeroTemplePathNode1")}, [this] { compose(Times::once); });
    ui_.button("btnComposeMost", {anniu(2), getLanText("GemTip3")}, [this] { compose(Times::most); });
}

void GemComLayer::updateUI() {
    const ItemModule* gem = the<ItemData>().getAllUserItemsByItemId(gemId_);
    // Without an entry for the gem, the last drawing stays.
    if (!gem) return;
    const auto showSide = [this](const std::string& side, const ItemModule& kind, int count) {
        ui_.keep<ComStuffHead>(side + "Icon").updateUI(kind).showNum().setNumScale(1.25f);
        ui_.text(side + "Name", formatText("%s x %d", kind.name_, count), StageColor[kind.quality_]);
    };
    showSide("left", *gem, Gems::forOne);
    if (const ItemModule* next = nextGem()) showSide("right", *next, 1);
}

void GemComLayer::compose(Times times) {
    if (isSending(Req::GemGemProduce)) return;
    if (the<ItemData>().returnItemNumById(gemId_) < Gems::forOne) return showToast(getLanText("GemTip4"));
    // Shared by both ways below: called directly, or by the question's OK.
    const auto go = [this, times] { send(Req::GemGemProduce, {{"gem_id", gemId_}, {"is_max", times == Times::most}}); };
    const ItemModule* made = nextGem();
    // A player below the level that the new gem needs is asked first but may go on. If no next gem
    // is found, the request goes out without a question.
    if (!made || made->min_user_lv_ <= user().lv_) return go();
    open<TipNode>(*this, TipNode::okCancel(getLanText("GemTip5", made->min_user_lv_), go));
}

// Searches for the same type one level up: for level 3 it is level 4 of that type. Null if there
// is none or the gem itself isn't found.
const ItemModule* GemComLayer::nextGem() const {
    const ItemModule* gem = the<ItemData>().getAllUserItemsByItemId(gemId_);
    for (const ItemModule* next : the<ItemData>().getAllGem())
        if (gem && next->type_ == gem->type_ && next->gem_lv_ == gem->gem_lv_ + 1) return next;
    return nullptr;
}

void GemComLayer::cbRequest(Request, const Json&) {
    showToast(getLanText("GemTip1"));
    markChanged();
    updateUI();
}

void GemComConfirm::initUI() {
    loadDialog("CSB/MainCity/Gem/GemComConfirm.csb");
    ui_.button("btnCancel", {.picture = anniu(3), .text = getLanText("T_cancel"), .sound = Click::recall},
               [this] { dismiss(); });
    ui_.button("btnSure", {anniu(2), getLanText("T_sure")}, [this] {
        // Runs before deleteMe, as the callback is a member of the dialog being closed.
        onConfirm_();
        deleteMe();
    });
}
