#pragma once

#include "server/Content.h"

// The zips of art that editions which ship without it fetch later, and their version files. A zip is made of the
// server's own resources when it is asked for.
namespace Packages {

bool serves(std::string_view path);
std::optional<std::string> file(std::string_view path, const Content&);

// The open-id reply's "split_package"; nothing for an edition that ships whole.
Json offerFor(const Json& edition, const std::string& address, const Content&);

}  // namespace Packages
