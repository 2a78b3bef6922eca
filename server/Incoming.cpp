/*
 * Turns the address or form of a game request into an Incoming. Its read finds the method, decides
 * whether the request is trusted, and only then parses the content into fields. Pieces of the
 * query are cut out raw for the signature, and their escapes are undone later, inside the parsed
 * value. An untrusted request still comes back, without fields, so that the caller can tell it
 * from an address that names no request.
 */
#include "server/Incoming.h"

#include <algorithm>

#include "engine/base/Url.h"
#include "rules/protocol/SignedQuery.h"

namespace {

constexpr int deepestNesting = 16;

// Counts containers only, and stops at the limit, so its own recursion is bounded too. With 1
// level [1] passes and [[1]] doesn't; with 16, the seventeenth container inside another is too
// deep.
bool nestsDeeper(const Json& value, int levels) {
    if (!value.isArray() && !value.isObject()) return false;
    return levels == 0 ||
           std::ranges::any_of(value.items(), [&](const Json& item) { return nestsDeeper(item, levels - 1); });
}

// Without undoing its escapes: the signature covers the text as it was sent.
std::string_view rawField(std::string_view query, std::string_view name) {
    while (!query.empty()) {
        const std::string_view field = query.substr(0, query.find('&'));
        // The equals sign must follow at once, or "content" would match "contents=1". The first of
        // several equal names wins.
        if (field.starts_with(name) && field.substr(name.size()).starts_with('=')) return field.substr(name.size() + 1);
        // The last field has no & after it, and removing more than is left would be undefined.
        query.remove_prefix(std::min(query.size(), field.size() + 1));
    }
    return {};
}

std::string decodedText(std::string text) {
    // Plus signs go first, so that an escaped one survives: "a+b%2Bc" becomes "a b+c".
    std::ranges::replace(text, '+', ' ');
    return percentDecode(text);
}

// After parsing and not before it, so that a typed quotation mark can't end its text and add fields.
Json decoded(const Json& value) {
    if (value.isText()) return decodedText(value.toText());
    if (value.isArray()) {
        std::vector<Json> items = value.items();
        std::ranges::transform(items, items.begin(), decoded);
        return Json::array(items);
    }
    if (!value.isObject()) return value;
    std::vector<Json::Member> members = value.members();
    for (Json::Member& member : members) member = {decodedText(member.key), decoded(member.value)};
    return Json::object(members);
}

}  // namespace

Json Incoming::parse(std::string_view text) {
    const Json parsed = Json::parse(text);
    return nestsDeeper(parsed, deepestNesting) ? Json() : parsed;
}

std::optional<Incoming> Incoming::read(std::string_view target, std::optional<std::string_view> form,
                                       std::string_view signKey) {
    const size_t mark = target.find('?');
    if (mark == target.npos || !target.starts_with('/')) return std::nullopt;
    // For "/api/?method=x" the mark is at 5, and the path is the 4 characters "api/".
    const std::string_view path = target.substr(1, mark - 1), query = target.substr(mark + 1);

    Incoming in{.method = std::string(path == "api/" ? rawField(query, "method") : path),
                .target = std::string(target)};
    in.request = Requests::byMethod(in.method);
    // Under "api/" an unknown method is let through with no request set.
    if (!in.request && path != "api/") return std::nullopt;

    in.retrytime = Json(rawField(form.value_or(query), "retrytime")).toInt();
    const std::string_view content = rawField(query, "content");
    in.trusted = form ? in.request && Requests::has(*in.request, Requests::formPost)
                      : rawField(query, "signature") == SignedQuery::signatureOf(in.method, content, signKey);
    if (!in.trusted) return in;
    // A form has undone its own escapes, and a receipt must keep its plus signs.
    if (form)
        in.fields = parse(fieldOf(parseQuery(*form), "content").value_or(""));
    else
        in.fields = content.find_first_of("%+") != content.npos ? decoded(parse(content)) : parse(content);
    return in;
}
