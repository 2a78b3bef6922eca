/*
 * Shows the item that one slot takes, and lets the player place it or, when none is owned, compose
 * it in a second panel. showCrafting switches between the two layouts. The crafting node keeps a
 * trail of ids from the slot's item down to the ingredient in view, and creatTree redraws it at
 * each change of level. A finished compose leads back up the trail, and once the first item is
 * made, onComposed returns control to the view.
 */
#include "app/scenes/UI/MainCity/HeroTemple/HeroTempleEqView.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Prompts/PathJumpNode.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Player/UserData.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/MainCity/HeroTemple/TempleViews.h"

using namespace TempleViews;

namespace {

constexpr float panelWidth = 546;
constexpr size_t maxIngredients = 4, maxWays = 3;

}  // namespace

void HeroTempleEqView::initUI() {
    loadCsbFile("CSB/MainCity/HeroTemple/HeroTempleEqNode.csb");
    closeOnTouchOutside(ui_.get("panels"));
    addCloseButton(ui_.get("closeBtnNode"));
    // at() throws for a slot that the god's list does not have, so the index passed in must be
    // below slots().size().
    itemId_ = god(godId_).slots().at(slot_);
    worn_ = slotState(god(godId_), slot_) == SlotState::filled;
    if (worn_)
        ui_.button("btnWear", {anniu(2), getLanText("T_sure")}, [this] { dismiss(); });
    else
        ui_.button("btnWear", {anniu(1), getLanText("gwdWear"), 30, Click::silent}, [this] {
            MusicDirector::playUIEffect("wuqizhuangbeiBtn");
            // The request counts slots from one, the code from zero: slot 0 is sent as 1.
            send(Req::GodSetGodItem, {{"index", slot_ + 1}, {"god_id", godId_}});
        });
    crafting_ = &ui_.put<HeroTempleEqPathNode>("crafting");
    crafting_->onComposed = [this] { showCrafting(false); };
    crafting_->creatTree(itemId_);
    // A worn item never opens the recipe, even when no spare copy is owned. For an unfilled slot a
    // single copy is enough to show the wear button instead.
    showCrafting(!worn_ && item(itemId_).num_ < 1);

    if (NewbieDialog::getOpenStep() != "4_2_2") return;
    const auto steps = [this] {
        Node& wear = ui_.get("btnWear");  // without a target the guide ends
        return GuideSteps{{"4_2_2", 2, wear.visible ? &wear : nullptr, getLanText("HeroTempleTip5")}};
    };
    NewbieDialog::offer(*this, steps, 0.5);
}

void HeroTempleEqView::onEnter() {
    CLayerBase::onEnter();
    // Counts may have changed while another screen was in front. crafting_ is null until initUI
    // has run, hence the check.
    if (crafting_ && ui_.get("crafting").visible) crafting_->recount();
}

void HeroTempleEqView::showItem() {
    const TempleItemModule needed = item(itemId_);
    ui_.keep<ComStuffHead>("itemIcon").updateUI(needed);
    ui_.text("itemName", needed.name_, StageColor[needed.stage_]);
    ui_.text("itemNum", getLanText("WTemple2") + std::to_string(needed.num_));

    const MainStats& bonus = needed.provide_;
    const std::pair<const char*, double> stats[] = {
        {"hp", bonus.hp}, {"attack", bonus.attack}, {"physical", bonus.defence}, {"magic", bonus.mdefence}};
    // Only positive stats take a row, so the rows stay packed: attack 50 and magic 20 alone fill
    // bonus1 and bonus2. Rows are switched on and not off again, which fits a view that keeps one
    // item for its whole life.
    size_t rows = 0;
    for (const auto& [stat, amount] : stats) {
        if (amount <= 0) continue;
        const Ui row = ui_.part(formatText("bonus%d", ++rows));
        row.root().visible = true;
        row.picture("icon", formatText("IMGUI/Common/c_%sIcon.png", stat));
        row.text("amount", formatText("+%d", amount));
    }
}

void HeroTempleEqView::showCrafting(bool shown) {
    showItem();
    ui_.show("crafting", shown);
    ui_.show("btnWear", !shown);
    // With the recipe the panel is 1092 wide, the item half sits at -273 and the close button at
    // 522. Without it the values are 546, 0 and 249.
    ui_.get("itemPanel").pos.x = shown ? -panelWidth / 2 : 0;
    ui_.get("panels").size.width = shown ? 2 * panelWidth : panelWidth;
    ui_.get("closeBtnNode").pos.x = ui_.get("panels").size.width / 2 - 24;
}

void HeroTempleEqView::touchedOutside() {
    // The view stays open only while second_newbie_ is set and first_newbie_ is not.
    const UserModule& user = the<UserData>().getUserInfo();
    if (!user.second_newbie_ || user.first_newbie_) closeWithSound();
}

void HeroTempleEqPathNode::initUI() {
    ui_.button("btnCompose", {anniu(5), getLanText("Text_HeroTemplePathNode1"), 30, Click::silent},
               [this] { compose(); });
}

