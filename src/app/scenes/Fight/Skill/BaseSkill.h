#pragma once

#include <functional>
#include <memory>

#include "app/scenes/Fight/Skill/SkillRangeFunc.h"
#include "app/scenes/Fight/Skill/SkillRecord.h"
#include "engine/base/Weak.h"

class Cast;
class KongSkillCheck;
class Node;
struct SkillMemory;

enum class FromEffect { no, yes };

// A hero has no `Sha` below the first of these stages, and no `Kong` below the second.
inline constexpr int OpenLv1 = 2, OpenLv2 = 4;

// The skills of one unit: what its slots hold, which of them runs, and the road from an animation's frame event to the
// skill's row in the catalogue. The unit makes it once its kind, side and stat sheet are set, and keeps it for life.
// Frame events come as their text: "ATTACK~BUFF".
class BaseSkill {
public:
    explicit BaseSkill(BaseSoldier& owner);
    ~BaseSkill();

    // Null for a slot that the unit lacks. A leader's `Shen` is its god weapon's, its `Hu` the god released last.
    const SkillRecord* getSkill(SkillSlot) const;
    const SkillRecord* getShaSkill() const { return getSkill(SkillSlot::Sha); }
    const SkillRecord* getMieSkill() const { return getSkill(SkillSlot::Mie); }
    const SkillRecord* getShenSkill() const { return getSkill(SkillSlot::Shen); }
    const SkillRecord* getRealeaseTempleSkill() const { return getSkill(SkillSlot::Hu); }
    const SkillRecord* getCurTempleSkill() const;  // the next god's
    bool getBTempleSkillRest() const { return getCurTempleSkill(); }
    SkillRangeFunc& getSkRangeFunc() { return skillRangeFunc_; }

    // Whether to release one. The parameter is the count of attack turns, the share of hit points or a buff's number.
    bool checkKongSkRelease(KongSkillType, double param = 0);
    bool checkMieAoRelease();  // whether the super skill would reach anybody
    double getRealShaSkOdds() const;
    bool getCanRevive();  // by its `Kong`
    void doRevive();

    // What the unit tells it.
    void start(SkillSlot);
    void endCommonSkill();
    void endMieSkill();
    void resetSkillRunning();  // also undoes what a cast that is cut short has hidden or locked
    void resetMieSkillRunning();
    void ownerDied();
    void callSoldierDeadCallback() { setShaSkOddsLock(false); }
    bool getSkillBRunning() const { return bRunning_; }
    bool getMieSkillBRunning() const { return bMieRunning_; }

    void doKongSkill(std::string_view events) { doSkill(SkillSlot::Kong, events); }
    void doShaSkill(std::string_view events) { doSkill(SkillSlot::Sha, events); }
    void doMieSkill(std::string_view events, BaseSoldier* target = nullptr) { doSkill(SkillSlot::Mie, events, target); }
    void doAoSkill(std::string_view events, BaseSoldier* target = nullptr) { doSkill(SkillSlot::Ao, events, target); }
    void doShenSkill(std::string_view events) { doSkill(SkillSlot::Shen, events); }
    void doTempleSkill(std::string_view events, const Soldiers& units = {});
    // For bullets, effects and pets.
    void triggerSkill(const SkillRecord&, std::string_view events, BaseSoldier* target = nullptr,
                      FromEffect = FromEffect::no);
    void triggerAttackSkill(const SkillRecord&, BaseSoldier* given);

    // Of a leader (Leader/BaseSkillLeader.cpp).
    void doSprintSkill();  // if his god weapon dashes: at the first opponent in his way
    void doShapeBuff();    // his form's, for his whole side

    // What triggers, summons and animations leave for the skill. Each is kept until it is replaced.
    void setCurChosenUnAtker(BaseSoldier*);
    void setCurSkillTotem(BaseSoldier*);
    SkillMemory& memory() { return *memory_; }

    void setShaSkOddsLock(bool locked) { shaLock_ = locked; }
    void addShaSkOdds(double add) { fShaOddsAdd_ += add; }
    void addRealBuffRate(double add) { fBuffRateAdd_ += add; }
    void addMieAoBuffRateAdd(double add) { fMieAoBuffRateAdd_ += add; }
    void addBuffRateBySkType(SkillSlot, double add);
    double getRealBuffRate(const SkillRecord&) const;

    // Runs when the running cast ends, however it ends.
    void atCastEnd(std::function<void()>);
    // The timer of a lock. Unlike the unit's own it outlasts the walk into the next wave; a death drops it.
    void unlockAfter(double seconds, std::function<void()>);

private:
    void reorgAllSkillData();
    void reorgHeroSkill();
    void reorgLeaderSkill();
    void doSkill(SkillSlot, std::string_view events, BaseSoldier* target = nullptr);
    void dispatch(Cast&, std::string_view events);
    void endCast();
    KongSkillCheck& kongSkillCheck();

    BaseSoldier& owner_;
    SkillRangeFunc skillRangeFunc_;
    std::array<std::optional<SkillRecord>, 5> cfgSkill_;  // by slot
    std::vector<SkillRecord> templeSkArr_;
    size_t templeIndex_ = 0;  // how many of them it has released
    std::unique_ptr<KongSkillCheck> kongSkillCheck_;
    std::unique_ptr<SkillMemory> memory_;
    std::vector<std::function<void()>> atCastEnd_;
    Weak<Node> lockClock_;
    double fBuffRateAdd_ = 0, fMieAoBuffRateAdd_ = 0, fShaOddsAdd_ = 0;
    bool bRunning_ = false, bMieRunning_ = false, bAoRunning_ = false, shaLock_ = false;
};
