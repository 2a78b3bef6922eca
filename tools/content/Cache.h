#pragma once

#include "engine/base/Files.h"

// Costly files by their keys, in a folder that other runs use at the same time. It never fails: a cache that can't be
// read or written only costs time. Without a folder it keeps nothing.
struct Cache {
    Path folder;

    std::optional<std::string> find(const std::string& key) const;
    void keep(const std::string& key, std::string_view bytes) const;
    // Deletes the files that were found or kept longest ago, until the others fit.
    void trimTo(uintmax_t bytes) const;
};
