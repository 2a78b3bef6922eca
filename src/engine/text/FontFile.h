#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/base/Files.h"

// How much of each pixel a glyph covers, in rows from the top.
struct GlyphMask {
    int left = 0, top = 0;  // of the first pixel: to the right of the pen and above the baseline
    int width = 0, height = 0;
    std::vector<uint8_t> coverage;

    GlyphMask blurred(int radius) const;  // larger by twice the radius on each side
};

// An open font file. Its measures are shares of the font size and the same at every size and pixel density, so a
// text wraps alike on every screen.
class FontFile {
public:
    static std::unique_ptr<FontFile> open(const Path&);  // nothing when it is no font
    // The best of the installed fonts for a fontconfig pattern such as "Cabin:semibold".
    static std::unique_ptr<FontFile> openInstalled(const std::string& pattern);
    ~FontFile();

    float ascent() const;
    float descent() const;
    bool has(char32_t) const;
    float advance(char32_t) const;
    float kerning(char32_t left, char32_t right) const;

    // At a size in pixels. With a `stroke`: the band of that many pixels on both sides of its edge.
    GlyphMask render(char32_t, int size, int stroke);

private:
    struct Handles;

    explicit FontFile(std::unique_ptr<Handles>);

    std::unique_ptr<Handles> handles_;
};
