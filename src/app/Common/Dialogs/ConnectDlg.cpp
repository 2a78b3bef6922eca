/*
 * Shows the state of a network request on the running scene. The state and status it is opened
 * with choose one of three views: a spinner, a message or an apology. The buttons only run the
 * callbacks they were given and don't remove the dialog themselves; its leaving is reported
 * through `onGone`. From init() to onExit() it keeps the shared `isHttpConn` flag set.
 */
#include "app/Common/Dialogs/ConnectDlg.h"

#include "CommDef.h"
#include "app/Common/Screens/Ui.h"
#include "app/Language/Language.h"
#include "app/Network/HttpComm.h"
#include "app/Openers.h"
#include "engine/draw/ColorLayer.h"
#include "engine/draw/FrameAnimation.h"
#include "engine/scene/Director.h"

using Language::getLanText;

namespace {

constexpr double hiddenAtFirst = 0.3;  // seconds
constexpr float tallestMessage = 420;  // leaves the buttons on the flattest screen

std::vector<std::string> spinnerFrames() {
    std::vector<std::string> files;
    // Gives the pictures 2 to 12, then 1, then 2 again: 11 becomes 12, 12 becomes 1 and 13 becomes
    // 2.
    for (int frame = 1; frame <= 13; ++frame) files.push_back(formatText("IMGUI/Load/loading/%d.png", frame % 12 + 1));
    return files;
}

}  // namespace

Node& openConnectDlg(NetDialog wanted) {
    return the<Director>().running().add<ConnectDlg>(std::move(wanted));
}

void ConnectDlg::init() {
    z = ZorderNetDlg;
    pos.y = SCALEOFFSET();
    the<HttpComm>().isHttpConn = true;
    if (wanted_.state != NetDialog::State::error) return showConnecting();
    wanted_.status == 15 || wanted_.status == 500 ? showApology() : showError();
}

void ConnectDlg::onExit() {
    // Cleared first, so that `onGone` already finds the flag down.
    the<HttpComm>().isHttpConn = false;
    wanted_.onGone();
}

// Most requests are over before it shows, and then nothing has been loaded for it.
Ui ConnectDlg::loadSpinner(Node& parent) {
    const Ui ui = Ui::load(parent, "CSB/Net/Connecting.csb");
    ui.get("spinner").add<FrameAnimation>(spinnerFrames(), 1.0 / 30);
    return ui;
}

void ConnectDlg::showConnecting() {
    after(hiddenAtFirst, [this] {
        const Ui ui = loadSpinner(*this);
        if (wanted_.state != NetDialog::State::updatingTables) return;
        ui.root().size.width = 340;
        Label& text = ui.get<Label>("netText");
        text.setBox({230, 0});
        text.setText(getLanText("theSameToSame"));
    });
}

void ConnectDlg::showError() {
    const Ui ui = Ui::load(*this, "CSB/Net/Error.csb");
    Label& text = ui.get<Label>("netText");
    text.setText(wanted_.message);
    if (text.size.height > tallestMessage) {
        text.setBox({text.size.width, tallestMessage});
        text.setShrinksToFit(true);
    }
    // The message's height comes on top of the layout's own: 200 and a message of 100 make 300,
    // and the top part moves up there.
    ui.get("top").pos.y = ui.root().size.height += text.size.height;

    ui.button("netConfirm", {anniu(2), getLanText(wanted_.status == 502 ? "reTryNet" : "T_sure"), 26},
              wanted_.onConfirm);
    if (wanted_.onClose)
        ui.button("netClose", {.picture = "IMGUI/Common/close.png", .sound = Click::close}, wanted_.onClose);
}

void ConnectDlg::showApology() {
    // Undoes the shift that init() gave the dialog, or the shade would be off by SCALEOFFSET().
    add<ColorLayer>(Color{0, 0, 0, 100}, the<Director>().visibleSize()).pos.y = -pos.y;
    const Ui ui = Ui::load(*this, "CSB/Net/Apology.csb");
    ui.button("netConfirm", {anniu(2), getLanText("T_sure"), 35}, wanted_.onConfirm);
    // Closing the apology counts as confirming it.
    ui.button("netClose", {"IMGUI/Common/back.png"}, wanted_.onConfirm);
}
