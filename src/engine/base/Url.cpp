/*
 * Takes URLs and query strings apart and puts queries together. Url::parse() cuts views out of the
 * text and copies them only into the finished Url, refusing whatever it can't read in full. Query
 * fields are split at their separators before they are decoded, so an encoded "&" or "=" stays
 * part of its field.
 */
#include "engine/base/Url.h"

#include <algorithm>
#include <cctype>
#include <charconv>

#include "engine/base/Utf8.h"

namespace {

std::optional<unsigned> numberOf(std::string_view text, int base) {
    unsigned number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number, base);
    if (error != std::errc() || end != text.data() + text.size()) return {};
    return number;
}

// The parts before and after the first `separator`.
std::pair<std::string_view, std::string_view> cut(std::string_view text, char separator) {
    const size_t at = text.find(separator);
    // Without a separator the whole text comes first and the second part is empty.
    return {text.substr(0, at), at == text.npos ? "" : text.substr(at + 1)};
}

std::string decodeField(std::string_view text) {
    std::string spaced(text);
    // Has to happen before decoding, or a plus sign that was sent as "%2B" would turn into a space
    // too.
    std::ranges::replace(spaced, '+', ' ');
    return percentDecode(spaced);
}

}  // namespace

std::string percentEncode(std::string_view text) {
    constexpr std::string_view digits = "0123456789ABCDEF", marks = "-._~";
    std::string encoded;
    for (const char c : text) {
        const auto byte = static_cast<unsigned char>(c);
        if ((byte < 128 && std::isalnum(byte)) || marks.find(c) != marks.npos)
            encoded += c;
        else
            encoded += {'%', digits[byte >> 4], digits[byte & 15]};
    }
    return encoded;
}

std::string percentDecode(std::string_view text) {
    std::string decoded;
    for (size_t i = 0; i < text.size(); ++i) {
        // A "%" that isn't followed by two hex digits is kept as it stands: "100%" and "%zz" come
        // out unchanged.
        const auto byte = text[i] == '%' && i + 2 < text.size() ? numberOf(text.substr(i + 1, 2), 16) : std::nullopt;
        decoded += byte ? char(*byte) : text[i];
        if (byte) i += 2;
    }
    return decoded;
}

std::string encodeQuery(const QueryFields& fields) {
    std::string query;
    for (const auto& [name, value] : fields)
        query += (query.empty() ? "" : "&") + percentEncode(name) + "=" + percentEncode(value);
    return query;
}

QueryFields parseQuery(std::string_view query) {
    QueryFields fields;
    while (!query.empty()) {
        const auto [field, rest] = cut(query, '&');
        const auto [name, value] = cut(field, '=');
        // Empty fields are skipped, and a name without "=" gets an empty value: "a=1&&b" gives a =
        // "1" and b = "".
        if (!field.empty()) fields.emplace_back(decodeField(name), decodeField(value));
        query = rest;
    }
    return fields;
}

std::optional<std::string> fieldOf(const QueryFields& fields, std::string_view name) {
    const auto found = std::ranges::find(fields, name, &QueryFields::value_type::first);
    return found == fields.end() ? std::nullopt : std::optional(found->second);
}

std::optional<Url> Url::parse(std::string_view text) {
    const auto [scheme, rest] = cut(text, ':');
    if (scheme.empty() || !rest.starts_with("//")) return {};
    const size_t targetAt = std::min(rest.find_first_of("/?", 2), rest.size());
    const std::string_view authority = rest.substr(2, targetAt - 2), target = rest.substr(targetAt);
    // An IPv6 address has colons of its own, so brackets set it apart: "[::1]:80" gives host "::1"
    // and port 80.
    const bool bracketed = authority.starts_with('[');
    const auto [host, after] = bracketed ? cut(authority.substr(1), ']') : cut(authority, ':');
    const std::string_view portText = bracketed ? cut(after, ':').second : after;

    Url url{.scheme = Utf8::lowerCase(scheme), .host = Utf8::lowerCase(host), .target = std::string(target)};
    // A port that isn't a number becomes 0, which is refused below.
    const auto port = portText.empty() ? (url.secure() ? 443 : 80) : numberOf(portText, 10).value_or(0);
    const bool plainHost = url.host.find_first_not_of("abcdefghijklmnopqrstuvwxyz0123456789-._:") == url.host.npos;
    if (host.empty() || !plainHost || port == 0 || port > 65535) return {};
    url.port = int(port);
    if (!target.starts_with('/')) url.target.insert(0, "/");
    return url;
}

// Expects the host as parse() leaves it, in lower case and without brackets. The check for digits
// and dots keeps out a name such as "127.shop".
bool Url::loopback() const {
    return host == "localhost" || host == "::1" ||
           (host.starts_with("127.") && host.find_first_not_of("0123456789.") == host.npos);
}
