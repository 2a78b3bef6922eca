/*
 * Turns a request's JSON into query text and signs it. `contentOf` comes first, because
 * `signatureOf` must digest the escaped text, not the JSON it came from.
 */
#include "rules/protocol/SignedQuery.h"

#include <cctype>

#include "engine/base/Digest.h"
#include "engine/base/Url.h"

namespace {

bool isHexDigit(unsigned char byte) {
    return std::isxdigit(byte);
}

// Typed text arrives percent-encoded already, and its escapes must stay as they are.
bool startsWithUnsafeByte(std::string_view text) {
    const unsigned char byte = text[0];
    // A "%" with two hexadecimal digits behind it is an escape and stays; the one in "50% off" is
    // escaped itself.
    if (byte == '%') return text.size() < 3 || !isHexDigit(text[1]) || !isHexDigit(text[2]);
    return byte <= ' ' || byte == 0x7F || byte == '&' || byte == '#';
}

}  // namespace

std::string SignedQuery::contentOf(const Json& data) {
    const std::string text = data.dump();
    std::string content;
    // Moves on by one byte but keeps the rest in view, so that a "%" can be judged by the two
    // bytes after it.
    for (std::string_view rest = text; !rest.empty(); rest.remove_prefix(1)) {
        if (startsWithUnsafeByte(rest))
            content += percentEncode(rest.substr(0, 1));
        else
            content += rest[0];
    }
    return content;
}

std::string SignedQuery::signatureOf(std::string_view method, std::string_view content, std::string_view key) {
    return md5Hex(std::string("method=").append(method).append("&content=").append(content).append(key)).substr(0, 10);
}
