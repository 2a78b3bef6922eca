#pragma once

#include <string>
#include <string_view>

// Digests of bytes, in lower-case hexadecimal digits.
std::string md5Hex(std::string_view bytes);
std::string sha1Hex(std::string_view bytes);

std::string hexOf(std::string_view bytes);
std::string base64Of(std::string_view bytes);  // the standard alphabet, padded, on one line

// For keeping secrets: bytes that nobody can guess, and a digest that is slow to try passwords against (PBKDF2).
std::string secretHex(size_t byteCount);
std::string passwordHash(std::string_view password, std::string_view salt, int rounds);
bool equalSecrets(std::string_view, std::string_view);  // takes as long wherever they differ
