#pragma once

#include "app/Common/Screens/CLayerBase.h"

class NumAddNode;

// Packs of the map's resources, for diamonds; the VIP level allows so many a day.
class SLGBuyResNode final : public CLayerBase {
public:
    SLGBuyResNode() : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}} {}

private:
    void initUI() override;
    void choose(int64_t packs);
    void buy();
    void tellLimit();
    void setLimit(int64_t chosen);
    void cbRequest(Request, const Json&) override { deleteMe(); }

    int64_t resNumPer_ = 0, willBuyNum_ = 0, price_ = 0;
    bool showTop_ = false;  // a prompt may come: not while the dialog is built
    NumAddNode* picker_ = nullptr;
};
