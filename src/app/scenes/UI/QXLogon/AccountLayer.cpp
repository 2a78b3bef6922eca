/*
 * Sends the typed account and password to the login, and hands the same pair to the callback that
 * deals with the reply.
 */
#include "app/scenes/UI/QXLogon/AccountLayer.h"

#include "app/Common/Toolkit.h"

void AccountLayer::initUI() {
    loadPanel("AccountLayer");
    ui_.button("confirmBtn", {anniu(3), getLanText("AccountLayerTip3")}, [this] { confirm(); });
    chainFields({"account/entry", "password/entry"}, [this] { confirm(); });
}

void AccountLayer::confirm() {
    const std::string account = typed("account/entry"), password = typed("password/entry");
    ask(QXOp::login, {account, password}, savingAndVerifying(account, password));
}
