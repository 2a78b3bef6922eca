/*
 * Builds a player's look from one record: fashion and form choose the armature, and the weapon is
 * settled in stages, the later ones acting only while `lgwid` is still empty.
 */
#include "app/Data/Player/Walker.h"

#include "app/Data/Rules/HFunc.h"
#include "app/Data/Rules/LeaderLook.h"

// His form's god weapon comes first, then the one that belongs to his fashion, then his own.
Walker Walker::of(const Json& player) {
    constexpr char plainWeapon[] = "1_lgweapon";
    const std::string form = player["shaper"].toText(), fashion = player["leader_fashion"].toText("-1");
    const std::string weapon = player["lg_id"].toText();
    // Both an empty text and "-1" mean that no fashion is worn.
    const bool isDressed = !fashion.empty() && fashion != "-1";
    Walker walker{.armatureId = HFunc::getLeaderAnimIdByFashion(player["leader_id"].toText(), fashion, form),
                  .lgwid = ComFunc::getGodWeaponShowId(weapon, form, ComFunc::Strict::yes),
                  .name = player["name"].toText(),
                  .guild_name = player["guild_name"].toText(),
                  .useTitle = player["use_title"].toText(),
                  .pet = player["pet"].toText()};
    // The fashion's weapon needs an explicit false here; a record without the key passes on to the
    // player's own weapon.
    const Json ownLook = player["use_fashion_lgw"];
    if (walker.lgwid.empty() && isDressed && ownLook.exists() && !ownLook.toBool())
        walker.lgwid = walker.armatureId + "FB";
    if (walker.lgwid.empty()) walker.lgwid = weapon.empty() ? plainWeapon : weapon;
    return walker;
}
