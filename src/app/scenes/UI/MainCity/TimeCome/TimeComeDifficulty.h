#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/scenes/UI/MainCity/TimeCome/TimeCome.h"
#include "engine/base/WeakCallback.h"

// The five difficulties of the timed trial, with their stars. It closes after a sweep; the trial's screen shows the
// spoils.
class TimeComeDifficulty final : public CLayerBase {
public:
    TimeComeDifficulty(TimeCome cycle, WeakCallback<const Json&> onPick)
        : CLayerBase{{.bDark = true}}, cycle_(std::move(cycle)), onPick_(std::move(onPick)) {}

private:
    void initUI() override;
    void cbRequest(Request, const Json&) override { deleteMe(); }
    void show(int difficulty);
    void pick(const Json& room);
    void sweep(const std::string& roomId);

    const TimeCome cycle_;
    WeakCallback<const Json&> onPick_;
};
