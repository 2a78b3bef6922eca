#pragma once

#include <optional>

#include "app/scenes/Fight/Buff/CfgBuff.h"
#include "app/scenes/Fight/FightCommon/FightData.h"

class BaseBuff;

// Answers the damage road's questions from the buffs that its unit carries. Of several buffs that have a say, only the
// first in a fixed order is asked, even when it has no answer.
class BuffCheck {
public:
    explicit BuffCheck(BaseSoldier& owner) : owner_(owner) {}

    // As the attacker.
    bool getIgnoreDefence() const;
    bool getIgnoreTwoDefence() const;
    std::optional<double> checkNorAtkHitHurt(double hurt, BaseSoldier& unAtker);  // an answer replaces the hurt

    // As the one who is hit. Every harm but an instant kill is shown here; an answer replaces it.
    std::optional<double> checkHarm(double harm, BaseSoldier* atker, HarmType);
    bool getImmuneBuff(BuffType) const;
    bool getImmuneDemension() const;

    void setMaxHarm(double harm) { maxHarm_ = harm; }  // what its pool shields can still absorb

private:
    std::optional<double> shareWithPartner(BaseBuff&, double harm, BaseSoldier* atker);
    std::optional<double> sendToPartner(BaseBuff&, double harm, BaseSoldier* atker);
    std::optional<double> drawFromPool(double harm);
    void passOn(BaseSoldier& partner, double harm, BaseSoldier* atker);
    void reflect(BaseSoldier& atker, double harm);

    BaseSoldier& owner_;
    double maxHarm_ = 0;
    bool takesSharedHarm_ = false, takesReflection_ = false;  // right now; neither is passed on again
};
