/*
 * Checks the mail form on the spot and hands it to `registerOrBind`, which chooses between a new
 * account and binding the guest. The button and the return key of the last field both lead to
 * `confirm`.
 */
#include "app/scenes/UI/QXLogon/RegisterLayer.h"

#include "app/Common/Toolkit.h"
#include "rules/protocol/InputChecks.h"

void RegisterLayer::initUI() {
    loadPanel("RegisterLayer");
    ui_.button("confirmBtn", {anniu(3), getLanText("RegisterLayerTip5")}, [this] { confirm(); });
    chainFields({"account/entry", "password/entry", "again/entry"}, [this] { confirm(); });
}

void RegisterLayer::confirm() {
    const std::string address = typed("account/entry"), password = typed("password/entry");
    // The first check that fails shows its text and ends here, before anything is sent.
    if (!ComFunc::isRightEmail(address)) return showToast(getLanText("RegisterLayerTip6"));
    if (password != typed("again/entry")) return showToast(getLanText("RegisterLayerTip7"));
    if (!ComFunc::isRightPassWord(password)) return showToast(getLanText("RegisterLayerTip8"));
    registerOrBind(address, password);
}
