#pragma once

#include "app/Common/Screens/CLayerBase.h"

class GuanGongBtn;

// The guild's donations: three statues, each with what it costs and brings.
class GuanGongLayer final : public CLayerBase {
private:
    void initUI() override;
    void updateUI() override;
    void cbRequest(Request, const Json& reply) override;
    void cbRefused(Request request) override {
        if (request == Req::GuildMyDonate) donating_ = false;
    }

    void showGains();  // twice as much on the guild's double days
    void donate(int slot);

    std::vector<GuanGongBtn*> statues_;
    bool donating_ = false;
};
