/*
 * Checks what is typed on the account screens and encodes text for a form, byte by byte. The local
 * helpers compare with fixed ASCII ranges, so no locale can change a result. The regional number
 * checks differ only in the length and first digits they hand to `isNumber`. No check alters its
 * input.
 */
#include "rules/protocol/InputChecks.h"

#include <algorithm>

namespace {

bool isDigit(char byte) {
    return byte >= '0' && byte <= '9';
}

bool isLetterOrDigit(char byte) {
    return isDigit(byte) || (byte >= 'a' && byte <= 'z') || (byte >= 'A' && byte <= 'Z');
}

// The length is compared first, so `text[0]` is not reached for an empty text.
bool isNumber(std::string_view text, size_t length, std::string_view firstDigits) {
    return text.size() == length && std::ranges::all_of(text, isDigit) && std::ranges::count(firstDigits, text[0]);
}

}  // namespace

bool ComFunc::isRightEmail(std::string_view text) {
    const size_t at = text.find('@');
    // An empty part before the "@" must be refused here, as `all_of` would accept it further down.
    if (text.size() < 6 || at == text.npos || at == 0) return false;
    const std::string_view domain = text.substr(at + 1);
    const auto fitsLocalPart = [](char byte) { return isLetterOrDigit(byte) || byte == '_' || byte == '.'; };
    const auto dots = std::ranges::count(domain, '.');
    return std::ranges::all_of(text.substr(0, at), fitsLocalPart) && dots >= 1 && dots <= 3 &&
           !domain.starts_with('.') && !domain.ends_with('.') && domain.find("..") == domain.npos &&
           domain.find('@') == domain.npos;
}

bool ComFunc::isRightPassWord(std::string_view text) {
    const auto isPrintable = [](char byte) { return byte >= '!' && byte <= '~'; };
    return text.size() >= 6 && text.size() <= 15 && std::ranges::all_of(text, isPrintable);
}

bool ComFunc::twIsRightNum(std::string_view text) {
    return isNumber(text, 9, "9");
}

bool ComFunc::hkIsRightNum(std::string_view text) {
    return isNumber(text, 8, "569");
}

bool ComFunc::mcIsRightNum(std::string_view text) {
    return isNumber(text, 8, "6");
}

bool ComFunc::cnIsRightNum(std::string_view) {
    return true;
}

std::string ComFunc::encodeURI(std::string_view text) {
    constexpr std::string_view digits = "0123456789ABCDEF";
    std::string encoded;
    // The byte must be unsigned: `byte >> 4` would be a negative index for a signed one from 0x80
    // up. "@" is 0x40 and becomes "%40".
    for (const unsigned char byte : text) {
        if (isLetterOrDigit(char(byte)) || byte == '.' || byte == '-')
            encoded += char(byte);
        else if (byte == ' ')
            encoded += '+';
        else
            encoded += {'%', digits[byte >> 4], digits[byte & 15]};
    }
    return encoded;
}
