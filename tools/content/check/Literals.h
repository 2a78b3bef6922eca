#pragma once

#include <string_view>
#include <vector>

// A text in double quotes, in C++ or in JSON with comments. The views point into the source.
struct Literal {
    std::string_view text;
    size_t line = 0;
    std::string_view before;  // all the source up to its opening quote, without the blanks at the end
    char next = 0;            // the first sign after it

    bool isArgumentOf(std::string_view opening) const {
        return before.ends_with(opening) && (next == ')' || next == ',');
    }
};

// Those in comments and raw strings don't count.
std::vector<Literal> literalsIn(std::string_view source);
