// The rows of the network dialog's forms, each met on a real request.

#include "app/Common/Screens/BaseScene.h"
#include "app/Network/NetDialog.h"
#include "app/Openers.h"
#include "app/Screens/ScreenTable.h"

namespace {

// The fault is set before the request goes out, so that the request of MainEnterTitle is the one
// that meets it.
auto meeting(Fault fault) {
    return [fault](TestStage& stage) {
        stage.server().failNext(fault);
        BaseScene::current()->send(Req::MainEnterTitle);
    };
}

// Opens the dialog directly in its state, with no request behind it, and takes it off again after
// a delay of 2.
void updateTables(TestStage&) {
    openConnectDlg({NetDialog::State::updatingTables}).run(seq(delay(2), removeSelf()));
}

}  // namespace

SCREENS(Network) {
    return {
        {"ConnectDlg-connecting", meeting(Fault::late(2)), ScreenRow::byItself},
        {"ConnectDlg-tables", updateTables, ScreenRow::byItself},
        {"ConnectDlg-refused", meeting(Fault::refuse(1, "You haven't earned that title yet.")), "netClose"},
        {"ConnectDlg-retry", meeting(Fault::httpStatus(502)), "netConfirm"},
        {"ConnectDlg-apology", meeting(Fault::refuse(15)), "netClose"},
    };
}
