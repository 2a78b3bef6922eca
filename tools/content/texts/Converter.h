#pragma once

#include <string>

#include "engine/base/Files.h"

// All texts of a language below the content folder. Throws a DataError when there are none, or a key is given twice.
Json textsOf(const Path& content, std::string_view language);

// Between a language table and the one flat object that translators work on. A flat key is the path to its value:
// "Posts_zxc_2_5_qwer_" is the second of the five entries of the list "Posts".

Json flattenTexts(const Json& table);
// Lists keep their length: entries that `flat` lacks are empty texts. Throws a DataError for a key that is no path.
Json rebuildTexts(const Json& flat);
// A table as a file for content/texts/: sorted by key, one value a line.
std::string textsFile(const Json& table);
