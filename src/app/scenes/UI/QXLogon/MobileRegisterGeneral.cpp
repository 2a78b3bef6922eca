/*
 * Checks the typed password and passes it on with the number and calling code from QXLogonData,
 * which the number screen must have stored before.
 */
#include "app/scenes/UI/QXLogon/MobileRegisterGeneral.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Player/QXLogonData.h"
#include "rules/protocol/InputChecks.h"

void MobileRegisterGeneral::initUI() {
    loadPanel("MobileRegisterGeneral");
    ui_.button("confirmBtn", {anniu(3), getLanText("MobileRegisterGeneralTip2")}, [this] { next(); });
    chainFields({"password/entry"}, [this] { next(); });
}

void MobileRegisterGeneral::next() {
    const std::string password = typed("password/entry");
    // An unfit password is turned away here, before any request.
    if (!ComFunc::isRightPassWord(password)) return showToast(getLanText("RegisterLayerTip8"));
    registerOrBind(the<QXLogonData>().mobileNumber, password, the<QXLogonData>().countryCode);
}
