/*
 * Sends the same request twice: with preview true on opening, to learn the yield, and with preview
 * false once the player agrees to pay. cbRequest tells the two answers apart by the flag of the
 * request that was sent. The first leads to the offer, the second shows the awards and closes.
 */
#include "app/scenes/UI/GodWeapon/GodWeaponBorn.h"

#include "app/Common/Awards/AwardListNode.h"
#include "app/Common/Prompts/PaidAction.h"
#include "app/Data/Rules/Awards.h"
#include "app/scenes/UI/GodWeapon/GodWeaponViews.h"
#include "rules/leader/GodWeapons.h"

void GodWeaponBorn::initUI() {
    const LGWeaponModule* weapon = GodWeaponViews::owned(ulgwid_);
    if (!weapon) return deleteMe();
    loadDialog("CSB/MainCity/GodWeapon/GodWeaponBorn.csb");
    GodWeaponViews::showWeapon(ui_, *weapon);
    ui_.text("power", weapon->mygodpower_);
    ui_.text("level", weapon->lv_);
    ui_.button("recallBtnNode", {anniu(3), getLanText("T_cancel"), 30, Click::recall}, [this] { dismiss(); });
    // The button that pays is made in showOffer, so nothing can be spent before this answer has
    // come.
    send(Req::GWdRecastUlgw, {{"ulgw_ids", ulgwid_}, {"preview", true}});
}

void GodWeaponBorn::showOffer(const Json& yield) {
    ui_.show("offer");
    ui_.get("yield").add<AwardListNode>(ComFunc::NotCloneTidyAwardData(yield),
                                        AwardListNode::Params{.width = 725, .centred = true});
    ui_.amount("price", "coin", GodWeapons::recastPrice);
    ui_.button("sureBtnNode", {anniu(5), getLanText("T_sureEX")}, [this] {
        pay(*this, {.price = GodWeapons::recastPrice,
                    .request = Req::GWdRecastUlgw,
                    .data = {{"ulgw_ids", ulgwid_}, {"preview", false}}});
    });
}

void GodWeaponBorn::cbRequest(Request, const Json& reply) {
    if (sent()["preview"].toBool()) return showOffer(reply["all_items"]);
    ComFunc::showAwardAlert(Json::array({reply["all_items"]}));
    deleteMe(Changed::yes);
}

// Without a preview there is nothing to offer, so the dialog closes. A refused recast leaves the
// offer open for another try.
void GodWeaponBorn::cbRefused(Request) {
    if (sent()["preview"].toBool()) deleteMe();
}
