/*
 * Walks the tree of nodes once a frame and turns what they draw into textured quads for the Gpu. A
 * node's paint comes from its own settings and what its parent passes on. The view, the stencil
 * level, the fades and the masking flag are shared state: a clip changes what it needs for its
 * content and puts it back afterwards. Every picture goes through `sourceOf`, which chooses a
 * size, places it in the atlas and says where it lies, or leaves it out of this frame.
 */
#include "engine/draw/Renderer.h"

#include <cmath>

#include "engine/draw/Atlas.h"
#include "engine/draw/Clips.h"
#include "engine/draw/Gpu.h"
#include "engine/scene/Guard.h"

namespace {

// Shown smaller than this, filtering would skip texels and the picture would glitter.
constexpr float smallestScale = 0.499f;
// A frame that has sent so many to the graphics card shows nothing new but small pictures, such as glyphs.
constexpr size_t texelsPerFrame = 1 << 20, smallPicture = 64 * 64;

float squared(Point p) {
    return p.x * p.x + p.y * p.y;
}

// Multiplies the colour by its own alpha. Additive colours then get alpha 0, so that premultiplied
// blending takes nothing away from what lies below. The blend is thus in the vertices, and no call
// here has to tell the Gpu about it.
Color vertexColor(Color color, Blend blend) {
    if (color.a != 255) color = color * Color{color.a, color.a, color.a};
    return blend == Blend::additive ? color.withAlpha(0) : color;
}

bool isWhole(Point p) {
    return p.x == std::rint(p.x) && p.y == std::rint(p.y);
}

// Of a quad in pixels that shows an area in texels.
Gpu::Fit fitOf(Point corner, Point across, Point up, const Rect& area) {
    // Exact means one texel on one pixel: 32 by 32 texels on as many pixels at (10, 20) are exact,
    // at (10.5, 20) they are loose.
    const bool exact = across == Point{area.size.width, 0} && up == Point{0, area.size.height} && isWhole(corner) &&
                       isWhole(area.origin) && isWhole(across + up);
    return exact ? Gpu::Fit::exact : Gpu::Fit::loose;
}

Gpu::Look lookOf(Grey grey) {
    return grey == Grey::none ? Gpu::Look::plain : grey == Grey::stone ? Gpu::Look::stone : Gpu::Look::greyFilter;
}

// Colours multiply on the way down, and white changes nothing, so that product is skipped. A grey
// look of the node's own replaces the one from above.
Paint paintOf(const Node& node, const Paint& above) {
    const Color own = node.tint.withAlpha(node.opacity);
    return {.toWorld = above.toWorld * node.toParent(),
            .color = above.color == Color::white ? own : above.color * own,
            .grey = node.grey == Grey::none ? above.grey : node.grey};
}

// Children always take the place, but tint and opacity only where the node passes them; the grey
// look goes with the tint. Otherwise they start again from white and 255.
Paint passedOn(const Node& node, const Paint& paint) {
    const Color tint = node.passesTint ? paint.color : Color::white;
    return {.toWorld = paint.toWorld,
            .color = tint.withAlpha(node.passesOpacity ? paint.color.a : 255),
            .grey = node.passesTint ? paint.grey : Grey::none};
}

// Within those of the lists around it, unless it fades to the same side. Nothing fades towards the screen's edges.
Gpu::Fades fadesOf(const ScrolledContent& content, const Affine& toWorld, Gpu::Fades fades, const Rect& visible) {
    // The fades run along the screen's axes, so a turned or slanted list keeps those around it.
    if (toWorld.b != 0 || toWorld.c != 0) return fades;
    const Rect window = toWorld(content.window), clear = toWorld(content.clearPart());
    const float screenWidth = visible.left() + visible.right();  // without the margins on both sides
    const auto fade = [&fades](size_t side, float edge, float clearFrom, bool insideScreen) {
        // Where nothing fades, a scaled list's two edges may still differ by a rounding.
        if (std::abs(clearFrom - edge) < 0.5f || !insideScreen) return;
        // A line that is 0 at the edge and 1 where the clear part begins. From 100 to 120 the
        // slope is 0.05 and the start -5, so 110 gives 0.5. On the right and at the top the slope
        // is negative.
        fades.slope[side] = 1 / (clearFrom - edge);
        fades.start[side] = -edge * fades.slope[side];
    };
    fade(0, window.left(), clear.left(), window.left() > 0);
    fade(1, window.bottom(), clear.bottom(), window.bottom() > 0);
    fade(2, window.right(), clear.right(), window.right() < screenWidth);
    fade(3, window.top(), clear.top(), window.top() < visible.top());
    return fades;
}

}  // namespace

