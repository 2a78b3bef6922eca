/*
 * Keeps the pixels behind pictures and decodes them late. A bitmap has its pixels already, or the
 * bytes of a file, or a future that a task on another thread fulfils; `decoded` settles the last
 * two into the first. A picture is an area of a shared bitmap, so its regions copy no pixels.
 * Colours are multiplied by their alpha once, on the way into a bitmap.
 */
#include "engine/draw/Picture.h"

#include "engine/draw/Bitmap.h"

namespace {

Color average(Color a, Color b, Color c, Color d) {
    const auto of = [&](uint8_t Color::*channel) {
        // The 2 rounds to the nearest: 1, 1, 0 and 0 give 4 / 4 = 1. The sum is an `int`, so it
        // can't overflow a byte.
        return uint8_t((a.*channel + b.*channel + c.*channel + d.*channel + 2) / 4);
    };
    return {of(&Color::r), of(&Color::g), of(&Color::b), of(&Color::a)};
}

Image premultiplied(Image image) {
    for (Color& pixel : image.pixels)
        if (pixel.a != 255) pixel = pixel * Color{pixel.a, pixel.a, pixel.a};
    return image;
}

// One that turns out to be broken is clear.
Image decodedOrClear(const std::string& bytes, int width, int height,
                     const std::function<void(const std::string&)>& onFailure = {}) {
    Result<Image> read = Image::decode(bytes);
    if (read) return premultiplied(std::move(*read));
    if (onFailure) onFailure(read.error());
    return {width, height};
}

}  // namespace

Bitmap& Bitmap::decoded() {
    // Waits if the task isn't done. `get` leaves the future invalid and the exchange leaves no
    // bytes, so a second call finds nothing to do.
    if (decoding.valid())
        image = decoding.get();
    else if (!undecoded.empty())
        image = decodedOrClear(std::exchange(undecoded, {}), image.width, image.height);
    return *this;
}

bool Bitmap::isReady() const {
    // Bytes not yet decoded count as ready, though `decoded` has still to work on them.
    return !decoding.valid() || decoding.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

std::function<void()> Bitmap::startDecoding(const Path& file, std::function<void(const std::string& error)> onFailure) {
    // Shared because a `std::function` must be copyable, which a packaged task is not. The task
    // holds copies of the size and path instead of the bitmap, which may go before it runs. A file
    // that can't be read fails as empty bytes, and `onFailure` is called on the thread that runs
    // the task.
    const auto task =
        std::make_shared<std::packaged_task<Image()>>([file, width = image.width, height = image.height, onFailure] {
            return decodedOrClear(readFile(file).value_or(""), width, height, onFailure);
        });
    decoding = task->get_future();
    return [task] { (*task)(); };
}

Bitmap& Bitmap::half() {
    if (smaller) return *smaller;
    // Rounded up: a width of 5 gives 3, and the last column, having no right neighbour, counts
    // twice. The pixels must have been decoded before.
    Image halved((image.width + 1) / 2, (image.height + 1) / 2);
    for (int row = 0; row < halved.height; ++row) {
        const int top = row * 2, bottom = std::min(top + 1, image.height - 1);
        for (int column = 0; column < halved.width; ++column) {
            const int left = column * 2, right = std::min(left + 1, image.width - 1);
            halved.at(column, row) =
                average(image.at(left, top), image.at(right, top), image.at(left, bottom), image.at(right, bottom));
        }
    }
    smaller = std::make_unique<Bitmap>(std::move(halved));
    return *smaller;
}

Picture::Picture(Image image) {
    if (image.empty()) return;
    area_.size = {image.width, image.height};
    bitmap_ = std::make_shared<Bitmap>(Bitmap{premultiplied(std::move(image))});
}

Picture::Picture(Size size, std::string fileBytes) : bitmap_(std::make_shared<Bitmap>()), area_{{}, size} {
    bitmap_->image.width = int(size.width);
    bitmap_->image.height = int(size.height);
    bitmap_->undecoded = std::move(fileBytes);
}

Picture Picture::region(Rect area) const {
    Picture part = *this;
    // Counted from this part's own corner: 30 x 30 at (5, 5) of a part of 20 x 20 is cut to 15 x
    // 15.
    part.area_ = area_.intersected({area_.origin + area.origin, area.size});
    return part.area_.empty() ? Picture() : part;
}

float Picture::alphaAt(Point point) const {
    if (!Rect{{}, size()}.contains(point)) return 0;
    // The area counts down from the image's top, `colorAt` up from its bottom. In an image 100
    // high, an area from 10 with a height of 20 has its lower edge at 100 - 30 = 70.
    const Point corner{area_.left(), float(bitmap_->image.height) - area_.top()};
    return bitmap_->decoded().image.colorAt(corner + point).a / 255.f;
}
