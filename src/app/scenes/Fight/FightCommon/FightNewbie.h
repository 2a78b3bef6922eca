#pragma once

#include <map>

#include "app/scenes/Fight/FightCommon/FightEnums.h"
#include "app/scenes/Newbie/NewbieDialog.h"

class BaseSoldier;

// Directs the battles of the tutorial. It hears the moments that a battle reports, stops the battle at some of them
// for a talk or a hand on one of the HUD's controls, and keeps stray touches away. It lies on the battle's scene, and
// its own timers go on while it has paused the rest.
class FightNewbie final : public Layer {
public:
    bool hits(Point) const override { return true; }

private:
    // FightNewbie.cpp: the lessons of the first rooms.
    void init() override;
    bool touchBegan(const Touch&) override;
    void setSkBtn();
    void checkNewbie(NewbieTPointType, BaseSoldier* unit);
    void setBlocker(bool on) { touch = on ? TouchMode::swallows : TouchMode::off; }
    void doPause();
    void doContinue();
    void hint(Node* control, std::string_view textKey, GuideStepParams = {});
    void hintSoon(double delay, Callback<> showHint);

    void checkStartFight1();
    void checkGetCrystal2();
    void checkWin2();
    void checkDefaultNewbie3();
    void checkDefaultNewbie6();

    // FightNewbieScript.cpp: the story of the first battle.
    void checkDefaultNewbie0();
    void checkWin0();
    void checkAttackOver0(BaseSoldier&);
    void talk(int number, Callback<> then, NewbieDialog::StoryCover = NewbieDialog::StoryCover::dark);
    void addSkipButton();
    void leadersAttack();
    void showWhite();
    void cbJump();

    int curStep = 1;
    Handle comingHint_;
    std::map<std::string, int> attackCnt;  // by unit id
};
