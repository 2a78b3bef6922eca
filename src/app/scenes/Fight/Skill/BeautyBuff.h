#pragma once

class FightFactor;

namespace BeautyBuff {

// Gives a hero the bonuses of the companion that favours the colour of his crystal. Once, at his set-up.
void apply(FightFactor&);

}  // namespace BeautyBuff
