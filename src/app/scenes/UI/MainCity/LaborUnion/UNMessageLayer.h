#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Guild/LaborUnionData.h"

// A guild's card: what is known of it, and its members. A tap on another player leads to what can be done with him.
class UNMessageLayer final : public CLayerBase {
public:
    explicit UNMessageLayer(std::string guid)
        : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}}, guid_(std::move(guid)) {}

private:
    void initUI() override;
    void cbRequest(Request, const Json& reply) override;
    void showMember(const Ui& row, const GuildMember&, int index);

    std::string guid_;
    std::vector<GuildMember> members_;
    GridView* list_ = nullptr;
};
