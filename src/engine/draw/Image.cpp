/*
 * Turns the bytes of PNG and JPEG files into RGBA pixels and pixels into such bytes again, by way
 * of SDL_image. Decoding takes two steps: the size is read from the header by hand and held
 * against the limits, and only then does the library get the bytes. Encoding lends the pixels to
 * an SDL surface and gathers the result in memory.
 */
#include "engine/draw/Image.h"

#include <SDL_image.h>

#include <cstring>

namespace {

// Exactly 8192 x 4096. A picture of 8192 x 8192 passes the limit on its sides but not this one.
constexpr int64_t mostPixels = 32 << 20;

using Surface = std::unique_ptr<SDL_Surface, decltype(&SDL_FreeSurface)>;

struct Header {
    const char* format;
    int64_t width, height;
};

// Bytes beyond the end read as 0.
int64_t bigEndian(std::string_view bytes, size_t at, size_t count) {
    // The bytes 01 2c give 1 * 256 + 44 = 300. Without the cast, a byte above 7f would count as
    // negative where `char` is signed.
    int64_t number = 0;
    for (size_t i = at; i < at + count; ++i) number = number << 8 | (i < bytes.size() ? uint8_t(bytes[i]) : 0);
    return number;
}

std::optional<Header> jpegHeader(std::string_view bytes) {
    // Steps from segment to segment, behind the two bytes that open the file. A segment's length
    // counts itself but not its marker, hence the 2 added below. Past the end a 0 is read, which
    // is no 0xff, so the walk ends.
    for (size_t at = 2; bigEndian(bytes, at, 1) == 0xff;) {
        const int64_t marker = bigEndian(bytes, at + 1, 1);
        const bool startsFrame = marker >> 4 == 0xc && marker != 0xc4 && marker != 0xc8 && marker != 0xcc;
        // Behind the marker come two bytes of length and one of precision, then the height before
        // the width.
        if (startsFrame) return Header{"JPG", bigEndian(bytes, at + 7, 2), bigEndian(bytes, at + 5, 2)};
        if (marker == 0xff)
            ++at;  // padding
        else if (marker < 0xc0 || (marker >= 0xd0 && marker <= 0xda))
            break;  // has no place before the frame
        else
            at += 2 + size_t(bigEndian(bytes, at + 2, 2));
    }
    return {};
}

// Read by hand, since the decoders take memory for whatever size a file claims.
std::optional<Header> headerOf(std::string_view bytes) {
    using namespace std::literals;
    // The zeros belong to what is compared; without `sv` the text would end at the first of them.
    if (bytes.starts_with("\x89PNG\r\n\x1a\n\0\0\0\rIHDR"sv))
        return Header{"PNG", bigEndian(bytes, 16, 4), bigEndian(bytes, 20, 4)};
    if (bytes.starts_with("\xff\xd8")) return jpegHeader(bytes);
    return {};
}

// The decoders would start themselves, but not safely from two threads.
void startDecoders() {
    [[maybe_unused]] static const int started = IMG_Init(IMG_INIT_PNG | IMG_INIT_JPG);
}

std::string encoded(const Image& image, int (*save)(SDL_Surface*, SDL_RWops*)) {
    startDecoders();
    const Surface surface(
        SDL_CreateRGBSurfaceWithFormatFrom(const_cast<Color*>(image.pixels.data()), image.width, image.height, 32,
                                           image.width * int(sizeof(Color)), SDL_PIXELFORMAT_RGBA32),
        SDL_FreeSurface);
    std::string bytes(image.pixels.size() * (sizeof(Color) + 2) + 1024, '\0');  // enough even when nothing compresses
    SDL_RWops* target = SDL_RWFromMem(bytes.data(), int(bytes.size()));
    const bool written = surface && save(surface.get(), target) == 0;
    // The position is the length of what was written, and must be asked for before the target is
    // closed.
    bytes.resize(size_t(SDL_RWtell(target)));
    SDL_RWclose(target);
    if (!written) throw std::runtime_error(std::string("can't encode a picture: ") + SDL_GetError());
    return bytes;
}

}  // namespace

Image::Image(int columns, int rows, Color fill)
    : width(std::max(0, columns)), height(std::max(0, rows)), pixels(size_t(width) * size_t(height), fill) {}

Result<Size> Image::measure(std::string_view bytes) {
    const auto header = headerOf(bytes);
    if (!header) return Failure{"not a PNG or JPEG picture"};
    const auto [format, width, height] = *header;
    // The product is formed only when neither side exceeds 8192, so the huge sides a PNG can claim
    // don't overflow it. A size that lies beyond the end of the bytes reads as 0 and is refused
    // too.
    if (std::min(width, height) < 1 || std::max(width, height) > longestSide || width * height > mostPixels)
        return Failure{"a picture can't be " + std::to_string(width) + " x " + std::to_string(height) + " pixels"};
    return Size{width, height};
}

Result<Image> Image::decode(std::string_view bytes) {
    if (const Result<Size> size = measure(bytes); !size) return Failure{size.error()};
    const char* format = headerOf(bytes)->format;

    startDecoders();
    // Keeps an older error out of the message below.
    SDL_ClearError();
    SDL_RWops* source = SDL_RWFromConstMem(bytes.data(), int(bytes.size()));
    const Surface read(IMG_LoadTyped_RW(source, SDL_TRUE, format), SDL_FreeSurface);
    const Surface rgba(read ? SDL_ConvertSurfaceFormat(read.get(), SDL_PIXELFORMAT_RGBA32, 0) : nullptr,
                       SDL_FreeSurface);
    if (!rgba) return Failure{std::string("a broken picture: ") + SDL_GetError()};

    Image image(rgba->w, rgba->h);
    // Row by row, since a surface may pad its rows: `pitch` can be more than the width in bytes.
    for (int row = 0; row < image.height; ++row)
        std::memcpy(&image.at(0, row), static_cast<const char*>(rgba->pixels) + row * rgba->pitch,
                    size_t(image.width) * sizeof(Color));
    return image;
}

std::string Image::toPng() const {
    return encoded(*this, [](SDL_Surface* from, SDL_RWops* to) { return IMG_SavePNG_RW(from, to, SDL_FALSE); });
}

std::string Image::toJpeg() const {
    constexpr int quality = 80;
    return encoded(*this,
                   [](SDL_Surface* from, SDL_RWops* to) { return IMG_SaveJPG_RW(from, to, SDL_FALSE, quality); });
}

Color Image::colorAt(Point point) const {
    // Tested before the cast, which would turn -0.5 into column 0. With a height of 10, a y of 0.5
    // is row 9 and one of 9.5 is row 0.
    const bool inside = point.x >= 0 && point.x < float(width) && point.y >= 0 && point.y < float(height);
    return inside ? at(int(point.x), height - 1 - int(point.y)) : Color::clear;
}
