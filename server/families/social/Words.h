#pragma once

#include <string_view>

#include "engine/base/Json.h"

// What somebody speaks of, by the words that he uses.
namespace Words {

// The "lines" of the first row that names one of his words, in small letters; "?" stands for any question. A row
// without words takes everything.
Json rowFor(const Json& rows, std::string_view said);

}  // namespace Words
