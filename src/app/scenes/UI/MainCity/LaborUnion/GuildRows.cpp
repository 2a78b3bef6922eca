/*
 * Fills the rows in which a guild's people are listed: showPerson() works from a player's Json,
 * and showMember() builds on it with what the member's position decides.
 */
#include "app/scenes/UI/MainCity/LaborUnion/GuildRows.h"

#include "app/Common/Icons/ComLeaderHead.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Guild/LaborUnionData.h"

void GuildRows::showPerson(const Ui& row, const Json& player, int index) {
    row.root().name = formatText("row%s", player["uid"]);
    row.picture("ground", formatText("IMGUI/MainCityRes/LaborUnionRes/unMCellBg%s.png", index % 2 + 1));
    row.keep<ComLeaderHead>("head").updateUI(PlayerHead::of(player));
    row.text("name", player["name"]);
    row.text("lv", player["lv"]);
    row.text("power", player["total_strength"]);
}

void GuildRows::showMember(const Ui& row, const GuildMember& member, int index) {
    showPerson(row, member.player, index);
    row.text("post", LaborUnionData::getPerPos(member.position));
    // Colours the texts after showPerson() has filled them; the background and the head stay as
    // they are.
    for (const char* column : {"name", "lv", "post", "power"})
        row.get<Label>(column).setColor(LaborUnionData::getPerColorPos(member.position));
}
