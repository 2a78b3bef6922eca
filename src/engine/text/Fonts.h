#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>

#include "engine/draw/Picture.h"

class FontFile;

// A typeface, with the fallback font for the characters it lacks. Measures are shares of the font size.
class Font {
public:
    // In pixels.
    struct Look {
        int size = 0;
        int stroke = 0;  // above 0: the outline instead of the fill
        int blur = 0;
    };
    // White, and blank for a character without ink.
    struct Glyph {
        Picture picture;
        Point corner;  // the lower left one, in pixels from the pen on the baseline
    };
    // When its glyphs take more, it starts afresh; those on screen live on in their labels.
    static constexpr size_t glyphBudget = 12 << 20;  // bytes

    Font(std::unique_ptr<FontFile>, std::function<FontFile*()> fallback);
    ~Font();

    float ascent() const { return ascent_; }
    float lineHeight() const { return lineHeight_; }
    float advance(char32_t code) { return character(code).advance; }
    float kerning(char32_t left, char32_t right);

    const Glyph& glyph(char32_t, Look);  // valid until the next call
    size_t glyphBytes() const { return glyphBytes_; }

private:
    struct Character {
        FontFile* file;
        float advance;
    };

    const Character& character(char32_t);

    std::unique_ptr<FontFile> file_;
    std::function<FontFile*()> fallback_;
    float ascent_, lineHeight_;
    std::unordered_map<char32_t, Character> characters_;
    std::unordered_map<uint32_t, float> kernings_;
    std::unordered_map<uint64_t, Glyph> glyphs_;
    size_t glyphBytes_ = 0;
};

// The fonts by name, each opened when a text first needs it. A source is a font file (its whole path, or a name on
// the search path) or a fontconfig pattern. A name is never taken for a source, since it may come from a server.
class Fonts {
public:
    struct Options {
        std::string standard = "Cabin:semibold";  // for every name without a source of its own
        std::string fallback = "WenQuanYi Micro Hei";
    };

    explicit Fonts(Options);
    ~Fonts();

    void alias(std::string name, std::string source) { sources_[std::move(name)] = std::move(source); }
    Font& get(std::string_view name);  // throws when the machine has no font at all

private:
    FontFile* fallback();

    Options options_;
    std::map<std::string, std::string, std::less<>> sources_;
    std::optional<std::unique_ptr<FontFile>> fallback_;
    std::map<std::string, Font> fonts_;  // by source
};
