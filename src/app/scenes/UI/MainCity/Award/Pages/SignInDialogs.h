#pragma once

#include "app/Common/Hub/ActivityPage.h"
#include "app/Common/Screens/CLayerBase.h"

// Asks whether to make up a missed day, and closes as changed when the player will and can. It lies on the hub, which
// he has left when he is back from topping up instead.
class DailySureEnterlLayer final : public CLayerBase {
public:
    DailySureEnterlLayer(ActivityHost& hub, int64_t left, int64_t price)
        : CLayerBase{{.bDark = true}}, hub_(hub), left_(left), price_(price) {}

private:
    void initUI() override;
    void confirm();

    ActivityHost& hub_;
    int64_t left_, price_;
};

// What a sign-in chest holds, for as long as it is held down. Any touch that ends on it closes it too.
class DailyAwardBoxInfo final : public CLayerBase {
public:
    explicit DailyAwardBoxInfo(std::vector<StuffInfo> awards) : awards_(std::move(awards)) {}

private:
    void initUI() override;
    void touchEnded(const Touch&) override { deleteMe(); }

    std::vector<StuffInfo> awards_;
};
