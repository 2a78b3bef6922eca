#include "engine/text/FontFile.h"

#include <SDL_ttf.h>
#include <fontconfig/fontconfig.h>

#include <algorithm>
#include <map>

#include "engine/base/Utf8.h"

namespace {

// Measures come in whole pixels, so they are taken at a size where that is fine enough.
constexpr int measuringSize = 1000;

template <class T, void (*release)(T*)>
using Held = std::unique_ptr<T, std::integral_constant<decltype(release), release>>;
using Font = Held<TTF_Font, TTF_CloseFont>;
using Pattern = Held<FcPattern, FcPatternDestroy>;

// The library counts its users.
struct LibraryUse {
    LibraryUse() { TTF_Init(); }
    LibraryUse(const LibraryUse&) = delete;
    ~LibraryUse() { TTF_Quit(); }
};

Path installedFile(const std::string& name) {
    const Pattern wanted(FcNameParse(reinterpret_cast<const FcChar8*>(name.c_str())));
    static const Held<FcConfig, FcConfigDestroy> installed(FcInitLoadConfigAndFonts());  // takes a while
    if (!wanted || !installed) return {};
    FcConfigSubstitute(installed.get(), wanted.get(), FcMatchPattern);
    FcDefaultSubstitute(wanted.get());
    FcResult result{};
    const Pattern best(FcFontMatch(installed.get(), wanted.get(), &result));
    FcChar8* file = nullptr;
    if (!best || FcPatternGetString(best.get(), FC_FILE, 0, &file) != FcResultMatch) return {};
    return reinterpret_cast<const char*>(file);
}

// The part of a rendered line that holds ink; `pen` and `baseline` are a column and a row of it.
GlyphMask inkOf(const SDL_Surface& surface, int pen, int baseline) {
    const auto row = [&](int y) { return static_cast<const uint8_t*>(surface.pixels) + y * surface.pitch; };
    int left = surface.w, right = 0, top = surface.h, bottom = 0;
    for (int y = 0; y < surface.h; ++y)
        for (int x = 0; x < surface.w; ++x) {
            if (row(y)[x] == 0) continue;
            left = std::min(left, x), right = std::max(right, x + 1);
            top = std::min(top, y), bottom = y + 1;
        }
    if (left >= right) return {};
    GlyphMask mask{.left = left - pen, .top = baseline - top, .width = right - left, .height = bottom - top};
    for (int y = top; y < bottom; ++y) mask.coverage.insert(mask.coverage.end(), row(y) + left, row(y) + right);
    return mask;
}

// Averages along the rows, which grow by `radius` at both ends, and hands them out as columns.
GlyphMask smearedAndTransposed(const GlyphMask& from, int radius) {
    GlyphMask to{.width = from.height, .height = from.width + 2 * radius};
    to.coverage.resize(size_t(to.width * to.height));
    const int span = 2 * radius + 1;
    for (int y = 0; y < from.height; ++y) {
        const auto at = [&](int x) { return x >= 0 && x < from.width ? from.coverage[y * from.width + x] : 0; };
        for (int x = 0, sum = 0; x < to.height; ++x) {
            sum += at(x) - at(x - span);
            to.coverage[x * to.width + y] = uint8_t(sum / span);
        }
    }
    return to;
}

}  // namespace

GlyphMask GlyphMask::blurred(int radius) const {
    if (coverage.empty()) return {};
    GlyphMask soft = *this;
    for (int pass = 0; pass < 4; ++pass) soft = smearedAndTransposed(soft, radius);
    soft.left = left - 2 * radius;
    soft.top = top + 2 * radius;
    return soft;
}

struct FontFile::Handles {
    LibraryUse library;
    Font measuring, rendering;
    int renderingSize = measuringSize;

    int widthOf(std::u32string_view text) const {
        int width = 0;
        TTF_SizeUTF8(measuring.get(), Utf8::encode(text).c_str(), &width, nullptr);
        return width;
    }
};

FontFile::FontFile(std::unique_ptr<Handles> handles) : handles_(std::move(handles)) {}
FontFile::~FontFile() = default;

std::unique_ptr<FontFile> FontFile::open(const Path& path) {
    auto handles = std::make_unique<Handles>();
    handles->measuring.reset(TTF_OpenFont(path.c_str(), measuringSize));
    handles->rendering.reset(TTF_OpenFont(path.c_str(), measuringSize));
    if (!handles->measuring || !handles->rendering) return nullptr;
    TTF_SetFontHinting(handles->measuring.get(), TTF_HINTING_NONE);
    TTF_SetFontHinting(handles->rendering.get(), TTF_HINTING_LIGHT);
    return std::unique_ptr<FontFile>(new FontFile(std::move(handles)));
}

std::unique_ptr<FontFile> FontFile::openInstalled(const std::string& pattern) {
    static std::map<std::string, Path> files;
    const auto known = files.find(pattern);
    return open(known != files.end() ? known->second : files[pattern] = installedFile(pattern));
}

float FontFile::ascent() const {
    return float(TTF_FontAscent(handles_->measuring.get())) / measuringSize;
}

float FontFile::descent() const {
    return float(-TTF_FontDescent(handles_->measuring.get())) / measuringSize;
}

bool FontFile::has(char32_t code) const {
    return TTF_GlyphIsProvided32(handles_->measuring.get(), code) != 0;
}

float FontFile::advance(char32_t code) const {
    int advance = 0;
    TTF_GlyphMetrics32(handles_->measuring.get(), code, nullptr, nullptr, nullptr, nullptr, &advance);
    return float(advance) / measuringSize;
}

// Only the shaper reads the kerning of modern fonts. The bars keep ink that overhangs out of the widths.
float FontFile::kerning(char32_t left, char32_t right) const {
    const auto between = [&](const std::u32string& text) { return handles_->widthOf(U'|' + text + U'|'); };
    return float(between({left, right}) - between({left}) - between({right}) + between({})) / measuringSize;
}

GlyphMask FontFile::render(char32_t code, int size, int stroke) {
    TTF_Font* font = handles_->rendering.get();
    if (std::exchange(handles_->renderingSize, size) != size) TTF_SetFontSize(font, size);
    if (TTF_GetFontOutline(font) != stroke) TTF_SetFontOutline(font, stroke);
    int left = 0, top = 0;
    TTF_GlyphMetrics32(font, code, &left, nullptr, nullptr, &top, nullptr);
    // A shaded line has a byte for each pixel, and that byte is the coverage.
    const Held<SDL_Surface, SDL_FreeSurface> line(
        TTF_RenderGlyph32_Shaded(font, code, {255, 255, 255, 255}, {0, 0, 0, 255}));
    if (!line) return {};
    // The ascent and the top are both reported with the stroke added twice.
    return inkOf(*line, std::max(0, -left) + stroke, std::max(TTF_FontAscent(font), top) - stroke);
}
