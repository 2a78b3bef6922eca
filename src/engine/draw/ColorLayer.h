#pragma once

#include "engine/scene/Node.h"

// A box of one colour, placed by its corner. The colour is its tint and its opacity, so actions fade it.
class ColorLayer : public Layer {
public:
    explicit ColorLayer(Color, Size = designSize);

    void setColor(Color);
    void draw(Renderer&, const Paint&) override;
};
