#pragma once

#include "app/Common/Hub/ActivityPage.h"
#include "app/Network/RequestTarget.h"

// The magic draw in the event hub: how many draws are left today, and the way to the camera. What was won there is
// shown when the player is back.
class ARGachaLayer final : public ActivityPage, public RequestTarget {
public:
    explicit ARGachaLayer(ActivityHost& host) : ActivityPage(host, "CSB/MainCity/Activity/ARGachaLayer.csb") {}

private:
    void initUI() override;
    void showEntry() override;
    void onEnter() override;
    void showLeft(int64_t draws);
    void cbRequest(Request, const Json&) override;

    bool away_ = false;  // at the camera
};
