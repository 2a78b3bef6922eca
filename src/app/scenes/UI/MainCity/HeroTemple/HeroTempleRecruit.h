#pragma once

#include "app/Common/Screens/CLayerBase.h"

// Recruits a callable god for gold, and closes when that is done.
class HeroTempleRecruit final : public CLayerBase {
public:
    explicit HeroTempleRecruit(std::string godId) : CLayerBase{{.bDark = true}}, godId_(std::move(godId)) {}

private:
    void initUI() override;
    void recruit();
    void cbRequest(Request, const Json&) override;

    std::string godId_;
};

// What the skill of a god who is still locked does at its first level.
class HeroSkillInfoDlg final : public CLayerBase {
public:
    explicit HeroSkillInfoDlg(std::string godId) : CLayerBase{{.bDark = true}}, godId_(std::move(godId)) {}

private:
    void initUI() override;

    std::string godId_;
};
