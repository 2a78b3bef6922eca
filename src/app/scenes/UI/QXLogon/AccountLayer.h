#pragma once

#include "app/scenes/UI/QXLogon/QXScreen.h"

// Logs in with a typed account and password.
class AccountLayer final : public QXScreen {
public:
    using QXScreen::QXScreen;

private:
    void initUI() override;
    void confirm();
};
