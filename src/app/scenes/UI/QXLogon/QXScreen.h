#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "rules/protocol/QXProtocol.h"

class TextField;

// What an account screen tells the hub, which alone decides what comes next.
enum class QXEvent {
    back,
    login_success,
    again_login,
    register_,
    bind,
    login,
    mail,
    mobile,
    bindmail,
    bindmobile,
    verify,
    registerGeneral,
};

// The base of the hub's screens: their panel, and the chains of requests that end in a login.
class QXScreen : public CLayerBase {
public:
    using Report = Callback<QXEvent>;

    explicit QXScreen(Report report) : report_(std::move(report)) {}

protected:
    void loadPanel(std::string_view name);  // of CSB/QXLogon/, with its back button
    void report(QXEvent event) const { report_(event); }
    Callback<> reporting(QXEvent event) {
        return [this, event] { report(event); };
    }
    std::string typed(std::string_view field) const;
    // The return key leads from each field to the next, and from the last to `confirm`.
    void chainFields(std::vector<std::string_view> fields, Callback<> confirm);

    void ask(QXOp, std::vector<std::string> values, Callback<const Json&> onSuccess);
    // Each of these ends with `login_success`, or where a request fails.
    Callback<const Json&> verifying();  // takes a reply with a token
    Callback<const Json&> savingAndVerifying(const std::string& account, const std::string& password);
    // Binds the latest saved account when that is a guest. With a calling code the account is a mobile number.
    void registerOrBind(const std::string& account, const std::string& password, const std::string& countryCode = {});

private:
    Report report_;
};
