#pragma once

#include "engine/base/Files.h"

// One object of a table that people write, with its place for messages.
struct Row {
    Json fields;
    std::string origin;  // "pictures/common.json:12"
};

// The rows of every JSON file below `content / folder`; each file is one array of objects.
std::vector<Row> readRows(const Path& content, const std::string& folder);
