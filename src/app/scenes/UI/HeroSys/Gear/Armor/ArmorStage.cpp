/*
 * Gathers armour ids in a row of places and trades a full row for one new piece. An empty string
 * marks a free place, and pieces are looked up by id at each use instead of being held by pointer.
 * Taps on places and list cells go through put(), which redraws everything from the ids. A sent
 * merge locks the places until it is refused or until the icons have flown together, and then
 * showMerged() resets the row and presents the result.
 */
#include "app/scenes/UI/HeroSys/Gear/Armor/ArmorStage.h"

#include "app/Common/Awards/AwardShowInstance.h"
#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Data/Gear/ArmorData.h"
#include "app/scenes/UI/HeroSys/Gear/GearFace.h"

namespace {

const ArmorModule* pieceOf(std::string_view uaid) {
    return the<ArmorData>().getAllUserArmorsByUaid(uaid);
}

}  // namespace

void ArmorStage::initUI() {
    loadDialog("CSB/HeroSysNew/ArmorStage.csb", Outside::never);
    ui_.button("gwRuleBtnNode", {"IMGUI/Common/helpIcon.png"}, [] { CommonRules::showDlg("armorSage"); });
    ui_.get("shine").run(forever(seq(fadeIn(0.6), fadeOut(0.3))));
    for (size_t place = 0; place < places_.size(); ++place)
        iconAt(place).onClick = [this, place] {
            MusicDirector::playUISure();
            put(place, "");
        };
    list_ = &ui_.grid("list", armorCellShape, armorCellLayout, candidates_,
                      [this](const Ui& cell, const std::string& uaid) { fillCell(cell, uaid); });
    if (armor()) fillFrom(*armor());
}

// The first piece goes in as it is; the others must be below the last stage, share its bonus type,
// be at level 1 and be worn by nobody. With three such pieces `filled` ends at 4 and the fifth
// place stays empty.
void ArmorStage::fillFrom(const ArmorModule& first) {
    places_[0] = first.uaid_;
    size_t filled = 1;
    for (const ArmorModule* piece : the<ArmorData>().getAllUserArmorsOder())
        if (filled < places_.size() && piece != &first && piece->stage_ < ArmorData::maxStage &&
            piece->bonus_type_ == first.bonus_type_ && piece->lv_ == 1 && piece->used_by_.empty())
            places_[filled++] = piece->uaid_;
}

// Places count from 0 here and from 1 in the layout: place 0 is "place1".
ComStuffHead& ArmorStage::iconAt(size_t place) const {
    return ui_.keep<ComStuffHead>("place" + std::to_string(place + 1));
}

size_t ArmorStage::firstEmpty() const {
    // A failed search ends at places_.end(), so a full row answers places_.size().
    return size_t(std::ranges::find(places_, "") - places_.begin());
}

// One filled place is enough to tell the type, because list cells of another type cannot be put
// in. It is empty when no place holds a piece.
std::string ArmorStage::chosenType() const {
    std::string type;
    for (const std::string& uaid : places_)
        if (const ArmorModule* piece = pieceOf(uaid)) type = piece->bonus_type_;
    return type;
}

void ArmorStage::updateUI() {
    // This pass comes first because it empties places whose piece no longer exists. The
    // candidates, the fullness check and the cells below rely on that.
    for (size_t place = 0; place < places_.size(); ++place) {
        const ArmorModule* piece = pieceOf(places_[place]);
        iconAt(place).visible = piece != nullptr;
        if (piece)
            iconAt(place).updateUI(*piece).showLv(levelText(piece->lv_));
        else
            places_[place].clear();
    }

    candidates_.clear();
    for (const ArmorModule* piece : the<ArmorData>().getAllUserArmorsOder())
        if (piece->stage_ < ArmorData::maxStage && std::ranges::count(places_, piece->uaid_) == 0)
            candidates_.push_back(piece->uaid_);
    list_->refresh();
    ComFunc::shwNoTip(ui_.get("list"), ui_.get("list").size.center(), candidates_.size());

    const bool isFull = firstEmpty() == places_.size();
    ui_.button("comBtnNode", {anniu(isFull ? 2 : 6), getLanText("ArmorInfoTip1")}, [this] { merge(); });
    ui_.show("shine", isFull);
    // The node is visible while no merge is under way, and hidden during one.
    ui_.show("merging", !merging_);
}

