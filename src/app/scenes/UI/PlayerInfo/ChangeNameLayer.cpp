/*
 * Takes a new name from a text field and sends it to the server. The reply arrives in cbRequest(),
 * which announces the new name and closes the dialog as changed.
 */
#include "app/scenes/UI/PlayerInfo/ChangeNameLayer.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Rules/PlayerName.h"
#include "engine/widgets/TextField.h"
#include "rules/protocol/InputChecks.h"
#include "rules/trade/Prices.h"

void ChangeNameLayer::initUI() {
    loadDialog("CSB/PlayerInfo/ChangeNameLayer.csb", Outside::never);
    ui_.get<TextField>("newName").setRule(nameRule());
    ui_.text("price", renamePrice);
    ui_.button("btnSure", {anniu(2), getLanText("T_sure")}, [this] { rename(); });
    ui_.button("btnCancel", {anniu(3), getLanText("T_cancel"), 30, Click::close}, [this] { dismiss(); });
}

void ChangeNameLayer::rename() {
    const std::string newName = ui_.get<TextField>("newName").text();
    if (newName.empty()) return showToast(getLanText("nameWrong"));
    // While a rename is under way, a further press does nothing, so one visit can't send the
    // request twice.
    if (isSending(Req::MainGetName)) return;
    send(Req::MainGetName, {{"name", ComFunc::encodeURI(newName)}}, Shown{renamePrice});
}

void ChangeNameLayer::cbRequest(Request, const Json&) {
    // The name comes from UserData, not from the text field.
    QuickAlert::showDlgDefault(getLanText("ChangeNameTip4"), the<UserData>().getUserInfo().name_, "");
    deleteMe(Changed::yes);
}
