#pragma once

#include "server/Call.h"

// Everyone in the sender's area, real or made up, to look at. All of them are accounts, so whatever shows one player
// shows them all. To change a real one, ask `Call::player`; a made-up one never changes, and what a feature must keep
// about it (a rank, a friendship, a guild) belongs in the area's state or the sender's, by uid.
namespace People {

// The made-up ones from the highest level down, then the real ones. It makes nobody's account, and so is cheap.
std::vector<Resident> ofArea(const Call&);
const Account& named(const Call&, std::string_view uid);  // refuses anyone else
bool isMadeUp(std::string_view uid);
// Up to `count` others of at least that level, by chance.
std::vector<const Account*> someOthers(const Call&, size_t count, int lowestLv = 1);

// What lists show of a player: "uid", "name", "lv", "vip_lv", "guild_name", "use_title", "avatar_info", and the
// leader's look in "leader_id", "shaper", "leader_fashion", "use_fashion_lgw" and "wid", its god weapon.
Json headOf(const Account&);

}  // namespace People
