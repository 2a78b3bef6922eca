#pragma once

#include "engine/draw/Renderer.h"

// A filled shape, such as a radar chart. Its outline may turn inwards but not cross itself.
class Polygon : public Node {
public:
    explicit Polygon(const std::vector<Point>& outline = {}, Color fill = Color::white);

    void setOutline(std::vector<Point>);  // in its own space, either way round
    Color color;

    void draw(Renderer&, const Paint&) override;

private:
    std::vector<Corner> triangles_;
};
