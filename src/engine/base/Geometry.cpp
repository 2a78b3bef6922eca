/*
 * Computes unions, overlaps and transforms of boxes, where between() builds the resulting boxes
 * and turns a negative extent into zero.
 */
#include "engine/base/Geometry.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {
Rect between(float left, float bottom, float right, float top) {
    return {{left, bottom}, {std::max(0.f, right - left), std::max(0.f, top - bottom)}};
}
}  // namespace

float Point::length() const {
    return std::hypot(x, y);
}

Rect Rect::united(const Rect& o) const {
    // Without these two checks an empty box would still stretch the result to its origin.
    if (o.empty()) return *this;
    if (empty()) return o;
    return between(std::min(left(), o.left()), std::min(bottom(), o.bottom()), std::max(right(), o.right()),
                   std::max(top(), o.top()));
}

Rect Rect::intersected(const Rect& o) const {
    // For spans 0 to 10 and 20 to 30 this gives left 20 and right 10, hence width 0.
    return between(std::max(left(), o.left()), std::max(bottom(), o.bottom()), std::min(right(), o.right()),
                   std::min(top(), o.top()));
}

Rect Affine::operator()(const Rect& box) const {
    // A rotation can make any corner the outermost, so four are needed.
    const Point p = (*this)(box.origin), q = (*this)(Point{box.right(), box.bottom()}),
                r = (*this)(Point{box.left(), box.top()}), s = (*this)(Point{box.right(), box.top()});
    return between(std::min({p.x, q.x, r.x, s.x}), std::min({p.y, q.y, r.y, s.y}), std::max({p.x, q.x, r.x, s.x}),
                   std::max({p.y, q.y, r.y, s.y}));
}

Affine Affine::inverse() const {
    constexpr float nowhere = -1e9f;
    const float det = a * d - b * c;
    // A scale of 0 lands here; dividing by it would spread infinities or NaN.
    if (det == 0) return {0, 0, 0, 0, nowhere, nowhere};
    // For x' = 2x + 10 and an unchanged y, det is 2 and the inverse is x = 0.5x' - 5.
    return {d / det, -b / det, -c / det, a / det, (c * ty - d * tx) / det, (b * tx - a * ty) / det};
}

float radians(float degrees) {
    return degrees * (std::numbers::pi_v<float> / 180);
}
