#pragma once

#include "server/Call.h"

// Everyone in the sender's area, real or made up, to look at. All of them are accounts, so whatever shows one player
// shows them all. To change a real one, ask `Call::player`; a made-up one never changes, and what a feature must keep
// about it (a rank, a friendship, a guild) belongs in the area's state or the sender's, by uid.
namespace People {

// The made-up ones from the highest level down, then the real ones. It makes nobody's account, and so is cheap.
std::vector<Resident> ofArea(const Call&);
const Account& namedBy(const Call&, std::string_view field);  // whom a request names there; refuses anyone else
const Account& of(const Call&, const Resident&);              // who lives there
const Account& of(const Call&, const Doing&);                 // or acts now
// Whom a save names. None when he is gone, for a save may be older than the content: lists pass him over.
const Account* find(const Call&, std::string_view uid);
bool isMadeUp(std::string_view uid);
// Somebody real whose account is still there: one that can't be read is left out, and may be named in its area's
// records.
bool isReal(const Call&, std::string_view uid);
std::string nameOf(const Call&, std::string_view uid);  // makes no account; empty for no one
// Up to `count` others of at least that level, by chance.
std::vector<const Account*> someOthers(const Call&, size_t count, int lowestLv = 1);

// ---- What others see of a player ----

// "uid", "name", "lv", "vip_lv", "guild_name", "use_title", "avatar_info", and the leader's look in "leader_id",
// "shaper", "leader_fashion", "use_fashion_lgw", "wid" and "lg_id", both its god weapon, and "pet".
Json lookOf(const Account&, const Content&);
// The one record of a player for all lists and cards: his look with his guild, made-up players' too, "total_strength",
// "popular", "online" and "login_time", when he was last there. A list adds what only it knows.
Json headOf(Call&, const Account&);
// Worked out once for a made-up player, and for a real one whom the request isn't changing.
Strength strengthOf(const Call&, const Account&);
// "cards": the strongest heroes as pairs of id and the very record that their owner's client has of them.
Json cardsOf(const Call&, const Account&, size_t most);

// ---- Who plays when ----

bool isOnline(const Call&, std::string_view uid);
int64_t lastSeen(const Call&, std::string_view uid);  // now, for one who plays; 0 for one who is gone

// Of made-up players only, and only by the area's seed and the clock: DailyLife.h has the terms. The same span has the
// same doings, however often and in whatever pieces it is asked for, and one that lies ahead is known already.
std::string pastimeOf(const Call&, std::string_view uid);             // empty for one who isn't there
int64_t nextOnline(const Call&, std::string_view uid, int64_t from);  // `from` itself when he plays then; or never
std::vector<Doing> doings(const Call&, const Habit&, int64_t since);  // after `since` and up to now
std::vector<Doing> doings(const Call&, const Habit&, int64_t since, int64_t until);

}  // namespace People
