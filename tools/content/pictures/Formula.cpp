/*
 * Reads an expression by recursive descent and answers with closures, which can be called with one
 * scope after another without going back to the text. formula reads the ?: choice, operation the
 * signs between two values, unary the signs in front and the brackets behind, atom the values.
 * They take what they have read off the front of rest_, so the order in which they try signs
 * decides what a text means. Faults of grammar and unknown functions show while reading, faults of
 * values when the closure is called.
 */
#include "tools/content/pictures/Formula.h"

#include <charconv>

#include "engine/base/Result.h"
#include "tools/content/pictures/Functions.h"

namespace {

using V = const Value&;

struct Operator {
    std::string_view sign;
    int binding;
    Value (*apply)(V, V);  // none for those that may leave their right side alone
};

// Text on either side makes it a joining. As equal signs group from the left, 1 + 2 + 'a' adds
// before it joins, but 'a' + 1 + 2 joins twice.
Value sum(V a, V b) {
    return a.isText() || b.isText() ? Value(a.text() + b.text()) : Value(a.number() + b.number());
}

// Tried from top to bottom, so a sign must stand before a shorter one that it starts with: with
// "<" ahead of "<=", "a <= b" would leave "= b" as the right side and fail. A higher binding holds
// tighter.
constexpr Operator operators[] = {
    {"||", 1, nullptr},
    {"&&", 2, nullptr},
    {"==", 3, [](V a, V b) -> Value { return a == b; }},
    {"!=", 3, [](V a, V b) -> Value { return a != b; }},
    {"<=", 3, [](V a, V b) -> Value { return a.number() <= b.number(); }},
    {">=", 3, [](V a, V b) -> Value { return a.number() >= b.number(); }},
    {"<", 3, [](V a, V b) -> Value { return a.number() < b.number(); }},
    {">", 3, [](V a, V b) -> Value { return a.number() > b.number(); }},
    {"..", 4, [](V a, V b) { return Value::range(a.number(), b.number()); }},
    {"+", 5, sum},
    {"-", 5, [](V a, V b) -> Value { return a.number() - b.number(); }},
    {"*", 6, [](V a, V b) -> Value { return a.number() * b.number(); }},
    {"/", 6, [](V a, V b) -> Value { return a.number() / b.number(); }},
    {"%", 6, [](V a, V b) -> Value { return std::fmod(a.number(), b.number()); }},
};

// op is kept by reference, which holds because the operators live as long as the program.
Formula applied(const Operator& op, Formula left, Formula right) {
    return [&op, left = std::move(left), right = std::move(right)](const Scope& scope) {
        const Value first = left(scope);
        if (op.apply) return op.apply(first, right(scope));
        // The side that settles the matter is itself the result, not a bool: || stops at a true
        // left side, && at a false one, and the right side is then not reckoned.
        return first.isTrue() == (op.sign == "||") ? first : right(scope);
    };
}

Formula constant(Value value) {
    return [value = std::move(value)](const Scope&) { return value; };
}

Value::List valuesOf(const std::vector<Formula>& formulas, const Scope& scope) {
    Value::List values;
    for (const Formula& formula : formulas) values.push_back(formula(scope));
    return values;
}

Value itemOf(V list, V index) {
    // Compared as doubles before the cast, so negative, huge and NaN indexes go to the error. A
    // fraction is cut off: 1.9 takes item 1.
    if (index.number() >= 0 && index.number() < double(list.list().size())) return list.list()[size_t(index.number())];
    throw DataError("[" + list.text() + "] has no item " + index.text());
}

bool isNameLetter(char letter) {
    return std::isalnum(uint8_t(letter)) || letter == '_';
}

}  // namespace

Formula FormulaReader::pattern(std::string_view text) {
    std::vector<Formula> parts;
    // Asks rest_ and not atEnd, which would swallow the blanks at the start of the words after a
    // formula.
    for (FormulaReader reader(text); !reader.rest_.empty();) {
        const std::string_view plain = reader.rest_.substr(0, reader.rest_.find('{'));
        reader.rest_.remove_prefix(plain.size());
        if (!plain.empty()) parts.push_back(constant(std::string(plain)));
        if (!reader.take("{")) break;
        parts.push_back(reader.formula());
        reader.expect("}");
    }
    if (parts.size() == 1) return parts[0];
    return [parts = std::move(parts)](const Scope& scope) {
        std::string joined;
        for (const Formula& part : parts) joined += part(scope).text();
        return Value(std::move(joined));
    };
}

