#pragma once

#include "app/Data/Gear/ArmorModule.h"
#include "app/Data/Gear/GearSet.h"
#include "engine/base/Weak.h"

// The armour that the player owns. The session owns it. What it hands out lasts until the next reply.
class ArmorData : public virtual Mortal {
public:
    static constexpr int maxStage = 5;

    ArmorData();

    void addArmorWithTab(const Json& block);  // the whole set; nothing changes nothing

    const auto& getAllUserArmors() const { return armor_.all(); }
    // Worn pieces first, then by stage, position and level.
    std::vector<const ArmorModule*> getAllUserArmorsOder() const { return order_; }
    const ArmorModule* getAllUserArmorsByUaid(std::string_view uaid) const { return armor_.find(uaid); }
    const ArmorModule* getAllUserArmorsByUcid(std::string_view ucid) const { return armor_.wornBy(ucid); }  // any one
    static std::string getNameByOfficeLv(int officeLevel);

private:
    GearSet<ArmorModule, &ArmorModule::uaid_, &ArmorModule::armor_id_> armor_;
    std::vector<const ArmorModule*> order_;
};
