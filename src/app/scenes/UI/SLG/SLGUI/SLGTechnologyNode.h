#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/WorldMap/SLGData.h"

class GridView;

// The guild's two technologies for the world map. Members hurry the research with herbs.
class SLGTechnologyNode final : public CLayerBase {
public:
    SLGTechnologyNode() : CLayerBase{{.bDark = true}} {}

private:
    void initUI() override;
    void updateUI() override;
    void update();
    void showRow(const Ui& cell, const SLGData::Technology&, int index);
    void accelerate(const SLGData::Technology&, const Json& next);
    void cbRequest(Request, const Json&) override { updateUI(); }

    std::vector<SLGData::Technology> rows_;
    GridView* list_ = nullptr;
};
