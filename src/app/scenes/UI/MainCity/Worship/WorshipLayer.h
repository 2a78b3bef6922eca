#pragma once

#include "app/Common/Screens/CLayerBase.h"

// The strongest lord of the area among his heroes: everybody else may kneel to him once a day. From here his week of
// boxes is looked at, and planned by himself. The city opens it once the worship's state has come.
class WorshipLayer final : public CLayerBase {
public:
    WorshipLayer() : CLayerBase{{.bDark = true}} {}

private:
    void initUI() override;
    void cbRequest(Request, const Json&) override;

    void load();  // the figures, and then the page
    void addPage();
    void addLineUp(const Json& lord);
    void showKneeling();
    void openWeek();
};
