#pragma once

#include "app/Common/Screens/CLayerBase.h"

// Renames the player. The price is only shown: the server decides, and takes it.
class ChangeNameLayer final : public CLayerBase {
public:
    ChangeNameLayer() : CLayerBase{{.bDark = true}} {}

private:
    void initUI() override;
    void cbRequest(Request, const Json&) override;
    void rename();
};
