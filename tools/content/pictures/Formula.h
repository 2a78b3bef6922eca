#pragma once

#include <functional>

#include "tools/content/pictures/Value.h"

// An expression of the template language, read once and reckoned often: `lit ? lighter(jade, .2) : ink`.
using Formula = std::function<Value(const Scope&)>;

// Reads formulas and the words between them from one line. What it can't read throws a DataError.
class FormulaReader {
public:
    explicit FormulaReader(std::string_view text) : rest_(text) {}

    // A text with {formulas} in it. One that is a single {formula} keeps that one's kind of value.
    static Formula pattern(std::string_view text);

    Formula formula();
    std::string name();
    bool take(std::string_view sign);
    void expect(std::string_view sign);
    bool atEnd();
    void expectEnd();

private:
    Formula operation(int binding);
    Formula unary();
    Formula atom();
    Formula named();
    std::vector<Formula> listUpTo(std::string_view close);
    [[noreturn]] void fail(std::string_view expected) const;

    std::string_view rest_;
};
