/*
 * Answers account requests, working on a copy of the saved users. run() builds an Errand, which
 * checks the signature where the operation is signed, and act() picks the step for the operation.
 * A step refuses by throwing a Failure, and the copy is dropped; if it returns, the copy becomes
 * the saved record. A password hash that isn't known yet is thrown as well: it is worked out
 * apart, and the whole errand runs again with it. Mobile codes lie outside the copy, in codes_, so
 * what a failed errand did to them stays.
 */
#include "server/services/AccountPlatform.h"

#include <algorithm>
#include <cstdio>

#include "engine/base/Digest.h"
#include "engine/base/Format.h"
#include "engine/base/Url.h"
#include "rules/protocol/InputChecks.h"
#include "rules/protocol/QXProtocol.h"
#include "server/Call.h"

namespace {

constexpr char recordId[] = "platform";  // it is saved as an area's record is
constexpr std::string_view openIdMark = "account_";
// A login beyond the fifth drops the oldest token, whether or not it has run out.
constexpr size_t tokensKept = 5;
// Uids count up from here by the number of users: the first gets 500001, the third 500003. This
// relies on users never being removed, or a uid would be given twice.
constexpr int64_t firstUid = 500'001;

// Salt and rounds are saved beside the hash, so that a password set under another `hash_rounds`
// can still be checked.
struct Password {
    std::string salt, hash;
    int rounds = 1;
    RECORD(salt, hash, rounds)
};

struct Token {
    std::string hash;
    int64_t until = 0;
    RECORD(hash, until)
};

struct User {
    std::string name;
    std::string guestName;  // while the two are equal it is a guest
    std::string openId;
    Password password;
    std::vector<Token> tokens;  // the latest last
    RECORD(name, guestName, openId, password, tokens)

    bool holds(std::string_view token, int64_t now) const {
        // Hashed here at once, in a single round, and not by way of hashOf(). A token with `until`
        // 1000 holds at 999 and no longer at 1000.
        const std::string hash = passwordHash(token, {}, 1);
        return std::ranges::any_of(tokens, [&](const Token& one) { return now < one.until && one.hash == hash; });
    }
};

struct Users {
    SAVED_AS("users")

    std::map<std::string, User, std::less<>> byUid;
    RECORD(byUid)
};

void demand(bool holds, QXProtocol::Failure otherwise) {
    if (!holds) throw otherwise;
}

const QXProtocol::Operation* operationAt(std::string_view path) {
    const auto all = QXProtocol::operations();
    // Drops the leading slash. substr(1) of an empty path would throw, so that one is looked up as
    // it is. sendPwdMail counts as not served.
    const auto found = std::ranges::find(all, path.substr(!path.empty()), &QXProtocol::Operation::path);
    return found == all.end() || found->op == QXOp::sendPwdMail ? nullptr : &*found;
}

}  // namespace

// What a request makes up or has hashed. It stays the same however often its errand begins anew.
struct AccountPlatform::Secrets {
    struct Unhashed {
        std::string password, salt;
        int rounds;
        auto operator<=>(const Unhashed&) const = default;
    };

    // Made once for all runs of a request. With a new salt in each run, the hash that one run asks
    // for would never be the one that the next needs, and the request would never end.
    const std::string salt = secretHex(16), guest = "g" + secretHex(7), guestsPassword = secretHex(7);
    std::map<Unhashed, std::string> hashes;

    // Throws what has yet to be hashed.
    const std::string& hashOf(std::string_view password, const std::string& withSalt, int rounds) const {
        const Unhashed wanted{std::string(password), withSalt, rounds};
        const auto known = hashes.find(wanted);
        return known == hashes.end() ? throw wanted : known->second;
    }
};

// One request. It works on a copy of the users, which is kept when it succeeds.
struct AccountPlatform::Errand {
    AccountPlatform& platform;
    const Secrets& secrets;
    const QueryFields query;
    const int64_t now;
    const Json rules = platform.world_.content.own("platform");
    Area record = platform.world_.accounts.area(recordId);
    // Refers into `record`, which therefore has to be declared before it.
    Users& users = record.state<Users>();

    std::string field(std::string_view name) const { return fieldOf(query, name).value_or(""); }
    std::string password(std::string_view name) const {
        return QXProtocol::decodePassword(field(name), platform.passwordKey_).value_or("");
    }

    void checkSignature(const QXProtocol::Operation& operation) const {
        std::vector<std::string> values;
        // The values go in the order of the operation's fields, and one that wasn't sent counts as
        // empty text.
        for (const std::string_view name : operation.fields) values.push_back(field(name));
        const std::string text = QXProtocol::signingText(values, field("timestamp"), platform.signingKey_);
        demand(field("source") == QXProtocol::productCode && equalSecrets(field("skey"), sha1Hex(md5Hex(text))),
               QXProtocol::notTrusted);
    }

