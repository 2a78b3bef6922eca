#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/Data/Guild/LaborUnionData.h"

// What a guild says of itself and asks of its members; the player applies to it. An advertisement in the chat says
// nothing of itself.
class UNApplyLayer final : public CLayerBase {
public:
    // The page and search of the list of guilds, which the reply brings anew.
    explicit UNApplyLayer(GuildInfo guild, int64_t page = 1, std::string search = {})
        : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}},
          guild_(std::move(guild)),
          page_(page),
          search_(std::move(search)) {}

private:
    void initUI() override;
    void cbRequest(Request, const Json&) override { deleteMe(Changed::yes); }

    GuildInfo guild_;
    int64_t page_;
    std::string search_;
};
