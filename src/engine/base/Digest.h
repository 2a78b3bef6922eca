#pragma once

#include <string>
#include <string_view>

// Digests of bytes, in lower-case hexadecimal digits.
std::string md5Hex(std::string_view bytes);
std::string sha1Hex(std::string_view bytes);
