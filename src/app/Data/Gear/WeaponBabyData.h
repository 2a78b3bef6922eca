#pragma once

#include <set>

#include "app/Data/Gear/GearSet.h"
#include "app/Data/Gear/WeaponBabyModule.h"
#include "engine/base/Weak.h"

// The treasures that the player owns, and which heroes could wear a better one or refine theirs. The session owns it.
// What it hands out lasts until the next reply.
class WeaponBabyData : public virtual Mortal {
public:
    WeaponBabyData();

    void addWeaponBabyWithTab(const Json& block);  // the whole set; nothing changes nothing

    const auto& getAllUserWeaponBaby() const { return treasures_.all(); }
    const WeaponBabyModule* getAllUserWeaponBabyByUcid(std::string_view ucid) const { return treasures_.wornBy(ucid); }
    const WeaponBabyModule* getAllUserWeaponBabyByUWid(std::string_view utid) const { return treasures_.find(utid); }
    int64_t getNumByWid(std::string_view tid) const { return std::ssize(treasures_.ofKind(tid)); }
    // As the tables describe it; throws a DataError for an unknown id.
    const WeaponBabyModule& getBaseWeaponBabyByTid(std::string_view tid) const;

    // The spare treasures that refining `utid` may use up.
    int64_t getRefineNumById(std::string_view tid, std::string_view utid) const {
        return treasures_.countSpares(tid, utid);
    }
    auto getRefineUtidById(std::string_view tid, std::string_view utid, size_t count) const {
        return treasures_.spareIds(tid, utid, count);
    }

    // Marks the free treasures that would be better than this worn one (null: than none); true when there is one.
    bool recordRedTip(const WeaponBabyModule* worn);
    bool checkRedTipRefineById(std::string_view ucid) const;
    bool getRedTip(std::string_view ucid, int heroStage) const;

private:
    void setRedTip();

    GearSet<WeaponBabyModule, &WeaponBabyModule::utid_, &WeaponBabyModule::tid_> treasures_;
    std::set<std::string, std::less<>> redTips_;
    mutable Catalogue<WeaponBabyModule> base_;  // each is built when it is first asked for
};
