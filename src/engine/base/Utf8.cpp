/*
 * Converts between UTF-8 bytes and code points. Decoding, counting and cutting all step through
 * `next`, so they agree on where a character ends and on how malformed bytes count; encoding goes
 * through `append`.
 */
#include "engine/base/Utf8.h"

#include <bit>
#include <cstdint>

namespace {

// Indexed by a sequence's number of bytes. A code below its entry has a shorter form: C0 80 would
// be 0 in two bytes and is refused.
constexpr char32_t leastOfLength[] = {0, 0, 0x80, 0x800, 0x10000};

bool isCharacter(char32_t code) {
    return code <= 0x10FFFF && (code < 0xD800 || code > 0xDFFF);
}

void append(std::string& text, char32_t code) {
    if (code < 0x80) return text.push_back(char(code));
    const int bytes = code < leastOfLength[3] ? 2 : code < leastOfLength[4] ? 3 : 4;
    // U+20AC takes three bytes: 0xFF00 >> 3 has the low byte E0, and 0x20AC >> 12 adds 2, which
    // makes E2; the loop appends 82 and AC.
    text.push_back(char(0xFF00 >> bytes | code >> 6 * (bytes - 1)));
    for (int rest = bytes - 2; rest >= 0; --rest) text.push_back(char(0x80 | (code >> 6 * rest & 0x3F)));
}

}  // namespace

char32_t Utf8::next(std::string_view text, size_t& at) {
    // Until the whole sequence has proved good, `at` passes the lead byte alone, so reading
    // resumes right behind a bad one.
    const auto lead = uint8_t(text[at++]);
    if (lead < 0x80) return lead;
    const auto bytes = size_t(std::countl_one(lead));
    if (bytes < 2 || bytes > 4 || text.size() - at < bytes - 1) return replacement;
    char32_t code = lead & 0x7F >> bytes;
    for (const char byte : text.substr(at, bytes - 1)) {
        if ((byte & 0xC0) != 0x80) return replacement;
        code = code << 6 | (byte & 0x3F);
    }
    if (code < leastOfLength[bytes] || !isCharacter(code)) return replacement;
    at += bytes - 1;
    return code;
}

std::u32string Utf8::decode(std::string_view text) {
    std::u32string codes;
    for (size_t at = 0; at < text.size();) codes.push_back(next(text, at));
    return codes;
}

std::string Utf8::encode(std::u32string_view codes) {
    std::string text;
    for (const char32_t code : codes) append(text, isCharacter(code) ? code : replacement);
    return text;
}

size_t Utf8::length(std::string_view text) {
    size_t count = 0;
    for (size_t at = 0; at < text.size(); ++count) next(text, at);
    return count;
}

std::string_view Utf8::prefix(std::string_view text, size_t count) {
    size_t at = 0;
    for (; count > 0 && at < text.size(); --count) next(text, at);
    return text.substr(0, at);
}

std::string Utf8::lowerCase(std::string_view text) {
    std::string lower(text);
    for (char& c : lower)
        if (c >= 'A' && c <= 'Z') c += 'a' - 'A';
    return lower;
}
