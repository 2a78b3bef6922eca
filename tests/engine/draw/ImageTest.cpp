/*
 * Decodes pictures that are whole, absurd or damaged. PNG has to come back exactly, JPEG only
 * closely, and any other input must end in a picture with pixels or in an error with a text. The
 * damaged files come from mutating small valid ones.
 */
#include <SDL_image.h>

#include "engine/base/Random.h"
#include "engine/draw/Pixels.h"
#include "stage/Mutations.h"

namespace {

// Takes a copy because SDL wants writable pixels. The surface only borrows them, so freeing it
// leaves them to the image.
std::string jpegOf(Image image) {
    const TempFolder folder;
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(image.pixels.data(), image.width, image.height, 32,
                                                              image.width * 4, SDL_PIXELFORMAT_RGBA32);
    IMG_SaveJPG(surface, (folder / "made.jpg").c_str(), 100);
    SDL_FreeSurface(surface);
    return readFile(folder / "made.jpg").value();
}

// Damage that a PNG's checksums would catch never reaches the decoder behind them.
std::string withChecksumsMended(std::string png) {
    // A chunk is its length, a type, the data and a checksum, 12 bytes besides the data; the first
    // follows 8 bytes of signature. The condition also keeps the subtraction below from wrapping
    // around.
    for (size_t at = 8; at + 12 <= png.size();) {
        size_t length = 0;
        for (size_t i = 0; i < 4; ++i) length = length << 8 | uint8_t(png[at + i]);
        // A damaged length that runs past the end hides where the next chunk starts, so the rest
        // stays as it is.
        if (length > png.size() - at - 12) break;
        uint32_t crc = ~0u;
        // The checksum covers type and data but not the length.
        for (const char byte : png.substr(at + 4, length + 4)) {
            crc ^= uint8_t(byte);
            for (int bit = 0; bit < 8; ++bit) crc = crc >> 1 ^ (crc & 1 ? 0xedb88320 : 0);
        }
        at += length + 12;
        // Written backwards from the chunk's last byte, since PNG stores the highest byte first.
        for (size_t i = 0; i < 4; ++i) png[at - 1 - i] = char(~crc >> 8 * i);
    }
    return png;
}

TEST(ImageTest, ReadsPngExactlyAndJpegClosely) {
    Random random(1);
    // Random alpha as well, so colours of nearly clear pixels must survive too. The fixed seed
    // repeats the same noise.
    const Image noise =
        imageOf(33, 7, [&](int, int) { return std::bit_cast<Color>(uint32_t(random.between(0, ~0u))); });
    const Image read = *Image::decode(noise.toPng());
    EXPECT_EQ(read.width, 33);
    EXPECT_EQ(read.pixels, noise.pixels);
    expectPixels(*Image::decode(jpegOf(quarters(32))), {{{4, 28}, red}, {{28, 4}, yellow}});
}

TEST(ImageTest, RefusesOtherFilesAndAbsurdSizes) {
    using namespace std::literals;
    const std::pair<std::string, std::string> cases[] = {
        {"", "not a PNG or JPEG picture"},
        {"<svg/>", "not a PNG or JPEG picture"},
        {quarters().toPng().replace(16, 4, "\xff\xff\xff\xff"), "a picture can't be 4294967295 x 40 pixels"},
        {"\xff\xd8\xff\xe0\0\4ab\xff\xc2\0\x11\x08\x20\0\x20\0"s, "a picture can't be 8192 x 8192 pixels"},
    };
    for (const auto& [bytes, error] : cases) EXPECT_EQ(Image::decode(bytes).error(), error);
}

TEST(ImageTest, DamagedFilesGiveAPictureOrAnError) {
    std::vector<std::string> files = mutationsOf(jpegOf(quarters(16)), 1500);
    for (const std::string& png : mutationsOf(quarters(16).toPng(), 1000))
        files.insert(files.end(), {png, withChecksumsMended(png)});
    size_t refused = 0;
    for (const std::string& file : files) {
        const Result<Image> image = Image::decode(file);
        refused += !image;
        ASSERT_TRUE(image ? !image->empty() : !image.error().empty());
    }
    EXPECT_GT(refused, 0u);
    // Both outcomes have to occur, or the mutations would try only one way through the decoder.
    EXPECT_LT(refused, files.size());
}

}  // namespace
