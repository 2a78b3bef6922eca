#pragma once

#include "app/Common/Screens/CLayerBase.h"

// Chooses the portrait in the player's head: his leader's, or that of a hero of stage 4 or higher.
class ChangeHeadLayer final : public CLayerBase {
public:
    ChangeHeadLayer() : CLayerBase{{.bDark = true}} {}

    static std::vector<std::string> portraits();  // the leader's id, then the heroes' card ids

private:
    void initUI() override;
    void cbRequest(Request, const Json&) override { deleteMe(Changed::yes); }
    void touchedOutside() override { dismiss(); }
    void showPortrait(const Ui& cell, const std::string& avatar, int index);

    std::vector<std::string> portraits_;
};
