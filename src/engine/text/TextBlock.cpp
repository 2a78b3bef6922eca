/*
 * Collects text and gaps as one row of items, sets them in lines and draws their glyphs. Runs
 * cover the items in order and without holes, and hold what a stretch of them shares: height, font
 * and style. `arrange` must follow `add`, `addGap` or `clear`, since places and sizes are only
 * worked out there. It also marks the quads as out of date, and the next `draw` makes them again,
 * as it does when the pixel density changes. Heights grow upwards from the block's lower edge.
 */
#include "engine/text/TextBlock.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Services.h"
#include "engine/base/Utf8.h"
#include "engine/draw/Renderer.h"
#include "engine/text/Fonts.h"

namespace {

constexpr float glowShare = 0.07f;  // of the font size

int wholePixels(float pixels) {
    // A thin effect keeps at least one pixel: 0.3 gives 1 and 2.6 gives 3, while 0 stays 0 and
    // turns it off.
    return pixels > 0 ? int(std::clamp(pixels + 0.5f, 1.f, 1e4f)) : 0;
}

}  // namespace

bool isUnseen(char32_t code) {
    return (code < ' ' && code != '\n') || (code >= 0x7F && code < 0xA0) || (code >= 0x200B && code <= 0x200F) ||
           (code >= 0xFE00 && code <= 0xFE0F) || code == 0xFEFF;
}

// One pass over the glyphs of a run.
struct TextBlock::Coat {
    Color color;
    float stroke = 0, blur = 0;  // in points
    Point offset;
};

TextBlock::TextBlock() = default;
TextBlock::~TextBlock() = default;

void TextBlock::clear() {
    runs_.clear();
    items_.clear();
}

void TextBlock::add(std::string_view text, const TextStyle& style) {
    if (text.empty()) return;
    Font& font = the<Fonts>().get(style.font);
    const size_t begin = items_.size();
    for (size_t at = 0; at < text.size();) {
        char32_t code = Utf8::next(text, at);
        if (code == '\t') code = ' ';
        if (isUnseen(code)) continue;
        TextItem item{code};
        if (code != '\n') item.width = font.advance(code) * style.size;
        // The first character of a run is not kerned, as the one before it may have another font
        // or size.
        if (items_.size() > begin) item.kerning = font.kerning(items_.back().code, code) * style.size;
        items_.push_back(item);
    }
    // A text of nothing but unseen characters adds no run, so no run is ever empty.
    if (items_.size() > begin)
        runs_.push_back({begin, items_.size(), std::round(font.lineHeight() * style.size), &font, style});
}

size_t TextBlock::addGap(Size gap) {
    const size_t index = items_.size();
    items_.push_back({TextItem::embedded, gap.width});
    runs_.push_back({index, index + 1, gap.height});
    return index;
}

Size TextBlock::arrange(const Frame& frame) {
    const std::vector<TextLine> lines = breakLines(items_, frame.box.width, frame.wrap);
    lineCount_ = lines.size();
    // Starts one spacing short because the loop adds one for each line: three lines of 20 with a
    // spacing of 4 make -4 + 72 = 68.
    extent_ = {0, lines.empty() ? 0 : -frame.lineSpacing};
    for (const TextLine& line : lines)
        extent_ = {std::max(extent_.width, line.width), extent_.height + heightOf(line) + frame.lineSpacing};
    const Size size{frame.box.width > 0 ? frame.box.width : extent_.width,
                    frame.box.height > 0 ? frame.box.height : extent_.height};

    places_.resize(items_.size());
    // Spare room is counted from the top, so it is taken off the height: a text 68 high, centred
    // in a box of 100, has its top at 84 and its lower edge at 16.
    float top = size.height - roomBefore(size.height - extent_.height, frame.vAlign);
    corner_ = {roomBefore(size.width - extent_.width, frame.align), top - extent_.height};
    // Stands only when there are no lines; otherwise `place` overwrites it.
    end_ = {roomBefore(size.width, frame.align), top};
    for (size_t i = 0; i < lines.size(); ++i) {
        const float height = heightOf(lines[i]);
        // Reaches to the next line's start, so that the line break and the blanks dropped in
        // wrapping get places too.
        const size_t until = i + 1 < lines.size() ? lines[i + 1].begin : items_.size();
        place(lines[i], until, {roomBefore(size.width - lines[i].width, frame.align), top - height / 2});
        top -= height + frame.lineSpacing;
    }
    density_ = 0;
    return size;
}

