#pragma once

#include "app/scenes/UI/Leader/LeaderPage.h"

struct DecorationModule;

std::string bigPictureOf(const DecorationModule&);  // the first of all when its own file is missing

// The leader's six decorations, and the next step of the selected one: a level for gold, or a break-through for
// materials.
class MainHeroDecorationNode final : public LeaderPage {
public:
    explicit MainHeroDecorationNode(MainHeroLayer& screen)
        : LeaderPage(screen, "CSB/MainCity/MainHero/MainHeroDecorationNode.csb") {}

private:
    enum class Steps { one, all };

    void initUI() override;
    void chosenAgain() override { updateUI(); }
    void cbRequest(Request, const Json&) override;

    void select(int position);
    void updateUI();
    void showSlot(int position, const DecorationModule&);
    void showBonus(const DecorationModule&);
    void showBreakThrough(const DecorationModule&);
    bool isBusy() const;
    void strengthen(Steps);
    void breakThrough();
    void sendUp(Steps, Shown = {});
    void openGems();

    int selected_ = 1;
    bool brokeThrough_ = false;  // is what the request under way asks for
};
