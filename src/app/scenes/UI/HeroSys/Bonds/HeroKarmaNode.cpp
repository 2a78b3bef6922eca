/*
 * Draws the five bond rows of the shown hero and counts the active ones. Each redraw starts from
 * the stores: redraw hands a row to showHeroBond or showGearBond, which compares what the player
 * has with what the bond asks for, and both end in showStatus for the name, bonus and colour. The
 * count rests on what these two answer, the colour also on the level in karmaStatus_.
 */
#include "app/scenes/UI/HeroSys/Bonds/HeroKarmaNode.h"

#include "app/Common/Icons/ComHeroHead.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Gear/EquipData.h"
#include "app/Data/Gear/WeaponBabyData.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Rules/OwnedCount.h"
#include "app/Openers/Heroes.h"
#include "app/scenes/UI/HeroSys/Bonds/BondBonus.h"
#include "app/scenes/UI/HeroSys/Book/HeroBookLayer.h"

namespace {

// Places 0 to 2 are hero bonds, 3 is the weapon and 4 the treasure.
constexpr size_t weaponPlace = 3, places = 5, seats = 5;
constexpr float seatPitch = 106;
constexpr Color inactive{155, 155, 155};

// Null gives a default StuffInfo, which showGearBond tells apart with exists().
template <class Gear>
StuffInfo infoOf(const Gear* worn) {
    return worn ? StuffInfo(*worn) : StuffInfo();
}

}  // namespace

void HeroKarmaNode::initUI() {
    ui_.button("btnHelp", {.picture = "IMGUI/Common/helpIcon.png", .scale = 0.7f},
               [] { CommonRules::showDlg("karma"); })
        .zoomRect(1.5f);
    redraw();
}

void HeroKarmaNode::redraw() {
    int active = 0;
    for (size_t place = 0; place < places; ++place) {
        const Ui row = ui_.part("bond" + std::to_string(place + 1));
        // Both lists must reach this place, because the methods below index them without a check.
        const bool has = place < hero().karmaStatus_.size() && place < hero().karmaCfg_.size() &&
                         !hero().karmaCfg_[place].name.empty();
        row.show("content", has);
        // The bool answer adds 1 or 0.
        if (has) active += place < weaponPlace ? showHeroBond(row, place) : showGearBond(row, place);
    }
    ui_.text("activedNum", active);
}

bool HeroKarmaNode::showHeroBond(const Ui& row, size_t place) {
    const std::vector<std::string>& partners = hero().karmaCfg_[place].need_cards;
    const size_t listed = std::min(partners.size(), seats);
    std::vector<Ui> taken;
    size_t got = 0;
    for (size_t i = 0; i < seats; ++i) {
        const Ui seat = row.part("seat" + std::to_string(i + 1));
        seat.root().visible = i < listed && the<DICT>().getBaseCardByCid(partners[i]).exists();
        if (!seat.root().visible) continue;
        // Centres the row on 0: three partners stand at -106, 0 and 106, two at -53 and 53.
        seat.root().pos.x = seatPitch * (float(i) - float(listed - 1) / 2);
        got += showPartner(seat, partners[i]);
        taken.push_back(seat);
    }
    const bool complete = got == listed;
    // The light depends on the whole bond, so it has to wait until every seat has been counted.
    for (const Ui& seat : taken) seat.keep<ComHeroHead>("head").showLight(complete);
    showStatus(row, place, complete, formatText(" (%d/%d)", got, listed));
    return complete;
}

bool HeroKarmaNode::showPartner(const Ui& seat, const std::string& cid) {
    const CardModule* owned = the<CardData>().getAllUserCardsByUcid(cid);
    // A hero not owned is drawn from the base card, greyed, so its name and picture still show.
    const CardModule& partner = owned ? *owned : the<CardData>().getBaseCardByCid(cid);
    auto& head = seat.keep<ComHeroHead>("head");
    head.setNoHero(!owned);
    head.updateUI(partner).setDarkLee(!owned);
    head.onClick = [this, cid] { visit(cid); };
    seat.text("partner", partner.name_, owned ? HeroStageColor[partner.stage_] : inactive);
    return owned;
}

bool HeroKarmaNode::showGearBond(const Ui& row, size_t place) {
    const Bond& bond = hero().karmaCfg_[place];
    const bool ofWeapon = place == weaponPlace;
    const std::string& needed = ofWeapon ? bond.need_weapon : bond.need_treasure;
    const StuffInfo worn = ofWeapon ? infoOf(the<EquipData>().getAllUserEquipsByUcid(screen_.ucid()))
                                    : infoOf(the<WeaponBabyData>().getAllUserWeaponBabyByUcid(screen_.ucid()));
    const bool wears = worn.exists() && worn.id_ == needed;
    // A worn match keeps its own level and quality; otherwise the needed piece comes from its id
    // alone.
    StuffInfo shown = wears ? worn : ComFunc::getStuffInfoById(needed);
    // Replaces the count in either case with how many the player has.
    shown.num_ = ComFunc::getNumById(needed);

    auto& icon = row.keep<ComStuffHead>("icon");
    icon.updateUI(shown).showLv(wears && hero().karmaStatus_[place] >= 0 ? "Lv." + std::to_string(worn.lv_) : "");
    icon.setDarkLee(!wears);
    icon.showLight(wears);
    icon.onClick = [this, shown] {
        MusicDirector::playUISure();
        openGetWay(*this, shown, {.onJump = closeHeroList});
    };
    row.text("gearName", shown.name_, (ofWeapon ? WeaponStageColor : StageColor)[shown.quality_]);
    showStatus(row, place, wears);
    return wears;
}

void HeroKarmaNode::showStatus(const Ui& row, size_t place, bool fulfilled, std::string_view progress) {
    const Bond& bond = hero().karmaCfg_[place];
    const int level = hero().karmaStatus_[place];
    // Having the pieces is not enough: a level below 0 keeps the bond inactive.
    const bool active = fulfilled && level >= 0;
    const BondBonus bonus = BondBonus::of(bond, level);
    const Color color = active ? Color::white : inactive;
    // An active bond reads like "Lv.2 Name", an inactive hero bond like "Name (1/3)".
    row.text("karmaName", active ? formatText("Lv.%d %s", level, bond.name) : bond.name + std::string(progress), color);
    row.text("karmaStatus", active ? bonus.text : getLanText("HeroKarmaTip2"), color);
    row.picture("karmaProp", bonus.icon);
    // BondBonus lends the first level's icon to a level without a bonus, so the icon is hidden
    // here for that case.
    row.show("karmaProp", active && !bond.attr_bonus[std::to_string(level)].empty());
    // Must follow the status text, whose left edge decides where the icon goes.
    row.get("karmaProp").pos.x = row.get("karmaStatus").box().origin.x - 18;
}

void HeroKarmaNode::visit(const std::string& cid) {
    MusicDirector::playUISure();
    // An owned hero is shown in this same screen; another opens in the catalogue.
    if (the<CardData>().getAllUserCardsByUcid(cid)) return screen_.turnTo(cid);
    open<HeroBookLayer>(*this, cid);
}
