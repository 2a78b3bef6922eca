/*
 * Shows the player's gear and heroes in one grid whose contents depend on tab_ and subTab_. Tabs
 * lead to showView, which rebuilds the grid, and updateUI then fills ids_ from idsOfView; cells
 * look their piece up in the store by id. A tap opens a detail popup with arrows, a SmithyAction
 * dialog or the rebirth prompt. Requests confirmed in those last two are sent from here, so their
 * answers arrive in cbRequest even if the dialog has gone.
 */
#include "app/scenes/UI/MainCity/Smithy/SmithyEqList.h"

#include "app/Common/Awards/AwardShowInstance.h"
#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Icons/ComHeroHead.h"
#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Gear/ArmorData.h"
#include "app/Data/Gear/EquipData.h"
#include "app/Data/Gear/WeaponBabyData.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Rules/Awards.h"
#include "app/Data/Rules/GameTime.h"
#include "app/Data/Rules/OwnedCount.h"
#include "app/Openers/City.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/HeroSys/Gear/Armor/ArmorInfoLayer.h"
#include "app/scenes/UI/HeroSys/Gear/SmithyCellNode.h"
#include "app/scenes/UI/HeroSys/Gear/Treasure/WeaponBabyInfoLayer.h"
#include "app/scenes/UI/HeroSys/Gear/Weapon/WeaponInfoLayer.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "app/scenes/UI/MainCity/Pack/PackReborn.h"
#include "app/scenes/UI/MainCity/Smithy/SmithyAction.h"
#include "rules/trade/Bag.h"

namespace {

// Serves weapons and treasures alike: the piece must be unworn and have something to give back.
// Level 1 with refining 0 is left out, level 1 with refining 1 is let in.
bool canBeReset(const auto& piece) {
    return piece.used_by_.empty() && (piece.lv_ > 1 || piece.refinelv_ > 0);
}

std::vector<std::string> treasureIds(bool onlyToReset) {
    std::vector<const WeaponBabyModule*> found;
    for (const auto& [utid, treasure] : the<WeaponBabyData>().getAllUserWeaponBaby())
        if (!onlyToReset || canBeReset(treasure)) found.push_back(&treasure);
    // Best first: quality decides, then refining, level and type id, so quality 4 at level 1
    // stands before quality 3 at level 50. Full ties keep the store's order.
    std::ranges::stable_sort(found, std::greater{}, [](const WeaponBabyModule* one) {
        return std::tie(one->quality_, one->refinelv_, one->lv_, one->tid_);
    });
    std::vector<std::string> ids;
    for (const WeaponBabyModule* treasure : found) ids.push_back(treasure->utid_);
    return ids;
}

// The filter runs after the sort and keeps its order. Without weakestFirst that is the order of
// getAllUserEquipsOder. `wanted` is a plain function pointer, so a lambda passed here can't
// capture anything.
std::vector<std::string> weaponIds(bool (*wanted)(const EquipModule&), bool weakestFirst) {
    EquipData::Weapons found = the<EquipData>().getAllUserEquipsOder();
    if (weakestFirst)
        std::ranges::stable_sort(found, {}, [](const EquipModule* one) {
            return std::tie(one->pinji_, one->mypower_, one->refinelv_, one->lv_, one->wid_);
        });
    std::vector<std::string> ids;
    for (const EquipModule* weapon : found)
        if (wanted(*weapon)) ids.push_back(weapon->uwid_);
    return ids;
}

// Tags count up from firstTag in the order of the language table: three titles from 2 get the tags
// 2, 3 and 4, at x = 0, 180 and 360. The table must therefore keep the order of the enum whose
// values the callback expects.
BtnListNode& addTabRow(Node& holder, std::string_view titlesKey, int firstTag, Callback<int> onTab) {
    BtnListNode::Items tabs;
    for (const Json& title : Language::getLanTable(titlesKey).items())
        tabs.push_back({.itag = firstTag + int(tabs.size()),
                        .pt = {180.f * float(tabs.size()), 0},
                        .text = title.toText(),
                        .fontsiz = 24,
                        .fucb = onTab});
    return holder.add<BtnListNode>(tabs);
}

}  // namespace

