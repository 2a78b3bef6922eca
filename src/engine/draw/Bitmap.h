#pragma once

#include <functional>
#include <future>

#include "engine/draw/Image.h"

struct Texture;

// The pixels behind a Picture; the renderer's own business. They stay in memory, so that the atlas may give their
// place on the graphics card to others at any time.
struct Bitmap {
    Image image;  // colours multiplied by their alpha, so that filtering leaves no fringes

    std::shared_ptr<Texture> texture;  // where the atlas last put it
    Point origin;                      // of its top left corner there, in texels

    // The same at half the size, made when first asked for.
    Bitmap& half();

    std::unique_ptr<Bitmap> smaller;
    bool shown = false;  // before: it is never left out again

    // Of a picture that was only measured: its file's bytes, until the pixels are first needed.
    std::string undecoded;
    Bitmap& decoded();     // waits for the thread that decodes it
    bool isReady() const;  // `decoded` won't wait
    // The work of that thread, which may outlive this. The thread also calls `onFailure`.
    std::function<void()> startDecoding(const Path& file, std::function<void(const std::string& error)> onFailure);

    std::future<Image> decoding;
};
