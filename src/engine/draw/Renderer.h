#pragma once

#include <span>

#include "engine/draw/Image.h"
#include "engine/draw/Paint.h"
#include "engine/draw/Picture.h"

class Atlas;
struct Bitmap;
class Gpu;
class ShapedClip;

// A picture stretched over a box.
struct Quad {
    Picture picture;
    Rect box;
    Color color;
};

// A triangle's corner. `share` is its place in the picture, from 0 to 1, counted from the lower left.
struct Corner {
    Point pos;
    Point share;
    Color color;
};

// Draws a tree of nodes in as few calls to the graphics card as it can; a node's `draw` hands it shapes in the node's
// own space. The engine makes it with the first frame that is drawn.
class Renderer {
public:
    Renderer();
    ~Renderer();

    void draw(const Paint&, const Picture&, const Rect& box);
    void draw(const Paint&, std::span<const Quad>);                         // glyphs, tiles
    void triangles(const Paint&, const Picture&, std::span<const Corner>);  // three corners each
    void fill(const Paint& paint, const Rect& box) { draw(paint, white_, box); }
    void fill(const Paint& paint, std::span<const Corner> corners) { triangles(paint, white_, corners); }

    // A node and all it holds. `above` is what its parent passes on.
    void drawTree(Node&, const Paint& above);

    float pixelsPerPoint() const { return pixelsPerPoint_; }  // of the window
    Rect view() const { return view_; }                       // in world space; nothing outside it can be seen

    // A picture that isn't decoded yet, or that would make the frame late, either comes some frames later or is waited
    // for.
    enum class Latecomers : uint8_t { leftOut, waitedFor };
    // One frame: the part `visible` of the world, on a surface of `pixels`.
    void drawFrame(Node& root, const Rect& visible, Size pixels, Latecomers = Latecomers::leftOut);
    bool leftSomeOut() const { return leftSomeOut_; }  // of the last frame
    Image readFrame() const;
    // The next frame also does what would make a later one late: it compiles the shaders and grows the atlas.
    void warmUp() { warmsUp_ = true; }

    struct Stats {
        int drawCalls = 0, quads = 0;  // of the last frame
        size_t textureBytes = 0;
    };
    Stats stats() const;

private:
    struct Source;

    bool comesLater(const Bitmap&) const;
    Source sourceOf(const Picture&, float squaredPointsPerTexel);  // texture 0: it comes later
    void rehearse();
    void drawContent(Node&, const Paint&);
    void drawClipped(Node&, const Paint&);
    void stencilIn(const Node&, const ShapedClip*, const Affine& toWorld);
    void stencilOut();
    void addQuad(const Paint&, const Picture&, const Rect& box, Color);

    std::unique_ptr<Gpu> gpu_;
    std::unique_ptr<Atlas> atlas_;
    Picture white_;
    Rect view_;
    int stencilLevel_ = 0;  // the number of stencilled clips around what is being drawn
    bool masking_ = false;  // shapes go into the stencil
    bool warmsUp_ = false;
    Latecomers latecomers_ = Latecomers::leftOut;
    bool leftSomeOut_ = false;
    float pixelsPerPoint_ = 1;
};
