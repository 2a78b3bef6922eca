/*
 * Checks percent coding, the parsing of queries and the splitting of addresses, including input
 * that is malformed or meant to look like something else.
 */
#include <gtest/gtest.h>

#include "engine/base/Url.h"

TEST(Url, CodesEveryByteThereAndBack) {
    std::string bytes;
    for (int byte = 0; byte < 256; ++byte) bytes += char(byte);
    // The second name contains both separators, so it survives only if names are encoded too.
    const QueryFields fields{{"all", bytes}, {"a&b=", ""}};
    EXPECT_EQ(parseQuery(encodeQuery(fields)), fields);
    EXPECT_EQ(percentEncode("a-Z_0.~ +/关"), "a-Z_0.~%20%2B%2F%E5%85%B3");
    // Only "%4a" is a whole code; broken ones stay as they are, and so does the plus, which only
    // queries read as a space.
    EXPECT_EQ(percentDecode("%4a+50%zz%-1%4"), "J+50%zz%-1%4");
}

TEST(Url, ReadsLooseQueries) {
    // Empty parts are skipped, and a field is split at its first equals sign only.
    const QueryFields fields = parseQuery(R"(method=a.b&&content={"x":"1=2"}&flag&name=a+b)");
    EXPECT_EQ(fields, (QueryFields{{"method", "a.b"}, {"content", R"({"x":"1=2"})"}, {"flag", ""}, {"name", "a b"}}));
    EXPECT_EQ(fieldOf(fields, "flag"), "");
    EXPECT_EQ(fieldOf(fields, "other"), std::nullopt);
}

TEST(Url, SplitsAddresses) {
    // The expected text lists scheme, host, port and target, or is empty for a refused address.
    // Missing ports follow from the scheme.
    const std::pair<std::string, std::string> cases[]{
        {"WS://Chat.Example:8001/chat/?uid=A", "ws chat.example 8001 /chat/?uid=A"},
        {"wss://example", "wss example 443 /"},
        {"http://127.0.0.1?a=b:c/d", "http 127.0.0.1 80 /?a=b:c/d loopback"},
        {"http://[::1]:81/x", "http ::1 81 /x loopback"},
        {"http://127.0.0.1.example/", "http 127.0.0.1.example 80 /"},
        {"http://localhost:80@example/", ""},
        {"http://example:65536/", ""},
        {"file:///etc", ""},
        {"example/chat", ""},
    };
    for (const auto& [text, expected] : cases) {
        const auto url = Url::parse(text);
        const std::string parts = !url ? ""
                                       : url->scheme + " " + url->host + " " + std::to_string(url->port) + " " +
                                             url->target + (url->loopback() ? " loopback" : "");
        EXPECT_EQ(parts, expected) << text;
    }
}
