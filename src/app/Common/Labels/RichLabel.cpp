/*
 * Turns markup into the pieces of a rich text. Each parsed element becomes either a picture or a
 * run of text, whose style starts as a copy of the label's own and is then changed by the tag's
 * attributes. Sizes, offsets, rims and scales are clamped before they reach a font or a sprite.
 */
#include "app/Common/Labels/RichLabel.h"

#include "app/Common/Labels/Markup.h"
#include "engine/base/Files.h"
#include "engine/draw/Sprite.h"

namespace {

// The numbers come from the server: none may ask for a glyph or a picture larger than any screen.
constexpr double largestFont = 200, widestRim = 20, largestScale = 20;

float within(const Json& number, double otherwise, double least, double most) {
    return float(std::clamp(number.toReal(otherwise), least, most));
}

// Only the last six characters count, so "#ffc800" and "0xffc800" give the same colour. A shorter
// text gives none, and the caller picks its own fallback.
std::optional<Color> colorOf(const Json& value) {
    const std::string text = value.toText();
    return text.size() < 6 ? std::nullopt : Color::parse("#" + text.substr(text.size() - 6));
}

// Keeps empty parts: "2,,ff0000" gives three. An empty text gives one empty part, too few for
// either attribute that is read this way.
std::vector<Json> partsOf(const Json& value) {
    const std::string text = value.toText();
    std::vector<Json> parts;
    for (size_t begin = 0, end; begin <= text.size(); begin = end + 1) {
        end = std::min(text.find(',', begin), text.size());
        parts.emplace_back(text.substr(begin, end - begin));
    }
    return parts;
}

TextStyle styleOf(const Markup::Element& div, TextStyle style) {
    if (const std::string font = div["fontname"].toText(); staysInside(font)) style.font = font;
    style.size = within(div["fontsize"], style.size, 1, largestFont);
    style.color = colorOf(div["fontcolor"]).value_or(style.color);
    // The third of the four parts must be there but is not read: "2,-2,1,000000" puts a black
    // shadow at (2, -2).
    if (const std::vector<Json> shadow = partsOf(div["shadow"]); shadow.size() == 4)
        style.shadow = {colorOf(shadow[3]).value_or(Color::white),
                        {within(shadow[0], 0, -widestRim, widestRim), within(shadow[1], 0, -widestRim, widestRim)}};
    if (const std::vector<Json> outline = partsOf(div["outline"]); outline.size() == 2)
        style.outline = {colorOf(outline[1]).value_or(Color::white), within(outline[0], 0, 0, widestRim)};
    // A glow whose colour can't be read still glows, in white.
    if (div["glow"].exists()) style.glow = colorOf(div["glow"]).value_or(Color::white);
    return style;
}

void addPicture(RichText& text, const Markup::Element& img) {
    const std::string source = img["src"].toText();
    if (!staysInside(source)) return;
    Owned<Sprite> sprite = make<Sprite>(source);
    if (sprite->size.width <= 0) return;
    sprite->setScale(within(img["scale"], 1, -largestScale, largestScale));
    // The remainder keeps its sign: 725 becomes 5, and -725 becomes -5.
    sprite->rotation = float(std::fmod(img["rotate"].toReal(), 360));
    text.addNode(std::move(sprite)).visible = img["visible"].toBool(true);
}

}  // namespace

RichLabel::RichLabel(Params params)
    : RichText({.box = {params.maxWidth, 0}, .wrap = Wrap::anywhere, .lineSpacing = params.lineSpace}),
      style_(std::move(params.style)) {}

void RichLabel::setString(std::string_view markup) {
    clear();
    // Every element starts from `style_`, so one tag's style never leaks into the next.
    for (const Markup::Element& element : Markup::parse(markup)) {
        if (element.name == "img")
            addPicture(*this, element);
        else
            addText(element.text, styleOf(element, style_));
    }
}
