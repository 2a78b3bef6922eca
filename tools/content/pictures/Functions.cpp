/*
 * Holds the functions that formulas may call, in one table searched by name and number of
 * arguments. Since a call hands over as many values as the lookup was asked for, the entries index
 * their list without checking its length. Colours come in as text and go out as text, and angles
 * are in degrees.
 */
#include "tools/content/pictures/Functions.h"

#include <numbers>

#include "engine/base/Color.h"
#include "engine/base/Result.h"

namespace {

using Args = const Value::List&;

// Light is warm and shade is ink, so that every colour's tones belong to the same picture.
constexpr Color light = Color::hex(0xfffaeb), shade = Color::hex(0x140f12);

Color colorOf(const Value& value) {
    const auto color = Color::parse(value.text());
    return color ? *color : throw DataError("'" + value.text() + "' is not a colour");
}

Value mixed(const Value& from, Color to, const Value& share) {
    const Color color = Color::mix(colorOf(from), to, std::clamp(share.number(), 0.0, 1.0));
    std::string text = "#";
    // Two hex digits a channel: 200 gives 12 and 8, thus "c8".
    for (const uint8_t channel : {color.r, color.g, color.b})
        for (const int digit : {channel / 16, channel % 16}) text += "0123456789abcdef"[digit];
    return text;
}

double radians(const Value& degrees) {
    return degrees.number() * std::numbers::pi / 180;
}

// From 0 up to 1, always the same for the same seeds, on every machine.
Value chance(Args seeds) {
    uint64_t bits = 0;
    for (const char letter : Value(seeds).text()) {
        // The cast and the wrapping of unsigned numbers keep the result the same where char is
        // signed.
        bits = (bits + uint8_t(letter)) * 0x9e3779b97f4a7c15;
        bits ^= bits >> 29;
    }
    // The shift leaves 53 bits, as many as a double holds exactly, so dividing by 2 to the 53rd
    // can't round up to 1.
    return double((bits * 0xbf58476d1ce4e5b9) >> 11) / 0x1p53;
}

constexpr Function functions[] = {
    {"lighter", 2, [](Args a) { return mixed(a[0], light, a[1]); }},
    {"darker", 2, [](Args a) { return mixed(a[0], shade, a[1]); }},
    {"mix", 3, [](Args a) { return mixed(a[0], colorOf(a[1]), a[2]); }},
    {"min", 2, [](Args a) -> Value { return std::min(a[0].number(), a[1].number()); }},
    {"max", 2, [](Args a) -> Value { return std::max(a[0].number(), a[1].number()); }},
    {"pow", 2, [](Args a) -> Value { return std::pow(a[0].number(), a[1].number()); }},
    {"abs", 1, [](Args a) -> Value { return std::abs(a[0].number()); }},
    {"floor", 1, [](Args a) -> Value { return std::floor(a[0].number()); }},
    {"round", 1, [](Args a) -> Value { return std::round(a[0].number()); }},
    {"sqrt", 1, [](Args a) -> Value { return std::sqrt(a[0].number()); }},
    {"sin", 1, [](Args a) -> Value { return std::sin(radians(a[0])); }},
    {"cos", 1, [](Args a) -> Value { return std::cos(radians(a[0])); }},
    {"len", 1, [](Args a) -> Value { return double(a[0].list().size()); }},
    {"rand", 1, chance},
    {"rand", 2, chance},
};

}  // namespace

// The count must match exactly, which is why rand has two entries. The reference points into the
// static table and stays valid.
const Function& functionNamed(std::string_view name, size_t arguments) {
    for (const Function& function : functions)
        if (function.name == name && function.arguments == arguments) return function;
    throw DataError("no function '" + std::string(name) + "' of " + std::to_string(arguments) + " arguments");
}
