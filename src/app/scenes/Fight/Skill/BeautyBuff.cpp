/*
 * Compares the crystal colour of the sheet's super skill with three fixed pairs of companion and
 * colour, and adds the matching companion's damage and counter bonuses to the sheet.
 */
#include "app/scenes/Fight/Skill/BeautyBuff.h"

#include "app/scenes/Fight/FightCommon/Stats/FightFactor.h"

void BeautyBuff::apply(FightFactor& sheet) {
    using enum enumCrystalType;
    constexpr std::pair<std::string_view, enumCrystalType> favours[] = {
        {"1_beauty", yellow}, {"2_beauty", blue}, {"3_beauty", red}};
    for (const auto& [companion, colour] : favours) {
        const auto bonus = sheet.beautyBuffData().find(companion);
        // A companion without an entry in the data adds nothing.
        if (colour != sheet.getSuperSkillType() || bonus == sheet.beautyBuffData().end()) continue;
        sheet.addIPetHurtAdd(bonus->second.damage);
        sheet.addFPetKezhiAdd(colour, bonus->second.counter);
    }
}
