/*
 * Shows the gods in a sorted grid and answers a tap on one with the screen that fits its state.
 * updateUI rebuilds gods_ from the store and refreshes the grid, which draws its cells through
 * fill. That happens again after a merge of god or item data, and when the HeroTempleCfg, recruit
 * or detail screen closes. The city's ways into the temple and its trial are defined here too.
 */
#include "app/scenes/UI/MainCity/HeroTemple/HeroTempleList.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Rules/HFunc.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/Data/Temple/GachaData.h"
#include "app/Data/Temple/TempleData.h"
#include "app/Openers/GodTrial.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "app/scenes/UI/MainCity/HeroTemple/HeroTempleCfg.h"
#include "app/scenes/UI/MainCity/HeroTemple/HeroTempleDetailList.h"
#include "app/scenes/UI/MainCity/HeroTemple/HeroTempleRecruit.h"
#include "app/scenes/UI/MainCity/HeroTemple/TempleViews.h"

using namespace TempleViews;

namespace {

// Marks a cell's slots: placeable and composable ones get a sign of their own, a lacking one is
// only darkened, and a filled one is drawn plain.
void showSlots(const Ui& cell, const TempleModule& one) {
    for (size_t slot = 0; slot < maxSlots; ++slot) {
        const Ui place = cell.part(formatText("itemCase%d", slot + 1));
        place.root().visible = slot < one.slots().size();
        if (!place.root().visible) continue;
        const SlotState state = slotState(one, slot);
        place.keep<ComStuffHead>("icon").updateUI(item(one.slots()[slot])).setDarkEx(state != SlotState::filled);
        place.show("doEq", state == SlotState::placeable);
        place.show("doCom", state == SlotState::composable);
    }
}

}  // namespace

CLayerBase* FromCity::templeGods(Node& city) {
    return &open<HeroTempleList>(city);
}

void FromCity::templeTrial(CLayerBase& templeGods) {
    // The cast throws std::bad_cast for any other layer, so the caller has to pass the one that
    // templeGods returned.
    dynamic_cast<HeroTempleList&>(templeGods).cbGacha();
}

void HeroTempleList::initUI() {
    ui_ = Ui::load(*conetenttNode, "CSB/MainCity/HeroTemple/HeroTempleLayer.csb");
    ui_.button("gotoGachaBtnNode", {anniu(3), getLanText("HeroTempleTip7"), 33}, [this] { cbGacha(); });
    ui_.button("rulesBtnNode", {"IMGUI/Common/helpIcon.png"}, [] { CommonRules::showDlg("heroTemple"); });
    ui_.button("gotoTempleCfgBtnNode", {picture("H_T_cfg.png")},
               [this] { open<HeroTempleCfg>(*this).onClose = [this](Changed) { updateUI(); }; });
    grid_ = &ui_.grid("list", {285, 360}, "CSB/MainCity/HeroTemple/HeroTempleListCellNode.csb", gods_,
                      [this](const Ui& cell, const std::string& id) { fill(cell, id); });
    for (const Merge block : {Merge::god, Merge::gitem}) afterMerge(*this, block, [this] { updateUI(); });
    myNewBie();
}

void HeroTempleList::updateUI() {
    TempleData& temple = the<TempleData>();
    temple.setAllRedTip();
    gods_.clear();
    for (const auto& entry : temple.getAllUserTemple()) gods_.push_back(entry.first);
    // Sorts descending by state, then level, then negated id, which puts the smaller id first: at
    // equal state and level, id 3 precedes id 7 because -3 is greater than -7. Full ties keep the
    // store's order.
    std::ranges::stable_sort(gods_, std::greater{}, [](const std::string& id) {
        return std::tuple(god(id).getState(), god(id).lv_, -HFunc::checkCidInt(id));
    });
    // The grid is not handed the list again, so gods_ must be complete and sorted by now.
    grid_->refresh();
    showBonus(ui_, temple.getAllUserTempleAdd());
    UIRedTipEx::extend(ui_.get("gotoGachaBtnNode"), {88, 28}, the<GachaData>().getRedTip());
    UIRedTipEx::extend(ui_.get("gotoTempleCfgBtnNode"), {32, 30}, temple.getCfgRedTip());
}

