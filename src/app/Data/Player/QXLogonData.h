#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/Weak.h"

// An account that has logged in on this device.
struct SavedAccount {
    enum class Kind { register_, quick };

    std::string account, password;
    Kind registerOrQuick = Kind::register_;
    int64_t timeStamp = 0;
    int index = 0;  // counted from 1

    bool isGuest() const { return registerOrQuick == Kind::quick; }
    std::string getNormalAccount() const;  // its name, as short as the login screen shows it
};

// The login at the account platform: who has logged in, the mobile number that is being registered, and the accounts
// that the device remembers. Their passwords are in `Passwords`, the rest in the settings. The session owns it.
class QXLogonData final : public virtual Mortal {
public:
    QXLogonData();

    std::optional<std::string> userUid, userToken, loginType;
    std::string mobileNumber, countryCode;

    void setLoginInitType();  // the edition's own

    // It becomes the latest. One that is known takes the password and keeps its kind.
    void setSaveAccountData(const std::string& account, const std::string& password, SavedAccount::Kind);
    std::vector<SavedAccount> getAccount();  // the latest last
    std::optional<SavedAccount> latest();
    void removeIndexAccount(int index);
    void removeAccount(std::string_view account);
};
