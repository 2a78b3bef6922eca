#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// The operations of the account platform. On the wire `verify` and `verifyCode` have one name under two paths.
enum class QXOp {
    registerQuick,
    register_,
    login,
    verify,
    bindEmail,
    registerGeneral,
    sendPwdMail,
    getVerification,
    verifyCode,
    bindMobile,
};

// What the account platform's client and the local server agree on.
namespace QXProtocol {

inline constexpr std::string_view productCode = "VOLMERIN";

struct Operation {
    QXOp op;
    std::string_view path;                 // below the base address: "auth/login/"
    std::vector<std::string_view> fields;  // in their order; "source", "timestamp" and "skey" follow

    bool isSigned() const { return op != QXOp::verify; }
};
std::span<const Operation> operations();
const Operation& operationOf(QXOp);

bool isPasswordField(std::string_view field);
// What the signature is the digest of. The values are those of the operation's fields, passwords encoded.
std::string signingText(std::span<const std::string> values, std::string_view timestamp, std::string_view key);

// The password encoder of the desktop, which has no host to do it, and its reverse for the local server.
std::string encodePassword(std::string_view password, std::string_view key);
std::optional<std::string> decodePassword(std::string_view encoded, std::string_view key);

// A reply's "message".
enum Failure {
    wrongLogin = 1001,
    tooManyTries = 1002,
    notTrusted = 1003,
    taken = 1007,
    unfitAccount = 1009,
    unfitPassword = 1010,
    wrongCode = 1021,
};

// Where mobile numbers may be registered.
struct Region {
    std::string_view key, callingCode;
    bool (*isRightNum)(std::string_view);
};
std::span<const Region> regions();

}  // namespace QXProtocol
