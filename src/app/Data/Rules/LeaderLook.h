#pragma once

#include <optional>
#include <string>
#include <string_view>

class Sprite;

// A god weapon as a shapeshift form shows it.
struct GodWeaponShowInfo {
    std::string lg_id_, lg_skill_, name_, desc_;
};

// How a leader looks, the player's or anyone's. A shapeshift form ("3_leader", "4_leader"; empty for none) replaces the
// leader's own look and that of its god weapon.
namespace ComFunc {

inline bool getIsShaper(std::string_view form) {
    return !form.empty();
}
// The id of the portrait, and of the row in the leader table.
std::string getShowLeader(std::string_view leaderId, std::string_view form);
std::string getLeaderBodyShowPic(std::string_view leaderId, std::string_view form);
// Does nothing without a sprite or a leader id.
void updatePlayerBody(Sprite*, std::string_view leaderId, std::string_view form);
// The figure in battle. `animId` is that of a worn fashion, or empty.
std::string getLeaderArmId(std::string_view leaderId, std::string_view animId, std::string_view form);

// None without a form, and when the form has no version of that weapon.
std::optional<GodWeaponShowInfo> getGodWeaponShowInfo(std::string_view weaponId, int level, std::string_view form);
// The id of the form's version; else the given id or, when strict, an empty one.
enum class Strict { no, yes };
std::string getGodWeaponShowId(std::string_view weaponId, std::string_view form, Strict = Strict::no);

}  // namespace ComFunc
