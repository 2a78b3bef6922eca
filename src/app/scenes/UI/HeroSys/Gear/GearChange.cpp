/*
 * Lets a hero swap its weapon or treasure for another that the player owns. The shared part draws
 * the hero, the worn piece and a ranked list of ids, in that order, and sends the equip request.
 * Each subclass supplies the drawing of the worn piece, the candidates and the filling of a cell.
 * The dialog stays open after a success and redraws itself with the new piece.
 */
#include "app/scenes/UI/HeroSys/Gear/GearChange.h"

#include "app/Common/Awards/AwardListNode.h"
#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Figures/ComHeroArmature.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Gear/EquipData.h"
#include "app/Data/Gear/WeaponBabyData.h"
#include "app/Data/Heroes/CardModule.h"
#include "app/scenes/UI/HeroSys/Gear/GearFace.h"
#include "app/scenes/UI/HeroSys/Gear/SmithyCellNode.h"
#include "rules/heroes/GearGrowth.h"

namespace {

// A piece without a related hero suits anyone.
bool isFor(const CardModule& hero, std::string_view relatedHero) {
    return relatedHero.empty() || relatedHero == hero.cid_;
}

std::vector<StuffInfo> kindsFor(const CardModule& hero) {
    std::vector<StuffInfo> kinds;
    the<DICT>().getAllBaseEquip().eachMember([&](std::string_view wid, const Json& row) {
        const bool isFine =
            row["right_weapon"].toInt() == hero.right_weapon_ && row["quality"].toInt() > 1 && row["pinji"].toInt() > 1;
        // The hero's default weapon is listed whatever its quality, but it must still pass the
        // related hero test like the rest.
        if ((isFine || wid == hero.default_weapon_) && isFor(hero, row["related_hero"].toText()))
            kinds.emplace_back(the<EquipData>().getBaseEquipByWid(wid));
    });
    // Lowest quality first; equal ones keep the dictionary's order.
    std::ranges::stable_sort(kinds, {}, &StuffInfo::quality_);
    return kinds;
}

// The ids of the listed pieces, the greatest rank first.
template <class Pieces>
std::vector<std::string> ranked(const Pieces& owned, auto isListed, auto rankOf) {
    // Pointers to the store's entries are sorted, which spares copying the pieces. They live only
    // within this call, and just the ids leave it.
    std::vector<const typename Pieces::value_type*> pieces;
    for (const auto& entry : owned)
        if (isListed(entry.second)) pieces.push_back(&entry);
    // Ranks are tuples compared field by field, so a later field counts only when the earlier ones
    // are equal. Full ties keep the store's order.
    std::ranges::stable_sort(pieces, std::greater{}, [&](const auto* entry) { return rankOf(entry->second); });
    std::vector<std::string> uids;
    for (const auto* entry : pieces) uids.push_back(entry->first);
    return uids;
}

}  // namespace

void GearChange::initUI() {
    loadDialog(layout_, Outside::press);
    list_ = &ui_.grid<SmithyCellNode>("listNode", SmithyCellNode::shape, uids_,
                                      [this](SmithyCellNode& cell, const std::string& uid) { fill(cell, uid); });
}

void GearChange::updateUI() {
    // showWorn() and candidates() use the hero unchecked, so this test must come before them.
    if (!hero()) return deleteMe();
    ui_.put<ComHeroArmature>("heroNode", shown_.ucid, ComHeroArmature::Options{.bUser = true});
    showWorn();
    uids_ = candidates();
    list_->refresh();
    Node& holder = ui_.get("listNode");
    ComFunc::shwNoTip(holder, holder.size.center(), uids_.size());
}

void GearChange::equip(Request request, std::string field, const std::string& uid, KarmaOrigin origin) {
    // A second tap while the same request is on its way is ignored.
    if (isSending(request)) return;
    MusicDirector::playUIEffect("wuqizhuangbeiBtn");
    // The origin is set right before the send that it describes.
    ComFunc::setKarmaOrg(std::move(origin));
    send(request, {{"ucid", shown_.ucid}, {std::move(field), uid}});
}

