/*
 * Packs small bitmaps onto shelves in pages of one shared sheet and gives large ones a texture
 * each. `place` uploads a bitmap only if it has no texture or that texture's id is 0, so zeroing
 * the id of a shared `Texture` is how a page or single is taken back from its bitmaps.
 * `beginFrame` advances the frame number that `place` stamps on textures, and this stamp decides
 * what is given up.
 */
#include "engine/draw/Atlas.h"

#include "engine/draw/Gpu.h"

namespace {

constexpr int largestPageSide = 2048;
constexpr int mostPagesAcross = 2;
constexpr int shelfStep = 8;
constexpr uint64_t framesKeptUnseen = 600;

// With its edge pixels once more around it, so that filtering never reaches a neighbour.
Image withBorder(const Image& image) {
    Image bordered(image.width + 2, image.height + 2);
    for (int row = 0; row < bordered.height; ++row) {
        // The clamp repeats the first and last rows: for a height of 3, rows 0 to 4 copy rows 0,
        // 0, 1, 2, 2. The image must not be empty.
        const Color* from = &image.pixels[size_t(std::clamp(row - 1, 0, image.height - 1) * image.width)];
        bordered.at(0, row) = from[0];
        std::copy_n(from, image.width, &bordered.at(1, row));
        bordered.at(image.width + 1, row) = from[image.width - 1];
    }
    return bordered;
}

}  // namespace

// Two pages must fit side by side: a card limited to 2048 gets pages of 1024.
Atlas::Atlas(Gpu& gpu) : gpu_(gpu), pageSide_(std::min(largestPageSide, gpu.longestTextureSide() / mostPagesAcross)) {}

Atlas::~Atlas() {
    // Pages borrow the sheet's id, so they are only zeroed; the sheet itself is deleted once,
    // below.
    for (const auto& page : pages_) page->id = 0;
    for (const auto& texture : singles_) release(*texture);
    release(sheet_);
}

void Atlas::beginFrame() {
    ++frame_;
    uploaded_ = 0;
    std::erase_if(singles_, [this](const auto& texture) {
        // A count of 1 means that only the atlas still holds it. One last drawn in frame 100 goes
        // in frame 701.
        const bool needless = texture.use_count() == 1 || texture->lastDrawn + framesKeptUnseen < frame_;
        if (needless) release(*texture);
        return needless;
    });
}

size_t Atlas::bytes() const {
    auto texels = size_t(sheet_.size.width * sheet_.size.height);
    for (const auto& texture : singles_) texels += size_t(texture->size.width * texture->size.height);
    return texels * sizeof(Color);
}

void Atlas::upload(Bitmap& bitmap) {
    const Image& image = bitmap.image;
    uploaded_ += image.pixels.size();
    // With pages of 2048, a side of 2040 still fits: its border makes 2042, rounded up to a shelf
    // of 2048. The second limit is 262144 texels, so 512 by 512 still shares a page.
    const bool large = std::max(image.width, image.height) > pageSide_ - shelfStep ||
                       std::ssize(image.pixels) > pageSide_ * pageSide_ / 16;
    if (large) {
        bitmap.texture = singles_.emplace_back(std::make_shared<Texture>(makeTexture(image.width, image.height)));
        bitmap.origin = {};
        return gpu_.upload(bitmap.texture->id, 0, 0, image);
    }
    const Image bordered = withBorder(image);
    Shelf& shelf = shelfFor(bordered.width, bordered.height);
    const int left = std::exchange(shelf.filled, shelf.filled + bordered.width);
    // Read after `shelfFor`, which may have opened a new page.
    bitmap.texture = pages_.back();
    const Point corner = bitmap.texture->corner + Point{left, shelf.top};
    bitmap.origin = corner + Point{1, 1};
    gpu_.upload(sheet_.id, int(corner.x), int(corner.y), bordered);
}

Atlas::Shelf& Atlas::shelfFor(int width, int height) {
    const int wanted = (height + shelfStep - 1) / shelfStep * shelfStep;
    const int freeFrom = shelves_.empty() ? 0 : shelves_.back().top + shelves_.back().height;
    const bool pageHasRoom = !pages_.empty() && freeFrom + wanted <= pageSide_;
    Shelf* lowest = nullptr;
    for (Shelf& shelf : shelves_)
        if (shelf.height >= wanted && shelf.filled + width <= pageSide_ && (!lowest || shelf.height < lowest->height))
            lowest = &shelf;
    // For a wanted height of 40, a shelf of up to 60 will do; a taller one is taken only when the
    // page has no room for another shelf.
    if (lowest && (lowest->height <= wanted * 3 / 2 || !pageHasRoom)) return *lowest;
    if (!pageHasRoom) openPage();
    return shelves_.emplace_back(Shelf{pageHasRoom ? freeFrom : 0, wanted});
}

void Atlas::grow() {
    if (sheet_.size.width < float(mostPagesAcross * pageSide_)) makeSheet(mostPagesAcross);
}

void Atlas::makeSheet(int pagesAcross) {
    // Bitmaps on the old pages are uploaded again when next drawn.
    for (const auto& page : std::exchange(pages_, {})) page->id = 0;
    shelves_.clear();
    release(sheet_);
    sheet_ = makeTexture(pagesAcross * pageSide_, pagesAcross * pageSide_);
}

void Atlas::openPage() {
    if (!sheet_.id)
        makeSheet(1);
    else
        grow();
    // Counted after `grow`, which empties `pages_` when it replaces the sheet. Page 3 then lies at
    // column 1, row 1.
    const int opened = int(pages_.size());
    Point corner{opened % mostPagesAcross * pageSide_, opened / mostPagesAcross * pageSide_};
    if (opened == mostPagesAcross * mostPagesAcross) {
        gpu_.flush();  // waiting quads may still show the old page
        const auto stalest = std::ranges::min_element(pages_, {}, [](const auto& page) { return page->lastDrawn; });
        (*stalest)->id = 0;
        corner = (*stalest)->corner;
        pages_.erase(stalest);
    }
    pages_.push_back(std::make_shared<Texture>(sheet_.id, sheet_.size, corner));
    shelves_.clear();
}

Texture Atlas::makeTexture(int width, int height) {
    return {gpu_.makeTexture(width, height), Size{width, height}};
}

void Atlas::release(Texture& texture) {
    gpu_.deleteTexture(std::exchange(texture.id, 0));
}
