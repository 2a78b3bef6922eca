#pragma once

#include "app/Common/Screens/CLayerBase.h"

class Figure;

// The guild's tripod. The player prays before it by the button or by a stroke over it: six dice are thrown, and name
// what he gets. It opens once `GuildMyGuildTripod` is answered.
class MyUnTripodLayer final : public CLayerBase {
private:
    void initUI() override;
    void updateUI() override;
    void cbRequest(Request, const Json&) override;

    void showNumbers();
    void doTripod();
    void buyTimes();
    void toggleSkip();
    std::string skipKey() const;

    Figure* tripod_ = nullptr;
    bool isSkip_ = false;  // the throw isn't played
    bool throwing_ = false;
};

// What a prayer has shown and brought.
class MyUnTripodResultLayer final : public CLayerBase {
public:
    MyUnTripodResultLayer() : CLayerBase{{.bDark = true}} {}

private:
    void initUI() override;
};

// What the week's best prayer brings each member on Monday.
class MyUnTripodBoxNode final : public CLayerBase {
public:
    explicit MyUnTripodBoxNode(Json award) : award_(std::move(award)) {}

private:
    void initUI() override;

    const Json award_;
};
