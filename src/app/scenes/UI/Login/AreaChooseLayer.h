#pragma once

#include "app/Common/Screens/CLayerBase.h"

// The server chooser: groups of ten at the left, the server of last time on top, and below it the player's characters
// or a group's servers. Calls back once as it closes: with an area id, or with none.
class AreaChooseLayer final : public CLayerBase {
public:
    using OnChoice = Callback<const std::optional<std::string>&>;

    explicit AreaChooseLayer(OnChoice onChoice) : onChoice_(std::move(onChoice)) {}

private:
    void initUI() override;
    void initRecentRow();
    void initTabs();
    void selectTab(int group);
    void choose(std::optional<std::string> areaId);
    void tellOpener() override;
    bool touchBegan(const Touch&) override;

    OnChoice onChoice_;
    std::optional<std::string> choice_;
    std::vector<int> groups_;
    GridView* tabs_ = nullptr;
    int group_ = 0;  // none: the characters are shown
};