// Where a picture lies in a texture, in shares of that texture. Its rows run from the top down.
struct Renderer::Source {
    unsigned texture;
    float left, top, right, bottom;

    // Shares count upwards: a y of 0 gives `bottom` and 1 gives `top`.
    Point at(Point share) const { return {left + (right - left) * share.x, bottom + (top - bottom) * share.y}; }
};

// The atlas takes the Gpu, so `gpu_` must stay declared before `atlas_`: members are built in that
// order and destroyed in the reverse one.
Renderer::Renderer()
    : gpu_(std::make_unique<Gpu>()), atlas_(std::make_unique<Atlas>(*gpu_)), white_(Image(1, 1, Color::white)) {}

// Stands here because the unique_ptrs need the complete Gpu and Atlas to destroy them, and the
// header only declares those.
Renderer::~Renderer() = default;

void Renderer::drawFrame(Node& root, const Rect& visible, Size pixels, Latecomers latecomers) {
    latecomers_ = latecomers;
    leftSomeOut_ = false;
    // Taken from the width alone, so the surface must have the proportions of `visible`.
    pixelsPerPoint_ = pixels.width / visible.size.width;
    view_ = visible;
    stencilLevel_ = 0;
    masking_ = false;
    gpu_->beginFrame(visible, pixels);
    atlas_->beginFrame();
    // Only after both have begun their frame, as it grows the atlas and adds quads. The exchange
    // makes it happen once for each `warmUp`.
    if (std::exchange(warmsUp_, false)) rehearse();
    drawTree(root, {});
    gpu_->flush();
}

// Drivers compile a shader only when it is drawn with, and some once more for each filter. The quads have no size.
void Renderer::rehearse() {
    atlas_->grow();
    const unsigned texture = sourceOf(white_, 1).texture;
    // The default fades come last and so stay set for the tree that is drawn next.
    for (const Gpu::Fades& fades : {Gpu::Fades{.start = {}}, Gpu::Fades{}}) {
        gpu_->setFades(fades);
        for (const Gpu::Look look : {Gpu::Look::plain, Gpu::Look::stone, Gpu::Look::greyFilter})
            for (const Gpu::Fit fit : {Gpu::Fit::loose, Gpu::Fit::exact}) {
                std::fill_n(gpu_->addQuad(texture, look, fit), 4, Gpu::Vertex{});
                // Without a flush for each combination, quads could still be waiting when the
                // fades change.
                gpu_->flush();
            }
    }
}

Image Renderer::readFrame() const {
    return gpu_->readFrame();
}

Renderer::Stats Renderer::stats() const {
    return {gpu_->drawCalls(), gpu_->quadsDrawn(), atlas_->bytes()};
}

void Renderer::drawTree(Node& node, const Paint& above) {
    if (!node.visible) return;
    // Comes before the paint and the draw order are read, since catching up may move the node, as
    // it does a figure's bones.
    guarded([&] { node.catchUp(); });
    const Paint paint = paintOf(node, above);
    node.clips ? drawClipped(node, paint) : drawContent(node, paint);
}

void Renderer::drawContent(Node& node, const Paint& paint) {
    const auto& children = node.drawOrder();
    const Paint below = passedOn(node, paint);
    size_t next = 0;
    // Stops at the first child whose z is not negative, so it counts on `drawOrder` being sorted
    // by z. The loop after the node's own drawing goes on from there.
    for (; next < children.size() && children[next]->z < 0; ++next) drawTree(*children[next], below);
    // The stone look ignores tint and opacity, so it shows even a node with opacity 0. Otherwise
    // such a node isn't drawn, but its children are still visited, as they need not take over its
    // opacity.
    guarded([&] {
        if (paint.grey == Grey::stone)
            node.draw(*this, {paint.toWorld, Color::white, Grey::stone});
        else if (paint.color.a > 0)
            node.draw(*this, paint);
    });
    for (; next < children.size(); ++next) drawTree(*children[next], below);
}

