#pragma once

#include <string>

// The calls that led to this thread's latest throw, innermost first, one on each line.
std::string traceOfLastThrow();

// A symbol's or type's name as it reads in the source.
std::string readableName(const char* mangled);
