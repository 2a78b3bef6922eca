/*
 * Turns a font name into an opened font, and a character into its measure or a white picture, each
 * made on first need and then kept. `Fonts::get` finds the source for a name, opens it and gives
 * the font a callback to the one fallback file, which is opened only when some character is
 * missing. `character` picks the file that serves a character, and both advances and glyphs go
 * through it, so that width and picture agree.
 */
#include "engine/text/Fonts.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/base/Services.h"
#include "engine/draw/Image.h"
#include "engine/text/FontFile.h"

namespace {

// Latin, Greek and Cyrillic. The pairs of the scripts beyond are not kerned, and too many to keep.
constexpr char32_t lastKerned = 0x52F;
// The effect limit keeps stroke and blur below 256, so that each fits its byte in the glyph key.
constexpr int largestSize = 1024, widestEffect = 64;

// The mask is placed by its top row, the picture by its bottom edge: a top of 10 and a height of
// 12 give a corner at -2, below the baseline.
Font::Glyph glyphOf(const GlyphMask& mask) {
    if (mask.coverage.empty()) return {};
    Image image(mask.width, mask.height);
    std::ranges::transform(mask.coverage, image.pixels.begin(), [](uint8_t a) { return Color::white.withAlpha(a); });
    return {Picture(std::move(image)), {mask.left, mask.top - mask.height}};
}

// An absolute path is taken as it is, another source is looked up on the search path, and only
// what isn't found there is read as a pattern. A file that is found but is no font gives null.
std::unique_ptr<FontFile> openSource(const std::string& source) {
    const std::optional<Path> file = Path(source).is_absolute() ? source : the<Files>().find(source);
    auto opened = file ? FontFile::open(*file) : FontFile::openInstalled(source);
    if (!opened) logWarning("the font \"" + source + "\" can't be opened");
    return opened;
}

}  // namespace

Font::Font(std::unique_ptr<FontFile> file, std::function<FontFile*()> fallback)
    : file_(std::move(file)),
      fallback_(std::move(fallback)),
      ascent_(file_->ascent()),
      lineHeight_(ascent_ + file_->descent()) {}

Font::~Font() = default;

// When neither file has the character, the font's own file still serves it, so the result always
// has a file.
const Font::Character& Font::character(char32_t code) {
    if (const auto known = characters_.find(code); known != characters_.end()) return known->second;
    FontFile* other = file_->has(code) ? nullptr : fallback_();
    FontFile* file = other && other->has(code) ? other : file_.get();
    return characters_[code] = {file, file->advance(code)};
}

float Font::kerning(char32_t left, char32_t right) {
    if (left > lastKerned || right > lastKerned) return 0;
    // Both codes are below 0x10000, so a pair fits 32 bits: 'A' and 'V' give 0x00410056. The 0
    // also stays for pairs that the font's own file can't supply in full.
    const auto [entry, isNew] = kernings_.try_emplace(left << 16 | right, 0.f);
    if (isNew && file_->has(left) && file_->has(right)) entry->second = file_->kerning(left, right);
    return entry->second;
}

const Font::Glyph& Font::glyph(char32_t code, Look look) {
    const int size = std::clamp(look.size, 1, largestSize);
    const int stroke = std::clamp(look.stroke, 0, widestEffect), blur = std::clamp(look.blur, 0, widestEffect);
    // For 'A' at size 24 with stroke 2 and no blur this is 0x0018020000000041.
    const uint64_t key = uint64_t(size << 16 | stroke << 8 | blur) << 32 | code;
    if (const auto known = glyphs_.find(key); known != glyphs_.end()) return known->second;

    GlyphMask mask = character(code).file->render(code, size, stroke);
    if (blur > 0) mask = mask.blurred(blur);
    const size_t bytes = sizeof(Glyph) + mask.coverage.size() * sizeof(Color);
    // Checked before the new glyph goes in, so that even one larger than the whole budget is kept
    // and can be returned. Clearing ends every reference handed out earlier.
    if (glyphBytes_ + bytes > glyphBudget) {
        glyphs_.clear();
        glyphBytes_ = 0;
    }
    glyphBytes_ += bytes;
    return glyphs_[key] = glyphOf(mask);
}

Fonts::Fonts(Options options) : options_(std::move(options)) {}
Fonts::~Fonts() = default;

// Names with the same source share one font. Fonts are never erased and a map doesn't move its
// entries, so the reference lasts as long as this object.
Font& Fonts::get(std::string_view name) {
    const auto alias = sources_.find(name);
    const std::string& source = alias == sources_.end() ? options_.standard : alias->second;
    if (const auto open = fonts_.find(source); open != fonts_.end()) return open->second;
    std::unique_ptr<FontFile> file = openSource(source);
    // The substitute is stored under the source that failed, which is therefore not tried again.
    if (!file) file = FontFile::openInstalled("sans-serif");
    if (!file) throw std::runtime_error("no font is installed");
    return fonts_.try_emplace(source, std::move(file), [this] { return fallback(); }).first->second;
}

FontFile* Fonts::fallback() {
    // The optional is set even when opening fails, so a missing fallback is tried and logged once
    // and then stays null.
    if (!fallback_) fallback_ = openSource(options_.fallback);
    return fallback_->get();
}
