/*
 * Raises the star of one worn piece at a time. A press runs attempt, which checks gold and stones;
 * forge then plays the blows and sends the request, and cbRequest compares the piece's star with
 * the one noted before. busy_ spans that whole path and blocks turning, a second attempt and
 * leaving for stones. In automatic mode a try without gain goes back through attempt, so the cost
 * is checked again each round.
 */
#include "app/scenes/UI/Leader/Equipment/MainHeroEqAUpStarNode.h"

#include "app/Common/Dialogs/QuickAlert.h"
#include "app/Common/Effects/Forging.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/OwnedCount.h"
#include "app/Openers/Heroes.h"
#include "app/scenes/UI/Leader/Equipment/PieceViews.h"
#include "app/scenes/UI/Leader/MainHeroLayer.h"
#include "rules/leader/LeaderEquipment.h"

using namespace LeaderEquipment;

// Looks the piece up by id on each call, so callers must be ready for null, and cbRequest reads
// the star as it stands after the reply.
const LWeaponModule* MainHeroEqAUpStarNode::piece() const {
    return PieceViews::leader().getOneLWeapon(id_);
}

// The cost is filed under the star to be reached: a piece with 3 stars asks for the entry of star
// 4. Without a piece the result is an empty Json.
Json MainHeroEqAUpStarNode::nextCost() const {
    return piece() ? the<DICT>().getUpStarCost(piece()->star_ + 1, piece()->require_lv_) : Json();
}

void MainHeroEqAUpStarNode::initUI() {
    loadDialog("CSB/MainCity/MainHero/MainHeroEqAUpStarNode.csb");
    for (int position = 1; position <= LWeaponModule::positions; ++position)
        if (const auto* worn = PieceViews::leader().getEqTeamWithPos(position);
            worn && takesStars(worn->require_lv_, worn->stage_))
            eligible_.push_back(worn->ulweapon_);
    ui_.show("arrows", eligible_.size() > 1);
    ui_.button("btnLeft", {"IMGUI/Common/arrow1.png"}, [this] { turn(-1); }).zoomRect(1.4f);
    ui_.button("btnRight", {"IMGUI/Common/arrow1.png"}, [this] { turn(1); }).zoomRect(1.4f);
    ui_.button("btnSure", {anniu(2), getLanText("T_sure")}, [this] { dismiss(); });
    ui_.keep<ComStuffHead>("stone").onClick = [this] { seekStones(); };
    ui_.get("nextStar").run(forever(seq(fadeOut(0.5), fadeIn(0.5))));
}

void MainHeroEqAUpStarNode::updateUI() {
    const LWeaponModule* shown = piece();
    // The piece may have left the store since the dialog was opened; then there is nothing to
    // forge.
    if (!shown) return deleteMe();
    PieceViews::showFace(ui_, *shown, shown->firststage_);
    PieceViews::showStars(ui_.part("stars"), shown->star_);
    // At topStar there is no next star to place, price or rate, so showAttempt must not run.
    const bool atTop = shown->star_ >= topStar;
    ui_.show("maxView", atTop);
    ui_.show("attemptView", !atTop);
    ui_.show("nextStar", !atTop);
    if (!atTop) showAttempt(*shown);
}

