/*
 * Decides which portrait, battle figure and god weapon stand for a leader. A shapeshift form is
 * asked first in each case, then a worn fashion where one matters, then the leader id. God weapon
 * texts come from the dictionary table of the form, and getGodWeaponShowId reduces that lookup to
 * an id.
 */
#include "app/Data/Rules/LeaderLook.h"

#include "app/Data/Dict/DICT.h"
#include "app/Data/Module/Fields.h"
#include "engine/base/Services.h"
#include "engine/draw/Sprite.h"

namespace {

// The forms and their tables are numbered crosswise.
Json godWeaponsOf(std::string_view form) {
    if (form == "3_leader") return the<DICT>().shaper2;
    if (form == "4_leader") return the<DICT>().shaper1;
    return {};
}

}  // namespace

std::string ComFunc::getShowLeader(std::string_view leaderId, std::string_view form) {
    return std::string(getIsShaper(form) ? form : leaderId);
}

std::string ComFunc::getLeaderBodyShowPic(std::string_view leaderId, std::string_view form) {
    if (form == "3_leader") return "IMGUI/LogonRes/cPlayer3.png";
    if (form == "4_leader") return "IMGUI/LogonRes/cPlayer4.png";
    // Any leader id other than "2_leader", even an empty one, gets the first picture.
    return leaderId == "2_leader" ? "IMGUI/LogonRes/cPlayer2.png" : "IMGUI/LogonRes/cPlayer1.png";
}

void ComFunc::updatePlayerBody(Sprite* sprite, std::string_view leaderId, std::string_view form) {
    if (sprite && !leaderId.empty()) sprite->setPicture(getLeaderBodyShowPic(leaderId, form));
}

std::string ComFunc::getLeaderArmId(std::string_view leaderId, std::string_view animId, std::string_view form) {
    if (form == "3_leader") return "a05";
    if (form == "4_leader") return "a04";
    // A form without a figure of its own above is used as the figure's id, and still beats the
    // fashion.
    if (getIsShaper(form)) return std::string(form);
    if (!animId.empty()) return std::string(animId);
    return leaderId == "2_leader" ? "a02" : "a01";
}

std::optional<GodWeaponShowInfo> ComFunc::getGodWeaponShowInfo(std::string_view weaponId, int level,
                                                               std::string_view form) {
    // Without a known form the table is empty, so no row exists and the caller gets nothing.
    const Json row = godWeaponsOf(form)[weaponId];
    if (!row.exists()) return {};
    // A row that names no id of its own keeps the given weapon id.
    return GodWeaponShowInfo{.lg_id_ = row["lg_id_shaper"].toText(weaponId),
                             .lg_skill_ = row["lg_skill"].toText(),
                             .name_ = withPlus(row["name"].toText(), level),
                             .desc_ = row["desc"].toText()};
}

std::string ComFunc::getGodWeaponShowId(std::string_view weaponId, std::string_view form, Strict strict) {
    // The level only affects the shown name, so 0 will do when just the id is wanted.
    if (const auto shown = getGodWeaponShowInfo(weaponId, 0, form)) return shown->lg_id_;
    return strict == Strict::yes ? "" : std::string(weaponId);
}
