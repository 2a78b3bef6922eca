#pragma once

#include "app/Common/Screens/CLayerBase.h"

// The player's own guild, and the doors to all that its members manage. What he finds there follows from his post.
class MyUnMessage final : public CLayerBase {
public:
    MyUnMessage() : CLayerBase{{.bDark = true}} {}

private:
    void initUI() override;
    void updateUI() override;
    void cbRequest(Request, const Json& reply) override;

    int64_t people_ = 0;
};
