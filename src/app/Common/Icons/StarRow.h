#pragma once

#include <optional>
#include <vector>

class Sprite;

// Five sprites at equal distances, as `ui.family<Sprite>("star", 5)` gives them.
using StarRow = std::vector<Sprite*>;

namespace ComFunc {

struct StarLook {
    bool dark = false;
    bool sparkles = true;              // on the upper tier
    std::optional<float> centreX = 0;  // none: the stars keep their places
};

// Shows `count` stars and hides the others. Six to ten are shown as one to five of the upper tier.
void showStar(const StarRow&, int count, const StarLook& = {});
void showStarNoParticle(const StarRow&, int count, bool dark = false, std::optional<float> centreX = {});

// Shows all five where they are, the first `count` of them lit.
void showUpStar(const StarRow&, int count);

}  // namespace ComFunc
