#pragma once

#include "app/Data/Player/QXLogonData.h"
#include "app/Host/Host.h"
#include "app/scenes/UI/QXLogon/QXScreen.h"

// The hub's first screen: the latest saved account or the guest login, the list of the others, and the social logins.
class QXLoginLayer final : public QXScreen {
public:
    using QXScreen::QXScreen;

private:
    void initUI() override;
    void initBtns();
    void logIn();
    void addSocialButton(std::string_view holder, const ButtonLook&,
                         bool (*login)(Owner, Callback<const Host::SocialLogin&>), std::string loginType);
    void showloginInfo();
    Ui addRow(size_t place, const std::string& text, Callback<> onTap);
    void removeAccount(const SavedAccount&);

    std::vector<SavedAccount> accounts_;  // the latest last
};
