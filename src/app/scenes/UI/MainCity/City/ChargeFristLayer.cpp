/*
 * Shows the first top-up's awards as a row of icons, above a button that depends on how far the
 * player has got. The row is filled from the stored awards, or after a request when none are
 * stored yet. Claiming sends a second request, whose reply closes the layer and reports a change.
 */
#include "app/scenes/UI/MainCity/City/ChargeFristLayer.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/Awards.h"
#include "app/Data/Shops/ChargeData.h"
#include "app/Openers/Shops.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/FightCommon/FightOpeners.h"
#include "engine/figure/Figure.h"

void openFirstChargeAfterBattle(FightLayer& battle) {
    open<ChargeFristLayer>(battle, WeakCallback<>{battle, [&battle] { openTopUp(battle); }});
}

void ChargeFristLayer::initUI() {
    loadCsbFile("CSB/MainCity/City/ChargeFristLayer.csb");
    closeOnTouchOutside(ui_.get("poster"));
    addCloseButton(ui_.get("closeBtnNode"));
    showAwards();
    // With no awards stored, the call above has added no icons, so filling the row again on the
    // reply creates no duplicates.
    if (the<ChargeData>().getFirstChargeAwardInfo().empty()) send(Req::MainGetFirstChargeAwardInfo);
    // State 0 leads to topping up and 1 to claiming; any other state gets neither button.
    const int state = the<UserData>().getUserInfo().has_charged_;
    if (state == 0)
        ui_.button("cBtn", {anniu(5), getLanText("ComFuncRecharge"), 35}, [this] {
            deleteMe();
            onTopUp_();
        });
    if (state == 1)
        ui_.button("haveBtn", {anniu(5), getLanText("LingQue"), 35, Click::award},
                   [this] { send(Req::MainGetFirstChargeAward); });
}

void ChargeFristLayer::cbRequest(Request request, const Json&) {
    // Whatever is not the list of awards is taken as the answer to the claim.
    request == Req::MainGetFirstChargeAwardInfo ? showAwards() : deleteMe(Changed::yes);
}

void ChargeFristLayer::showAwards() {
    Node& row = ui_.get("awards");
    Point place;
    for (const ChargeData::FirstAward& entry : the<ChargeData>().getFirstChargeAwardInfo()) {
        // The place advances before an empty award is skipped, so that one leaves a gap: the third
        // entry sits at 330 even when the second shows nothing.
        place.x += 110;
        const std::vector<StuffInfo> things = ComFunc::NotCloneTidyAwardData(entry.award, AwardOrder::bestFirst);
        if (things.empty()) continue;
        // Only the first thing of each award gets an icon, which is why they are sorted best
        // first.
        auto& icon = row.add<ComStuffHead>(things.front());
        icon.showNum().addLongCall();
        icon.pos = place;
        icon.setScale(0.9f);
        if (entry.flash != 1) continue;
        auto& glints = row.add<Figure>("Img/UiSpine/redbag/redbag.ExportJson");
        glints.play("redbag");
        glints.pos = place;
        glints.setScale(1.2f);
    }
}
