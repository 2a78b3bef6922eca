/*
 * Draws a hero's armour slots above a grid of the player's armour, and opens the popups behind
 * both. Slots and cells are redrawn from the stores, so a change needs no bookkeeping here beyond
 * the list of ids. A tap opens the comparison popup, whose detail button leads to the armour page.
 * When that page was reached from a slot, arrows turn it through the hero's worn pieces.
 */
#include "app/scenes/UI/HeroSys/Gear/Armor/HeroArmorNode.h"

#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Gear/ArmorData.h"
#include "app/Data/Heroes/CardModule.h"
#include "app/scenes/UI/HeroSys/Gear/Armor/ArmorInfoLayer.h"
#include "app/scenes/UI/HeroSys/Gear/Armor/HeroArmorAttributeTontrol.h"
#include "app/scenes/UI/HeroSys/Gear/GearFace.h"

namespace {

// Position 5 opens at hero stage 2, and position 6 at the office level from the configuration. The
// rest are never locked.
bool isLocked(const CardModule& hero, int pos) {
    if (pos == 5) return hero.stage_ < 2;
    return pos == 6 && hero.office_system_.lv < the<DICT>().serverMainCfg["armor_printed_stage"].toInt();
}

}  // namespace

void HeroArmorNode::initUI() {
    list_ = &ui_.grid("list", armorCellShape, armorCellLayout, owned_,
                      [this](const Ui& cell, const std::string& uaid) { fillCell(cell, uaid); });
    storesChanged();
}

void HeroArmorNode::updateUI() {
    screen_.updateHeroLayerNew();
    storesChanged();
}

void HeroArmorNode::storesChanged() {
    constexpr int64_t rowsThatLoseThePlace = 5;
    showSlots();
    // Rounds up to whole rows: nine pieces in four lanes are (9 + 3) / 4 = 3 rows. It reads
    // `owned_` at each call, so the old count must be taken before the list is cleared.
    const auto rows = [this] { return (std::ssize(owned_) + list_->lanes() - 1) / list_->lanes(); };
    const int64_t rowsBefore = rows();
    owned_.clear();
    for (const ArmorModule* piece : the<ArmorData>().getAllUserArmorsOder()) owned_.push_back(piece->uaid_);
    // A small change keeps the grid and refreshes it, while a jump of five rows or more reloads
    // it. In four lanes, going from 20 to 24 pieces refreshes, and from 20 to 40 reloads.
    if (std::abs(rows() - rowsBefore) < rowsThatLoseThePlace)
        list_->refresh();
    else
        list_->reload();
    ComFunc::shwNoTip(ui_.get("list"), ui_.get("list").size.center(), owned_.size());
}

void HeroArmorNode::showSlots() {
    for (int pos = 1; pos <= CardModule::armorSlots; ++pos) showSlot(pos);
}

void HeroArmorNode::showSlot(int pos) {
    const Ui slot = ui_.part("armorNode" + std::to_string(pos));
    auto& icon = slot.keep<ComStuffHead>("icon");
    // Hidden first, because the branches for a worn piece, a locked slot and no fitting piece
    // return without touching it.
    slot.show("btnEquip", false);
    // A worn piece is checked before the lock, so it stays visible and can be tapped even in a
    // slot that counts as locked.
    if (const ArmorModule* worn = hero().armorData(pos)) {
        icon.updateUI(*worn).showLv(levelText(worn->lv_));
        icon.onClick = [this, uaid = worn->uaid_] { openChoice(uaid, From::slot); };
        return;
    }
    if (isLocked(hero(), pos)) {
        icon.updateUI("IMGUI/BattleField/TeamConfirm/headLock.png").showLv("");
        icon.onClick = [pos] {
            MusicDirector::playUISure();
            // Stage 1 makes the text for position 5 name stage 2, the same bound that isLocked()
            // tests.
            showToast(armorRequirement(pos, 1));
        };
        return;
    }
    icon.updateUI(formatText("IMGUI/Stuff/Armor/armorBlank_%d.png", pos)).showLv("");
    // The icon is kept between redraws, so the handler of a piece worn earlier has to be dropped.
    icon.onClick = nullptr;
    const ArmorModule* pick = hero().getCanEquipArmor(pos);
    if (!pick) return;
    slot.show("btnEquip");
    const Json wear{{"ucid", hero().ucid_}, {"user_armor_id", pick->uaid_}, {"pos", pos}};
    slot.button("btnEquip", {"IMGUI/MainCityRes/HeroTempleRes/doEq.png"},
                [this, wear] { send(Req::ArmorsUsedBy, wear); })
        .zoomRect();
}

void HeroArmorNode::fillCell(const Ui& cell, const std::string& uaid) {
    const ArmorModule* piece = the<ArmorData>().getAllUserArmorsByUaid(uaid);
    cell.root().visible = piece != nullptr;
    if (piece) showArmorCell(cell, *piece).onClick = [this, uaid] { openChoice(uaid, From::list); };
}

void HeroArmorNode::openChoice(const std::string& uaid, From from) {
    MusicDirector::playUISure();
    // The weak handle makes the detail button do nothing once the tab is gone.
    const auto onDetail = [this, tab = Weak<Node>(*this), from](const std::string& chosen) {
        if (tab) openDetail(chosen, from);
    };
    open<HeroArmorAttributeTontrol>(*this, uaid, screen_.ucid(), onDetail).onClose = [this](Changed changed) {
        if (changed == Changed::yes) updateUI();
    };
}

void HeroArmorNode::openDetail(const std::string& uaid, From from) {
    auto& detail = open<ArmorInfoLayer>(*this, GearShown{.uid = uaid});
    detail.onClose = [this](Changed) { updateUI(); };

    std::vector<std::string> armorArr;
    for (int pos = 1; pos <= CardModule::armorSlots; ++pos)
        if (const ArmorModule* worn = hero().armorData(pos)) armorArr.push_back(worn->uaid_);
    // Arrows need at least two worn pieces to turn between, and a piece opened from the list has
    // no place in that order.
    if (from != From::slot || armorArr.size() < 2) return;

    // The position is shared, so it lasts from one arrow press to the next. With three pieces,
    // going back from 0 gives (0 - 1 + 3) % 3 = 2.
    const auto armorIdx = std::make_shared<ptrdiff_t>(std::ranges::find(armorArr, uaid) - armorArr.begin());
    // Merging opens over the page, and the arrows must not turn the piece beneath it.
    detail.onStageUp = [&screen = screen_] { screen.hideArrows(); };
    screen_.showArrowsOver(detail, [page = Weak(detail), armorArr, armorIdx](int way) {
        *armorIdx = (*armorIdx + way + std::ssize(armorArr)) % std::ssize(armorArr);
        if (page) page->showPiece(armorArr[size_t(*armorIdx)]);
    });
}