CLayerBase* FromCity::smithy(Node& city, SmithyTab tab) {
    return &open<SmithyEqList>(city, tab == SmithyTab::treasures);
}

void SmithyEqList::initUI() {
    ui_ = Ui::load(*conetenttNode, "CSB/MainCity/Smithy/SmithyEqList.csb");
    ui_.button("btnOreSale", {anniu(5), getLanText("SmithyOreSale"), 30, Click::sure, 0.8f}, [this] { goToOreSale(); });
    NewbieDialog::addMyHand(&ui_.get("hand"));
    auto& caption = ui_.get("caption1").add<ColorLabel>();
    caption.addString(getLanText("SmithyEqListTip1"), QualityColor::gold);
    caption.addString(getLanText("SmithyEqListTip2"), Palette::bad);
    caption.addString(getLanText("SmithyEqListTip3"), QualityColor::gold);
    caption.setCenter();
    addTabs();
    // While a popup is open the list is left alone, because the arrows step through ids_ as it
    // was; closing the popup brings it up to date.
    afterMerge(*this, Merge::heroPower, [this] {
        if (!detail_) updateUI();
    });
}

void SmithyEqList::addTabs() {
    actionTabs_ = &addTabRow(ui_.get("actionTabs"), "SmithyActionTabs", decomposeWeapons,
                             [this](int subTab) { showView(actions, subTab); });
    rebornTabs_ =
        &addTabRow(ui_.get("rebornTabs"), "SmithyRebornTabs", 1, [this](int subTab) { showView(reborn, subTab); });
    // Two of the main tabs have a row of their own. They only set that row to its first button,
    // whose callback then calls showView with the sub-tab, so both inner rows have to exist before
    // this one is used.
    tabs_ = &addTabRow(ui_.get("tabs"), "SmithyTabs", weapons, [this](int tab) {
        if (tab == actions) return actionTabs_->setState(decomposeWeapons);
        if (tab == reborn) return rebornTabs_->setState(1);
        showView(tab, 0);
    });
}

void SmithyEqList::cbEnterAnim() {
    BaseDlg1::cbEnterAnim();
    // The first view is chosen only here, from the tab given to the constructor. Until then list_
    // is null and updateUI does nothing.
    tabs_->setState(tab_);
}

void SmithyEqList::showView(int tab, int subTab) {
    // Both are set before anything else, since idsOfView and the cell callbacks read them.
    tab_ = tab;
    subTab_ = subTab;
    ui_.show("actionTabs", tab == actions);
    ui_.show("rebornTabs", tab == reborn);
    ui_.show("oreSale", tab == actions && subTab == decomposeWeapons);
    ui_.show("caption1", tab == reborn && subTab == 1);
    ui_.show("caption2", tab == reborn && subTab == 2);

    // The views differ in cell type and holder, so the grid is made anew. With ids_ emptied,
    // updateUI sees a change from 0 and reloads as soon as the new view has an entry.
    if (list_) list_->remove();
    ids_.clear();
    if (tab == reborn)
        list_ = &ui_.grid("heroList", {143, 160}, "CSB/MainCity/Pack/NamedIcon.csb", ids_,
                          [this](const Ui& cell, const std::string& cid) {
                              auto& head = cell.keep<ComHeroHead>("icon");
                              head.updateUI(the<CardData>().getAllUserCardsByUcid(cid)).showName();
                              head.onClick = [this, cid] { askRebirth(cid); };
                          });
    else
        list_ = &ui_.grid<SmithyCellNode>(
            tab == actions ? "actionList" : "gearList", SmithyCellNode::shape, ids_,
            [this](SmithyCellNode& cell, const std::string& uid, int index) { fillGear(cell, uid, index); });
    updateUI();
}