// The scissor cuts to the box around the clip; only what is not that box needs the stencil as well.
void Renderer::drawClipped(Node& node, const Paint& paint) {
    if (const auto* scrolled = dynamic_cast<const ScrolledContent*>(&node)) {
        const Gpu::Fades around = gpu_->fades();
        gpu_->setFades(fadesOf(*scrolled, paint.toWorld, around, gpu_->visible()));
        drawContent(node, paint);
        return gpu_->setFades(around);
    }
    const auto* shaped = dynamic_cast<const ShapedClip*>(&node);
    const bool inverted = shaped && shaped->inverted;
    const Rect outer = view_;
    // An inverted clip shows what lies outside its shape, so the box around the shape must not
    // narrow the view.
    const Rect inner =
        inverted ? outer : outer.intersected(paint.toWorld(shaped ? shaped->bounds() : Rect{{}, node.size}));
    if (inner.empty()) return;
    const bool stencilled = shaped || paint.toWorld.b != 0 || paint.toWorld.c != 0;

    // The narrower view also lets `addQuad` skip what the scissor would cut off.
    gpu_->setScissor(view_ = inner);
    if (stencilled) stencilIn(node, shaped, paint.toWorld);
    drawContent(node, paint);
    // Must come before the view is put back: it fills `view_`, which still has to be the area that
    // `stencilIn` worked on.
    if (stencilled) stencilOut();
    gpu_->setScissor(view_ = outer);
}

// Raises the stencil by one where the node lets things through.
void Renderer::stencilIn(const Node& node, const ShapedClip* shaped, const Affine& toWorld) {
    // Passes the level from before the raise: a clip inside another one passes 1 and leaves
    // `stencilLevel_` at 2, which its content is then tested against.
    gpu_->setStencil(Gpu::StencilUse::raise, stencilLevel_++);
    // First raises the whole view, then lowers the shape again, so that everything except the
    // shape stays raised.
    if (shaped && shaped->inverted) {
        fill({}, view_);
        gpu_->setStencil(Gpu::StencilUse::lower, stencilLevel_);
    }
    gpu_->setMaskThreshold(shaped ? shaped->alphaThreshold : 0);
    // Set only around the shape, whose quads then get the mask look. The fill of the whole view
    // before it and the content after it must not get that look.
    masking_ = true;
    shaped ? shaped->drawShape(*this, {toWorld}) : fill({toWorld}, Rect{{}, node.size});
    masking_ = false;
    gpu_->setStencil(Gpu::StencilUse::test, stencilLevel_);
}

void Renderer::stencilOut() {
    // The counterpart of `stencilIn`: it passes level 2 to be lowered and goes on testing against
    // 1, the level of the clip around it.
    gpu_->setStencil(Gpu::StencilUse::lower, stencilLevel_--);
    fill({}, view_);
    gpu_->setStencil(Gpu::StencilUse::test, stencilLevel_);
}

void Renderer::draw(const Paint& paint, const Picture& picture, const Rect& box) {
    addQuad(paint, picture, box, paint.color);
}

void Renderer::draw(const Paint& paint, std::span<const Quad> quads) {
    for (const Quad& quad : quads)
        addQuad(paint, quad.picture, quad.box, paint.color == Color::white ? quad.color : paint.color * quad.color);
}

void Renderer::addQuad(const Paint& paint, const Picture& picture, const Rect& box, Color color) {
    if (!picture) return;
    const Affine& m = paint.toWorld;
    const Point corner = m(box.origin);
    const Point across{m.a * box.size.width, m.b * box.size.width}, up{m.c * box.size.height, m.d * box.size.height};

    // Twice the distance between its middle and the view's, against the sum of their sizes. Not a number: not drawn.
    const Point apart = corner + corner + across + up - view_.origin - Point{view_.right(), view_.top()};
    // For a box 10 wide, 60 away from the middle of a view 100 wide, 120 is not less than 110, so
    // it is left out. The sums of both sides cover turned boxes too.
    const bool seen = std::abs(apart.x) < std::abs(across.x) + std::abs(up.x) + view_.size.width &&
                      std::abs(apart.y) < std::abs(across.y) + std::abs(up.y) + view_.size.height;
    if (!seen) return;

    const Size texels = picture.size();
    // Asked for only once the box is known to be in view, so that hidden pictures take no room in
    // the atlas. The larger of the two scales counts: a picture squeezed in one direction keeps
    // its detail in the other.
    const Source source = sourceOf(picture, std::max(squared(across) / (texels.width * texels.width),
                                                     squared(up) / (texels.height * texels.height)));
    if (!source.texture) return;
    color = vertexColor(color, paint.blend);
    const Gpu::Fit fit = fitOf(corner * pixelsPerPoint_, across * pixelsPerPoint_, up * pixelsPerPoint_, picture.area_);
    Gpu::Vertex* vertex = gpu_->addQuad(source.texture, masking_ ? Gpu::Look::mask : lookOf(paint.grey), fit);
    vertex[0] = {corner, {source.left, source.bottom}, color};
    vertex[1] = {corner + across, {source.right, source.bottom}, color};
    vertex[2] = {corner + across + up, {source.right, source.top}, color};
    vertex[3] = {corner + up, {source.left, source.top}, color};
}