void GearChange::cbRequest(Request, const Json&) {
    markChanged();
    updateUI();
}

void WeaponChange::showWorn() {
    if (weapon()) the<EquipData>().recordRedTip(*weapon());
    showFace(ui_, weapon());
    ui_.put<AwardListNode>("canEqNode", kindsFor(*hero()),
                           AwardListNode::Params{.width = 540, .isShow = false, .force = true});
}

std::vector<std::string> WeaponChange::candidates() const {
    const CardModule& wearer = *hero();
    const auto fits = [&](const EquipModule& piece) {
        // A born weapon is offered only to the hero whose own default piece it is. Any other must
        // match both hands, and the related hero if it names one.
        return (!piece.bornequip_ || piece.uwid_ == wearer.default_weapon_id_) &&
               piece.right_weapon_ == wearer.right_weapon_ && piece.left_weapon_ == wearer.left_weapon_ &&
               isFor(wearer, piece.related_hero_);
    };
    return ranked(the<EquipData>().getAllUserEquips(), fits, [](const EquipModule& piece) {
        return std::tie(piece.mypower_, piece.pinji_, piece.refinelv_, piece.wid_);
    });
}

// A weapon keeps the mark that it had before it was put on.
void WeaponChange::fill(SmithyCellNode& cell, const std::string& uid) {
    const EquipModule* piece = the<EquipData>().getAllUserEquipsByUWid(uid);
    cell.updateUI(piece, [this, uid] {
        // The worn weapon is read at the tap, not when the cell was drawn, so the origin describes
        // what is really being replaced. With bare hands it gets level 1 and an empty id.
        const EquipModule* worn = weapon();
        equip(Req::WeaponUsedBy, "uwid", uid,
              {shown_.ucid, KarmaOrigin::Type::weapon, KarmaOrigin::Method::equip, worn ? worn->lv_ : 1,
               worn ? worn->uwid_ : ""});
    });
    cell.showRedTip(piece && piece->redtip_ && piece->used_by_.empty());
}

void WeaponBabyChange::showWorn() {
    the<WeaponBabyData>().recordRedTip(treasure());
    showFace(ui_, treasure());
    if (treasure()) return;
    // Without a treasure, the name, the offers and the level are blanked.
    for (const char* line : {"weaponName", "offerLb1", "offerLb2", "offerNum1", "offerNum2"}) ui_.text(line, "");
    ui_.keep<ComStuffHead>("weaponNode").showLv("");
}

std::vector<std::string> WeaponBabyChange::candidates() const {
    // A hero below the treasure stage sees an empty list, unless it already has a treasure to
    // swap.
    if (!treasure() && hero()->stage_ < GearGrowth::treasureHeroStage) return {};
    // No owned treasure is filtered out; refinement ranks first, then quality, then `tid_`.
    return ranked(
        the<WeaponBabyData>().getAllUserWeaponBaby(), [](const WeaponBabyModule&) { return true; },
        [](const WeaponBabyModule& piece) { return std::tie(piece.refinelv_, piece.quality_, piece.tid_); });
}

void WeaponBabyChange::fill(SmithyCellNode& cell, const std::string& uid) {
    const WeaponBabyModule* piece = the<WeaponBabyData>().getAllUserWeaponBabyByUWid(uid);
    cell.updateUI(piece, [this, uid] {
        const WeaponBabyModule* worn = treasure();
        equip(Req::WeaponTreasureUse, "utid", uid,
              {shown_.ucid, KarmaOrigin::Type::treasure, KarmaOrigin::Method::equip, worn ? worn->lv_ : 1,
               worn ? worn->utid_ : ""});
    });
    // Unlike a weapon's, this mark does not depend on whether someone uses the piece.
    cell.showRedTip(piece && piece->redtip_);
}
