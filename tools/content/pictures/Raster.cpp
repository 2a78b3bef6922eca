/*
 * Draws SVG elements with librsvg on a cairo surface and writes the pixels as PNG or JPEG.
 * rasterize parses, renders, flushes, looks at the edges if asked to, and then encodes, in this
 * order, as the later steps read the finished pixels. What the C libraries hand out sits in Held,
 * which gives it back on a throw as well.
 */
#include "tools/content/pictures/Raster.h"

#include <librsvg/rsvg.h>

#include <cstdio>

// After <cstdio>, which it needs and does not include.
#include <jpeglib.h>

namespace {

template <auto release>
struct Releases {
    void operator()(auto* held) const { release(held); }
};
// GObjects go by the default; other types must name the function that frees them. A null pointer
// is left alone.
template <class T, auto release = g_object_unref>
using Held = std::unique_ptr<T, Releases<release>>;

[[noreturn]] void fail(GError* error) {
    // Takes the error over and frees it once the message has been read; null gives the general
    // message.
    const Held<GError, g_error_free> held(error);
    throw DataError(error ? error->message : "the picture can't be drawn");
}

Held<RsvgHandle> parse(const std::string& svg, const Path& pictures) {
    // The stream borrows svg's bytes without a copy. That holds because the handle is read to its
    // end before this returns.
    const Held<GInputStream> stream(g_memory_input_stream_new_from_data(svg.data(), gssize(svg.size()), nullptr));
    // Links are resolved against this file's folder; the file itself need not exist. Without a
    // base, librsvg opens no files.
    const Held<GFile> base(pictures.empty() ? nullptr : g_file_new_for_path((pictures / "sheet.svg").c_str()));
    GError* error = nullptr;
    Held<RsvgHandle> handle(
        rsvg_handle_new_from_stream_sync(stream.get(), base.get(), RSVG_HANDLE_FLAGS_NONE, nullptr, &error));
    if (!handle) fail(error);
    return handle;
}

std::string pngOf(cairo_surface_t* surface) {
    std::string bytes;
    const auto append = [](void* to, const unsigned char* data, unsigned size) {
        static_cast<std::string*>(to)->append(reinterpret_cast<const char*>(data), size);
        return CAIRO_STATUS_SUCCESS;
    };
    if (cairo_surface_write_to_png_stream(surface, append, &bytes) != CAIRO_STATUS_SUCCESS) fail(nullptr);
    return bytes;
}

std::string jpegOf(cairo_surface_t* surface) {
    jpeg_error_mgr errors;
    jpeg_compress_struct jpeg{.err = jpeg_std_error(&errors)};
    jpeg_create_compress(&jpeg);
    unsigned char* buffer = nullptr;
    unsigned long size = 0;
    // libjpeg allocates the buffer and leaves it to the caller to free.
    jpeg_mem_dest(&jpeg, &buffer, &size);
    jpeg.image_width = JDIMENSION(cairo_image_surface_get_width(surface));
    jpeg.image_height = JDIMENSION(cairo_image_surface_get_height(surface));
    jpeg.input_components = 4;
    // Cairo keeps a pixel as one word with alpha on top, so its bytes lie in the machine's order.
    // Alpha is ignored, which leaves clear places black.
    jpeg.in_color_space = G_BYTE_ORDER == G_LITTLE_ENDIAN ? JCS_EXT_BGRX : JCS_EXT_XRGB;
    // The defaults depend on the colour space set above and would overwrite a quality set before
    // them.
    jpeg_set_defaults(&jpeg);
    jpeg_set_quality(&jpeg, 90, TRUE);
    jpeg_start_compress(&jpeg, TRUE);
    const int stride = cairo_image_surface_get_stride(surface);
    for (JSAMPROW row = cairo_image_surface_get_data(surface); jpeg.next_scanline < jpeg.image_height; row += stride)
        jpeg_write_scanlines(&jpeg, &row, 1);
    jpeg_finish_compress(&jpeg);
    jpeg_destroy_compress(&jpeg);
    const Held<unsigned char, free> held(buffer);
    return {reinterpret_cast<const char*>(buffer), size};
}

// The last breath of a glow, or of a smoothed line, is no cut.
void refuseIfCut(cairo_surface_t* surface, PixelSize size, std::string_view name) {
    constexpr uint32_t faint = 100;
    const auto* pixels = reinterpret_cast<const uint32_t*>(cairo_image_surface_get_data(surface));
    // In pixels, not bytes; it may be wider than the picture.
    const int row = cairo_image_surface_get_stride(surface) / 4;
    std::string sides;
    const auto look = [&](const char* side, int first, int step, int count) {
        // Alpha is the top byte. One pixel above 100 of 255 is enough to name the side, and ends
        // the look at it.
        for (int i = 0; i < count; ++i)
            if (pixels[first + i * step] >> 24 > faint) return void(sides += side);
    };
    look(" left", 0, row, size.height);
    look(" top", 0, 1, size.width);
    look(" right", size.width - 1, row, size.height);
    look(" bottom", (size.height - 1) * row, 1, size.width);
    if (!sides.empty()) throw DataError(std::string(name) + " outgrows its box:" + sides);
}

}  // namespace

std::string rasterize(std::string_view elements, PixelSize size, std::string_view name, const RasterOptions& options) {
    const Held<RsvgHandle> handle = parse(
        "<svg xmlns='http://www.w3.org/2000/svg' xmlns:xlink='http://www.w3.org/1999/xlink' "
        "color-interpolation-filters='sRGB' stroke-linejoin='round' stroke-linecap='round' width='" +
            std::to_string(size.width) + "' height='" + std::to_string(size.height) + "'>" + std::string(elements) +
            "</svg>",
        options.pictures);
    const Held<cairo_surface_t, cairo_surface_destroy> surface(
        cairo_image_surface_create(CAIRO_FORMAT_ARGB32, size.width, size.height));
    const Held<cairo_t, cairo_destroy> canvas(cairo_create(surface.get()));
    const RsvgRectangle whole{0, 0, double(size.width), double(size.height)};
    if (GError* error = nullptr; !rsvg_handle_render_document(handle.get(), canvas.get(), &whole, &error)) fail(error);
    // Cairo may hold drawing back, so pixels read directly are sure to be complete only after a
    // flush.
    cairo_surface_flush(surface.get());
    if (options.edges == Edges::clear) refuseIfCut(surface.get(), size, name);
    return name.ends_with(".jpg") ? jpegOf(surface.get()) : pngOf(surface.get());
}

PixelSize sizeOfPicture(const Path& file) {
    PixelSize size;
    return gdk_pixbuf_get_file_info(file.c_str(), &size.width, &size.height) ? size : PixelSize{};
}
