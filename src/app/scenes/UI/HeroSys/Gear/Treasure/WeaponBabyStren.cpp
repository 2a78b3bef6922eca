/*
 * Lets the player fill slots with materials, previews what they would do for the treasure, and
 * sends them off to be used up. The choice lives in `feed_`: the picker and the automatic filling
 * write to it, and `updateUI()` draws the preview and slots from it. `strengthen()` runs the
 * checks, asks first if something dear is among the materials, and leaves the request to
 * `useUp()`. The reply ends in `forged()`, which empties the choice. `WeaponBabyChoose` works on
 * its own copy of the feed and reports one id back.
 */
#include "app/scenes/UI/HeroSys/Gear/Treasure/WeaponBabyStren.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Gear/WeaponBabyData.h"
#include "app/Data/Player/UserData.h"
#include "app/scenes/UI/HeroSys/Gear/GearFace.h"
#include "rules/Levels.h"

namespace {

// Slots count from 0 and the layout's nodes from 1, so slot 0 is "itemNode1".
std::string slotName(size_t slot) {
    return "itemNode" + std::to_string(slot + 1);
}

// On a layout of an icon over a name.
ComStuffHead& showMaterial(const Ui& cell, const StuffInfo& stuff, const std::string& foot) {
    cell.text("name", stuff.name_, StageColor[stuff.quality_]);
    auto& icon = cell.keep<ComStuffHead>("icon");
    icon.isScale = true;
    // A treasure shows its level under the icon, and `foot` is then ignored.
    return icon.updateUI(stuff).showLv(stuff.kind_ == StuffKind::treasure ? levelText(stuff.lv_) : foot);
}

}  // namespace

void WeaponBabyStren::initUI() {
    loadDialog("CSB/HeroSys/WeaponBabyStren.csb", Outside::tap);
    ui_.button("btnAdd", {.picture = anniu(2), .text = getLanText("WBabyAtuoAdd"), .sound = Click::silent},
               [this] { autoAdd(); });
}

void WeaponBabyStren::updateUI() {
    const WeaponBabyModule* piece = treasure();
    const bool rises = piece && piece->lv_ < levelCap();
    showFace(ui_, piece);
    ui_.text("lvNow", piece ? levelText(piece->lv_) : unknownText);
    ui_.text("offerLb11", piece ? piece->offerWord_ : unknownText);
    ui_.text("offer1Now", piece ? Json(piece->myoffernum_) : Json(unknownText));
    // These stand for a treasure that can't rise. For one that can, `showGrowth()` writes over
    // them, so it has to run later.
    for (const char* next : {"lvNext", "offer1Next"}) ui_.text(next, piece ? maxText : "");
    for (const char* part : {"feeding", "btnAdd", "costLb", "costNode"}) ui_.show(part, rises);
    ui_.marks("arrow_tip", rises ? INT32_MAX : 0);
    // At the cap the button only confirms, and `strengthen()` then closes the dialog.
    ui_.button("btnStrengthen", {anniu(2), getLanText(rises ? "gwdStrengthen" : "T_sure")}, [this] { strengthen(); });
    ui_.show("btnStrengthen", piece != nullptr);
    if (!rises) return;
    showGrowth(*piece);
    showSlots();
}

void WeaponBabyStren::showGrowth(const WeaponBabyModule& piece) {
    const WeaponBabyModule::Progress reached = piece.getLvExpPercent(piece.current_exp_ + feed_.exp());
    ui_.text("lvNext", levelText(reached.lv));
    // The level is set on a temporary copy, so the player's own piece keeps its values.
    ui_.text("offer1Next", WeaponBabyModule(piece).update({{"lv", reached.lv}}).myoffernum_);
    ui_.amount("costNode", "gold", feed_.exp());

    const LevelCurve curve(the<DICT>().serverTreasureExpCfg, std::to_string(piece.quality_));
    const int64_t begins = curve.expOf(piece.lv_);
    // Both ends are counted from the start of the present level. If level 3 begins at 300 and
    // level 4 at 500, 350 points give 50 of 200. Once the feed reaches a higher level this bar is
    // emptied, and "expAdd" alone shows how far into that level it gets.
    ui_.bar("expNow", reached.lv > piece.lv_ ? 0 : piece.current_exp_ - begins, curve.expOf(piece.lv_ + 1) - begins);
    ui_.get<Progress>("expAdd").setPercent(feed_.isEmpty() ? 0 : reached.percent);
}

void WeaponBabyStren::showSlots() {
    for (size_t slot = 0; slot < feed_.slots.size(); ++slot) {
        const Ui cell = ui_.part(slotName(slot));
        const StuffInfo stuff = TreasureFeed::stuffOf(feed_.slots[slot]);
        showMaterial(cell, stuff.exists() ? stuff : StuffInfo::ofPicture("IMGUI/Stuff/Item/add.png"), "").onClick =
            [this, slot] { choose(slot); };
        if (!stuff.exists()) cell.text("name", getLanText("WBabyInfoTipStr2"), Palette::aside);
    }
}

// An open popup was made for the piece shown before, and its callback would still write to
// `feed_`, so both go together.
void WeaponBabyStren::turned() {
    feed_ = {};
    if (popup_) popup_->deleteMe();
}

