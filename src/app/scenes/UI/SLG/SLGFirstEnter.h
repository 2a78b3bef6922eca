#pragma once

#include "app/Common/Screens/CLayerBase.h"

// The four kingdoms, with what each gives a newcomer. It closes once he has joined one and has a city there.
class SLGFirstEnter final : public CLayerBase {
public:
    SLGFirstEnter() : CLayerBase{{.bDark = true}} {}

private:
    void initUI() override;
    void updateUI() override;
    void ask(int kingdom);
    void cbRequest(Request, const Json& reply) override;
};
