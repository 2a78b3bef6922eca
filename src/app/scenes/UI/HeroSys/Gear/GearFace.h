#pragma once

#include "app/Common/Toolkit.h"

class ComStuffHead;
struct ArmorModule;
struct EquipModule;
struct WeaponBabyModule;

// How a piece of gear shows at the head of its popups: icon, name, facts and wearer. No piece shows as "???".
void showFace(const Ui&, const EquipModule*);
void showFace(const Ui&, const WeaponBabyModule*);
void showFace(const Ui&, const ArmorModule&);

// The two first bonuses of armour: `showBonuses(ui, piece, "propLb", "propNum")`. Without labels, the values alone.
void showBonuses(const Ui&, const ArmorModule&, const std::string& labels, const std::string& values);

// A cell of the lists of armour. It answers the icon, which takes the taps.
inline constexpr GridShape armorCellShape{104, 150};
inline constexpr char armorCellLayout[] = "CSB/HeroSysNew/ArmorCell.csb";
ComStuffHead& showArmorCell(const Ui& cell, const ArmorModule&);

std::string levelText(int level);  // "Lv.3"

inline constexpr char unknownText[] = "???";
inline constexpr char maxText[] = "(max)";