Formula FormulaReader::formula() {
    Formula condition = operation(1);
    if (!take("?")) return condition;
    Formula yes = formula();
    expect(":");
    return [condition, yes, no = formula()](const Scope& scope) {
        return condition(scope).isTrue() ? yes(scope) : no(scope);
    };
}

Formula FormulaReader::operation(int binding) {
    Formula left = unary();
    for (;;) {
        // The binding is tested first because take removes the sign it finds; one that holds too
        // loosely must stay for the caller.
        const auto op = std::ranges::find_if(
            operators, [&](const Operator& candidate) { return candidate.binding >= binding && take(candidate.sign); });
        if (op == std::end(operators)) return left;
        // Asking for one more than its own binding groups equal signs from the left: in 7 - 2 - 1
        // the right side stops after 2, which gives 5 and then 4.
        left = applied(*op, std::move(left), operation(op->binding + 1));
    }
}

Formula FormulaReader::unary() {
    if (take("-")) return [inner = unary()](const Scope& scope) -> Value { return -inner(scope).number(); };
    if (take("!")) return [inner = unary()](const Scope& scope) -> Value { return !inner(scope).isTrue(); };
    Formula value = atom();
    while (take("[")) {
        value = [value, index = formula()](const Scope& scope) { return itemOf(value(scope), index(scope)); };
        expect("]");
    }
    return value;
}

Formula FormulaReader::atom() {
    if (take("(")) {
        Formula inner = formula();
        expect(")");
        return inner;
    }
    if (take("[")) return [items = listUpTo("]")](const Scope& scope) -> Value { return valuesOf(items, scope); };
    if (take("'")) {
        std::string text(rest_.substr(0, rest_.find('\'')));
        rest_.remove_prefix(text.size());
        expect("'");
        return constant(std::move(text));
    }
    if (!atEnd() && std::isalpha(uint8_t(rest_[0]))) return named();

    const std::string_view digits = rest_.substr(0, rest_.find(".."));  // "1..3" starts with 1, not with "1."
    double number = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
    if (error != std::errc()) fail("a value");
    rest_.remove_prefix(size_t(end - digits.data()));
    return constant(number);
}

Formula FormulaReader::named() {
    std::string word = name();
    if (!take("(")) return [word = std::move(word)](const Scope& scope) { return scope[word]; };
    std::vector<Formula> arguments = listUpTo(")");
    // Looked up while reading, so an unknown name or a wrong count fails even where the call would
    // never be reached.
    const auto call = functionNamed(word, arguments.size()).call;
    return [call, arguments = std::move(arguments)](const Scope& scope) { return call(valuesOf(arguments, scope)); };
}

std::vector<Formula> FormulaReader::listUpTo(std::string_view close) {
    std::vector<Formula> items;
    while (!take(close)) {
        if (!items.empty()) expect(",");
        items.push_back(formula());
    }
    return items;
}

std::string FormulaReader::name() {
    if (atEnd() || !isNameLetter(rest_[0])) fail("a name");
    std::string word(rest_.begin(), std::ranges::find_if_not(rest_, isNameLetter));
    rest_.remove_prefix(word.size());
    return word;
}

// Skips blanks even when the sign is not there, but takes nothing else, so callers can try one
// sign after another.
bool FormulaReader::take(std::string_view sign) {
    if (atEnd() || !rest_.starts_with(sign)) return false;
    rest_.remove_prefix(sign.size());
    return true;
}

void FormulaReader::expect(std::string_view sign) {
    if (!take(sign)) fail("'" + std::string(sign) + "'");
}

bool FormulaReader::atEnd() {
    while (!rest_.empty() && std::isspace(uint8_t(rest_[0]))) rest_.remove_prefix(1);
    return rest_.empty();
}

void FormulaReader::expectEnd() {
    if (!atEnd()) fail("the end of the line");
}

void FormulaReader::fail(std::string_view expected) const {
    throw DataError("expected " + std::string(expected) + " at \"" + std::string(rest_.substr(0, 24)) + "\"");
}
