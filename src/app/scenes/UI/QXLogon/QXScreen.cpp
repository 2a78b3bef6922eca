/*
 * Loads an account screen's panel and runs the chains of requests that end in a login. Each chain
 * leads to `verifying`, which sends the reply's `user_token` on in one more request and reports
 * `login_success` when that succeeds. The new name and password are saved before this last step,
 * so they are kept even if it fails.
 */
#include "app/scenes/UI/QXLogon/QXScreen.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Player/QXLogonData.h"
#include "app/Network/QXHttpComm.h"
#include "engine/widgets/TextField.h"

void QXScreen::loadPanel(std::string_view name) {
    loadCsbFile(formatText("CSB/QXLogon/%s.csb", name));
    ui_.button("closeBtnNode", {"IMGUI/Common/back.png"}, reporting(QXEvent::back));
    leavesBy(ui_.get("closeBtnNode"));
}

std::string QXScreen::typed(std::string_view field) const {
    return ui_.get<TextField>(field).text();
}

void QXScreen::chainFields(std::vector<std::string_view> fields, Callback<> confirm) {
    // Works from the back: the last field gets `confirm`, and each earlier one gets a jump to the
    // field handled just before it. With account and password, the return key confirms in password
    // and opens password from account.
    for (Callback<> next = std::move(confirm); !fields.empty(); fields.pop_back()) {
        auto& field = ui_.get<TextField>(fields.back());
        field.onReturn = std::exchange(next, [&field] { field.beginEditing(); });
    }
}

void QXScreen::ask(QXOp op, std::vector<std::string> values, Callback<const Json&> onSuccess) {
    the<QXHttpComm>().sendRequest(op, std::move(values), *this, std::move(onSuccess));
}

Callback<const Json&> QXScreen::verifying() {
    return [this](const Json& reply) {
        ask(QXOp::verify, {reply["user_token"].toText()}, [this](const Json&) { report(QXEvent::login_success); });
    };
}

Callback<const Json&> QXScreen::savingAndVerifying(const std::string& account, const std::string& password) {
    return [=, this](const Json& reply) {
        the<QXLogonData>().setSaveAccountData(account, password, SavedAccount::Kind::register_);
        verifying()(reply);
    };
}

void QXScreen::registerOrBind(const std::string& account, const std::string& password, const std::string& countryCode) {
    const bool byMail = countryCode.empty();
    const std::optional<SavedAccount> guest = the<QXLogonData>().latest();
    // Without a saved guest this is a plain registration, by mail when the calling code is empty.
    if (!guest || !guest->isGuest()) {
        if (byMail) return ask(QXOp::register_, {account, password}, savingAndVerifying(account, password));
        return ask(QXOp::registerGeneral, {account, countryCode, password}, savingAndVerifying(account, password));
    }

    // The guest's name is void from this reply on, so the new one is saved before anything else can fail.
    const auto bound = [=, this](const Json&) {
        the<QXLogonData>().setSaveAccountData(account, password, SavedAccount::Kind::register_);
        the<QXLogonData>().removeAccount(guest->account);
        // The reply to the binding is not read; a login under the new name brings the token that
        // `verifying` takes.
        ask(QXOp::login, {account, password}, verifying());
    };
    if (byMail) return ask(QXOp::bindEmail, {guest->account, guest->password, account, password}, bound);
    ask(QXOp::bindMobile, {guest->account, countryCode, guest->password, account, password}, bound);
}
