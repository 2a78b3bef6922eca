#pragma once

#include "app/Common/Screens/CLayerBase.h"

// The three places of the god deck, each with its god's skill. A choice that was not saved goes with it.
class HeroTempleCfg final : public CLayerBase {
public:
    HeroTempleCfg() : CLayerBase{{.bDark = true, .animType = LBAnimType::SCALEOUT}} {}

private:
    void initUI() override;
    void updateUI() override;
    void choose(int place);
    void tellOpener() override;
};

// The owned gods, which a tap puts into the deck or takes out. Its cross drops the choice; a touch outside leaves it.
class HeroTempleCfgSelect final : public CLayerBase {
public:
    HeroTempleCfgSelect() : CLayerBase{{.bDark = true}} {}

private:
    void initUI() override;
    void fill(const Ui& cell, const std::string& godId);
    void save();
    void cbRequest(Request, const Json&) override { deleteMe(Changed::yes); }

    std::vector<std::string> gods_;
    GridView* grid_ = nullptr;
};
