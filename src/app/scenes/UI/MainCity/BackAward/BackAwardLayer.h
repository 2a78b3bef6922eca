#pragma once

#include "app/Common/Hub/HubLayer.h"

// The hub for a player who has come back after a long absence: packs, and awards for his days and top-ups. Opened from
// the city, perhaps on the entry of that id. It asks for its state once.
class BackAwardLayer final : public HubLayer {
public:
    explicit BackAwardLayer(std::string select = {});

private:
    void initUI() override;
    void cbRequest(Request, const Json&) override { updateActivity(); }
    const HubBody& bodyOf(std::string_view id) const override;
    void requestToGetAward(const Claim&) override;
};
