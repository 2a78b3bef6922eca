#pragma once

#include "app/Common/Screens/Ui.h"
#include "app/scenes/Fight/FightCommon/FightEnums.h"
#include "app/scenes/Fight/FightCommon/FightHud.h"

class BaseSoldier;
class CircleClip;
class CooldownDigits;
class ProgressRing;
class ReadyGlow;

// A hero's head on the HUD: its hit points, its crystal colour and its super skill's cooldown. It glows when the
// cooldown is full and a crystal is there to pay with; a tap then releases the skill. The cooldown itself is kept by
// the unit, and stands still until `resumeCD`.
class NorFightHead final : public HeroHead {
public:
    explicit NorFightHead(BaseSoldier& owner) : owner_(owner) {}

    BaseSoldier* owner() const { return owner_.get(); }
    enumCrystalType getSuperSkillType() const;

    void resumeCD();
    void pauseCD() { tick_.stop(); }
    void setNewbieMaxCD(double seconds) { maxCD = seconds; }
    void setBGotEnergy(bool got) { bGotEnergy = got; }  // it shows at the next tick

    bool getCanRelease() const;
    void releaseSkill() override { release(By::hand); }
    void releaseSkillByAuto() { release(By::autoFight); }  // only with a target in reach; it never ends a charge
    void setSkillReleased();                               // by somebody else

    void setHpRate(double share) override;
    void refreshBuffState() override;
    void setHeadRevive() override { resumeCD(); }

    bool hits(Point world) const override { return ui_.get("bg").hits(world); }

private:
    enum class By { hand, autoFight };

    void init() override;
    bool touchBegan(const Touch&) override;
    void touchMoved(const Touch&) override;
    void touchEnded(const Touch&) override;
    void touchCancelled(const Touch&) override { setScale(1); }

    void update();
    void setCanRelease(bool);
    void showAoYiTint();
    void refreshTint();
    bool checkRelease(By) const;
    void release(By);

    Weak<BaseSoldier> owner_;
    Ui ui_;
    CircleClip* portrait_ = nullptr;
    CooldownDigits* digits_ = nullptr;
    ReadyGlow* glow_ = nullptr;
    ProgressRing* hpArc_ = nullptr;
    Node* lowHp_ = nullptr;
    Handle tick_;

    double maxCD = 15;
    bool bGotEnergy = false, canRelease = false;
    bool moved_ = false;
};
