#pragma once

#include "app/scenes/Fight/TeamSetup/FightChooseLayer.h"

// The team for a barrier of the pass: heroes alone, with the wounds that they have brought back.
class KillGeneralChooseLayer final : public FightChooseLayer {
public:
    explicit KillGeneralChooseLayer(int barrierId);

private:
    void cbRequest(Request, const Json& reply) override;
};
