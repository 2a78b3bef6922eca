/*
 * Declares the dialog that takes a guild's name, has its founding paid and closes as changed on
 * the reply.
 */
#pragma once

#include "app/Common/Screens/CLayerBase.h"

// Founds a guild for diamonds.
class UNCreateLayer final : public CLayerBase {
public:
    UNCreateLayer() : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}} {}

private:
    void initUI() override;
    void create();
    void cbRequest(Request, const Json&) override { deleteMe(Changed::yes); }
};
