#pragma once

#include "app/Common/Screens/BaseScene.h"
#include "app/Common/Screens/Ui.h"

class LoongArmature;

// The guild's dragon pulse: 27 places on which enemies stand, each of whom a member beats with a tap. While it shows,
// the background poll brings what the others do there.
class LoongScene final : public BaseScene {
public:
    explicit LoongScene(WeakCallback<> onBack) : onBack_(std::move(onBack)) { RedGiftFig = true; }

private:
    void init() override;
    void onEnter() override;
    void onExit() override;
    void fit(Size visibleSize) override;
    void cbRequest(Request, const Json&) override;

    void updateData();
    void monsterCb(int pos);
    void cleared();
    void openFoundBox();
    void cbBuyTimes();
    void seeThrough();

    WeakCallback<> onBack_;
    Ui ui_;
    std::vector<LoongArmature*> places_;
};
