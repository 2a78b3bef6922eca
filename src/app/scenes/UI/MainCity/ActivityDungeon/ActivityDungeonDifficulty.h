#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "engine/base/WeakCallback.h"

// The five difficulties of a daily trial, with the stars that were won there.
class ActivityDungeonDifficulty final : public CLayerBase {
public:
    ActivityDungeonDifficulty(int trialIndex, WeakCallback<int> onPick)
        : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}},
          trialIndex_(trialIndex),
          onPick_(std::move(onPick)) {}

private:
    void initUI() override;
    void pick(int number);

    const int trialIndex_;
    WeakCallback<int> onPick_;
};
