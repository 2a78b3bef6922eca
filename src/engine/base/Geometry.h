#pragma once

// Points, boxes and transforms. The origin is at the lower left, y grows upwards, angles are clockwise degrees.

struct Point {
    float x = 0, y = 0;

    constexpr Point() = default;
    // Takes numbers of any type, so that {i * 40, height / 2.0} needs no casts.
    template <class X, class Y>
    constexpr Point(X px, Y py) : x(static_cast<float>(px)), y(static_cast<float>(py)) {}

    float length() const;
    bool operator==(const Point&) const = default;
    constexpr Point operator+(Point o) const { return {x + o.x, y + o.y}; }
    constexpr Point operator-(Point o) const { return {x - o.x, y - o.y}; }
    constexpr Point operator-() const { return {-x, -y}; }
    constexpr Point operator*(double k) const { return {x * k, y * k}; }
    constexpr Point operator/(double k) const { return {x / k, y / k}; }
    constexpr Point& operator+=(Point o) { return *this = *this + o; }
    constexpr Point& operator-=(Point o) { return *this = *this - o; }
};

struct Size {
    float width = 0, height = 0;

    constexpr Size() = default;
    template <class W, class H>
    constexpr Size(W w, H h) : width(static_cast<float>(w)), height(static_cast<float>(h)) {}

    constexpr Point center() const { return {width / 2, height / 2}; }
    bool operator==(const Size&) const = default;
};

struct Rect {
    Point origin;
    Size size;

    constexpr float left() const { return origin.x; }
    constexpr float right() const { return origin.x + size.width; }
    constexpr float bottom() const { return origin.y; }
    constexpr float top() const { return origin.y + size.height; }
    constexpr Point center() const { return origin + size.center(); }
    constexpr bool empty() const { return size.width <= 0 || size.height <= 0; }
    constexpr bool contains(Point p) const {
        return !empty() && p.x >= left() && p.x <= right() && p.y >= bottom() && p.y <= top();
    }
    Rect united(const Rect&) const;       // an empty box adds nothing
    Rect intersected(const Rect&) const;  // empty when they don't meet
    bool operator==(const Rect&) const = default;
};

// x' = a x + c y + tx, y' = b x + d y + ty.
struct Affine {
    float a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;

    constexpr Point operator()(Point p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
    Rect operator()(const Rect&) const;  // the box around the transformed corners
    // First `inner`, then this.
    constexpr Affine operator*(const Affine& inner) const {
        const Point shift = (*this)(Point{inner.tx, inner.ty});
        return {a * inner.a + c * inner.b,
                b * inner.a + d * inner.b,
                a * inner.c + c * inner.d,
                b * inner.c + d * inner.d,
                shift.x,
                shift.y};
    }
    Affine inverse() const;  // of a transform that flattens everything: one that maps far outside any box
};

inline constexpr Size designSize{1334, 750};

float radians(float degrees);
inline float distance(Point a, Point b) {
    return (a - b).length();
}
