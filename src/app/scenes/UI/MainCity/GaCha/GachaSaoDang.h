#pragma once

#include "app/Common/Screens/CLayerBase.h"

class ScrollView;

// The chests of a sweep in the trial of the gods. Fresh ones open one after the other, and hold the panel until then.
class GachaSaoDang final : public CLayerBase {
public:
    GachaSaoDang(Json chests, bool animate)
        : CLayerBase{{.bDark = true}}, chests_(std::move(chests)), animate_(animate) {}

private:
    void initUI() override;
    void openChest(const Ui& cell, int number);
    void touchedOutside() override;

    Json chests_;
    bool animate_;
    Handle opening_;
};
