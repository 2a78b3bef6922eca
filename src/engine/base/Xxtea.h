#pragma once

#include <optional>
#include <string>
#include <string_view>

// The XXTEA cipher over a whole text. The text is padded with zeros to whole little-endian words (one at least) and
// followed by a word that holds its length. Of the key the first 16 bytes count; a shorter one is padded with zeros.
std::string xxteaEncipher(std::string_view plain, std::string_view key);
// Nothing when the length doesn't fit, as happens with a wrong key or damaged bytes.
std::optional<std::string> xxteaDecipher(std::string_view enciphered, std::string_view key);
