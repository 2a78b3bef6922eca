#include "engine/draw/Polygon.h"

namespace {

// Positive when the way from a over b to c turns left.
float turnOf(Point a, Point b, Point c) {
    return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
}

bool runsClockwise(const std::vector<Point>& outline) {
    float area = 0;
    for (size_t i = 2; i < outline.size(); ++i) area += turnOf(outline[0], outline[i - 1], outline[i]);
    return area < 0;
}

std::array<Point, 3> triangleAt(const std::vector<Point>& outline, size_t tip) {
    return {outline[(tip + outline.size() - 1) % outline.size()], outline[tip], outline[(tip + 1) % outline.size()]};
}

// A corner that can be cut off: it points outwards and no other corner lies in its triangle.
bool isEar(const std::vector<Point>& outline, size_t tip) {
    const auto [a, b, c] = triangleAt(outline, tip);
    const auto inside = [&](Point p) {
        return p != a && p != b && p != c && std::min({turnOf(a, b, p), turnOf(b, c, p), turnOf(c, a, p)}) >= 0;
    };
    return turnOf(a, b, c) == 0 || (turnOf(a, b, c) > 0 && std::ranges::none_of(outline, inside));
}

}  // namespace

Polygon::Polygon(const std::vector<Point>& outline, Color fill) : color(fill) {
    setOutline(outline);
}

void Polygon::setOutline(std::vector<Point> outline) {
    triangles_.clear();
    if (runsClockwise(outline)) std::ranges::reverse(outline);
    while (outline.size() >= 3) {
        size_t tip = 0;
        while (tip + 1 < outline.size() && !isEar(outline, tip)) ++tip;
        for (const Point corner : triangleAt(outline, tip)) triangles_.push_back({corner});
        outline.erase(outline.begin() + std::ptrdiff_t(tip));
    }
}

void Polygon::draw(Renderer& renderer, const Paint& paint) {
    renderer.fill(paint.tinted(color), triangles_);
}
