#pragma once

#include <map>

#include "engine/base/Files.h"

// One object of a table that people write, with its place for messages.
struct Row {
    Json fields;
    std::string origin;  // "pictures/common.json:12"
};

// The rows of every JSON file below `content / folder`; each file is one array of objects.
std::vector<Row> readRows(const Path& content, const std::string& folder);

// Files a row under its name; `kind` is what a DataError calls it when the name is taken ("set").
void fileRow(std::map<std::string, Row>&, const std::string& kind, const Json& name, const Row&);

// For tables that hold their own templates: a row without a "name" is the template that its "template" says. Gives the
// named rows, each laid over its template.
std::vector<Row> withTemplates(const std::vector<Row>&);
