#pragma once

#include "app/Common/Screens/CLayerBase.h"
#include "app/scenes/Fight/FightCommon/Stats/FightHurtRecord.h"

// The damage that the five best of each side have dealt in the battle that has just ended. Any touch closes it,
// but as a win screen it sleeps for its first second: he may still be tapping for skills.
class DataRecordShow final : public CLayerBase {
public:
    enum class Mode { onDemand, asWinScreen };

    explicit DataRecordShow(Mode mode = Mode::onDemand) : CLayerBase{{.bDark = true}}, mode_(mode) {}

private:
    void initUI() override;
    bool touchBegan(const Touch&) override;
    void showSide(std::string_view holder, const std::vector<FightHurtRecord::Entry>&, int64_t largest);

    Mode mode_;
    Handle sleep_;
};

// Puts the button that opens it into the node "dataBtn" of a result screen.
void addStatisticsButton(const Ui&, CLayerBase& screen);
