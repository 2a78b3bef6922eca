#pragma once

#include <string>
#include <string_view>

#include "engine/base/Json.h"

// What the request client and the background poll put into their addresses.
namespace SignedQuery {

// The JSON text of `data` as it travels: only what would cut or spoil a query is escaped.
std::string contentOf(const Json& data);
// Ten hexadecimal digits over the method, the content as it travels, and the signing key.
std::string signatureOf(std::string_view method, std::string_view content, std::string_view key);

}  // namespace SignedQuery
