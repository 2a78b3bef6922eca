/*
 * Shows a share of a sprite's picture, as a straight bar or as a fan of triangles, and tweens that
 * share over time. Both ways of drawing read `percent()`, which `setPercent` keeps between 0 and
 * 100, so neither checks it again. The actions find their node when they start and set each step
 * through `setPercent`.
 */
#include "engine/draw/ProgressBar.h"

#include "engine/draw/Renderer.h"

namespace {

// In shares of the whole, from the lower left.
Rect filledPart(Side from, float share) {
    switch (from) {
    case Side::left: return {{}, {share, 1}};
    case Side::right: return {{1 - share, 0}, {share, 1}};
    case Side::bottom: return {{}, {1, share}};
    case Side::top: return {{0, 1 - share}, {1, share}};
    }
    return {};
}

Action progress(double seconds, std::optional<double> from, double to, Ease ease) {
    const auto start = [from, to](Node& node) -> Change {
        auto* bar = dynamic_cast<Progress*>(&node);
        if (!bar) throw std::logic_error("only a progress bar or ring can run a progress action");
        // Without a `from`, the tween begins at what the bar shows when `start` runs, not when the
        // action was made.
        return [bar, first = from.value_or(bar->percent()), to](double share) {
            bar->setPercent(std::lerp(first, to, share));
        };
    };
    return tweenFrom(seconds, start, ease);
}

}  // namespace

// Nothing of nothing, which is not a number, counts as 0.
void Progress::setPercent(double percent) {
    percent_ = percent > 0 ? std::min(percent, 100.0) : 0;
}

void ProgressBar::draw(Renderer& renderer, const Paint& paint) {
    const Picture whole = shownPart();
    const Rect part = filledPart(from, float(percent() / 100));
    const Size texels = whole.size();
    // Shares count upwards and texels downwards, so y is turned over: the lowest quarter of a
    // picture 20 texels high is rows 15 to 20.
    const Affine toPicture{.a = texels.width, .d = -texels.height, .ty = texels.height};
    renderer.draw(flipped(paint), whole.region(toPicture(part)), Affine{.a = size.width, .d = size.height}(part));
}

// A fan from the middle to the picture's edge, with a new triangle at each of its corners.
void ProgressRing::draw(Renderer& renderer, const Paint& paint) {
    const auto cornerAt = [this](Point share) { return Corner{{share.x * size.width, share.y * size.height}, share}; };
    const auto edgeAt = [&](float degrees) {
        const Point ray{std::sin(radians(clockwise ? degrees : -degrees)), std::cos(radians(degrees))};
        // Stretches the ray to the edge of the unit square: at 45 degrees both parts are 0.707,
        // and 0.707 / 1.414 gives 0.5, the corner.
        return cornerAt(Point{0.5, 0.5} + ray / (2 * std::max(std::abs(ray.x), std::abs(ray.y))));
    };
    const float end = float(percent() * 3.6);
    std::vector<Corner> fan;
    // At 50 percent `end` is 180, which gives triangles from 0 to 45, 45 to 135 and 135 to 180. At
    // 0 percent the fan stays empty.
    for (float done = 0, next = 45; done < end; done = next, next += 90)
        fan.insert(fan.end(), {cornerAt({0.5, 0.5}), edgeAt(done), edgeAt(std::min(next, end))});
    renderer.triangles(flipped(paint), shownPart(), fan);
}

Action progressTo(double seconds, double percent, Ease ease) {
    return progress(seconds, {}, percent, ease);
}

Action progressFromTo(double seconds, double from, double to, Ease ease) {
    return progress(seconds, from, to, ease);
}
