#pragma once

#include "app/scenes/UI/QXLogon/QXScreen.h"

// The code that the phone was sent. Another can be asked for once a minute.
class MobileVerify final : public QXScreen {
public:
    using QXScreen::QXScreen;

private:
    void initUI() override;
    void startCountdown();
    void countDown();
    void getCode();
    void next();

    int counter_ = 0;  // seconds
    Handle ticker_;
};
