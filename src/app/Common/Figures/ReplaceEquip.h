#pragma once

#include <string_view>

class Figure;

// Puts a weapon into a figure's hand. The pictures lie in "Img/Fight/weaponChange/<weapon id>/", named after the bones.
namespace ReplaceEquip {

// Changes nothing for a weapon that has no pictures. `cid` is the figure's card id or armature id.
void changeWeapon(Figure&, std::string_view wid, std::string_view cid);
void changeOneWeapon(Figure&, std::string_view bone, std::string_view wid);

}  // namespace ReplaceEquip
