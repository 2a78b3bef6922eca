#pragma once

#include "engine/base/Json.h"
#include "rules/Requests.h"

// A game request, read from its address or its form.
struct Incoming {
    std::optional<Request> request;  // none for a method that the table lacks
    std::string method;
    std::string target;  // path and query as they arrived
    Json fields;         // of its content, with the escapes in its texts undone; none unless it is trusted
    int64_t retrytime = 0;
    bool trusted = false;  // rightly signed, or a form post of a request that is sent so

    // What somebody sends, as JSON. Nothing when it nests deeper than any request does: replies and saves may hold it,
    // and must stay readable.
    static Json parse(std::string_view text);
    // `form` is the body of a POST. Nothing when the path names no request at all.
    static std::optional<Incoming> read(std::string_view target, std::optional<std::string_view> form,
                                        std::string_view signKey);
};
