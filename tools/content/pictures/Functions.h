#pragma once

#include "tools/content/pictures/Value.h"

// A function that templates may call: `darker(jade, .2)`.
struct Function {
    std::string_view name;
    size_t arguments;
    Value (*call)(const Value::List&);
};

// Throws a DataError when there is none that takes so many arguments.
const Function& functionNamed(std::string_view name, size_t arguments);
