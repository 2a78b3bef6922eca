#pragma once

#include <stop_token>

#include "engine/base/Files.h"

using ZipEntry = std::pair<std::string, std::string>;  // a name, which is taken as it is, and its bytes
// The bytes of an archive. The same entries give the same bytes.
std::string zipOf(const std::vector<ZipEntry>&);

// Adds an archive's files to a folder, in place of those of the same names. They are unpacked beside the folder
// first, so an archive that is damaged, that has a name which would leave the folder, or whose unpacking is stopped
// changes nothing.
Status unpackZip(const Path& archive, const Path& folder, std::stop_token = {});
