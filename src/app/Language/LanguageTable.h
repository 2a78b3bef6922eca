#pragma once

#include <map>
#include <set>
#include <string>

#include "engine/base/Files.h"

// The texts of one language: all files of "texts/<language>/" along the search path, merged. A text earlier on the
// path hides one of the same key.
class LanguageTable {
public:
    explicit LanguageTable(const Files&, std::string_view language = "en");

    // What was passed over: malformed files, and keys that two files of one folder give.
    const std::vector<std::string>& faults() const { return faults_; }

    Json operator[](std::string_view key) const;
    Json all() const;  // one object, sorted by key

    // The key itself when it has no text; that is logged, once.
    std::string text(std::string_view key);
    const std::set<std::string>& missedKeys() const { return missed_; }

private:
    std::vector<std::string> faults_;
    std::map<std::string, Json, std::less<>> values_;
    std::set<std::string> missed_;
};
