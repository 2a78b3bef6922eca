#pragma once

#include <array>

#include "engine/draw/Image.h"

// All that is said to OpenGL; the renderer's own business. Gathers quads, and draws them in one call when a setting
// changes or the frame ends. Needs the window's context all its life.
class Gpu {
public:
    struct Vertex {
        Point pos;    // in world space
        Point share;  // of the texture
        Color color;  // multiplied by its alpha; with an alpha of 0 it adds light
    };
    enum class Look : uint8_t { plain, stone, greyFilter, mask };
    // Drawing reaches only the pixels whose stencil value is the given level. Raising and lowering draw no colour.
    enum class StencilUse : uint8_t { test, raise, lower };

    // Where texels meet pixels one to one, filtering changes nothing; a call of only such quads saves its cost.
    enum class Fit : uint8_t { loose, exact };

    Gpu();
    Gpu(const Gpu&) = delete;
    ~Gpu();

    void beginFrame(Size visible, Size pixels);
    // Room for four vertices, in order round the quad.
    Vertex* addQuad(unsigned texture, Look look, Fit fit) {
        if (texture != texture_ || look != look_ || quads_ == batchSize) {
            flush();
            texture_ = texture;
            look_ = look;
        }
        if (quads_ == 0 || fit == Fit::loose) fit_ = fit;
        return &vertices_[4 * quads_++];
    }
    void flush();
    Image readFrame() const;

    void setScissor(const Rect& world);
    void setStencil(StencilUse, int level);
    void setMaskThreshold(float alpha);  // `Look::mask` leaves out what is no more opaque than this

    unsigned makeTexture(int width, int height);
    void upload(unsigned texture, int column, int row, const Image&);
    void deleteTexture(unsigned texture);
    int longestTextureSide() const { return longestTextureSide_; }

    int drawCalls() const { return drawCalls_; }  // since the frame began
    int quadsDrawn() const { return quadsDrawn_; }

private:
    static constexpr size_t batchSize = 4096;

    struct Program {
        unsigned id = 0;
        int scale = -1, threshold = -1;  // where its uniforms are
    };
    void useProgram();

    std::array<Program, 4> programs_;  // by look; compiled when first needed
    std::array<unsigned, 2> buffers_{};
    std::vector<Vertex> vertices_;
    size_t quads_ = 0;
    unsigned texture_ = 0;
    Look look_ = Look::plain;
    Fit fit_ = Fit::loose;
    Size visible_, pixels_;
    float maskThreshold_ = 0;
    bool stencilCleared_ = false;
    int longestTextureSide_ = 0;
    int drawCalls_ = 0, quadsDrawn_ = 0;
};
