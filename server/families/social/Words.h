#pragma once

#include <string_view>

#include "engine/base/Json.h"

// What somebody speaks of, by the words that he uses.
namespace Words {

// Whether he says one of them: words in small letters, or several in a row, such as "how are you"; "?" stands for any
// question.
bool names(std::string_view said, const Json& words);
// The "lines" of the first row whose "words" he names. A row without words takes everything.
Json rowFor(const Json& rows, std::string_view said);

}  // namespace Words