void MainHeroEqAUpStarNode::showAttempt(const LWeaponModule& shown) {
    const auto percent = [](int64_t share) { return std::to_string(share) + "%"; };
    const Json cost = nextCost();
    // Lays the blinking star over the one to be won: on "star4" for a piece with 3 stars.
    ui_.get("nextStar").pos = ui_.get("star" + std::to_string(shown.star_ + 1)).pos;
    ui_.text("starsNow", shown.star_);
    ui_.text("starsNext", shown.star_ + 1);
    ui_.text("addNow", percent(the<DICT>().getUpStarAdd(shown.star_)));
    ui_.text("addNext", percent(the<DICT>().getUpStarAdd(shown.star_ + 1)));
    ui_.text("rate", percent(cost["rate"].toInt()));
    ui_.keep<ComStuffHead>("stone")
        .updateUI(ComFunc::getStuffInfoById(starStone))
        .showName()
        .showNum(cost["stone"].toInt());

    // Only colours the price and picks the button pictures. Both buttons still answer a tap, and
    // attempt decides whether the gold is enough. Gold equal to the cost doesn't count as poor.
    const bool poor = the<UserData>().getUserInfo().gold_ < cost["gold"].toInt();
    for (const char* price : {"goldOne", "goldAll"})
        ui_.amount(price, "gold", cost["gold"].toInt(), poor ? Color{255, 0, 0} : Color::white);
    ui_.button("btnOne", {anniu(poor ? 6 : 5), getLanText("upStarBtnOne")}, [this] { attempt(Mode::once); });
    ui_.button("btnAll", {anniu(poor ? 6 : 1), getLanText("upStarBtnAll")}, [this] { attempt(Mode::automatic); });
    ui_.made<StandardButton>("btnAll").isSwitch = true;  // a double tap that ends the trying doesn't resume it
}

void MainHeroEqAUpStarNode::turn(int way) {
    if (busy_) return;
    // Adding count keeps the step to the left from going below zero: with 3 pieces, from index 0,
    // (0 - 1 + 3) % 3 gives 2.
    const auto count = std::ssize(eligible_), index = std::ranges::find(eligible_, id_) - eligible_.begin();
    id_ = eligible_[size_t((index + way + count) % count)];
    updateUI();
}

void MainHeroEqAUpStarNode::attempt(Mode mode) {
    if (busy_ || !piece()) return;
    const Json cost = nextCost();
    if (!QuickAlert::showDlgGold(cost["gold"].toInt())) return;
    if (ComFunc::getNumById(starStone) < cost["stone"].toInt()) return showToast(getLanText("upStarTips3"));
    // Set only after both checks have passed, so a press that fails them leaves the dialog free.
    busy_ = true;
    mode_ = mode;
    starsBefore_ = piece()->star_;
    forge();
}

void MainHeroEqAUpStarNode::forge() {
    // A touch during the blows turns automatic into once: this try is still sent, but no other
    // follows it. busy_ takes the result of send, so the dialog is free again if that is false.
    const auto done = [this](bool touched) {
        if (touched) mode_ = Mode::once;
        busy_ = send(Req::LeaderUpWeaponStar, {{"weapon_id", id_}});
    };
    playForging(*this, forging_, ui_.root().pos, "putongduanzao", done, mode_ == Mode::automatic ? 3 : 1);
}

void MainHeroEqAUpStarNode::cbRequest(Request, const Json&) {
    // Must come before the repeat at the end, because attempt returns at once while busy_ is set.
    busy_ = false;
    MusicDirector::playUIEffect("qianghuaSuccess");
    const bool gained = piece() && piece()->star_ > starsBefore_;
    if (gained) markChanged();
    showToast(gained ? getLanText("upStarTips1", piece()->star_) : getLanText("upStarTips2"));
    updateUI();
    // Goes on only while the star hasn't risen: 4 before and 4 after tries again, 4 before and 5
    // after stops. A failed check in attempt ends the row too.
    if (!gained && mode_ == Mode::automatic) attempt(Mode::automatic);
}

void MainHeroEqAUpStarNode::seekStones() {
    if (busy_) return;
    // Climbs the parents to the leader screen and closes that whole screen; if none is found, only
    // this dialog closes.
    const auto closeLeaderScreen = [this] {
        for (Node* above = parent(); above; above = above->parent())
            if (auto* screen = dynamic_cast<MainHeroLayer*>(above)) return screen->deleteMe();
        deleteMe();
    };
    openGetWay(*this, ComFunc::getStuffInfoById(starStone), {.onJump = closeLeaderScreen});
}
