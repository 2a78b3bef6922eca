/*
 * Confirms the breaking up or resetting of one piece in two steps. On opening it sends the request
 * with "show" set to true, and the answer fills the award list and brings the confirm button.
 * Confirming goes through the payment and hands the same request, now with "show" false, to
 * onConfirm, so the dialog itself sends nothing but the preview. kind_ chooses the texts, the
 * request and the price throughout.
 */
#include "app/scenes/UI/MainCity/Smithy/SmithyAction.h"

#include "app/Common/Awards/AwardListNode.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Prompts/PaidAction.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Gear/EquipData.h"
#include "app/Data/Gear/WeaponBabyData.h"
#include "app/Data/Rules/Awards.h"
#include "rules/trade/Smithy.h"

using enum SmithyAction::Kind;

void SmithyAction::initUI() {
    loadDialog("CSB/HeroSys/SmithyAction.csb", Outside::never);
    // A piece that is no longer in the store closes the dialog before anything is requested.
    if (!showPiece()) return deleteMe();
    ui_.text("title", getLanText(kind_ == decomposeWeapon ? "SmithyDecompose" : "SmithyReset"));
    ui_.text("eContentText", getLanText(kind_ == decomposeWeapon ? "SmithyTip3"
                                        : kind_ == resetWeapon   ? "SmithyTip2"
                                                                 : "SmithyTip1"));
    ui_.amount("price", "coin", Smithy::resetPrice);
    ui_.button("btnNode1", {anniu(3), getLanText("T_cancel"), 35, Click::recall, 0.8f}, [this] { dismiss(); });
    // Until this is answered there is only the cancel button, so nobody can confirm without having
    // seen the awards.
    send(request(), fields(true));
}

// Fills in the piece and sets price_, which the confirm button reads later. Returns false, with
// nothing drawn, if the store doesn't have the uid.
bool SmithyAction::showPiece() {
    const auto fact = [this](const std::string& row, const std::string& name, const Json& value) {
        ui_.text("numLabel" + row, name);
        // A row without a name loses its number as well, so a treasure with a single bonus shows
        // no stray figure.
        ui_.text("eNum" + row, name.empty() ? Json("") : value);
    };
    if (kind_ == resetTreasure) {
        const WeaponBabyModule* treasure = the<WeaponBabyData>().getAllUserWeaponBabyByUWid(uid_);
        if (!treasure) return false;
        ui_.put<ComStuffHead>("Node_3", *treasure);
        ui_.text("eTitle", treasure->name_, QualityColor::StageColor[treasure->quality_]);
        fact("1", treasure->offerWord_, treasure->myoffernum_);
        fact("2", treasure->offerWord2_, treasure->myoffernum2_);
        price_ = Smithy::resetPrice;
        return true;
    }
    const EquipModule* weapon = the<EquipData>().getAllUserEquipsByUWid(uid_);
    if (!weapon) return false;
    ui_.put<ComStuffHead>("Node_3", *weapon);
    ui_.text("eTitle", weapon->name_,
             (kind_ == resetWeapon ? QualityColor::StageColor : QualityColor::WeaponStageColor)[weapon->quality_]);
    fact("1", getLanText("WHero2"), weapon->mypower_);
    fact("2", getLanText("WHero3"), weapon->pinji_);
    fact("3", getLanText("WHero4"), weapon->myhit_right_);
    ui_.show("diamond", kind_ == resetWeapon && weapon->quality_ >= 2);
    // Only a reset costs anything here, by the weapon's quality; breaking up goes through the same
    // payment with a price of 0.
    price_ = kind_ == resetWeapon ? Smithy::weaponResetPrice(weapon->quality_) : 0;
    return true;
}

Request SmithyAction::request() const {
    return kind_ == decomposeWeapon ? Req::WeaponDisintegrate
           : kind_ == resetWeapon   ? Req::WeaponInit
                                    : Req::WeaponTreasureInit;
}

// Breaking up takes a list of ids even for one piece, while a reset takes a single id, under
// "uwid" for a weapon and "utid" for a treasure.
Json SmithyAction::fields(bool show) const {
    if (kind_ == decomposeWeapon) return {{"uwids", Json::array({uid_})}, {"show", show}};
    return {{kind_ == resetWeapon ? "uwid" : "utid", uid_}, {"show", show}};
}

void SmithyAction::cbRequest(Request, const Json& awards) {
    ui_.get("awards").add<AwardListNode>(ComFunc::NotCloneTidyAwardData(awards),
                                         AwardListNode::Params{.width = 570 / 0.8f, .centred = true});
    ui_.button("btnNode2", {anniu(2), getLanText("T_sureEX"), 35, Click::sure, 0.8f}, [this] {
        pay(*this, {.price = price_, .then = [this](Shown shown) { onConfirm(request(), fields(false), shown); }});
    });
}

// Without a preview there is nothing to confirm.
void SmithyAction::cbRefused(Request) {
    deleteMe();
}
