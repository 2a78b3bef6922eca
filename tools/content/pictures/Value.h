#pragma once

#include <map>
#include <string>
#include <variant>
#include <vector>

// What templates reckon with: a number, a text (colours are texts, "#rrggbb") or a list. Reading it as what it is
// not throws a DataError.
class Value {
public:
    using List = std::vector<Value>;

    Value(double number = 0) : held_(number) {}
    Value(std::string text) : held_(std::move(text)) {}
    Value(List list) : held_(std::move(list)) {}
    static Value range(double first, double last);  // whole steps, both ends included

    bool isText() const { return std::holds_alternative<std::string>(held_); }
    bool isList() const { return std::holds_alternative<List>(held_); }
    bool isTrue() const;  // all but 0, '' and []
    double number() const;
    const List& list() const;
    std::string text() const;                // numbers to four decimals, lists with blanks between
    void appendExactly(std::string&) const;  // other bytes for every other value
    bool operator==(const Value&) const = default;

private:
    std::variant<double, std::string, List> held_;
};

// Named values; what it lacks is looked up in the scope around it.
struct Scope {
    const Scope* outer = nullptr;
    std::map<std::string, Value, std::less<>> values;

    const Value& operator[](std::string_view name) const;
    std::string digest() const;  // of its own values
};
