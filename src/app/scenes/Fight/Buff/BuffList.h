#pragma once

#include <memory>
#include <vector>

#include "app/scenes/Fight/Buff/CfgBuff.h"
#include "engine/base/Callback.h"

class BaseBuff;

// The buffs that one unit carries, in order of arrival and at most one of an id. The unit owns it.
class BuffList {
public:
    explicit BuffList(BaseSoldier& owner) : owner_(owner) {}
    BuffList(const BuffList&) = delete;

    // The allies' combos answer it first. Then the dead, the immune and, if it is bad, the invincible refuse it; and it
    // takes the place of one of its id only when it lasts longer.
    void addBuff(const BuffParams&);
    void removeBuff(BaseBuff&);
    void removeBuffById(BuffType);
    void removeBadBuff();
    void removeAllBuff();

    BaseBuff* getBuffById(BuffType) const;
    bool getBInBuff(BuffType id) const { return !buffArr_.empty() && getBuffById(id); }
    std::vector<BuffType> getAllBuff() const;
    bool getBInPlusBuff() const;
    bool getBInDeBuff() const;
    bool getBInDOT() const;
    bool getBInvincible() const { return getBInBuff(BuffType::Invincible); }
    bool getBSilence() const { return getBInBuff(BuffType::Silence); }
    static bool holds(BuffType);  // dizzy, tossed, frozen or petrified: it neither attacks nor moves
    bool isHeld() const;

    Callback<> onChange;  // a buff has come or gone

private:
    void removeWhere(bool (*picked)(BuffType));

    BaseSoldier& owner_;
    std::vector<std::shared_ptr<BaseBuff>> buffArr_;
};
