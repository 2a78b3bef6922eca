#pragma once

#include "app/Common/Screens/CLayerBase.h"

// Whom the guild admits: whoever applies, or those of a strength that its officers then review.
class MyUnSetRecruitLayer final : public CLayerBase {
public:
    MyUnSetRecruitLayer() : CLayerBase{{.bDark = true}} {}

private:
    void initUI() override;
    void save();
    void cbRequest(Request, const Json&) override { deleteMe(Changed::yes); }
};
