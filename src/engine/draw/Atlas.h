#pragma once

#include "engine/draw/Bitmap.h"

class Gpu;

struct Texture {
    unsigned id = 0;  // 0 once the atlas has taken it back
    Size size;
    Point corner;            // of a page within it
    uint64_t lastDrawn = 0;  // a frame's number
};

// Finds bitmaps a place on the graphics card when they are drawn; the renderer's own business. Small ones share a
// sheet, so that what shows together is drawn together. It begins as one page and grows once, to four. When the pages
// are full, the one longest out of use is given up, and those of its bitmaps that are drawn again move to the newest.
// Large ones get a texture each while they show.
class Atlas {
public:
    explicit Atlas(Gpu&);
    Atlas(const Atlas&) = delete;
    ~Atlas();

    // Makes the bitmap's `texture` and `origin` true, until the next call.
    void place(Bitmap& bitmap) {
        if (!bitmap.texture || !bitmap.texture->id) upload(bitmap);
        bitmap.texture->lastDrawn = frame_;
    }
    void beginFrame();                             // frees the textures that are no longer needed
    void grow();                                   // to all its pages, so that no later frame has to
    size_t uploaded() const { return uploaded_; }  // in this frame, in texels
    size_t bytes() const;

private:
    using Textures = std::vector<std::shared_ptr<Texture>>;

    // A row of bitmaps of about one height.
    struct Shelf {
        int top, height;
        int filled = 0;
    };

    void upload(Bitmap&);
    Shelf& shelfFor(int width, int height);
    void openPage();
    Texture makeTexture(int width, int height);
    void makeSheet(int pagesAcross);
    void release(Texture&);

    Gpu& gpu_;
    int pageSide_;
    Textures pages_;              // the last is being filled
    std::vector<Shelf> shelves_;  // of the last page, top to bottom
    Texture sheet_;
    Textures singles_;
    uint64_t frame_ = 0;
    size_t uploaded_ = 0;
};
