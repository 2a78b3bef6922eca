/*
 * Draws many pictures as one sheet: tilesOf finds and measures them, arrange places them in lines,
 * and half writes them as SVG, once for each ground. The sorting in tilesOf has to come before
 * arrange, which fills its lines in the order given. Both halves use the same places, the right
 * one moved by halfWidth, and the pictures go in as links below res.
 */
#include "tools/content/pictures/Sheet.h"

#include <fnmatch.h>

#include "tools/content/Work.h"
#include "tools/content/pictures/Raster.h"

namespace {

constexpr int halfWidth = 1000, gap = 12, labelHeight = 18, letterWidth = 6, longestSide = 476;

struct Tile {
    std::string name;
    PixelSize size, shown;
    int x = 0, y = 0;

    std::string label() const {
        return Path(name).stem().string() + " " + std::to_string(size.width) + "x" + std::to_string(size.height);
    }
};

std::vector<Tile> tilesOf(const Path& res, std::span<const std::string> patterns) {
    std::vector<Tile> tiles;
    for (const std::string& name : filesBelow(res)) {
        // Without flags '*' matches '/' too, so a pattern reaches into deeper folders.
        const auto fits = [&](const std::string& pattern) { return fnmatch(pattern.c_str(), name.c_str(), 0) == 0; };
        const PixelSize size = std::ranges::any_of(patterns, fits) ? sizeOfPicture(res / name) : PixelSize{};
        // At least longestSide, so that small pictures keep their size: 952x200 is shown as
        // 476x100, 100x50 as it is.
        const int side = std::max({size.width, size.height, longestSide});
        if (size.width > 0)
            tiles.push_back({name, size, {size.width * longestSide / side, size.height * longestSide / side}});
    }
    std::ranges::stable_sort(tiles, {}, [](const Tile& tile) { return tile.shown.height; });
    return tiles;
}

// Places them in lines and returns the height of all.
int arrange(std::vector<Tile>& tiles) {
    int x = gap, y = gap, bottom = 0;
    for (Tile& tile : tiles) {
        // A label can need more room than its picture: with 20 letters, a picture 32 wide takes
        // 120.
        const int width = std::max(tile.shown.width, int(tile.label().size()) * letterWidth);
        if (x + width + gap > halfWidth) std::tie(x, y) = std::pair(gap, bottom);
        // From 12, a width of 120 moves x on to 144.
        tile.x = std::exchange(x, x + width + gap);
        tile.y = y;
        bottom = std::max(bottom, y + labelHeight + tile.shown.height + gap);
    }
    return bottom;
}

std::string attribute(std::string_view name, int value) {
    return " " + std::string(name) + "='" + std::to_string(value) + "'";
}

std::string half(const std::vector<Tile>& tiles, int left, const std::string& ground, const std::string& letters) {
    std::string svg = "<rect" + attribute("x", left) + " width='50%' height='100%' fill='" + ground + "'/>";
    for (const Tile& tile : tiles) {
        const std::string x = attribute("x", left + tile.x);
        // A text's y is its baseline, so the label stands 12 down in the 18 kept for it.
        svg += "<text" + x + attribute("y", tile.y + 12) + " font-family='Cabin' font-size='12' fill='" + letters +
               "'>" + tile.label() + "</text><image" + x + attribute("y", tile.y + labelHeight) +
               attribute("width", tile.shown.width) + attribute("height", tile.shown.height) + " xlink:href='" +
               tile.name + "'/>";
    }
    return svg;
}

}  // namespace

std::string contactSheet(const Path& res, std::span<const std::string> patterns) {
    std::vector<Tile> tiles = tilesOf(res, patterns);
    if (tiles.empty()) throw DataError("no picture below " + res.string() + " has such a name");
    const int height = arrange(tiles);
    return rasterize(half(tiles, 0, "#f1e4c6", "#62381f") + half(tiles, halfWidth, "#25282f", "#cfc4ab"),
                     {2 * halfWidth, height}, "sheet.png", {.pictures = canonical(res)});
}