// The id is taken by value because callers pass elements of trail_, which changes here, or ids
// held by icons that showTrail and showRecipe remove.
void HeroTempleEqPathNode::creatTree(std::string itemId) {
    // Appending first means the search below always finds the id, and whatever follows its first
    // place is cut. From A, B, C, asking for B gives A, B; asking for D gives A, B, C, D; asking
    // for C again leaves the trail as it is and just redraws.
    trail_.push_back(itemId);
    trail_.erase(std::ranges::find(trail_, itemId) + 1, trail_.end());
    const bool hasRecipe = !item(itemId).mychild_.empty();
    ui_.text("title", getLanText(hasRecipe ? "Text_HeroTemplePathNode1" : "eeQuone1"));
    ui_.show("recipe", hasRecipe);
    ui_.show("ways", !hasRecipe);
    showTrail();
    hasRecipe ? showRecipe() : showWays();
}

void HeroTempleEqPathNode::showTrail() {
    constexpr float widest = 380;
    // Up to five icons stand 95 apart, more are squeezed into 380: six get a step of 76. The inner
    // max avoids a division by zero for a single icon.
    const float step = std::min(95.f, widest / std::max(1.f, float(trail_.size() - 1)));
    Node& row = ui_.get("trail");
    row.removeChildren();
    for (size_t i = 0; i < trail_.size(); ++i) {
        auto& icon = row.add<ComStuffHead>(item(trail_[i]));
        icon.name = formatText("trail%d", i + 1);
        icon.pos = {step * float(i), 0};
        icon.setScale(0.5f);
        // The last icon is the item in view, so it gets the frame but neither a tap nor an arrow.
        if (i + 1 == trail_.size()) {
            icon.add<Sprite>("IMGUI/Common/c_selectShaCase.png");
            break;
        }
        icon.onClick = [this, id = trail_[i]] { creatTree(id); };
        auto& arrow = row.add<Sprite>("IMGUI/HeroSys/upArrowSmall.png");
        arrow.pos = {icon.pos.x + step / 2, 0};
        arrow.setScale(0.55f);
    }
}

void HeroTempleEqPathNode::showRecipe() {
    const TempleItemModule made = item(trail_.back());
    // creatTree comes here only with a non-empty recipe, so count is at least 1 and count - 1
    // below cannot wrap around.
    const size_t count = std::min(made.mychild_.size(), maxIngredients);
    ui_.keep<ComStuffHead>("made").updateUI(made);
    ui_.picture("lines", picture(formatText("H_T_line%d.png", count)));
    ui_.amount("cost", "gold", made.need_gold_);
    Node& row = ui_.get("ingredients");
    row.removeChildren();
    for (size_t i = 0; i < count; ++i) {
        const StuffCount& part = made.mychild_[i];
        auto& icon = row.add<ComStuffHead>(item(part.id)).showNum(part.num).setNumScale(1.7f);
        icon.name = formatText("ingredient%d", i + 1);
        // Centres the row on zero: two ingredients stand at -55 and 55, three at -110, 0 and 110.
        icon.pos = {110 * (float(i) - float(count - 1) / 2), 0};
        icon.setScale(0.6f);
        icon.onClick = [this, id = part.id] { creatTree(id); };
    }
}

void HeroTempleEqPathNode::showWays() {
    const TempleItemModule material = item(trail_.back());
    ui_.text("materialName", material.name_, StageColor[material.stage_]);
    ui_.show("noWay", material.get_way_.empty());
    for (size_t i = 0; i < maxWays; ++i) {
        const std::string label = formatText("way%d", i + 1);
        ui_.show(label, i < material.get_way_.size());
        if (i < material.get_way_.size()) ui_.text(label + "/text", PathJumpNode::nameOf(material.get_way_[i]));
    }
}

void HeroTempleEqPathNode::compose() {
    if (isSending(Req::GodProduceGitem)) return;
    const TempleItemModule made = item(trail_.back());
    // Gold is checked before ingredients, so a player short of both is told about the gold.
    if (the<UserData>().getUserInfo().gold_ < made.need_gold_) return showToast(getLanText("T_noGold"));
    if (!made.iscom_) return showToast(getLanText("notEnough"));
    MusicDirector::playUISure();
    send(Req::GodProduceGitem, {{"gitem", made.gitem_id_}});
}

void HeroTempleEqPathNode::cbRequest(Request, const Json&) {
    const std::string made = sent()["gitem"].toText();
    // This test comes before stepBack, which needs a second item on the trail. It also ends the
    // crafting if the player has gone deeper since sending.
    if (made == trail_.front()) return onComposed();
    // The player may have walked on along the trail meanwhile.
    made == trail_.back() ? stepBack() : creatTree(trail_.back());
}

void HeroTempleEqPathNode::stepBack() {
    // Needs at least two items, or the index would wrap around. Both callers rule out a trail of
    // one first.
    creatTree(trail_[trail_.size() - 2]);
}

void HeroTempleEqPathNode::recount() {
    const int64_t owned = item(trail_.back()).num_;
    // For the slot's own item one copy is enough; otherwise the page is redrawn with the new
    // counts.
    if (trail_.size() == 1) return owned > 0 ? onComposed() : creatTree(trail_.back());
    // The recipe is kept in a vector of its own because item() returns a temporary, and the
    // iterator found below has to point into something that still lives.
    const std::vector<StuffCount> recipe = item(trail_[trail_.size() - 2]).mychild_;
    const auto part = std::ranges::find(recipe, trail_.back(), &StuffCount::id);
    // Leaves the ingredient once the parent's need is met: of 3 needed, 3 owned step back and 2 do
    // not. One call climbs at most one level.
    if (part != recipe.end() && owned >= part->num) stepBack();
}
