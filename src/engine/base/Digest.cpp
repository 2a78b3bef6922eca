/*
 * Turns bytes into digests, hexadecimal digits and Base64 with the help of OpenSSL. Digests,
 * random bytes and password hashes are made as raw bytes first and then pass through hexOf. When
 * OpenSSL can't deliver one of these three, an exception is thrown, so no caller goes on with a
 * half-made value.
 */
#include "engine/base/Digest.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>

#include <stdexcept>

namespace {

std::string digestHex(const EVP_MD* kind, std::string_view bytes) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned size = 0;
    if (!EVP_Digest(bytes.data(), bytes.size(), digest, &size, kind, nullptr))
        throw std::runtime_error("this system offers no such digest");
    return hexOf({reinterpret_cast<const char*>(digest), size});
}

}  // namespace

std::string md5Hex(std::string_view bytes) {
    return digestHex(EVP_md5(), bytes);
}

std::string sha1Hex(std::string_view bytes) {
    return digestHex(EVP_sha1(), bytes);
}

std::string base64Of(std::string_view bytes) {
    // Three bytes become four characters, and EVP_EncodeBlock adds a zero byte. Four bytes need 6
    // / 3 * 4 + 1 = 9 places; resize then keeps 8.
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');
    text.resize(size_t(EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()),
                                       reinterpret_cast<const unsigned char*>(bytes.data()), int(bytes.size()))));
    return text;
}

std::string hexOf(std::string_view bytes) {
    constexpr std::string_view digits = "0123456789abcdef";
    std::string hex;
    // The byte must be unsigned: a negative char would give an index outside the digits.
    for (const unsigned char byte : bytes) hex += {digits[byte >> 4], digits[byte & 15]};
    return hex;
}

std::string secretHex(size_t byteCount) {
    std::string bytes(byteCount, '\0');
    if (RAND_bytes(reinterpret_cast<unsigned char*>(bytes.data()), int(byteCount)) != 1)
        throw std::runtime_error("this system offers no random bytes");
    return hexOf(bytes);
}

// The same password, salt and rounds give the same 64 digits, so a later check needs the salt and
// the rounds too.
std::string passwordHash(std::string_view password, std::string_view salt, int rounds) {
    unsigned char hash[32];
    if (!PKCS5_PBKDF2_HMAC(password.data(), int(password.size()), reinterpret_cast<const unsigned char*>(salt.data()),
                           int(salt.size()), rounds, EVP_sha512(), sizeof hash, hash))
        throw std::runtime_error("the password can't be hashed");
    return hexOf({reinterpret_cast<const char*>(hash), sizeof hash});
}

bool equalSecrets(std::string_view a, std::string_view b) {
    // CRYPTO_memcmp reads a.size() bytes of both, so the sizes must agree first.
    return a.size() == b.size() && CRYPTO_memcmp(a.data(), b.data(), a.size()) == 0;
}
