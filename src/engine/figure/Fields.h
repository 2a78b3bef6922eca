#pragma once

#include "engine/base/Color.h"
#include "engine/base/Geometry.h"
#include "engine/base/Json.h"

// Strict reading of the values in figure and particle files. What is absent gives `otherwise`; what is wrong throws a
// DataError that names its place.
namespace Fields {

inline constexpr float largest = 100'000;

float number(const Json&, float otherwise, float least = -largest, float most = largest);
Point pair(const Json&, Point otherwise);  // [x, y], or one number for both
Color color(const Json&, Color otherwise);
bool flag(const Json&);
std::vector<Json> list(const Json&);
std::vector<Json::Member> members(const Json&);
// An object without misspelt members.
void allowOnly(const Json&, std::initializer_list<std::string_view> keys);

// Parses a file's text and hands it to `reader`; whatever is wrong with it becomes the failure.
template <class T>
Result<T> readWith(T (*reader)(const Json&), std::string_view text, std::string_view origin) {
    try {
        return reader(*Json::read(text, origin));
    } catch (const DataError& error) {
        const std::string message = error.what();
        return Failure{message.starts_with(origin) ? message : std::string(origin) + ": " + message};
    }
}

}  // namespace Fields
