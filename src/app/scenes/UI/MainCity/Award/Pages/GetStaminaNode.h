#pragma once

#include "app/Common/Hub/ActivityPage.h"
#include "app/Network/RequestTarget.h"

// The three free meals of the day. It goes by the clock and the player's record, and sends its request itself.
class GetStaminaNode final : public ActivityPage, public RequestTarget {
public:
    explicit GetStaminaNode(ActivityHost& host) : ActivityPage(host, "CSB/MainCity/Award/GetStaminaNode.csb") {}

private:
    void initUI() override;
    void cbRequest(Request, const Json&) override;
    void tick();
    void askToMakeUp();
};
