#pragma once

#include <set>

#include "app/Data/Gear/EquipModule.h"
#include "app/Data/Gear/GearSet.h"
#include "engine/base/Weak.h"

// The hero weapons that the player owns, and which heroes could wear a better one or strengthen theirs. The session
// owns it. What it hands out lasts until the next reply.
class EquipData : public virtual Mortal {
public:
    using Weapons = std::vector<const EquipModule*>;

    EquipData();

    // The whole set; nothing changes nothing. Tips and order go by the level and gold from before the same reply.
    void addEquipWithTab(const Json& block);

    const auto& getAllUserEquips() const { return weapons_.all(); }
    Weapons getAllUserEquipsOder() const { return order_; }  // as the smithy lists them
    const EquipModule* getAllUserEquipsByUcid(std::string_view ucid) const { return weapons_.wornBy(ucid); }
    const EquipModule* getAllUserEquipsByUWid(std::string_view uwid) const { return weapons_.find(uwid); }
    int64_t getNumByWid(std::string_view wid) const { return std::ssize(weapons_.ofKind(wid)); }
    // As the tables describe it; throws a DataError for an unknown id.
    const EquipModule& getBaseEquipByWid(std::string_view wid) const;

    // Refining. The other unworn weapons of its id that came with no hero, raised or not:
    Weapons getEquipRefineData(const EquipModule&) const;
    // and the spare ones that refining `uwid` may use up.
    int64_t getRefineNumById(std::string_view wid, std::string_view uwid) const {
        return weapons_.countSpares(wid, uwid);
    }
    auto getRefineUwidById(std::string_view wid, std::string_view uwid, size_t count) const {
        return weapons_.spareIds(wid, uwid, count);
    }

    // Marks the weapons that would be better than this worn one, before a screen lists them.
    void recordRedTip(const EquipModule& worn) { recordRedTips({&worn}); }
    bool getRedTip(std::string_view ucid) const { return allRedTip_.contains(ucid); }
    bool getRedStrenTip(std::string_view ucid, int heroLevel) const;

private:
    void setRedTip();
    void recordRedTips(const Weapons& worn);
    void setAllUserEquipsOder();

    GearSet<EquipModule, &EquipModule::uwid_, &EquipModule::wid_> weapons_;
    Weapons order_;
    std::set<std::string, std::less<>> allRedTip_, allRedStrenTip_;
    mutable Catalogue<EquipModule> base_;  // each is built when it is first asked for
};
