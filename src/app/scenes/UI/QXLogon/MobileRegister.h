#pragma once

#include "app/scenes/UI/QXLogon/QXScreen.h"

// The region and the mobile number, to which the platform is asked to send a code.
class MobileRegister final : public QXScreen {
public:
    using QXScreen::QXScreen;

private:
    void initUI() override;
    void updateUI() override;
    void select(const QXProtocol::Region&);
    void next();

    const QXProtocol::Region* region_ = &QXProtocol::regions().front();
    bool picking_ = false;
};
