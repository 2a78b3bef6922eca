/*
 * Sends the typed gift code to the server when the button is pressed.
 */
#include "app/scenes/UI/PlayerInfo/GiftCodeLayer.h"

#include "app/Common/Toolkit.h"
#include "engine/widgets/TextField.h"
#include "rules/protocol/InputChecks.h"

void GiftCodeLayer::initUI() {
    loadDialog("CSB/PlayerInfo/GiftCodeLayer.csb", Outside::never);
    ui_.button("btnRedeem", {anniu(1), getLanText("changeToItem")}, [this] { redeem(); });
}

void GiftCodeLayer::redeem() {
    std::string code = ui_.get<TextField>("code").text();
    if (code.empty()) return showToast(getLanText("GiftCodeTip2"));
    // Spaces within the code go too, so "AB 12 CD" is sent as "AB12CD".
    std::erase(code, ' ');
    send(Req::FriendInputGiftCode, {{"gift_code", ComFunc::encodeURI(code)}});
}
