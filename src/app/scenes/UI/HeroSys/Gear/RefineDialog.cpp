/*
 * Shows what the next refine level of a weapon or treasure brings and costs, and asks the server
 * for it. The base class runs the whole flow; the subclass answers step(), a copy of the piece's
 * present values, taken anew for each redraw and each tap. The Sort given to the constructor holds
 * the node names, request fields and texts that differ between the two. A tap runs the checks in
 * refine() before anything is sent, and the reply redraws the dialog in cbRequest.
 */
#include "app/scenes/UI/HeroSys/Gear/RefineDialog.h"

#include <cmath>

#include "app/Data/Gear/EquipData.h"
#include "app/Data/Gear/WeaponBabyData.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Player/UserData.h"
#include "app/scenes/UI/HeroSys/Gear/GearFace.h"
#include "app/scenes/UI/HeroSys/Growth/CostRow.h"

namespace {

constexpr size_t materialsShown = 4;

// Rounded, or a factor of 1.01 would show the last bits of its subtraction.
std::string bonusText(double rate) {
    // The rate is a factor: 1.125 comes to a bonus of 12.5 percent, and 1 to none. Six decimals
    // survive the rounding.
    return "+" + Json(std::round((rate * 100 - 100) * 1e6) / 1e6).toText() + "%";
}

}  // namespace

void RefineDialog::initUI() {
    loadDialog(sort_.layout, Outside::tap);
    ui_.button("btnCondition", {"IMGUI/Common/helpIcon.png"}, [this] { CommonRules::showDlg(sort_.rules); });
    materials_ = &ui_.keep<CostRow>("costStuff", shown_.onJump);
    materials_->showNames();
}

void RefineDialog::updateUI() {
    const std::optional<Step> now = step();
    const bool rises = now && now->level < now->top;
    const std::string beyond = now ? maxText : "";
    ui_.text("lvNow", now ? formatText("+%d", now->level) : unknownText);
    ui_.text("lvNext", rises ? formatText("+%d", now->level + 1) : beyond);
    ui_.text(sort_.valueLabels + "Now", now ? bonusText(now->rateNow) : unknownText);
    ui_.text(sort_.valueLabels + "Next", rises ? bonusText(now->rateNext) : beyond);
    ui_.marks("arrow_tip", rises ? INT32_MAX : 0);
    for (const char* part : {"costLb", "costNode"}) ui_.show(part, rises);
    if (rises) ui_.amount("costNode", "gold", now->gold);
    // At the top the row is given an empty cost, or it would keep the materials of the last step.
    showMaterials(rises ? now->cost : Cost{});
    // At the top the same button turns into a plain confirmation, and refine() then closes the
    // dialog.
    ui_.button("btnRefine", {anniu(2), getLanText(rises ? "JingLian" : "T_sure")}, [this] { refine(); });
    ui_.show("btnRefine", now.has_value());
    showHead();
}

void RefineDialog::showMaterials(const Cost& cost) {
    std::vector<CostRow::Cell> cells;
    for (const auto& [id, count] : cost) {
        StuffInfo stuff = ComFunc::getStuffInfoById(id);
        // Spare pieces are counted by the subclass, which knows the piece being refined; other
        // materials keep the count that came with their info.
        if (id.find(sort_.typeWord) != id.npos) stuff.num_ = countSpares(id);
        cells.push_back({std::move(stuff), count});
    }
    // Best quality first; equal ones keep the order of the cost. The cut to four that follows only
    // limits what is shown, since refine() checks the full cost.
    std::ranges::stable_sort(cells, std::greater{}, [](const CostRow::Cell& cell) { return cell.stuff.quality_; });
    cells.resize(std::min(cells.size(), materialsShown));
    materials_->show(std::move(cells));
}

void RefineDialog::refine() {
    const std::optional<Step> now = step();
    // The check for a piece comes first because countSpares and spareIds use it unchecked.
    // isSending keeps a second tap from asking twice while a request is under way.
    if (!now || isSending(sort_.request) || !sort_.mayRefine()) return;
    if (now->level >= now->top) return deleteMe();
    // Materials are checked before gold, so a player who lacks both is told about the materials.
    if (!isCovered(now->cost, sort_.typeWord, [this](std::string_view kind) { return countSpares(kind); }))
        return showToast(getLanText("notEnough"));
    if (now->gold > user().gold_) return showToast(getLanText("T_noGold"));

    std::vector<Json> spares;
    // Only spare pieces are named in the request, by their unique ids; other materials and the
    // gold are not listed.
    for (const auto& [id, count] : now->cost)
        if (id.find(sort_.typeWord) != id.npos)
            if (const auto ids = spareIds(size_t(count))) spares.assign(ids->begin(), ids->end());
    // Kept for the toast, as the popup may be turned to another piece before the reply comes, and
    // that piece's level would be the wrong one to announce.
    levelAsked_ = now->level + 1;
    ComFunc::setKarmaOrg({now->used_by, sort_.karmaType, KarmaOrigin::Method::refine, now->level});
    // With no spares the field holds an empty object, not an empty array.
    send(sort_.request,
         {{sort_.uidField, now->uid}, {sort_.sparesField, spares.empty() ? Json::object() : Json::array(spares)}});
}

