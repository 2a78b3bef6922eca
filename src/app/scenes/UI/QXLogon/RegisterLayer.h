#pragma once

#include "app/scenes/UI/QXLogon/QXScreen.h"

// The mail form: registers an account under a mail address, or binds the guest to one.
class RegisterLayer final : public QXScreen {
public:
    using QXScreen::QXScreen;

private:
    void initUI() override;
    void confirm();
};
