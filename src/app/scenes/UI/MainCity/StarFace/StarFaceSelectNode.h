#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "engine/base/WeakCallback.h"

// The star hall: the player picks one of its rooms.
class StarFaceSelectNode final : public CLayerBase {
public:
    explicit StarFaceSelectNode(WeakCallback<const std::string&> onPick)
        : CLayerBase{{.bDark = true}}, onPick_(std::move(onPick)) {}

private:
    void initUI() override;
    void show(int number);
    void pick(const std::string& roomId);

    WeakCallback<const std::string&> onPick_;
};
