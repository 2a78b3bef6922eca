#pragma once

#include <map>
#include <string>

#include "engine/base/Files.h"

// The texts of one language: all files of "texts/<language>/" along the search path, merged. A file earlier on the
// path hides one of the same name. A malformed file, or a key in two files, throws a DataError.
class LanguageTable {
public:
    explicit LanguageTable(const Files&, std::string_view language = "en");

    Json operator[](std::string_view key) const;
    Json all() const;  // one object, sorted by key

private:
    std::map<std::string, Json, std::less<>> values_;
};
