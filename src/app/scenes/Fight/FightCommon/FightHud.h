#pragma once

#include <string_view>

#include "engine/widgets/Control.h"

// What a battle tells its head-up display. Each mode brings its own kinds of these; a battle also runs without any.

// Buttons, clock and crystals. It lies on the scene, so it doesn't zoom with the field.
class FightBoard : public Layer {
public:
    virtual void setTickBPause(bool paused) = 0;
    virtual void setBtnCanTouch(bool) = 0;
    virtual void setLeaderBDead(bool) = 0;
    virtual void setAngerProgress(double share) = 0;
    virtual void refreshNormalMode(std::string_view waves) = 0;
    virtual void refreshDefendMode(std::string_view groups) = 0;
    virtual double getCountTime() const = 0;
    virtual void resetCountTime() = 0;
    virtual Node* kongSkBtn() const { return nullptr; }  // of the leader's anger skill, for a guide to point at
    virtual bool shenSkReady() const { return false; }   // a tap on its key would let the god weapon fly now
    virtual void setTwoSideCystalData() {}               // in the arenas: makes both sides' crystal stores
};

// The strip with the leader's and the boss's hit points.
class FightInfoBar : public Node {
public:
    virtual void showHeroHeads() {}
    virtual void setLeaderHp(double share) = 0;
    virtual void initBossUI(std::string_view bossId, int hpLine, std::string_view bossName) = 0;
    virtual void setBossHp(double share) = 0;
};

// A portrait that shows one unit's hit points.
class HpHead : public virtual Mortal {
public:
    static constexpr double lowHpShare = 0.3;  // below it, it warns

    virtual void setHpRate(double share) = 0;
};

// The portrait from which a hero's super skill is released.
class HeroHead : public Control, public HpHead {
public:
    virtual void refreshBuffState() = 0;
    virtual void setHeadRevive() = 0;
    virtual void releaseSkill() = 0;
};
