#pragma once

#include "app/scenes/Fight/FightCommon/Stats/FightFactorModule.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"

struct Summon {
    FightFactorModule cardInfo;  // the stats that it is made from
    BaseSoldier& caller;         // who may be dead
    std::string cid;             // empty: a copy of the caller
    std::optional<double> atkF;  // when given, it also walks a little slower
    double defF = 1, hpF = 1;
    std::optional<double> delayTime;  // seconds until it dies by itself
    std::string wid;                  // another weapon
    bool bColor = false;              // tinted from the start
};

// A soldier that a skill or talent has called to its caller's side. It dies with its caller, doesn't follow the army
// into the next wave, and what it deals counts for nobody.
class CallSoldier : public BaseSoldier {
public:
    // Puts it on the cell before the caller, where it starts to fight at once.
    static CallSoldier& showSoldier(const Summon&);

    explicit CallSoldier(const Summon&);

protected:
    void enterField(const Summon&, Callback<> onExpiry = {});

private:
    void checkCallCombo();
    void deadEv() override;
    void deadAnimEnd() override;
};

// A summon that never walks. Its blows are those of its caller's `Sha` skill.
class Totem final : public CallSoldier {
public:
    // `skIdx` is that of the skill that calls it. The callback hears true when it stands, and false when its time is
    // up.
    static Totem& showSoldier(const Summon&, int skIdx, Callback<bool> skillCallback = {});

    Totem(const Summon& summon, int skIdx) : CallSoldier(summon), skIdx_(skIdx) {}

    void searchTarget() override {}
    void onFrameEvent(std::string_view text) override;

private:
    int skIdx_;
};