// Needs a treasure, which the callers check first. The level counted is the one that the chosen
// materials already reach. With a cap of 80 and a player at level 30, a feed that reaches 29
// leaves room and one that reaches 30 doesn't.
bool WeaponBabyStren::hasRoom() const {
    const int level = treasure()->getLvExpPercent(treasure()->current_exp_ + feed_.exp()).lv;
    if (level < std::min(levelCap(), user().lv_)) return true;
    showToast(getLanText(level >= levelCap() ? "WBabyInfoTip6" : "WBabyInfoTip7"));
    return false;
}

void WeaponBabyStren::choose(size_t slot) {
    // Only an empty slot needs room. A filled one opens regardless, so that its material can still
    // be swapped or taken out.
    if (isBusy() || !treasure() || (feed_.slots[slot].empty() && !hasRoom())) return;
    popup_ = open<WeaponBabyChoose>(*this, feed_, slot, treasure()->utid_, [this, slot](std::string material) {
        feed_.slots[slot] = std::move(material);
        updateUI();
    });
}

void WeaponBabyStren::autoAdd() {
    constexpr int qualityTaken = 3;
    if (isBusy() || !treasure()) return;
    // Starts over from an empty feed, so earlier choices are lost and the first check judges the
    // treasure as it is. That is also why the early return has to redraw.
    feed_ = {};
    if (!hasRoom()) return updateUI();
    for (std::string& slot : feed_.slots) {
        // Asked again for each slot, because the answer depends on what `feed_` holds by now.
        const std::vector<std::string> choices = feed_.choices(treasure()->utid_);
        const auto next = std::ranges::find_if(choices, [](const std::string& material) {
            const WeaponBabyModule* spare = the<WeaponBabyData>().getAllUserWeaponBabyByUWid(material);
            // An id that is no treasure of the player's is taken as it comes; a spare treasure is
            // taken only at this one quality.
            return !spare || spare->quality_ == qualityTaken;
        });
        if (next == choices.end()) break;
        slot = *next;
        // Checked after the material is in, so the last one may carry the feed past the bound, but
        // none follows it.
        if (!hasRoom()) break;
    }
    updateUI();
    if (feed_.isEmpty()) showToast(getLanText("WBabyInfoTip8"));
}

void WeaponBabyStren::strengthen() {
    const WeaponBabyModule* piece = treasure();
    if (!piece || isBusy()) return;
    if (piece->lv_ >= levelCap()) return deleteMe();
    if (piece->lv_ >= user().lv_) return showToast(getLanText("WBabyInfoTip7"));
    // A point of experience costs one gold, so the sum of points is also the price.
    if (feed_.exp() > user().gold_) return showToast(getLanText("T_noGold"));
    if (feed_.isEmpty()) return showToast(getLanText("WBabyInfoTip5"));
    const std::string dearest = feed_.dearest();
    if (dearest.empty()) return useUp();
    popup_ = open<TipNode>(*this, TipNode::okCancel(getLanText("WBabyQuestion", dearest), [this] { useUp(); }));
}

// May run long after the tap, from the confirmation, so the treasure is looked up anew.
void WeaponBabyStren::useUp() {
    const WeaponBabyModule* piece = treasure();
    if (!piece) return;
    // Kept for `forged()`, which can tell a gained level from mere experience only by comparing.
    levelBefore_ = piece->lv_;
    forge(Req::TreasureLvUp, {{"treasure", piece->utid_}, {"costs", feed_.costs()}},
          KarmaOrigin{piece->used_by_, KarmaOrigin::Type::treasure, KarmaOrigin::Method::level, piece->lv_});
}

void WeaponBabyStren::forged() {
    feed_ = {};
    // Found by the id that was sent, not by what the dialog shows now.
    const WeaponBabyModule* fed = the<WeaponBabyData>().getAllUserWeaponBabyByUWid(sent()["treasure"].toText());
    showToast(fed && fed->lv_ > levelBefore_ ? getLanText("WBabyInfoTip9", fed->lv_) : getLanText("WBabyInfoTipStr1"));
}

// `entries_` is built from the member `feed_`, as the parameter has been moved from by then.
// `feed_` must therefore stay declared before `entries_`.
WeaponBabyChoose::WeaponBabyChoose(TreasureFeed feed, size_t slot, std::string_view fedUtid,
                                   Callback<std::string> onChosen)
    : CLayerBase{{.bDark = true}},
      feed_(std::move(feed)),
      entries_(feed_.choices(fedUtid)),
      onChosen_(std::move(onChosen)) {
    // The empty id stands for taking the material out, which makes sense only for a filled slot.
    if (!feed_.slots[slot].empty()) entries_.insert(entries_.begin(), "");
}

void WeaponBabyChoose::initUI() {
    loadDialog("CSB/HeroSys/WeaponBabyChoose.csb", Outside::tap);
    // Also true for an empty list, and for one that holds nothing but the entry for taking out.
    ui_.show("noItem", std::ranges::all_of(entries_, &std::string::empty));
    ui_.grid("list", {120, 130}, "CSB/HeroSys/MaterialCell.csb", entries_,
             [this](const Ui& cell, const std::string& material) { fill(cell, material); })
        .reload();
}

void WeaponBabyChoose::fill(const Ui& cell, const std::string& material) {
    auto& icon = material.empty()
                     ? showMaterial(cell, StuffInfo::ofPicture("IMGUI/Stuff/Item/remove.png"), "")
                     : showMaterial(cell, TreasureFeed::stuffOf(material), std::to_string(feed_.countLeft(material)));
    icon.onClick = [this, material] {
        onChosen_(material);
        deleteMe();
    };
}
