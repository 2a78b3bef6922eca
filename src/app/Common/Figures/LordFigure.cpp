/*
 * Builds a leader's figure from a player's JSON record. lordArmatureId() works out the armature id
 * from leader, fashion and shaper; addLord() makes a ComHeroArmature of it and hands over weapon,
 * pet and title without waiting for the figure to load.
 */
#include "app/Common/Figures/LordFigure.h"

#include "app/Data/Dict/DICT.h"
#include "app/Data/Rules/LeaderLook.h"
#include "engine/base/Services.h"

std::string lordArmatureId(const Json& player) {
    const Json fashion = the<DICT>().getBaseItemByItemId(player["leader_fashion"].toText());
    return ComFunc::getLeaderArmId(player["leader_id"].toText(), fashion["type"].toText(), player["shaper"].toText());
}

ComHeroArmature& addLord(Node& parent, const Json& player, Point titleAt, ComHeroArmature::Options options) {
    const std::string id = lordArmatureId(player);
    auto& lord = parent.add<ComHeroArmature>(id, std::move(options));
    const bool showsGodWeapon = player["use_fashion_lgw"].toBool();
    // Without the god weapon, the weapon's id is the armature id with "FB" added, such as "a01FB"
    // for "a01".
    lord.changeWeapon(showsGodWeapon ? ComFunc::getGodWeaponShowId(player["lg_id"].toText(), player["shaper"].toText())
                                     : id + "FB");
    lord.setPet(player["pet"].toText());
    // Both texts are passed even when empty, since leaving them out would show the title and guild
    // of the player at this device.
    lord.showTitleGuild(titleAt, player["use_title"].toText(), player["guild_name"].toText());
    return lord;
}
