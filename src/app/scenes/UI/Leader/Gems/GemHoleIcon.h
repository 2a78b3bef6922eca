#pragma once

#include "app/Data/Leader/GemHole.h"
#include "engine/scene/Node.h"

// One hole, 110 points across and around its origin: an empty box, the box with a lock, or the gem in its frame. It
// takes no touches.
class GemHoleIcon : public Node {
public:
    static constexpr float side = 110;

    explicit GemHoleIcon(GemHole hole) : hole_(std::move(hole)) {}

private:
    void init() override;

    GemHole hole_;
};

// Fills `holder` with a line of small holes: the first at `first`, each further one a `step` on.
void showGemHoles(Node& holder, const GemHoles&, Point first, Point step, float scale);
