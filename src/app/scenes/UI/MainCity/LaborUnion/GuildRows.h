#pragma once

struct GuildMember;
class Json;
class Ui;

// What the lists of a guild's people have in common.
namespace GuildRows {

// A player on a row with "ground", "head", "name", "lv" and "power".
void showPerson(const Ui& row, const Json& player, int index);
// The same in the colour of a member's post, which "post" names.
void showMember(const Ui& row, const GuildMember&, int index);

}  // namespace GuildRows