void HeroTempleList::fill(const Ui& cell, const std::string& godId) {
    const TempleModule& one = god(godId);
    const bool locked = one.getState() == GodState::locked, owned = one.getState() == GodState::owned;
    // What is neither locked nor owned can be called, so exactly one of the three flags holds for
    // a cell.
    const bool callable = !locked && !owned;
    cell.root().name = godId;
    cell.picture("templeCellbag", picture("new_" + godId + ".jpg"));
    cell.picture("newTCover1", picture(locked ? "newTCover2.png" : "newTCover1.png"));
    cell.picture("gType", picture(formatText("%d.png", one.gtype_)));
    cell.picture("templeHeadName", picture("newName_" + godId + ".png"));
    UISpriteEx::setDimmed(cell.get("templeCellbag"), locked);
    for (const char* name : {"gType", "templeHeadName"}) cell.get(name).grey = locked ? Grey::stone : Grey::none;

    cell.show("locked", locked);
    cell.text("templeHeadLimit", one.open_desc_);
    cell.text("desc", one.desc_);
    cell.show("stars", !locked);
    showStars(cell, "tstar", one.star_);
    cell.show("owned", owned);
    cell.text("templeHeadLv", formatText("lv.%d", one.lv_));
    showDeckPlace(cell, "templeHeadPos", godId);
    showSlots(cell, one);

    // The id is captured by copy: the parameter may refer into gods_, which updateUI clears while
    // the cell's handlers still exist.
    const auto tapped = [this, godId] { openGod(godId); };
    // A callable god is opened by its button, a locked or owned one by the touch area. The two are
    // never shown together, and both lead to openGod.
    cell.show("btnNode", callable);
    cell.button("btnNode", {anniu(1), getLanText("Text_HeroTempleListCellNode1"), 35, Click::sure, 0.64f}, tapped);
    // The tip can be on at all times because it hangs on a button that only callable gods show.
    UIRedTipEx::extend(cell.get("btnNode"), {58, 16}, true, 0.8f);
    cell.show("touch", !callable);
    cell.onTap("touch", tapped);
    UIRedTipEx::extend(cell.get("marks"), {}, the<TempleData>().getRedTip(godId));
}

void HeroTempleList::openGod(const std::string& godId) {
    if (god(godId).getState() == GodState::locked) {
        open<HeroSkillInfoDlg>(*this, godId);
    } else if (god(godId).getState() == GodState::callable) {
        open<HeroTempleRecruit>(*this, godId).onClose = [this](Changed) {
            updateUI();
            // The guide is offered again here because recruiting a god may have brought the player
            // to its step.
            myNewBie();
        };
    } else {
        // The detail screen pages through owned gods only, so the index is counted anew in the
        // filtered list: with two callable gods ahead in the grid, the god at index 4 becomes
        // index 2.
        std::vector<std::string> owned = gods_;
        std::erase_if(owned, [](const std::string& id) { return god(id).getState() != GodState::owned; });
        const int index = int(std::ranges::find(owned, godId) - owned.begin());
        open<HeroTempleDetailList>(*this, owned, index).onClose = [this](Changed) { updateUI(); };
    }
}

void HeroTempleList::cbGacha() {
    // When checkOpen answers false, no trial opens and the temple stays. This holds for the city's
    // templeTrial as well, since it comes through here.
    if (ComFunc::checkOpen(Feature::barrack)) openGodTrial(*this).onClose = [this](Changed) { deleteMe(); };
}

void HeroTempleList::myNewBie() {
    // The step is put together inside the callback, so the button and the text are looked up after
    // the delay and not when the guide is requested.
    NewbieDialog::showNewbieDelay(*this, 0.3, [this] {
        NewbieDialog::showNewbieT(*this, {.serverStep = 16,
                                          .myStep = 4,
                                          .touchNode = ui_.get("gotoGachaBtnNode"),
                                          .text = getLanText("CityTipAEx4"),
                                          .tableView = grid_});
    });
}
