/*
 * Turns marked-up text into a flat list of elements. parse pairs the brackets first, then walks
 * the text and hands the stretches between tags and the insides of tags to a Reader, in reading
 * order. The Reader keeps a stack of open tags, and each stretch of text becomes a copy of the
 * innermost one with the text put in. Self-closing tags go straight to the list and are never on
 * the stack.
 */
#include "app/Common/Labels/Markup.h"

#include <cctype>
#include <cmath>
#include <cstdlib>

#include "engine/base/Log.h"

namespace Markup {
namespace {

constexpr size_t nowhere = std::string_view::npos;

bool isAlphanumeric(unsigned char letter) {
    // The ASCII test comes first, so the bytes of UTF-8 letters don't count in any locale.
    return letter < 0x80 && std::isalnum(letter);
}

std::string lowered(std::string_view text) {
    std::string lower(text);
    for (char& letter : lower)
        if (letter >= 'A' && letter <= 'Z') letter += 'a' - 'A';
    return lower;
}

// For each "<", where its ">" stands; nowhere for any other byte and for a "<" that is never closed.
std::vector<size_t> partnersIn(std::string_view text) {
    std::vector<size_t> partners(text.size(), nowhere), open;
    for (size_t at = 0; at < text.size(); ++at) {
        if (text[at] == '<') open.push_back(at);
        if (text[at] != '>' || open.empty()) continue;
        // A closing bracket goes to the latest one still open, so an earlier stray "<" stays
        // without a partner and is read as text.
        partners[open.back()] = at;
        open.pop_back();
    }
    return partners;
}

// Tries quotes first, then a boolean in any case, then a number, and otherwise keeps the text. So
// '12' in quotes stays a text, 12 becomes a number, and 12px stays a text because strtod stops
// before its end.
Json typed(const std::string& value) {
    const size_t firstQuote = value.find_first_of("'\""), lastQuote = value.find_last_of("'\"");
    // The two positions differ only when there are at least two quotes; with one or none the value
    // is read on as it stands.
    if (firstQuote != lastQuote) return value.substr(firstQuote + 1, lastQuote - firstQuote - 1);
    if (const std::string word = lowered(value); word == "true" || word == "false") return word == "true";
    char* end = nullptr;
    const double number = std::strtod(value.c_str(), &end);
    // The finite test keeps words such as nan and inf as texts, which strtod would take for
    // numbers.
    return end == value.c_str() + value.size() && std::isfinite(number) ? Json(number) : Json(value);
}

// `inside` is a tag without its brackets and slashes.
Element elementOf(std::string_view inside) {
    const auto name = std::ranges::find_if(inside, isAlphanumeric);
    Element element{lowered({name, std::find_if_not(name, inside.end(), isAlphanumeric)})};
    // Goes from one "=" to the next. The name is gathered backwards from it, but not beyond
    // `from`, so it can't reach into the value before; the value runs on to the next blank.
    for (size_t from = 0, equals; (equals = inside.find('=', from)) != nowhere;) {
        size_t begin = equals;
        while (begin > from && (isAlphanumeric(inside[begin - 1]) || inside[begin - 1] == '_')) --begin;
        const size_t end = std::min(inside.find_first_of(" \t\r\n\f\v>", equals), inside.size());
        const bool whole = begin < equals && end > equals + 1;
        if (whole)
            element.attributes[lowered(inside.substr(begin, equals - begin))] =
                typed(std::string(inside.substr(equals + 1, end - equals - 1)));
        // After a whole pair the search goes on behind the value, so the second "=" of src=a?b=1
        // starts no attribute. An "=" without a name or a value is skipped alone.
        from = whole ? end : equals + 1;
    }
    return element;
}

struct Reader {
    std::vector<Element> elements, open;

    void takeText(std::string_view text) {
        // Text outside all open tags is dropped, so parse opens a tag around text that has no
        // frame of its own.
        if (text.empty() || open.empty()) return;
        elements.push_back(open.back());
        elements.back().text = text;
    }

    void takeTag(std::string_view inside) {
        if (inside.starts_with('/')) return close(elementOf(inside).name);
        if (inside.ends_with('/')) return elements.push_back(elementOf(inside.substr(0, inside.size() - 1)));
        open.push_back(elementOf(inside));
    }

    void close(std::string_view name) {
        if (open.empty() || open.back().name != name) logInfo("markup: a closing tag doesn't match the open one");
        if (!open.empty()) open.pop_back();
    }
};

}  // namespace

Json Element::operator[](std::string_view attribute) const {
    const auto found = attributes.find(attribute);
    return found == attributes.end() ? Json() : found->second;
}

std::vector<Element> parse(std::string_view text) {
    const std::vector<size_t> partners = partnersIn(text);
    const bool beginsWithTag = !text.empty() && partners[0] != nowhere;
    // The "<" whose partner is the very last byte, if there is one. An empty text is handled
    // apart, as its size less 1 would wrap around.
    const auto lastTag = text.empty() ? partners.end() : std::ranges::find(partners, text.size() - 1);
    // Framed means that the text begins with one tag and ends with another, with something in
    // between. With x between a pair of b tags the first tag ends at 2 and the last begins at 4,
    // which is more than 3. A lone tag is its own last tag and fails the test.
    const bool framed =
        beginsWithTag && lastTag != partners.end() && size_t(lastTag - partners.begin()) > partners[0] + 1;

    Reader reader;
    if (!framed) reader.takeTag("div");
    size_t textBegin = 0;
    for (size_t at = 0; at < text.size(); ++at) {
        if (partners[at] == nowhere) continue;
        reader.takeText(text.substr(textBegin, at - textBegin));
        reader.takeTag(text.substr(at + 1, partners[at] - at - 1));
        // Jumps to the closing bracket, so pairs nested inside this tag are not read as tags
        // themselves.
        at = partners[at];
        textBegin = at + 1;
    }
    reader.takeText(text.substr(textBegin));
    return std::move(reader.elements);
}

}  // namespace Markup
