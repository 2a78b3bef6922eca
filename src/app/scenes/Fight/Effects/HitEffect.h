#pragma once

#include "app/scenes/Fight/Effects/DoOneEffect.h"
#include "app/scenes/Fight/FightCommon/FightEnums.h"

// The spark of a hit. It plays at once and removes itself: a `Weak` to it tells whether it still shows.
class HitEffect final : public DoOneEffect {
public:
    enum class By { attack, skill };

    HitEffect(AtkType, By);
};
