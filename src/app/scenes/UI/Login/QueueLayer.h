#pragma once

#include "engine/scene/Node.h"

// The box in which a player waits for room on a full server. Its number only passes the time: no server tells it.
// The start scene owns and removes it; it takes no touches beside its button.
class QueueLayer final : public Layer {
public:
    Callback<> onChooseArea;  // its button
    Callback<> onRetry;       // once a minute

private:
    void init() override;

    int num_ = 1000;
};