    // The result points into the errand's copy, so what is changed through it is saved if the
    // errand succeeds.
    User* named(std::string_view name) const {
        for (auto& [uid, user] : users.byUid)
            if (user.name == name) return &user;
        return nullptr;
    }

    bool isHis(std::string_view password, const User& user) const {
        const auto& [salt, hash, rounds] = user.password;
        return equalSecrets(secrets.hashOf(password, salt, rounds), hash);
    }

    void giveName(User& user, const std::string& name, std::string_view newPassword) const {
        // Both refusals come before the hash, so that a refused name or password costs none.
        demand(ComFunc::isRightPassWord(newPassword), QXProtocol::unfitPassword);
        demand(!named(name), QXProtocol::taken);
        const int rounds = int(rules.need("hash_rounds").needInt());
        user.password = {secrets.salt, secrets.hashOf(newPassword, secrets.salt, rounds), rounds};
        user.name = name;
        // Tokens given out under the former name and password end here.
        user.tokens.clear();
    }

    User& addUser(const std::string& name, std::string_view newPassword) const {
        User user{.openId = std::string(openIdMark) + secretHex(16)};
        giveName(user, name, newPassword);
        return users.byUid[std::to_string(firstUid + std::ssize(users.byUid))] = user;
    }

    // The user keeps the token's hash, and the token itself goes into the reply. Callers come here
    // after their password hashes are known, so it needn't be the same from run to run as the salt
    // must.
    Json newToken(User& user) const {
        const std::string token = secretHex(20);
        if (user.tokens.size() >= tokensKept) user.tokens.erase(user.tokens.begin());
        user.tokens.push_back({passwordHash(token, {}, 1), now + rules.need("token_lasts").needInt()});
        return {{"user_token", token}};
    }

    // An unknown name and a wrong password give the same failure.
    User& loggedIn() const {
        User* user = named(field("user_account"));
        demand(user && isHis(password("password"), *user), QXProtocol::wrongLogin);
        return *user;
    }

    // A binding whose reply was lost may be asked for again.
    User* boundAlready() const {
        User* user = named(field("user_account_new"));
        // Once guest g1 has become m, nobody is named g1 and loggedIn() would fail. So m is found
        // by its new name and recognised by its guestName g1. Users who never were guests have an
        // empty guestName, which would equal a `user_account` that wasn't sent.
        const bool wasThisGuest = user && !user->guestName.empty() && user->guestName == field("user_account");
        return wasThisGuest && isHis(password("password_new"), *user) ? user : nullptr;
    }

    User& bindGuest() const {
        User& guest = loggedIn();
        // Holds until giveName() changes the guest's name, so a guest is bound once. Accounts that
        // never were guests have an empty guestName and are refused too.
        demand(guest.name == guest.guestName, QXProtocol::wrongLogin);
        giveName(guest, field("user_account_new"), password("password_new"));
        return guest;
    }

    std::string mailAddress(std::string_view name) const {
        demand(ComFunc::isRightEmail(field(name)), QXProtocol::unfitAccount);
        return field(name);
    }

    std::string phone(std::string_view name) const {
        const auto regions = QXProtocol::regions();
        const auto region = std::ranges::find(regions, field("country_code"), &QXProtocol::Region::callingCode);
        demand(region != regions.end() && region->isRightNum(field(name)), QXProtocol::unfitAccount);
        // The space keeps calling code and number apart: "+1 23" and "+12 3" are different keys.
        return "+" + field("country_code") + " " + field(name);
    }

    // Refers into codes_ itself and not into the errand's copy, so changes to the code last even
    // if the errand then fails.
    Code& codeOf(std::string_view name) const {
        const auto code = platform.codes_.find(phone(name));
        demand(code != platform.codes_.end() && now < code->second.until, QXProtocol::wrongCode);
        return code->second;
    }

    Json registerQuick() const {
        User& guest = addUser(secrets.guest, secrets.guestsPassword);
        // addUser() leaves guestName empty; making it equal to the name is what marks a guest.
        guest.guestName = guest.name;
        return newToken(guest).with({{"user_account", guest.name}, {"password", secrets.guestsPassword}});
    }

    Json verify() const {
        for (const auto& [uid, user] : users.byUid)
            if (user.holds(field("user_token"), now)) return {{"user_info", Json{{"uid", uid}}}};
        throw QXProtocol::notTrusted;
    }

