/*
 * Turns single JSON values into numbers, points, colours and lists, so that the readers of files
 * need no checks of their own. Absent values are accepted, while a wrong type or range ends in an
 * error.
 */
#include "engine/figure/Fields.h"

#include <algorithm>
#include <cmath>

float Fields::number(const Json& json, float otherwise, float least, float most) {
    if (!json.exists()) return otherwise;
    // The size is checked as a double first, since turning one beyond a float's range into a float
    // is undefined.
    const double value = json.needReal();
    // Compared as it is kept, so that a time may equal a limit that was read the same way.
    if (std::abs(value) <= largest && float(value) >= least && float(value) <= most) return float(value);
    // Rounds to thousandths, so that a limit of 0.1f reads as 0.1 and not as 0.10000000149.
    const auto text = [](float limit) { return Json(std::round(limit * 1000.0) / 1000).toText(); };
    json.fail(json.dump() + " is not between " + text(least) + " and " + text(most));
}

Point Fields::pair(const Json& json, Point otherwise) {
    // An absent pair comes through here too, and each half then falls back on its own part of
    // `otherwise`.
    if (!json.isArray()) return {number(json, otherwise.x), number(json, otherwise.y)};
    if (json.size() != 2) json.fail("expected two numbers");
    const auto both = json.items();
    return {number(both[0], otherwise.x), number(both[1], otherwise.y)};
}

Color Fields::color(const Json& json, Color otherwise) {
    if (!json.exists()) return otherwise;
    if (const auto parsed = Color::parse(json.needText())) return *parsed;
    json.fail(json.dump() + " is not a colour");
}

bool Fields::flag(const Json& json) {
    return json.exists() && json.needBool();
}

std::vector<Json> Fields::list(const Json& json) {
    if (json.exists() && !json.isArray()) json.fail("expected a list");
    return json.items();
}

std::vector<Json::Member> Fields::members(const Json& json) {
    if (json.exists() && !json.isObject()) json.fail("expected an object");
    return json.members();
}

void Fields::allowOnly(const Json& json, std::initializer_list<std::string_view> keys) {
    for (const auto& member : members(json))
        if (std::ranges::find(keys, member.key) == keys.end()) json.fail("unknown member \"" + member.key + "\"");
}
