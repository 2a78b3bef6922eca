#pragma once

#include "app/scenes/Fight/Buff/BuffRow.h"
#include "engine/scene/Node.h"

// One buff on one unit, whose `BuffList` owns it. It ticks once a second on the unit's own time, and records what it
// adds to the stat sheet, so that its end takes back exactly that.
class BaseBuff : public std::enable_shared_from_this<BaseBuff> {
public:
    BaseBuff(BaseSoldier& holder, const BuffRow&, const BuffParams&);

    BaseSoldier& owner;
    const BuffRow& cfg;

    BuffType getBuffId() const { return cfg.id; }
    bool getBDebuff() const { return CfgBuff::isBad(cfg.id); }
    double getRealValue() const { return realValue_; }
    double getRestTime() const { return restTime_; }
    BaseSoldier* getAtker() const { return atker_.get(); }
    int ticks() const { return ticks_; }  // so far

    // For its list. Each does its work once.
    void showFeedback();
    void doAlliesBuffCombo();
    void active();
    void stopActive();

    // For the rows and the checks.
    void lend(void (FightFactor::*factor)(double), double amount);
    void lastFor(double seconds) { delayTime_ = seconds; }  // whatever time it was laid with
    void reduceRestTime();                                  // uses up a charge
    void checkComboKong();
    void remove();

    Weak<BaseSoldier> buffPartner;
    std::optional<double> maxHp9_b;                            // what its shield can still absorb
    Callback<bool> mabiCallback;                               // paralysis calls it at its start and end
    std::vector<std::pair<Weak<BaseSoldier>, double>> hurtBy;  // whom it will pay back, and for how much

private:
    enum class Phase { offered, active, over };

    void showBuffAnim();
    Point anchor() const;
    void runBuffTimeAction();
    void tick();
    std::function<void()> whileActive(void (BaseBuff::*)());
    void expire();

    Weak<BaseSoldier> atker_;
    double baseValue_, realValue_, delayTime_, restTime_;
    int ticks_ = 0;
    Phase phase_ = Phase::offered;
    bool bRelease_ = false;  // it has set off a combo, and sets off no other
    std::vector<std::pair<void (FightFactor::*)(double), double>> lent_;
    Handle curAction_;
    Weak<Node> animNode_;
};
