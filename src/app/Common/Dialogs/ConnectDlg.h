#pragma once

#include "app/Common/Screens/Ui.h"
#include "app/Network/NetDialog.h"
#include "engine/scene/Node.h"

// The network dialog: a spinner that appears after 0.3 s, a message with a button, or an apology for a fault of the
// server. It takes no touches beside its buttons. Opened by `openConnectDlg`; its owner removes it.
class ConnectDlg final : public Layer {
public:
    explicit ConnectDlg(NetDialog wanted) : wanted_(std::move(wanted)) {}

    static Ui loadSpinner(Node& parent);  // the box that says "Connecting...", turning

private:
    void init() override;
    void onExit() override;
    void showConnecting();
    void showError();
    void showApology();

    NetDialog wanted_;
};
