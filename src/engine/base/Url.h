#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// Every byte but letters, digits and "-._~" as "%XX".
std::string percentEncode(std::string_view);
// Undoes "%XX" and nothing else: a "+" stays, and so does a "%" without two hexadecimal digits.
std::string percentDecode(std::string_view);

// The fields of a query or form, in their order.
using QueryFields = std::vector<std::pair<std::string, std::string>>;

std::string encodeQuery(const QueryFields&);     // "a=1&b=x%20y"
QueryFields parseQuery(std::string_view query);  // without its "?"; a "+" is a space
std::optional<std::string> fieldOf(const QueryFields&, std::string_view name);

// An address in its parts: "wss://host:8001/chat/?uid=7".
struct Url {
    std::string scheme;  // in lower case
    std::string host;    // in lower case; an IPv6 address without its brackets
    int port = 0;        // when none is named: 443 for https and wss, else 80
    std::string target;  // path and query as they stand; starts with "/"

    static std::optional<Url> parse(std::string_view);
    bool secure() const { return scheme == "https" || scheme == "wss"; }
    bool loopback() const;
};