void ArmorStage::fillCell(const Ui& cell, const std::string& uaid) {
    const ArmorModule* piece = pieceOf(uaid);
    cell.root().visible = piece != nullptr;
    if (!piece) return;
    const std::string type = chosenType();
    // An empty row accepts any type, and a full row accepts nothing. The answer is captured by the
    // tap handler, and stays right because each put() redraws the cells.
    const bool fits = firstEmpty() < places_.size() && (type.empty() || type == piece->bonus_type_);
    ComStuffHead& icon = showArmorCell(cell, *piece);
    icon.setDarkEx(!fits);
    icon.onClick = [this, uaid, fits] {
        MusicDirector::playUISure();
        if (fits) put(firstEmpty(), uaid);
    };
}

void ArmorStage::put(size_t place, std::string uaid) {
    // The places must keep matching the request that was sent, so taps are ignored until the merge
    // is over.
    if (merging_) return;
    // The last result may still be waiting for its delayed show(), which would bring it back over
    // the new choice if it were not stopped.
    ui_.get("centre").stopAllActions();
    ui_.show("centre", false);
    places_.at(place) = std::move(uaid);
    updateUI();
}

void ArmorStage::merge() {
    if (firstEmpty() < places_.size()) {
        // Only the opening piece can be of the last stage, since the filling and the list leave
        // such pieces out. It gets its own message instead of "notEnough".
        const ArmorModule* first = pieceOf(places_[0]);
        return showToast(getLanText(first && first->stage_ >= ArmorData::maxStage ? "Text_HeroStageUp2" : "notEnough"));
    }
    const std::vector<Json> uaids(places_.begin(), places_.end());
    // The lock is set after a successful send; if nothing went out, no answer would come to
    // release it.
    if (!send(Req::ArmorsUpStage, {{"armor", Json::array(uaids)}, {"bonus_type", chosenType()}})) return;
    merging_ = true;
    ui_.show("merging", false);
}

// The chosen ids are kept, so the same merge can be tried again.
void ArmorStage::cbRefused(Request) {
    merging_ = false;
    updateUI();
}

void ArmorStage::cbRequest(Request, const Json& reply) {
    constexpr double flight = 0.4;
    markChanged();
    for (size_t place = 0; place < places_.size(); ++place) {
        ComStuffHead& icon = iconAt(place);
        // Each icon moves in its own parent's coordinates, so the centre is converted separately
        // for each.
        const Point centre = ui_.get("centre").toNode(*icon.parent(), {});
        icon.run(together(moveTo(flight, centre), scaleTo(flight, 0)));
    }
    // `merging_` stays true during the flight. The new piece's id is the first key of the reply;
    // an empty reply gives "", and the row is then reset with no result shown.
    after(flight,
          [this, uaid = reply.isObject() && !reply.empty() ? reply.members().front().key : ""] { showMerged(uaid); });
}

void ArmorStage::showMerged(const std::string& uaid) {
    for (size_t place = 0; place < places_.size(); ++place) {
        ComStuffHead& icon = iconAt(place);
        // The flight left the icons at the centre with scale 0, so position and scale are restored
        // before the places are used again.
        icon.stopAllActions();
        icon.pos = {};
        icon.setScale(1);
    }
    places_ = {};
    merging_ = false;
    updateUI();

    const ArmorModule* made = pieceOf(uaid);
    if (!made) return;
    AwardShowInstance::packShowWard(std::vector<StuffInfo>{*made});
    ui_.keep<ComStuffHead>("centre").updateUI(*made).showLv(levelText(made->lv_));
    ui_.get("centre").run(seq(delay(0.2), show()));
}
