#include "engine/draw/Atlas.h"

#include "engine/draw/Gpu.h"

namespace {

constexpr int largestPageSide = 2048;
constexpr size_t mostPages = 4;
constexpr int shelfStep = 8;
constexpr uint64_t framesKeptUnseen = 600;

// With its edge pixels once more around it, so that filtering never reaches a neighbour.
Image withBorder(const Image& image) {
    Image bordered(image.width + 2, image.height + 2);
    for (int row = 0; row < bordered.height; ++row) {
        const Color* from = &image.pixels[size_t(std::clamp(row - 1, 0, image.height - 1) * image.width)];
        bordered.at(0, row) = from[0];
        std::copy_n(from, image.width, &bordered.at(1, row));
        bordered.at(image.width + 1, row) = from[image.width - 1];
    }
    return bordered;
}

}  // namespace

Atlas::Atlas(Gpu& gpu) : gpu_(gpu), pageSide_(std::min(largestPageSide, gpu.longestTextureSide())) {}

Atlas::~Atlas() {
    for (const Textures* textures : {&pages_, &reserve_, &singles_})
        for (const auto& texture : *textures) release(*texture);
}

void Atlas::beginFrame() {
    ++frame_;
    std::erase_if(singles_, [this](const auto& texture) {
        const bool needless = texture.use_count() == 1 || texture->lastDrawn + framesKeptUnseen < frame_;
        if (needless) release(*texture);
        return needless;
    });
}

size_t Atlas::bytes() const {
    size_t texels = 0;
    for (const Textures* textures : {&pages_, &reserve_, &singles_})
        for (const auto& texture : *textures) texels += size_t(texture->size.width * texture->size.height);
    return texels * sizeof(Color);
}

void Atlas::upload(Bitmap& bitmap) {
    const Image& image = bitmap.image;
    const bool large = std::max(image.width, image.height) > pageSide_ - shelfStep ||
                       std::ssize(image.pixels) > pageSide_ * pageSide_ / 16;
    if (large) {
        bitmap.texture = singles_.emplace_back(makeTexture(image.width, image.height));
        bitmap.origin = {};
        return gpu_.upload(bitmap.texture->id, 0, 0, image);
    }
    const Image bordered = withBorder(image);
    Shelf& shelf = shelfFor(bordered.width, bordered.height);
    const int left = std::exchange(shelf.filled, shelf.filled + bordered.width);
    bitmap.texture = pages_.back();
    bitmap.origin = {left + 1, shelf.top + 1};
    gpu_.upload(bitmap.texture->id, left, shelf.top, bordered);
}

Atlas::Shelf& Atlas::shelfFor(int width, int height) {
    const int wanted = (height + shelfStep - 1) / shelfStep * shelfStep;
    const int freeFrom = shelves_.empty() ? 0 : shelves_.back().top + shelves_.back().height;
    const bool pageHasRoom = !pages_.empty() && freeFrom + wanted <= pageSide_;
    Shelf* lowest = nullptr;
    for (Shelf& shelf : shelves_)
        if (shelf.height >= wanted && shelf.filled + width <= pageSide_ && (!lowest || shelf.height < lowest->height))
            lowest = &shelf;
    if (lowest && (lowest->height <= wanted * 3 / 2 || !pageHasRoom)) return *lowest;
    if (!pageHasRoom) openPage();
    return shelves_.emplace_back(Shelf{pageHasRoom ? freeFrom : 0, wanted});
}

void Atlas::reservePages() {
    while (pages_.size() + reserve_.size() < mostPages) reserve_.push_back(makeTexture(pageSide_, pageSide_));
}

// A page that is given up hands its memory on the graphics card to the new one.
void Atlas::openPage() {
    if (pages_.size() == mostPages) {
        gpu_.flush();  // waiting quads may still show the old page
        const auto stalest = std::ranges::min_element(pages_, {}, [](const auto& page) { return page->lastDrawn; });
        reserve_.push_back(std::make_shared<Texture>(std::exchange((*stalest)->id, 0), (*stalest)->size));
        pages_.erase(stalest);
    }
    if (reserve_.empty()) reserve_.push_back(makeTexture(pageSide_, pageSide_));
    pages_.push_back(std::move(reserve_.back()));
    reserve_.pop_back();
    shelves_.clear();
}

std::shared_ptr<Texture> Atlas::makeTexture(int width, int height) {
    return std::make_shared<Texture>(gpu_.makeTexture(width, height), Size{width, height});
}

void Atlas::release(Texture& texture) {
    gpu_.deleteTexture(std::exchange(texture.id, 0));
}
