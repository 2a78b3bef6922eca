#pragma once

#include <map>

#include "app/scenes/UI/Leader/LeaderPage.h"

// The player's leader: picture, totals and fight power, beside the tabs that gear and dress him. The city opens it.
class MainHeroLayer final : public CLayerBase {
public:
    enum Tag { TagBtnDecoration = 1001, TagBtnEquip, TagBtnFashion, TagBtnShaper };
    enum class Fade { no, yes };

    explicit MainHeroLayer(Tag first = TagBtnEquip) : first_(first) {}

    void menuCallback(Tag);
    void updateUI() override;  // the numbers and the decorations' dots; a page calls it after a change
    void shaperUp(Fade);       // the picture of the form in use, with one of its voice lines

private:
    void initUI() override;
    void onEnter() override { updateUI(); }
    void cbRequest(Request, const Json&) override;
    void switchTo(Tag);
    void showNameLine(int64_t fightPower);

    Tag first_;
    Tag wanted_ = TagBtnEquip;  // the fashions wait for their reply
    std::map<Tag, QVButton*> tabs_;
    std::map<Tag, LeaderPage*> pages_;
};
