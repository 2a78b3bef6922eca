#pragma once

#include <stop_token>

#include "engine/base/Files.h"

// Adds an archive's files to a folder, in place of those of the same names. They are unpacked beside the folder
// first, so an archive that is damaged, that has a name which would leave the folder, or whose unpacking is stopped
// changes nothing.
Status unpackZip(const Path& archive, const Path& folder, std::stop_token = {});
