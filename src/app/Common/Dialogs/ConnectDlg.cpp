#include "app/Common/Dialogs/ConnectDlg.h"

#include "CommDef.h"
#include "app/Common/Buttons/QVButton.h"
#include "app/Common/Buttons/UIButtonEx.h"
#include "app/Common/Sound/MusicDirector.h"
#include "app/Data/Rules/Colors.h"
#include "app/Language/Language.h"
#include "app/Network/HttpComm.h"
#include "app/Openers.h"
#include "engine/draw/ColorLayer.h"
#include "engine/draw/FrameAnimation.h"
#include "engine/scene/Director.h"
#include "engine/widgets/Layout.h"

using Language::getLanText;

namespace {

constexpr double hiddenAtFirst = 0.3;  // seconds
constexpr float tallestMessage = 420;  // leaves the buttons on the flattest screen
constexpr char confirmPicture[] = "IMGUI/Common/anniu2.png";

std::vector<std::string> spinnerFrames() {
    std::vector<std::string> files;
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
    the<HttpComm>().isHttpConn = false;
    wanted_.onGone();
}

// Most requests are over before it shows, and then nothing has been loaded for it.
void ConnectDlg::showConnecting() {
    after(hiddenAtFirst, [this] {
        const Layout ui = Layout::load(*this, "CSB/Net/Connecting.csb");
        ui.get("spinner").add<FrameAnimation>(spinnerFrames(), 1.0 / 30);
        if (wanted_.state != NetDialog::State::updatingTables) return;
        ui.root().size.width = 340;
        Label& text = ui.get<Label>("netText");
        text.setBox({230, 0});
        text.setText(getLanText("theSameToSame"));
    });
}

void ConnectDlg::showError() {
    const Layout ui = Layout::load(*this, "CSB/Net/Error.csb");
    Label& text = ui.get<Label>("netText");
    text.setText(wanted_.message);
    if (text.size.height > tallestMessage) {
        text.setBox({text.size.width, tallestMessage});
        text.setShrinksToFit(true);
    }
    ui.get("top").pos.y = ui.root().size.height += text.size.height;

    const UIButtonEx::Caption caption{getLanText(wanted_.status == 502 ? "reTryNet" : "T_sure"), 26, AnniuOLColor[2]};
    ui.get("netConfirm").add<UIButtonEx>(confirmPicture, caption).onClick = [this] { confirm(); };
    if (!wanted_.onClose) return;
    ui.get("netClose").add<UIButtonEx>("IMGUI/Common/close.png").onClick = [this] {
        MusicDirector::playUIClose();
        wanted_.onClose();
    };
}

void ConnectDlg::showApology() {
    add<ColorLayer>(Color{0, 0, 0, 100}, the<Director>().visibleSize()).pos.y = -pos.y;
    const Layout ui = Layout::load(*this, "CSB/Net/Apology.csb");
    const QVButton::Caption caption{.text = getLanText("T_sure"), .labOutLine = AnniuOLColor[2], .labLinesize = 3};
    ui.get("netConfirm").add<QVButton>(confirmPicture, caption).onClick = [this] { confirm(); };
    ui.get("netClose").add<QVButton>("IMGUI/Common/back.png").onClick = [this] { confirm(); };
}

void ConnectDlg::confirm() const {
    MusicDirector::playUISure();
    wanted_.onConfirm();
}
