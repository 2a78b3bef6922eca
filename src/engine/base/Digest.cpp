#include "engine/base/Digest.h"

#include <openssl/evp.h>

#include <span>
#include <stdexcept>

namespace {

std::string digestHex(const EVP_MD* kind, std::string_view bytes) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    if (!EVP_Digest(bytes.data(), bytes.size(), digest, &size, kind, nullptr))
        throw std::runtime_error("this system offers no such digest");
    constexpr std::string_view digits = "0123456789abcdef";
    std::string hex;
    for (const unsigned char byte : std::span(digest, size)) hex += {digits[byte >> 4], digits[byte & 15]};
    return hex;
}

}  // namespace

std::string md5Hex(std::string_view bytes) {
    return digestHex(EVP_md5(), bytes);
}

std::string sha1Hex(std::string_view bytes) {
    return digestHex(EVP_sha1(), bytes);
}
