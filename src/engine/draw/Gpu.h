#pragma once

#include <array>

#include "engine/draw/Image.h"

// All that is said to OpenGL; the renderer's own business. Gathers a frame's quads in batches, one for each change of a
// setting, and draws them when the frame ends: a texture that was drawn from takes new pixels only after a wait. Needs
// the window's context all its life.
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

    // How much shows at a place in world space: for the left, bottom, right and top, `start + slope * x` (or y). The
    // least of the four counts.
    struct Fades {
        std::array<float, 4> start{1, 1, 1, 1}, slope{};

        bool operator==(const Fades&) const = default;
    };

    Gpu();
    Gpu(const Gpu&) = delete;
    ~Gpu();

    void beginFrame(const Rect& visible, Size pixels);
    // Room for four vertices, in order round the quad.
    Vertex* addQuad(unsigned texture, Look look, Fit fit) {
        if (settingsChanged_ || texture != batches_.back().texture || look != batches_.back().look ||
            batches_.back().quads == batchSize)
            openBatch(texture, look);
        Batch& batch = batches_.back();
        if (fit == Fit::loose) batch.fit = fit;
        ++batch.quads;
        if (4 * ++quads_ > vertices_.size()) vertices_.resize(2 * vertices_.size());
        return &vertices_[4 * (quads_ - 1)];
    }
    void flush();  // draws what has been gathered
    Image readFrame() const;

    void setScissor(const Rect& world);
    void setFades(const Fades&);
    const Fades& fades() const { return settings_.fades; }
    void setStencil(StencilUse, int level);
    void setMaskThreshold(float alpha);  // `Look::mask` leaves out what is no more opaque than this

    unsigned makeTexture(int width, int height);
    void upload(unsigned texture, int column, int row, const Image&);
    void deleteTexture(unsigned texture);
    int longestTextureSide() const { return longestTextureSide_; }

    const Rect& visible() const { return visible_; }  // in world space
    int drawCalls() const { return drawCalls_; }      // since the frame began
    int quadsDrawn() const { return quadsDrawn_; }

private:
    static constexpr size_t batchSize = 4096;

    struct Program {
        unsigned id = 0;
        int origin = -1, scale = -1, threshold = -1, fadeStart = -1, fadeSlope = -1;  // where its uniforms are
    };
    struct Settings {
        Rect scissor;
        Fades fades;
        StencilUse stencilUse = StencilUse::test;
        int stencilLevel = 0;
        float maskThreshold = 0;
    };
    struct Batch {
        Settings settings;
        unsigned texture;
        Look look;
        Fit fit = Fit::exact;
        size_t quads = 0;
    };
    void openBatch(unsigned texture, Look);
    void useProgram(const Batch&);
    void useScissor(const Rect& world);
    void useStencil(StencilUse, int level);

    std::array<std::array<Program, 2>, 4> programs_;  // by look, without and with fades; compiled when first needed
    std::array<unsigned, 2> buffers_{};
    std::vector<Vertex> vertices_;
    size_t quads_ = 0;
    std::vector<Batch> batches_;
    Settings settings_;
    bool settingsChanged_ = true;  // since the last batch was opened, or there is none
    Rect visible_;
    Size pixels_;
    bool stencilCleared_ = false;
    int longestTextureSide_ = 0;
    int drawCalls_ = 0, quadsDrawn_ = 0;
};
