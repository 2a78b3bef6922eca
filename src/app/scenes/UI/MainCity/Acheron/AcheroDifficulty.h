#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "engine/base/WeakCallback.h"

// The two difficulties of the last stand. Enough waves in the first open the second.
class AcheroDifficulty final : public CLayerBase {
public:
    explicit AcheroDifficulty(WeakCallback<int> onPick)
        : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}}, onPick_(std::move(onPick)) {}

private:
    void initUI() override;
    void pick(int difficulty);

    WeakCallback<int> onPick_;
};
