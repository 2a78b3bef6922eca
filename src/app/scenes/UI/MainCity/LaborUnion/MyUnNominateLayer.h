#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Guild/LaborUnionData.h"

// Gives a member one of the three posts below the master.
class MyUnNominateLayer final : public CLayerBase {
public:
    explicit MyUnNominateLayer(GuildMember member)
        : CLayerBase{{.bDark = true}}, member_(std::move(member)), post_(member_.position) {}

private:
    void initUI() override;
    void updateUI() override;
    void confirm();
    void appoint();
    void cbRequest(Request, const Json&) override { deleteMe(Changed::yes); }

    const GuildMember member_;
    int post_;
};
