/*
 * Reads typed members out of a stack of JSON rows. The getters go through `take`, which answers
 * from the first row that has the key and records the key as known; they then check type and
 * range, and a wrong value throws with its place in the file. `refuseUnknown` compares the rows
 * with that record, so it has to come after every getter that may apply.
 */
#include "engine/widgets/LayoutRow.h"

#include <algorithm>

Json LayoutRow::take(std::string_view key) {
    for (const Json& row : rows_)
        if (Json value = row[key]; value.exists()) {
            // Keeps a view of the key, not a copy, so the key must outlive this object, as a
            // string literal does.
            taken_.push_back(key);
            return value;
        }
    return {};
}

void LayoutRow::refuseUnknown() const {
    for (const Json& row : rows_)
        row.eachMember([&](std::string_view key, const Json&) {
            if (std::ranges::find(taken_, key) == taken_.end()) row.fail("unknown member \"" + std::string(key) + "\"");
        });
}

std::optional<bool> LayoutRow::flag(std::string_view key) {
    const Json value = take(key);
    return value.exists() ? std::optional(value.needBool()) : std::nullopt;
}

std::optional<std::string> LayoutRow::text(std::string_view key) {
    const Json value = take(key);
    return value.exists() ? std::optional(value.needText()) : std::nullopt;
}

std::optional<Color> LayoutRow::color(std::string_view key) {
    const Json value = take(key);
    if (!value.exists()) return {};
    if (const auto parsed = Color::parse(value.needText())) return parsed;
    value.fail(value.dump() + " is not a colour like \"#rrggbb\"");
}

float LayoutRow::within(const Json& value, double number, float least, float most) {
    // Written as a negation so that NaN, which fails both comparisons, is refused too.
    if (!(number >= least && number <= most))
        value.fail(value.dump() + " is not between " + Json(least).dump() + " and " + Json(most).dump());
    return float(number);
}

std::optional<float> LayoutRow::number(std::string_view key, float least, float most) {
    const Json value = take(key);
    return value.exists() ? std::optional(within(value, value.needReal(), least, most)) : std::nullopt;
}

std::optional<int> LayoutRow::whole(std::string_view key, int least, int most) {
    const Json value = take(key);
    if (!value.exists()) return {};
    const int64_t number = value.needInt();
    within(value, double(number), float(least), float(most));
    // The check above works in floats, where INT32_MAX rounds up to 2147483648. That number would
    // pass, and the clamp brings it back to 2147483647 before the cast.
    return int(std::clamp<int64_t>(number, least, most));
}

// Empty when the member is absent.
std::vector<Json> LayoutRow::list(std::string_view key, size_t count) {
    const Json value = take(key);
    std::vector<Json> items = value.items();
    if (value.exists() && !(value.isArray() && items.size() == count && std::ranges::all_of(items, &Json::exists)))
        value.fail(value.dump() + " is not a list of " + std::to_string(count) + " numbers");
    return items;
}

std::optional<std::vector<float>> LayoutRow::numbers(std::string_view key, size_t count, float least) {
    std::vector<float> all;
    for (const Json& item : list(key, count)) all.push_back(within(item, item.needReal(), least, limit));
    // `list` has refused any other length, so an empty result means that the member is absent.
    return all.empty() ? std::nullopt : std::optional(all);
}

std::optional<Point> LayoutRow::point(std::string_view key) {
    const auto pair = numbers(key, 2);
    return pair ? std::optional(Point{(*pair)[0], (*pair)[1]}) : std::nullopt;
}

std::optional<Size> LayoutRow::size(std::string_view key) {
    const auto pair = measures(key, 0);
    return pair ? std::optional(Size{pair->x, pair->y}) : std::nullopt;
}

// Turns a pair of numbers or shares into units, the first against the parent's width and the
// second against its height. With a parent 640 wide, "100%-24" splits into 100 and "-24" and gives
// 640 - 24 = 616.
std::optional<Point> LayoutRow::measures(std::string_view key, float least) {
    const std::vector<Json> items = list(key, 2);
    if (items.empty()) return {};
    const auto measure = [least](const Json& item, float whole) {
        const std::string text = item.isText() ? item.toText() : "";
        const size_t sign = text.find('%');
        if (sign == text.npos) return within(item, item.needReal(), least, limit);
        const Json percent = Json::parse(text.substr(0, sign));
        const std::string rest = text.substr(sign + 1);
        // The plus sign goes first, since a JSON number can't start with one; a minus stays as
        // part of the number.
        const Json shift = rest.empty() ? Json(0) : Json::parse(rest.starts_with('+') ? rest.substr(1) : rest);
        if (!percent.isNumber() || !shift.isNumber()) item.fail(item.dump() + " is not a number");
        // The range applies to the result, not to its terms: "10%-80" of 640 is -16, which a place
        // accepts and a size refuses.
        return within(item, percent.toReal() * whole / 100 + shift.toReal(), least, limit);
    };
    return Point{measure(items[0], parent_.width), measure(items[1], parent_.height)};
}

std::optional<size_t> LayoutRow::indexAmong(std::string_view key, std::initializer_list<std::string_view> words) {
    const std::optional<std::string> word = text(key);
    if (!word) return {};
    if (const auto found = std::ranges::find(words, *word); found != words.end()) return found - words.begin();
    // Taken again for the JSON value, which knows its place in the file; a second record of the
    // key does no harm.
    take(key).fail("\"" + *word + "\" is none of " + Json::array({words.begin(), words.end()}).dump());
}
