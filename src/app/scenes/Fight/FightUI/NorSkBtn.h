#pragma once

#include "app/Common/Screens/Ui.h"

class BaseSoldier;
class CircleClip;
class CooldownDigits;
class NorAngerProgress;
class ReadyGlow;
struct SkillRecord;

enum class enSkBtnType { Default = 1, Temple, Anger, Shen };

// One of the leader's three skills on the HUD: the temple god's and the god weapon's, which cool down, and the one
// that anger fills. It clicks on the press, while its skill can be released.
class NorSkBtn final : public Control {
public:
    NorSkBtn(enSkBtnType type, BaseSoldier& leader) : btnType(type), leader_(leader) {}

    const enSkBtnType btnType;

    void setCanTouch(bool can) { canTouch_ = can; }
    void pauseCD() { tick_.stop(); }
    void resumeCD();
    void setAngerProgress(double share);
    void setLeaderBDead(bool dead);

    bool getCanRelease() const;
    bool getCanAutoRelease() const;  // and opponents are near enough for it
    void dealReleaseSk();            // its skill has begun
    void triggerTouch() override;

    enum class LockLook { padlock, grey };
    void setSkillLocked(LockLook = LockLook::padlock);
    void unLockSkill();

    bool hits(Point world) const override;

private:
    void init() override;
    bool touchBegan(const Touch&) override;
    void touchMoved(const Touch&) override { setScale(1); }
    void touchEnded(const Touch&) override { setScale(1); }
    void touchCancelled(const Touch&) override { setScale(1); }

    const SkillRecord* skill() const;
    void refreshSkIcon();
    void updateCD();
    void setCanRelease(bool);
    void refresh();

    Weak<BaseSoldier> leader_;
    Ui ui_;
    CircleClip* circle_ = nullptr;  // while it has a skill that cools down
    NorAngerProgress* angerBar_ = nullptr;
    CooldownDigits* digits_ = nullptr;
    ReadyGlow* glow_ = nullptr;
    Handle tick_;

    double curTime = 0;
    std::optional<LockLook> lock_;
    bool canTouch_ = true, leaderBDead_ = false, canRelease_ = false;
};
