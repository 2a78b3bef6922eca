#include "engine/draw/ColorLayer.h"

#include "engine/draw/Renderer.h"

ColorLayer::ColorLayer(Color color, Size wanted) {
    size = wanted;
    setColor(color);
}

void ColorLayer::setColor(Color color) {
    tint = color.withAlpha(255);
    opacity = color.a;
}

// Stone leaves tint and opacity out of the paint, but here they are the picture.
void ColorLayer::draw(Renderer& renderer, const Paint& paint) {
    renderer.fill(paint.grey == Grey::stone ? paint.tinted(tint.withAlpha(opacity)) : paint, Rect{{}, size});
}
