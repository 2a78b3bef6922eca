/*
 * Implements the values that templates reckon with and the nested scopes that name them. The
 * readers throw when a value holds another kind, and put its text() in the message. A name is
 * searched from the innermost scope outwards. Digests are built from exact bytes, not from the
 * rounded text.
 */
#include "tools/content/pictures/Value.h"

#include <charconv>

#include "tools/content/Work.h"

Value Value::range(double first, double last) {
    // The negated test also refuses infinity and NaN. A `last` below `first` passes and gives an
    // empty list.
    if (!(last - first < 10'000)) throw DataError("the range is too long");
    List numbers;
    // Adding the step to `first` each time keeps rounding errors from piling up: range(0.5, 3)
    // gives 0.5, 1.5, 2.5.
    for (int step = 0; first + step <= last; ++step) numbers.emplace_back(first + step);
    return numbers;
}

bool Value::isTrue() const {
    return *this != Value(0) && *this != Value(std::string()) && *this != Value(List());
}

double Value::number() const {
    const auto* number = std::get_if<double>(&held_);
    return number ? *number : throw DataError("'" + text() + "' is not a number");
}

const Value::List& Value::list() const {
    const auto* list = std::get_if<List>(&held_);
    return list ? *list : throw DataError("'" + text() + "' is not a list");
}

std::string Value::text() const {
    if (isText()) return std::get<std::string>(held_);
    if (const auto* list = std::get_if<List>(&held_)) {
        std::string joined;
        for (const Value& item : *list) joined += (joined.empty() ? "" : " ") + item.text();
        return joined;
    }
    // NaN fails this test too. The bound also keeps the fixed notation within the 32 characters
    // below.
    if (!(std::abs(number()) < 1e15)) throw DataError("a number is out of range: divided by zero?");
    char digits[32];
    const double rounded = std::round(number() * 1e4) / 1e4 + 0.0;  // the sum turns -0 into 0
    return {digits, std::to_chars(digits, std::end(digits), rounded, std::chars_format::fixed).ptr};
}

void Value::appendExactly(std::string& bytes) const {
    // The letter for the kind keeps the number 1 and the text '1' apart, and the closing zero
    // marks where an item of a list ends.
    bytes += char('a' + held_.index());
    if (const auto* number = std::get_if<double>(&held_))
        bytes.append(reinterpret_cast<const char*>(number), sizeof *number);
    if (const auto* text = std::get_if<std::string>(&held_)) bytes += *text;
    if (const auto* list = std::get_if<List>(&held_))
        for (const Value& item : *list) item.appendExactly(bytes);
    bytes += '\0';
}

std::string Scope::digest() const {
    std::string bytes;
    // The map is sorted, so the order in which names were added doesn't matter.
    for (const auto& [name, value] : values) value.appendExactly(bytes.append(name).append("="));
    return digestOf(bytes);
}

const Value& Scope::operator[](std::string_view name) const {
    for (const Scope* scope = this; scope; scope = scope->outer)
        if (const auto found = scope->values.find(name); found != scope->values.end()) return found->second;
    throw DataError("unknown name '" + std::string(name) + "'");
}
