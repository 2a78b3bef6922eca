#pragma once

#include <optional>

#include "engine/base/Color.h"
#include "engine/base/Geometry.h"
#include "engine/base/Json.h"

// The members of one node in a layout file, from its own row and those beneath it, such as its styles. Each getter
// answers nothing for an absent member and throws a DataError for a wrong one; the members that no getter asked for are
// unknown ones.
class LayoutRow {
public:
    LayoutRow(std::vector<Json> rows, Size parent) : rows_(std::move(rows)), parent_(parent) {}  // the first wins

    Json take(std::string_view key);
    void refuseUnknown() const;
    [[noreturn]] void fail(std::string_view what) const { rows_.front().fail(what); }

    std::optional<bool> flag(std::string_view key);
    std::optional<std::string> text(std::string_view key);
    std::optional<Color> color(std::string_view key);
    std::optional<float> number(std::string_view key, float least = -limit, float most = limit);
    std::optional<int> whole(std::string_view key, int least = INT32_MIN, int most = INT32_MAX);
    std::optional<std::vector<float>> numbers(std::string_view key, size_t count, float least = -limit);
    std::optional<Point> point(std::string_view key);
    // These two also take shares of the parent's size: "50%", "100%-24".
    std::optional<Point> place(std::string_view key) { return measures(key, -limit); }
    std::optional<Size> size(std::string_view key);

    // The value whose place in its enum is that of the member among `words`.
    template <class Enum>
    std::optional<Enum> choice(std::string_view key, std::initializer_list<std::string_view> words) {
        const std::optional<size_t> index = indexAmong(key, words);
        return index ? std::optional(Enum(*index)) : std::nullopt;
    }

private:
    static constexpr float limit = 1e6;

    static float within(const Json& value, double number, float least, float most);
    std::vector<Json> list(std::string_view key, size_t count);
    std::optional<Point> measures(std::string_view key, float least);
    std::optional<size_t> indexAmong(std::string_view key, std::initializer_list<std::string_view> words);

    std::vector<Json> rows_;
    Size parent_;
    std::vector<std::string_view> taken_;
};
