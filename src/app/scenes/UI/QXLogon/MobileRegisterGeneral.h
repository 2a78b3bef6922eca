#pragma once

#include "app/scenes/UI/QXLogon/QXScreen.h"

// The password for a mobile number whose code was right: registers the number, or binds the guest to it.
class MobileRegisterGeneral final : public QXScreen {
public:
    using QXScreen::QXScreen;

private:
    void initUI() override;
    void next();
};
