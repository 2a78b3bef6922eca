/*
 * Keeps the login state from the platform's replies and the list of accounts remembered on the
 * device. Each change to the list reads it whole, edits the copy and writes it back, with
 * passwords going to `Passwords` and the rest to `Settings`. `read` sorts by time, so the last
 * account is the latest one, and the other methods rely on that.
 */
#include "app/Data/Player/QXLogonData.h"

#include <algorithm>

#include "app/Language/Language.h"
#include "app/MyApp.h"
#include "app/Network/QXHttpComm.h"
#include "app/Network/ServerClock.h"
#include "engine/base/Settings.h"
#include "rules/protocol/InputChecks.h"

namespace {

constexpr char accountsKey[] = "ACCOUNT_DATA";

using Kind = SavedAccount::Kind;

std::string passwordKey(std::string_view account) {
    return "account " + std::string(account);
}

// Earlier clients kept the password in the record.
std::vector<SavedAccount> read() {
    const Json list = Json::parse(the<Settings>().getText(accountsKey));
    std::vector<SavedAccount> accounts;
    for (const Json& record : list.isArray() ? list.items() : std::vector<Json>()) {
        const std::string account = record["account"].toText();
        if (account.empty()) continue;
        // A password still in the record wins over the one in `Passwords`; the next `write` moves
        // it there.
        accounts.push_back({.account = account,
                            .password = record["password"].toText(the<Passwords>().getText(passwordKey(account))),
                            .registerOrQuick = record["registerOrQuick"] == "quick" ? Kind::quick : Kind::register_,
                            .timeStamp = record["timeStamp"].toInt()});
    }
    // Stable, so accounts with equal times keep their stored order and the one saved last stays
    // last.
    std::ranges::stable_sort(accounts, {}, &SavedAccount::timeStamp);
    // The index is worked out from the sorted place, and the stored one is not read.
    for (SavedAccount& saved : accounts) saved.index = int(&saved - accounts.data()) + 1;
    return accounts;
}

// The passwords first: an old record must not lose its own before that is safe elsewhere.
void write(const std::vector<SavedAccount>& accounts) {
    std::vector<Json> records;
    for (const SavedAccount& saved : accounts) {
        the<Passwords>().set(passwordKey(saved.account), saved.password);
        records.push_back({{"account", saved.account},
                           {"registerOrQuick", saved.isGuest() ? "quick" : "register"},
                           {"timeStamp", saved.timeStamp},
                           {"index", records.size() + 1}});
    }
    // If the passwords could not be stored, the old record stays, with any password it still
    // holds.
    if (!the<Passwords>().flush()) return;
    the<Settings>().set(accountsKey, Json::array(records).dump());
    the<Settings>().flush();
}

}  // namespace

// The limits count bytes. A mail address longer than 18 bytes keeps at most 5 bytes before the @,
// then dots, then the rest from the @ on.
std::string SavedAccount::getNormalAccount() const {
    constexpr size_t guestBytes = 10, mailBytes = 18, localBytes = 5;
    if (isGuest())
        return account.size() > guestBytes ? Language::getLanText("QXGuestMark") + account.substr(0, guestBytes)
                                           : account;
    if (account.size() <= mailBytes || !ComFunc::isRightEmail(account)) return account;
    const size_t at = account.find('@');
    return account.substr(0, std::min(at, localBytes)) + "..." + account.substr(at);
}

QXLogonData::QXLogonData() {
    the<QXHttpComm>().succeeded.listen(*this, [this](QXOp op, const Json& reply) {
        using enum QXOp;
        if (op == verify) userUid = reply["user_info"]["uid"].toText();
        if (op == registerQuick || op == login || op == register_ || op == registerGeneral || op == bindMobile)
            userToken = reply["user_token"].toText();
        // A quick registration gets its account name and password from the reply, so they are
        // saved here at once.
        if (op == registerQuick)
            setSaveAccountData(reply["user_account"].toText(), reply["password"].toText(), Kind::quick);
    });
}

// Other editions leave `loginType` as it was.
void QXLogonData::setLoginInitType() {
    const std::string& edition = the<MyApp>().MYPlatform;
    if (edition == "ios_qx") loginType = "ios_qx";
    if (edition == "android_qx" || edition == "android_hk") loginType = "android_qx";
}

// Before the first reply of the game's servers the time is the device's, which may have been set back.
void QXLogonData::setSaveAccountData(const std::string& account, const std::string& password, Kind kind) {
    if (account.empty()) return;
    std::vector<SavedAccount> accounts = read();
    // Never earlier than the latest saved time. With a clock at 900 and the latest at 1000, the
    // new stamp is 1000, and the stable sort still puts this account last.
    const int64_t now = std::max(the<ServerClock>().getTimeStamp(), accounts.empty() ? 0 : accounts.back().timeStamp);
    if (const auto known = std::ranges::find(accounts, account, &SavedAccount::account); known != accounts.end()) {
        // Copied before `erase`, which makes `known` invalid.
        kind = known->registerOrQuick;
        accounts.erase(known);
    }
    accounts.push_back({account, password, kind, now});
    write(accounts);
}

// Writing back what was read moves passwords out of old records and renews the stored indexes.
std::vector<SavedAccount> QXLogonData::getAccount() {
    std::vector<SavedAccount> accounts = read();
    write(accounts);
    return accounts;
}

std::optional<SavedAccount> QXLogonData::latest() {
    const std::vector<SavedAccount> accounts = getAccount();
    return accounts.empty() ? std::nullopt : std::optional(accounts.back());
}

void QXLogonData::removeIndexAccount(int index) {
    // The loop runs over its own copy, so `removeAccount` can rewrite the stored list meanwhile.
    // An index holds only until the list changes, as later accounts then move up.
    for (const SavedAccount& saved : read())
        if (saved.index == index) removeAccount(saved.account);
}

void QXLogonData::removeAccount(std::string_view account) {
    std::vector<SavedAccount> accounts = read();
    std::erase_if(accounts, [&](const SavedAccount& saved) { return saved.account == account; });
    // Removed before `write`, whose flush then covers the removal too.
    the<Passwords>().remove(passwordKey(account));
    write(accounts);
}