std::vector<std::string> SmithyEqList::idsOfView() const {
    // The treasure tab lists all treasures; under the actions tab only those that can be reset.
    if (listsTreasures()) return treasureIds(tab_ == actions);
    // A weapon of quality 1 is listed only while a hero wears it.
    if (tab_ == weapons)
        return weaponIds([](const EquipModule& one) { return one.quality_ >= 2 || !one.used_by_.empty(); }, false);
    // Worn weapons and those flagged bornequip_ can't be broken up, so they aren't offered.
    if (tab_ == actions && subTab_ == decomposeWeapons)
        return weaponIds([](const EquipModule& one) { return one.used_by_.empty() && !one.bornequip_; }, true);
    if (tab_ == actions) return weaponIds(canBeReset<EquipModule>, true);
    std::vector<std::string> ids;
    if (tab_ == armor)
        for (const ArmorModule* piece : the<ArmorData>().getAllUserArmorsOder()) ids.push_back(piece->uaid_);
    else
        for (const CardModule& hero : the<CardData>().getAllUserCardsRebornSort()) ids.push_back(hero.cid_);
    return ids;
}

void SmithyEqList::updateUI() {
    if (!list_) return;
    // The old size is compared with the new: 12 and 12 only refreshes the cells, 12 and 11 reloads
    // the grid.
    const size_t before = std::exchange(ids_, idsOfView()).size();
    before == ids_.size() ? list_->refresh() : list_->reload();
    ComFunc::shwNoTip(ui_.get("empty"), {}, ids_.size());
    ui_.text("oreNum", ComFunc::getNumById("7_item"));
    // The guide belongs to the weapon tab alone. Its first cell is looked up inside the callback,
    // when the steps are asked for, and not when they are offered.
    if (tab_ != weapons || NewbieDialog::getOpenStep() != "2_5") return;
    NewbieDialog::offer(
        *this,
        [this] {
            return GuideSteps{{.serverStep = "2_5", .myStep = 3, .touchNode = list_->cellAt(0), .tableView = list_}};
        },
        0.3);
}

// The tap keeps both uid and index: an action needs only the piece, but the popup needs its place
// in ids_ so that the arrows can go on from there.
void SmithyEqList::fillGear(SmithyCellNode& cell, const std::string& uid, int index) {
    const auto onTap = [this, uid, index] {
        MusicDirector::playUISure();
        tab_ == actions ? askAction(uid) : openDetail(size_t(index));
    };
    if (listsTreasures())
        cell.updateUI(the<WeaponBabyData>().getAllUserWeaponBabyByUWid(uid), onTap);
    else if (tab_ == armor)
        cell.updateUI(the<ArmorData>().getAllUserArmorsByUaid(uid), onTap);
    else
        cell.updateUI(the<EquipData>().getAllUserEquipsByUWid(uid), onTap);
}

void SmithyEqList::askAction(const std::string& uid) {
    // One dialog at a time, and none while an earlier request is unanswered.
    if (action_ || awaitsAnswer(*this)) return;
    // The sub-tab becomes a Kind by subtraction, resetTreasures (4) - 2 = 2 being
    // Kind::resetTreasure, so both enums must keep the same order.
    auto& dialog = open<SmithyAction>(*this, SmithyAction::Kind(subTab_ - decomposeWeapons), uid);
    dialog.onConfirm = [this](Request request, const Json& fields, Shown shown) { send(request, fields, shown); };
    action_ = dialog;
}

