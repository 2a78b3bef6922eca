/*
 * Leads a new player through the first battles with hints that point at a control. init hangs
 * checkNewbie on the director, which reports moments of the fight, and the newbie step decides
 * which lesson answers. A hint pauses the scene and resumes it when its control is tapped, while
 * the blocker is raised and lowered around it. curStep counts the hints of this battle, so a
 * lesson isn't given twice.
 */
#include "app/scenes/Fight/FightCommon/FightNewbie.h"

#include "app/Common/Toolkit.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/FightOpeners.h"
#include "app/scenes/Fight/FightCommon/FightScene.h"
#include "app/scenes/Fight/FightUI/NorFightHead.h"
#include "app/scenes/Fight/FightUI/NorFightUIBoard.h"
#include "app/scenes/Fight/FightUI/NorSkBtn.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"

namespace {

constexpr int lastStepWithoutTemple = 11;
constexpr double lessonCooldown = 5;  // of the hero whose super skill is taught

// Null when there is no board or it is of another kind, so callers have to check.
NorFightUIBoard* board() {
    return dynamic_cast<NorFightUIBoard*>(the<FightDirector>().getFightUIBoard());
}

// Takes a pointer to member, so that the board is looked up anew and checked before one of its
// buttons is read.
NorSkBtn* skillButton(NorSkBtn* NorFightUIBoard::*which) {
    return board() ? board()->*which : nullptr;
}

}  // namespace

Owned<Node> makeFightNewbie() {
    return make<FightNewbie>();
}

void FightNewbie::init() {
    the<FightDirector>().fightNewbie =
        whileAlive([this](NewbieTPointType point, BaseSoldier* unit) { checkNewbie(point, unit); });
    the<FightDirector>().getFightNewbieStep();  // while the room is still the newest
    after(0.2, [this] { setSkBtn(); });
}

void FightNewbie::setSkBtn() {
    if (!board()) return;
    // Up to step 11 the button is locked; checkDefaultNewbie6 unlocks it when its own lesson
    // comes.
    if (board()->huSkBtn && NewbieDialog::getServerStep() <= lastStepWithoutTemple) board()->huSkBtn->setSkillLocked();
    for (Node* key : {board()->pauseBtn, board()->autoBtn})
        if (key) key->visible = false;
}

bool FightNewbie::touchBegan(const Touch&) {
    QuickAlert::showDlg(getLanText("FightNewbieTip6"), QuickAlert::Turn::oneAtATime);
    return true;
}

void FightNewbie::checkNewbie(NewbieTPointType point, BaseSoldier* unit) {
    using enum NewbieTPointType;
    // Steps without a case get no lesson, and a moment that a step doesn't name is ignored.
    switch (the<FightDirector>().getFightNewbieStep()) {
    case 0:
        if (point == Default) checkDefaultNewbie0();
        if (point == WinType) checkWin0();
        if (point == AttackOverType && unit) checkAttackOver0(*unit);
        break;
    case 1:
        if (point == FightStartType) checkStartFight1();
        break;
    case 2:
        if (point == FightStartType) setBlocker(false);
        if (point == CrystalType) checkGetCrystal2();
        if (point == WinType) checkWin2();
        break;
    case 3:
        if (point == FightStartType) setBlocker(true);
        if (point == Default) checkDefaultNewbie3();
        break;
    case 6:
        if (point == FightStartType) setBlocker(false);
        if (point == Default) checkDefaultNewbie6();
        break;
    }
}

void FightNewbie::doPause() {
    FightDirector::pauseNode(*the<FightDirector>().getFightScene(), this);
}

void FightNewbie::doContinue() {
    FightDirector::resumeNode(*the<FightDirector>().getFightScene());
}

// Only the tap on the control lets the battle go on, so without one it isn't stopped.
void FightNewbie::hint(Node* control, std::string_view textKey, GuideStepParams pointer) {
    if (!control) return setBlocker(false);
    doPause();
    pointer.touchNode = control;
    pointer.text = getLanText(textKey);
    // The scene has to run again before the blocker goes; this callback is the only way out of the
    // pause made above.
    pointer.callback = [this] {
        doContinue();
        setBlocker(false);
    };
    NewbieDialog::showTint(*this, std::move(pointer));
}

// A battle's one hint. When its wave is over before it is due, it waits for the next occasion.
void FightNewbie::hintSoon(double delay, Callback<> showHint) {
    // Default can be reported many times in a battle. A hint already given or already on its way
    // makes further calls do nothing.
    if (curStep > 1 || comingHint_.running()) return;
    comingHint_ = after(delay, [this, showHint] {
        if (!the<FightDirector>().getIsFightState()) return;
        // Counted only when the hint really shows. If the fight has stopped by then, curStep stays
        // as it was and the next call can try again.
        ++curStep;
        showHint();
    });
}

void FightNewbie::checkStartFight1() {
    setBlocker(true);
    // Compares the old value and then raises it, so only the first wave of the battle brings the
    // hint.
    if (curStep++ == 1) hint(skillButton(&NorFightUIBoard::shenSkBtn), "FightNewbieTip1");
}

void FightNewbie::checkGetCrystal2() {
    NorFightHead* head = board() ? board()->getCanReleaseHead() : nullptr;
    if (!head) return;
    setBlocker(true);
    // Two hints are given here: curStep 1 shows the second tip and 2 the third, and from 3 on the
    // method stops.
    if (curStep > 2) return;
    // Has to come before the hint, whose line raises curStep. Only the first lesson shortens the
    // hero's wait to 5.
    if (curStep == 1) head->setNewbieMaxCD(lessonCooldown);
    hint(head, curStep++ == 1 ? "FightNewbieTip2" : "FightNewbieTip3", {.bSwallow = false, .suitPos = {100, 123}});
}

void FightNewbie::checkWin2() {
    setBlocker(false);
    NewbieDialog::clearNode();
}

void FightNewbie::checkDefaultNewbie3() {
    hintSoon(0.6, [this] { hint(skillButton(&NorFightUIBoard::shenSkBtn), "FightNewbieTip4"); });
}

void FightNewbie::checkDefaultNewbie6() {
    hintSoon(0.8, [this] {
        NorSkBtn* temple = skillButton(&NorFightUIBoard::huSkBtn);
        // Unlocked before the hint points at it, or the player would be told to tap a locked
        // button while the battle stands still.
        if (temple) temple->unLockSkill();
        hint(temple, "FightNewbieTip5");
    });
}