    Json getVerification() const {
        const std::string to = phone("user_account");
        demand(!named(field("user_account")), QXProtocol::taken);
        // Leading zeros are kept: 42 becomes "000042".
        const std::string digits = formatText("%06d", std::stoll(secretHex(6), nullptr, 16) % 1'000'000);
        // Nothing else removes codes, so those that ran out are cleared whenever a new one is
        // made.
        std::erase_if(platform.codes_, [&](const auto& entry) { return entry.second.until <= now; });
        // Takes the place of any earlier code for that number, and starts unconfirmed.
        platform.codes_[to] = {digits, now + rules.need("code_lasts").needInt(),
                               rules.need("tries_for_a_code").needInt()};
        platform.console("The code for " + to + " is " + digits);
        return {};
    }

    Json verifyCode() const {
        Code& code = codeOf("user_account");
        demand(code.triesLeft > 0, QXProtocol::tooManyTries);
        const bool right = equalSecrets(code.digits, field("password_code"));
        // Counted before the throw below, so that a wrong try stays counted. With 3 tries, three
        // wrong codes make the fourth request fail even with the right digits.
        code.triesLeft -= !right;
        demand(right, QXProtocol::wrongCode);
        code.confirmed = true;
        return {};
    }

    Json act(QXOp op) const {
        switch (op) {
        case QXOp::registerQuick: return registerQuick();
        case QXOp::register_: return newToken(addUser(mailAddress("user_account"), password("password")));
        case QXOp::login: return newToken(loggedIn());
        case QXOp::verify: return verify();
        case QXOp::getVerification: return getVerification();
        case QXOp::verifyCode: return verifyCode();
        case QXOp::registerGeneral:
            demand(codeOf("user_account").confirmed, QXProtocol::wrongCode);
            return newToken(addUser(field("user_account"), password("password")));
        case QXOp::bindEmail:
            // Called for its check alone.
            mailAddress("user_account_new");
            if (!boundAlready()) bindGuest();
            return {};
        case QXOp::bindMobile:
            // Comes before the look at the code, so that a repeated request succeeds even when its
            // code has run out.
            if (User* bound = boundAlready()) return newToken(*bound);
            demand(codeOf("user_account_new").confirmed, QXProtocol::wrongCode);
            return newToken(bindGuest());
        case QXOp::sendPwdMail: break;
        }
        throw QXProtocol::notTrusted;
    }
};

AccountPlatform::AccountPlatform(World& world, std::string signingKey, std::string passwordKey)
    : world_(world), signingKey_(std::move(signingKey)), passwordKey_(std::move(passwordKey)) {
    console = [](const std::string& line) {
        std::puts(line.c_str());
        // Shows the line at once, even where stdout is buffered in blocks.
        std::fflush(stdout);
    };
}

bool AccountPlatform::serves(std::string_view path) {
    return operationAt(path) != nullptr;
}

HttpServer::Answer AccountPlatform::answer(std::string_view path, std::string_view query, int64_t now) {
    return run(parseQuery(query), path, now, std::make_shared<Secrets>());
}

// An errand that needs a hash is given up, and begins anew once there is one: on the users as they are by then.
HttpServer::Answer AccountPlatform::run(const QueryFields& query, std::string_view path, int64_t now,
                                        const std::shared_ptr<Secrets>& secrets) {
    // Needs a path for which serves() is true, as operationAt() gives null for others.
    const QXProtocol::Operation& operation = *operationAt(path);
    try {
        Errand errand{*this, *secrets, query, now};
        if (operation.isSigned()) errand.checkSignature(operation);
        const Json reply = errand.act(operation.op);
        world_.accounts.keep(errand.record);
        return {.body = reply.with("status", "success").dump()};
    } catch (const QXProtocol::Failure failure) {
        return {.body = Json{{"status", "failure"}, {"message", std::to_string(failure)}}.dump()};
    } catch (const Secrets::Unhashed& wanted) {
        // All is captured by value, since the exception, `query` and the text behind `path` may be
        // gone when these are called. A login takes two runs. Binding a guest takes three: the
        // first stops for the present password, the second for the new one, and the third
        // succeeds.
        return {.work = [=] { secrets->hashes[wanted] = passwordHash(wanted.password, wanted.salt, wanted.rounds); },
                .then = [=, this, at = std::string(path)] { return run(query, at, now, secrets); }};
    }
}

std::string AccountPlatform::openIdOf(const World& world, std::string_view uid, std::string_view token, int64_t now) {
    const Area record = world.accounts.area(recordId);
    const auto& users = record.state<Users>().byUid;
    const auto user = users.find(uid);
    // The token is looked for under this uid alone, so another user's valid token gives an empty
    // text.
    return user != users.end() && user->second.holds(token, now) ? user->second.openId : "";
}

bool AccountPlatform::isItsOpenId(std::string_view openId) {
    return openId.starts_with(openIdMark);
}
