#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Json.h"

// The markup of the server's notices: `Plain <div fontcolor=#ffcc00 fontsize=32>golden</div><img src=a.png/>`.
namespace Markup {

// A stretch of text, or a self-closing tag, with the name and attributes of its own tag only: none are inherited.
struct Element {
    std::string name;
    std::string text;
    std::map<std::string, Json, std::less<>> attributes;  // each a text, a boolean or a number

    Json operator[](std::string_view attribute) const;
};

// Any text reads as something: a bracket without its partner is text, and a wrong closing tag closes the open one.
std::vector<Element> parse(std::string_view);

}  // namespace Markup