// A triangle is a quad with its last corner twice.
void Renderer::triangles(const Paint& paint, const Picture& picture, std::span<const Corner> corners) {
    if (!picture || corners.size() < 3) return;
    // The first side of the first triangle sets the scale for all of them: 50 points for 100
    // texels give 2500 / 10000, or 0.25. A side that spans no texels counts as 1.
    const Point side = paint.toWorld(corners[1].pos) - paint.toWorld(corners[0].pos);
    const Point share = corners[1].share - corners[0].share;
    const float texels = squared({share.x * picture.size().width, share.y * picture.size().height});
    const Source source = sourceOf(picture, texels > 0 ? squared(side) / texels : 1);
    if (!source.texture) return;
    const Gpu::Look look = masking_ ? Gpu::Look::mask : lookOf(paint.grey);
    // One or two corners left over at the end are not drawn.
    for (; corners.size() >= 3; corners = corners.subspan(3)) {
        Gpu::Vertex* vertex = gpu_->addQuad(source.texture, look, Gpu::Fit::loose);
        for (const Corner& corner : corners.first<3>())
            *vertex++ = {paint.toWorld(corner.pos), source.at(corner.share),
                         vertexColor(paint.color * corner.color, paint.blend)};
        *vertex = vertex[-1];
    }
}

bool Renderer::comesLater(const Bitmap& bitmap) const {
    // What has been shown once is not held back again, or it would vanish for some frames.
    if (latecomers_ == Latecomers::waitedFor || bitmap.shown) return false;
    const bool small = size_t(bitmap.image.width) * size_t(bitmap.image.height) <= smallPicture;
    // A picture of 64 by 64 still passes when the frame has sent its share, but even a small one
    // has to be ready.
    return !bitmap.isReady() || (!small && atlas_->uploaded() >= texelsPerFrame);
}

// Takes a halved copy of the picture for as long as it is shown too small, or is too large for the graphics card.
Renderer::Source Renderer::sourceOf(const Picture& picture, float squaredPointsPerTexel) {
    const float squaredScale = squaredPointsPerTexel * pixelsPerPoint_ * pixelsPerPoint_;
    if (comesLater(*picture.bitmap_)) {
        leftSomeOut_ = true;
        return {};
    }
    Bitmap* bitmap = &picture.bitmap_->decoded();
    bitmap->shown = true;
    float reduction = 1;
    // At a scale of 0.2, 0.04 is below 0.249 and then below 0.062, but not below 0.016, so the
    // quarter copy is taken. At exactly one half, 0.25 is not below 0.249 and the full size stays.
    for (;; bitmap = &bitmap->half(), reduction /= 2) {
        const int side = std::max(bitmap->image.width, bitmap->image.height);
        const bool glitters = side > 1 && squaredScale < smallestScale * smallestScale * reduction * reduction;
        if (!glitters && side <= gpu_->longestTextureSide()) break;
    }
    atlas_->place(*bitmap);
    const Rect& area = picture.area_;
    const Size whole = bitmap->texture->size;
    // The area is in texels of the full picture, hence the reduction. An area from 20 to 60, in a
    // half copy placed at 100 in a texture 1000 wide, runs from 0.11 to 0.13.
    return {.texture = bitmap->texture->id,
            .left = (bitmap->origin.x + area.origin.x * reduction) / whole.width,
            .top = (bitmap->origin.y + area.origin.y * reduction) / whole.height,
            .right = (bitmap->origin.x + (area.origin.x + area.size.width) * reduction) / whole.width,
            .bottom = (bitmap->origin.y + (area.origin.y + area.size.height) * reduction) / whole.height};
}
