#pragma once

#include "app/scenes/UI/HeroSys/HeroLayerNew.h"

// The skills tab: four skills, of which gold and skill points raise three, and four talents. A held button counts
// levels, which are only shown until the finger lifts and they are sent together.
class HeroSkNode final : public HeroTab {
public:
    explicit HeroSkNode(HeroLayerNew& screen) : HeroTab("CSB/HeroSysNew/HeroSkNode.csb", screen) {}

    void showHero(const std::string&) override { redraw(); }
    void storesChanged() override { redraw(); }

private:
    // From the start of a held press until its reply.
    struct Batch {
        std::string ucid;
        int slot = 0, limit = 0;
        std::string limitToast;
        int steps = 0;
    };

    void initUI() override;
    void cbRequest(Request, const Json&) override;
    void cbRefused(Request) override;

    void redraw();
    void updateSkill(int slot);
    void updateTalent(int number);
    void update();
    void sparkle(int slot);

    void menuCallback(int slot);
    void longPressCallback(int slot);
    void longPress();
    void longEndCallBack();
    void showTipNode();

    std::optional<Batch> batch_;
    Handle ticks_;
};
