#pragma once

#include "app/scenes/UI/QXLogon/QXScreen.h"

// The choice between a mail address and a mobile number, for a new account.
class RegisterDlg : public QXScreen {
public:
    using QXScreen::QXScreen;

protected:
    void offer(const std::string& textKey, QXEvent byMail, QXEvent byMobile);  // its texts end in 1 to 3

private:
    void initUI() override { offer("RegisterDlgTip", QXEvent::mail, QXEvent::mobile); }
};

// The same choice, for the guest to be bound to.
class BindEmailDlg final : public RegisterDlg {
public:
    using RegisterDlg::RegisterDlg;

private:
    void initUI() override { offer("BindEmailDlgTip", QXEvent::bindmail, QXEvent::bindmobile); }
};