void SmithyEqList::openDetail(size_t index) {
    // The index was stored when the cell was filled, and ids_ may have become shorter since.
    if (detail_ || index >= ids_.size()) return;
    shownIndex_ = index;
    const GearShown shown{
        .uid = ids_[index], .isSmithy = true, .onJump = WeakCallback<>{*this, [this] { deleteMe(); }}};
    const auto dropArrows = [this] {
        if (arrows_) arrows_->remove();
    };
    if (tab_ == weapons) {
        detail_ = open<WeaponInfoLayer>(*this, shown);
    } else if (tab_ == treasures) {
        detail_ = open<WeaponBabyInfoLayer>(*this, shown);
    } else {
        auto& page = open<ArmorInfoLayer>(*this, shown);
        // Only the armour popup reports a stage-up, and the arrows are removed for it.
        page.onStageUp = dropArrows;
        detail_ = page;
    }
    if (!detail_) return;
    // Changes made in the popup reach the list here, after the arrows have gone.
    detail_->onClose = [this, dropArrows](Changed) {
        dropArrows();
        updateUI();
    };

    arrows_ = addLBChild(make<Node>());
    const Ui arrows = Ui::load(*arrows_, "CSB/MainCity/Smithy/Arrows.csb");
    arrows.button("btnPrevious", {"IMGUI/Common/arrow1.png"}, [this] { browse(-1); });
    arrows.button("btnNext", {"IMGUI/Common/arrow1.png"}, [this] { browse(1); });
}

// The list stays as it was while a popup is open, but refining and feeding use pieces up.
void SmithyEqList::browse(int way) {
    // Steps through the old ids_ but stops only at pieces that the view would still list. At most
    // one full round is made, so if none is left the popup stays as it is.
    const std::vector<std::string> left = idsOfView();
    for (size_t tried = 0; detail_ && tried < ids_.size(); ++tried) {
        // Adding the size first keeps the sum from going below zero: with 5 ids, going back from 0
        // gives (0 + 5 - 1) % 5 = 4.
        shownIndex_ = size_t(int(shownIndex_ + ids_.size()) + way) % ids_.size();
        if (std::ranges::count(left, ids_[shownIndex_]) > 0) return detail_->showPiece(ids_[shownIndex_]);
    }
}

void SmithyEqList::askRebirth(const std::string& cid) {
    MusicDirector::playUISure();
    const std::string pill = subTab_ == 1 ? Bag::rebirthPill : Bag::phoenixPill;
    // The callback is made before the dialog it has to close, so both share this holder, which is
    // filled once the dialog is open. The reference in it is weak and is tested before use.
    const auto dialog = std::make_shared<Weak<CLayerBase>>();
    const auto confirmed = [this, pill, dialog](const std::string& hero, Shown shown) {
        // If another request is still unanswered nothing is sent, but the prompt closes all the
        // same.
        if (!awaitsAnswer(*this)) send(Req::CardCardInit, {{"cid", hero}, {"use_item", pill}}, shown);
        if (*dialog) (*dialog)->deleteMe();
    };
    *dialog = open<PackRebornConfirmLayer>(*this, cid, pill, confirmed, true);
}

void SmithyEqList::cbRequest(Request request, const Json& reply) {
    updateUI();
    // A rebirth answers with its awards under "init_back"; for the other requests the whole reply
    // is the award, and the dialog that asked is closed if it is still there.
    if (request == Req::CardCardInit) {
        AwardShowInstance::packShowWard(Json::array({reply["init_back"]}), AwardShowInstance::Force::list);
        return;
    }
    if (action_) action_->deleteMe();
    ComFunc::showAwardAlert(Json::array({reply}));
}

void SmithyEqList::goToOreSale() {
    const DateTable date = ComFunc::getDateWithZone();
    // On Tuesday (wday 3) 04:59 is refused and 05:00 is let through. BUYSERVER lifts the limit
    // altogether.
    const bool onSale = date.wday % 2 == 1 && date.hour >= 5;  // Sunday, Tuesday, Thursday, Saturday
    if (!onSale && !BUYSERVER) return void(showToast(getLanText("SmithyTip5")));
    checkJumpWithType("goToActivityIron");
    deleteMe();
}