void RefineDialog::cbRequest(Request, const Json&) {
    // Marks the change so that the page below hears of it when this dialog closes. The redraw then
    // takes a new step, with the new level's price.
    markChanged();
    updateUI();
    showToast(getLanText(sort_.doneText, levelAsked_));
}

// typeWord is searched for anywhere in a material's id, so "weapon" needn't stand at its start.
// mayRefine is a static function and can be passed before the object is complete.
WeaponRefineNew::WeaponRefineNew(GearShown shown)
    : RefineDialog(std::move(shown), {.layout = "CSB/HeroSys/WeaponRefineNew.csb",
                                      .valueLabels = "power",
                                      .rules = "weaponRefine",
                                      .typeWord = "weapon",
                                      .karmaType = KarmaOrigin::Type::weapon,
                                      .request = Req::WeaponUpRefine,
                                      .uidField = "uwid",
                                      .sparesField = "cost_uwids",
                                      .doneText = "WeaponRefineNewTip1",
                                      .mayRefine = mayRefineWeapons}) {}

std::optional<RefineDialog::Step> WeaponRefineNew::step() const {
    const EquipModule* piece = weapon();
    if (!piece) return {};
    // Copied out of the record, which lasts only until the next reply. rateNext is asked for even
    // at the top, where updateUI doesn't show it.
    return Step{.uid = piece->uwid_,
                .used_by = piece->used_by_,
                .level = piece->refinelv_,
                .top = piece->refinemaxlv_,
                .rateNow = piece->getPowerRefineRate(),
                .rateNext = piece->getPowerRefineRate(piece->refinelv_ + 1),
                .cost = piece->refineCost_,
                .gold = piece->refineGold_};
}

void WeaponRefineNew::showHead() {
    showFace(ui_, weapon());
    // The test for a weapon has to come first, as used_by_ is read from it.
    showRedTip("btnRefine", weapon() && the<CardData>().checkRedTipWeaponRefineById(weapon()->used_by_));
}

// Needs a piece. Both callers see to that: updateUI passes an empty cost without one, and refine()
// returns early.
int64_t WeaponRefineNew::countSpares(std::string_view kind) const {
    return the<EquipData>().getRefineNumById(kind, weapon()->uwid_);
}

std::optional<std::vector<std::string>> WeaponRefineNew::spareIds(size_t count) const {
    return the<EquipData>().getRefineUwidById(weapon()->wid_, weapon()->uwid_, count);
}

// The value nodes are "offer1Now" and "offer1Next", built from valueLabels.
WeaponBabyRefineNew::WeaponBabyRefineNew(GearShown shown)
    : RefineDialog(std::move(shown), {.layout = "CSB/HeroSys/WeaponBabyRefineNew.csb",
                                      .valueLabels = "offer1",
                                      .rules = "babyRefine",
                                      .typeWord = "treasure",
                                      .karmaType = KarmaOrigin::Type::treasure,
                                      .request = Req::TreasureRefineUp,
                                      .uidField = "utid",
                                      .sparesField = "cost_utids",
                                      .doneText = "WBabyInfoTip3",
                                      .mayRefine = mayRefineTreasures}) {}

std::optional<RefineDialog::Step> WeaponBabyRefineNew::step() const {
    const WeaponBabyModule* piece = treasure();
    if (!piece) return {};
    return Step{.uid = piece->utid_,
                .used_by = piece->used_by_,
                .level = piece->refinelv_,
                .top = piece->refinemaxlv_,
                .rateNow = piece->getRefineRate(),
                .rateNext = piece->getRefineRate(piece->refinelv_ + 1),
                .cost = piece->refineCost_,
                .gold = piece->refineGold_};
}

void WeaponBabyRefineNew::showHead() {
    showFace(ui_, treasure());
    // Names the bonus a second time, beside the label that showFace fills, and has to cover a
    // missing treasure itself.
    ui_.text("offerLb11", treasure() ? treasure()->offerWord_ : unknownText);
}

int64_t WeaponBabyRefineNew::countSpares(std::string_view kind) const {
    return the<WeaponBabyData>().getRefineNumById(kind, treasure()->utid_);
}

// Called from refine() alone, after step() has found a treasure.
std::optional<std::vector<std::string>> WeaponBabyRefineNew::spareIds(size_t count) const {
    return the<WeaponBabyData>().getRefineUtidById(treasure()->tid_, treasure()->utid_, count);
}