// An empty line is as high as the run of its line break.
float TextBlock::heightOf(const TextLine& line) const {
    // Finds the first run that ends after the line's start, which is the one holding it. After a
    // final '\n' the line starts past the last item, hence the `min`. There must be at least one
    // item, and without any there are no lines to ask about.
    auto run = std::ranges::upper_bound(runs_, std::min(line.begin, items_.size() - 1), {}, &Run::end);
    float height = run->height;
    while (++run != runs_.end() && run->begin < line.end) height = std::max(height, run->height);
    return height;
}

// The pen runs along the middle of the line. Where it stops becomes `end_`, so the last line
// placed decides it.
void TextBlock::place(const TextLine& line, size_t until, Point pen) {
    for (size_t i = line.begin; i < until; ++i) {
        if (i > line.begin) pen.x += items_[i].kerning;
        places_[i] = pen;
        pen.x += items_[i].width;
    }
    end_ = pen;
}

void TextBlock::draw(Renderer& renderer, const Paint& paint) {
    const float density = renderer.pixelsPerPoint();
    if (density != density_) makeQuads(density);
    // The quads are in pixels, so the scale brings them back to points.
    Paint inPixels = paint.placed({.a = 1 / density, .d = 1 / density});
    // Glyphs are crisp only where their pixels meet the screen's.
    if (paint.toWorld.a == 1 && paint.toWorld.d == 1) {
        // At a density of 2, a shift of 10.3 is 20.6 pixels and becomes 21, or 10.5 points. Scaled
        // text is left as it is.
        inPixels.toWorld.tx = std::round(paint.toWorld.tx * density) / density;
        inPixels.toWorld.ty = std::round(paint.toWorld.ty * density) / density;
    }
    renderer.draw(inPixels, quads_);
}

// Coat by coat, so that no glyph's outline covers its neighbour's fill.
void TextBlock::makeQuads(float density) {
    density_ = density;
    quads_.clear();
    for (const Run& run : runs_) {
        const TextStyle& style = run.style;
        // The outline casts a shadow as well, or the shadow would be thinner than the text.
        if (style.outline.width > 0) addQuads(run, {style.shadow.color, style.outline.width, 0, style.shadow.offset});
        addQuads(run, {.color = style.shadow.color, .offset = style.shadow.offset});
        // The glow starts from the outline's edge: at size 24 with an outline of 2 its stroke is
        // 3.68 points and its blur 1.68.
        addQuads(run, {style.glow, style.outline.width + style.size * glowShare, style.size * glowShare});
    }
    for (const Run& run : runs_)
        if (run.style.outline.width > 0) addQuads(run, {run.style.outline.color, run.style.outline.width});
    for (const Run& run : runs_) addQuads(run, {run.style.color});
}

void TextBlock::addQuads(const Run& run, const Coat& coat) {
    // Leaving before any glyph is asked for spares rendering the effects that are clear, as shadow
    // and glow are by default.
    if (!run.font || coat.color.a == 0) return;
    const Font::Look look{wholePixels(run.style.size * density_), wholePixels(coat.stroke * density_),
                          wholePixels(coat.blur * density_)};
    // Leads from the middle of the line to the baseline: an ascent of 0.9 and a line height of 1.2
    // at size 20 give (0.6 - 0.9) * 20 = -6.
    const Point toBaseline{0, (run.font->lineHeight() / 2 - run.font->ascent()) * run.style.size};
    for (size_t i = run.begin; i < run.end; ++i) {
        if (items_[i].code <= ' ') continue;
        const Font::Glyph& glyph = run.font->glyph(items_[i].code, look);
        if (!glyph.picture) continue;
        const Point pen = (places_[i] + toBaseline + coat.offset) * density_;
        // Only the pen is rounded, since the glyph's corner is already in whole pixels.
        const Point corner = Point{std::round(pen.x), std::round(pen.y)} + glyph.corner;
        quads_.push_back({glyph.picture, {corner, glyph.picture.size()}, coat.color});
    }
}
