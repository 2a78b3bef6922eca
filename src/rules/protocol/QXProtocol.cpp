/*
 * Holds the account platform's fixed tables of operations and regions, and builds the texts that
 * go with a request. An operation's row gives its path and the order of its fields.
 * `encodePassword` turns a password into hexadecimal text, which `signingText` then takes among
 * its values. `decodePassword` takes the same steps backwards with the same key.
 */
#include "rules/protocol/QXProtocol.h"

#include <algorithm>
#include <charconv>

#include "engine/base/Digest.h"
#include "engine/base/Xxtea.h"
#include "rules/protocol/InputChecks.h"

namespace QXProtocol {

std::span<const Operation> operations() {
    // Static, so the spans and references handed out stay valid after the call.
    static const Operation table[]{
        {QXOp::registerQuick, "auth/registerQuick/", {}},
        {QXOp::register_, "auth/register/", {"user_account", "password"}},
        {QXOp::login, "auth/login/", {"user_account", "password"}},
        {QXOp::verify, "auth/verify/", {"user_token"}},
        {QXOp::bindEmail, "auth/bindEmail/", {"user_account", "password", "user_account_new", "password_new"}},
        {QXOp::registerGeneral, "auth/registerGeneral/", {"user_account", "country_code", "password"}},
        {QXOp::sendPwdMail, "auth/sendPwdMail/", {"user_account"}},
        {QXOp::getVerification, "mobileauth/getVerification/", {"user_account", "country_code"}},
        {QXOp::verifyCode, "mobileauth/verify/", {"user_account", "country_code", "password_code"}},
        {QXOp::bindMobile,
         "mobileauth/bindMobile/",
         {"user_account", "country_code", "password", "user_account_new", "password_new"}},
    };
    return table;
}

const Operation& operationOf(QXOp op) {
    // The search result is used without a check for the end, so a new `QXOp` needs its row in the
    // table.
    return *std::ranges::find(operations(), op, &Operation::op);
}

bool isPasswordField(std::string_view field) {
    return field == "password" || field == "password_new";
}

std::string signingText(std::span<const std::string> values, std::string_view timestamp, std::string_view key) {
    std::string text;
    for (const std::string& value : values) text += value;
    // Nothing separates the parts, and the digest depends on their order: the values, then product
    // code, timestamp and key.
    return text.append(productCode).append(timestamp).append(key);
}

std::string encodePassword(std::string_view password, std::string_view key) {
    return hexOf(xxteaEncipher(password, key));
}

std::optional<std::string> decodePassword(std::string_view encoded, std::string_view key) {
    std::string bytes;
    for (; encoded.size() >= 2; encoded.remove_prefix(2)) {
        unsigned char byte = 0;
        // Both digits must be read: for "4g" the parser stops after the "4", and the loop ends
        // with the pair still in `encoded`.
        if (std::from_chars(encoded.data(), encoded.data() + 2, byte, 16).ptr != encoded.data() + 2) break;
        bytes += char(byte);
    }
    // Whatever is left over, a bad pair or the odd last digit of "4a4", means the text was no
    // whole hexadecimal text.
    return encoded.empty() ? xxteaDecipher(bytes, key) : std::nullopt;
}

std::span<const Region> regions() {
    static constexpr Region table[]{
        {"tw", "886", ComFunc::twIsRightNum},
        {"hk", "852", ComFunc::hkIsRightNum},
        {"mc", "853", ComFunc::mcIsRightNum},
    };
    return table;
}

}  // namespace QXProtocol
