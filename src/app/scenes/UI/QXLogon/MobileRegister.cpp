/*
 * Lets the player pick a region and type a number, then asks for a code to be sent to it. picking_
 * decides whether the picker or the form is seen, and updateUI() redraws both from it and region_.
 * Number and calling code go to QXLogonData, where the later screens find them.
 */
#include "app/scenes/UI/QXLogon/MobileRegister.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Player/QXLogonData.h"

namespace {

std::string labelOf(const QXProtocol::Region& region) {
    return Language::getLanTable("MobileRegisterTip3")[region.key].toText().append(region.callingCode);
}

}  // namespace

void MobileRegister::initUI() {
    loadPanel("MobileRegister");
    ui_.onTap("region", [this] {
        picking_ = !picking_;
        updateUI();
    });
    ui_.made<TapArea>("region").isSwitch = true;
    ui_.button("confirmBtn", {anniu(3), getLanText("MobileRegisterTip1")}, [this] { next(); });
    chainFields({"number/entry"}, [this] { next(); });
}

// The picker takes the place of the number and the button.
void MobileRegister::updateUI() {
    ui_.text("regionName", labelOf(*region_));
    ui_.get("regionArrow").rotation = picking_ ? 180 : 0;
    ui_.show("picker", picking_);
    ui_.show("form", !picking_);
    int rows = 0;
    for (const QXProtocol::Region& other : QXProtocol::regions()) {
        // The chosen region is left out by comparing addresses, so region_ must point into
        // regions() itself and not to a copy. Rows are numbered only for the others, without a
        // gap.
        if (&other == region_) continue;
        const std::string row = "region" + std::to_string(++rows);
        ui_.text(row + "/name", labelOf(other));
        ui_.onTap(
            row, [this, &other] { select(other); }, Click::silent);
    }
}

void MobileRegister::select(const QXProtocol::Region& region) {
    region_ = &region;
    picking_ = false;
    updateUI();
}

void MobileRegister::next() {
    const std::string number = typed("number/entry"), callingCode(region_->callingCode);
    if (!region_->isRightNum(number)) return showToast(getLanText("MobileRegisterTip4"));
    // The values are captured as they were sent, so typing during the wait can't change what is
    // stored. They are stored before the report, because the report opens the screen that reads
    // them.
    ask(QXOp::getVerification, {number, callingCode}, [=, this](const Json&) {
        the<QXLogonData>().mobileNumber = number;
        the<QXLogonData>().countryCode = callingCode;
        report(QXEvent::verify);
    });
}
