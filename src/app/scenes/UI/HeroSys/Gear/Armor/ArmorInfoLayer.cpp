/*
 * Shows one piece of armour and sells it levels. The page itself changes nothing: it draws the
 * piece and opens strengthening or merging over it. The strengthening dialog builds a new price
 * ladder from the piece whenever its base class asks, and that ladder decides what a tap or a hold
 * may buy. A purchase leaves through buy(), and after the answer forged() announces the level
 * before the redraw.
 */
#include "app/scenes/UI/HeroSys/Gear/Armor/ArmorInfoLayer.h"

#include "app/Data/Dict/DICT.h"
#include "app/Data/Gear/ArmorData.h"
#include "app/Data/Player/UserData.h"
#include "app/scenes/UI/HeroSys/Gear/Armor/ArmorStage.h"
#include "app/scenes/UI/HeroSys/Gear/GearFace.h"

namespace {

// The piece comes by value, so the new level lands on a copy and the player's own armour keeps its
// real one.
ArmorModule atLevel(ArmorModule piece, int level) {
    return piece.update({{"lv_system", Json{{"lv", level}}}});
}

}  // namespace

void ArmorInfoLayer::initUI() {
    loadDialog("CSB/HeroSysNew/ArmorInfoLayer.csb", Outside::tap);
    ui_.button("btnStage", {anniu(1), getLanText("ArmorInfoTip1")}, [this] { openStageUp(); });
    ui_.button("btnStrengthen", {anniu(2), getLanText("Text_HTDetaillistcellNode3")},
               [this] { openDialog<ArmorStren>([this] { openStageUp(); }); });
}

void ArmorInfoLayer::updateUI() {
    if (!armor()) return;
    showFace(ui_, *armor());
    ui_.text("weaponDesc", armor()->desc_);
}

void ArmorInfoLayer::openStageUp() {
    // The listener goes first, so arrows that the armour tab laid over the page are hidden before
    // the merging opens.
    onStageUp();
    openDialog<ArmorStage>();
}

void ArmorStren::initUI() {
    loadDialog("CSB/HeroSysNew/ArmorStren.csb", Outside::tap);
    ui_.button("btnStage", {anniu(1), getLanText("ArmorInfoTip1")}, [this] {
        // While a purchase is being forged or answered the button does nothing, so the dialog
        // stays to hear the answer.
        if (isBusy()) return;
        // The callback belongs to this dialog, so it runs before the removal.
        openStageUp_();
        remove();
    });
}

std::optional<LevelForge::Ladder> ArmorStren::ladder() const {
    const ArmorModule* piece = armor();
    if (!piece) return {};
    // With `highest` equal to `top`, a tap at the bound closes the dialog before `boundText` is
    // looked at. That text appears when a hold has counted up to the top.
    return Ladder{.prices = {the<DICT>().serverArmorLvCfg, piece->stage_},
                  .level = piece->lv_,
                  .top = piece->top_lv_,
                  .highest = piece->top_lv_,
                  .boundText = "SLGEightTop9"};
}

void ArmorStren::updateUI() {
    const std::optional<Ladder> now = ladder();
    if (!now) return;
    showFace(ui_, *armor());
    ui_.show("strenNode", now->level < now->top);
    ui_.show("maxNode", now->level >= now->top);
    showLevel(now->level);
    showOneKeyCost(*now);
    // A next level for 500 with 499 gold gives picture 6, and with 500 gold picture 2. At the top
    // the next cost is 0, which also gives 2.
    showButtons(anniu(now->nextCost(now->level) > user().gold_ ? 6 : 2), "Text_HTDetaillistcellNode3",
                "ArmorStrenTip3");
}

// A hold calls this with levels that are not bought yet, so the bonuses come from copies of the
// piece at `level` and `level + 1`.
void ArmorStren::showLevel(int level) {
    const std::optional<Ladder> now = ladder();
    if (!now) return;
    showStep(*now, level);
    showBonuses(ui_, atLevel(*armor(), level), "propLbDown", "propNow");
    if (level < now->top) return showBonuses(ui_, atLevel(*armor(), level + 1), "", "propNext");
    for (const char* next : {"propNext1", "propNext2"}) ui_.text(next, maxText);
}

// The piece is used unchecked: the base class calls this after ladder() has answered, which it
// does not do without a piece.
void ArmorStren::buy(int levels) {
    forge(Req::ArmorsUpLv, {{"user_armor_id", armor()->uaid_}, {"num", levels}, {"bonus_type", armor()->bonus_type_}});
}

void ArmorStren::forged() {
    // The id comes from the request, so the toast names the level of the piece that was paid for.
    if (const ArmorModule* piece = the<ArmorData>().getAllUserArmorsByUaid(sent()["user_armor_id"].toText()))
        showToast(getLanText("ArmorStrenTip1", piece->lv_));
}
