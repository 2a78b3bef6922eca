/*
 * Fills printf-like patterns from Json values without printf, so a pattern can't make it read
 * arguments that aren't there. formatValues copies the plain text, takeField parses what follows a
 * "%", and fieldText turns the next value into text. The parsing helpers share one habit: they
 * take a view by reference and cut off its front what they have used. Signs, zeros and spaces are
 * added in separate steps after the bare digits.
 */
#include "engine/base/Format.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <cmath>
#include <optional>

namespace {

// Limits width and precision, so that a pattern can't ask for an enormous text; the buffer in
// realDigits relies on it.
constexpr size_t widest = 99;

// One "%02d".
struct Field {
    bool left = false, plus = false, zeros = false;
    size_t width = 0;
    // Missing differs from zero: "%f" shows six decimals, "%.0f" none.
    std::optional<size_t> precision;
    char kind = 0;
};

bool take(std::string_view& text, char wanted) {
    if (!text.starts_with(wanted)) return false;
    text.remove_prefix(1);
    return true;
}

size_t takeCount(std::string_view& text) {
    size_t count = 0;
    // Digits beyond the limit are still used up: 250 counts as 2, 25, then 99.
    for (; !text.empty() && text[0] >= '0' && text[0] <= '9'; text.remove_prefix(1))
        count = std::min(count * 10 + size_t(text[0] - '0'), widest);
    return count;
}

// Reads what follows a "%"; leaves `pattern` alone when that is no field.
std::optional<Field> takeField(std::string_view& pattern) {
    std::string_view rest = pattern;
    Field field;
    for (; rest.find_first_of("-+0") == 0; rest.remove_prefix(1))
        (rest[0] == '-' ? field.left : rest[0] == '+' ? field.plus : field.zeros) = true;
    field.width = takeCount(rest);
    if (take(rest, '.')) field.precision = takeCount(rest);
    // Also true when nothing is left, so a pattern that ends in "%5" holds no field.
    if (rest.find_first_of("dixXfgs") != 0) return {};
    field.kind = rest[0];
    pattern = rest.substr(1);
    return field;
}

std::string padded(std::string text, size_t width, char filler) {
    // The min keeps the unsigned subtraction from wrapping when the text is already wider.
    return text.insert(0, width - std::min(width, text.size()), filler);
}

std::string wholeDigits(const Field& field, int64_t number) {
    char buffer[24];
    // Negated as unsigned, because the lowest int64_t has no positive counterpart.
    const uint64_t amount = number < 0 ? -uint64_t(number) : uint64_t(number);
    const int base = field.kind == 'x' || field.kind == 'X' ? 16 : 10;
    std::string digits(buffer, std::to_chars(buffer, std::end(buffer), amount, base).ptr);
    if (field.kind == 'X')
        for (char& digit : digits) digit = char(std::toupper(digit));
    return padded(digits, field.precision.value_or(0), '0');
}

std::string realDigits(const Field& field, double number) {
    // The largest double has 309 digits before the point; with the point and 99 decimals that
    // makes 409, which fits.
    char buffer[320 + widest];
    const auto style = field.kind == 'f' ? std::chars_format::fixed : std::chars_format::general;
    const int precision = int(field.precision.value_or(6));
    // The sign is left off here, since numberText puts it in front.
    return {buffer, std::to_chars(buffer, std::end(buffer), std::abs(number), style, precision).ptr};
}

std::string numberText(const Field& field, const Json& value) {
    const bool real = field.kind == 'f' || field.kind == 'g';
    // Judged after the conversion that the kind asks for: -0.5 under %d is 0 and gets no minus.
    const bool negative = real ? value.toReal() < 0 : value.toInt() < 0;
    const std::string sign = negative ? "-" : field.plus ? "+" : "";
    const std::string digits = real ? realDigits(field, value.toReal()) : wholeDigits(field, value.toInt());
    // Zeros go between sign and digits: "%05d" makes -42 into "-0042". As in printf, "-" cancels
    // them, and so does a precision for whole numbers.
    const bool fill = field.zeros && !field.left && (real || !field.precision) && field.width > sign.size();
    return sign + padded(digits, fill ? field.width - sign.size() : 0, '0');
}

// Counts characters, not bytes: half a Chinese character can't be shown.
std::string firstCharacters(std::string text, size_t count) {
    // In UTF-8 the bytes after a character's first look like 10xxxxxx and aren't counted. With a
    // count of 2 and characters of three bytes, the cut comes at byte 6.
    for (size_t i = 0; i < text.size(); ++i)
        if ((text[i] & 0xc0) != 0x80 && count-- == 0) return text.erase(i);
    return text;
}

std::string fieldText(const Field& field, const Json& value) {
    // What isn't a finite number falls back to its text, so the digit functions get finite values.
    const bool number = field.kind != 's' && std::isfinite(value.toReal(NAN));
    std::string text = number ? numberText(field, value) : value.toText();
    if (field.kind == 's' && field.precision) text = firstCharacters(text, *field.precision);
    if (!field.left) return padded(text, field.width, ' ');
    text.resize(std::max(text.size(), field.width), ' ');
    return text;
}

}  // namespace

std::string formatValues(std::string_view pattern, std::span<const Json> values) {
    std::string text;
    size_t next = 0;
    for (size_t at; (at = pattern.find('%')) != pattern.npos;) {
        text += pattern.substr(0, at);
        pattern.remove_prefix(at + 1);
        // "%%" and a "%" without a field both end up as "%". In "50% off" the rest is then copied
        // as plain text, and no value is used up.
        const auto field = take(pattern, '%') ? std::nullopt : takeField(pattern);
        text += field ? fieldText(*field, next < values.size() ? values[next++] : Json()) : "%";
    }
    return text += pattern;
}
