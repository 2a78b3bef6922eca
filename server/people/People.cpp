/*
 * Answers who is in the sender's area and what others see of them, with made-up and real players
 * behind the same calls. A lookup tries the sender, then the accounts this call has opened, then
 * either the area's Inhabitants or the saved accounts, as the uid decides. The accounts it hands
 * out are pointers and references into those stores, so callers own none of them. Presence comes
 * from DailyLife for made-up players and from the time of the last call for real ones, and
 * lastSeen brings both to one number.
 */
#include "server/people/People.h"

#include <algorithm>

#include "rules/Calendar.h"
#include "server/Routes.h"
#include "server/families/awards/Rewards.h"
#include "server/families/guild/Guilds.h"
#include "server/families/leader/Leader.h"
#include "server/families/social/Popularity.h"

namespace {

constexpr int64_t longestSilence = 30;  // seconds without a call of a real player who is there: clients poll

// The largest time there is, so that in any comparison with a real moment it comes last.
constexpr int64_t never = INT64_MAX;

// Gives the resident without making an account, which is why names and presence go through here
// and not through `find`.
const Resident* madeUp(const Call& call, std::string_view uid) {
    return call.world.inhabitants.resident(call.account.areaId, uid, call.content());
}

// For uids taken from a Resident or a Doing, which must have an account. A miss is therefore an
// error of the program, not a refusal of the request as in `namedBy`.
const Account& inhabitant(const Call& call, const std::string& uid) {
    const Account* account = People::find(call, uid);
    if (!account) throw std::logic_error("nobody has the uid " + uid);
    return *account;
}

const DailyLife& lifeOf(const Call& call) {
    return call.world.inhabitants.lifeIn(call.account.areaId, call.content());
}

}  // namespace

// The kept list of residents is copied, since real players are appended to it here and
// `someOthers` erases and shuffles in the result.
std::vector<Resident> People::ofArea(const Call& call) {
    std::vector<Resident> all = call.world.inhabitants.of(call.account.areaId, call.content());
    for (const Account* player : call.playersOfArea())
        all.push_back({player->uid, player->property.username, player->property.leader, player->property.lv});
    return all;
}

// The order matters: the sender and the accounts in `call.others` come before the saved ones, so
// that a caller sees what this call has changed so far and not the state before it. A saved
// account counts only if it is of the sender's area and has a leader; otherwise the answer is
// null.
const Account* People::find(const Call& call, std::string_view uid) {
    if (uid.empty()) return nullptr;  // nor the sender, on the area's clock
    if (uid == call.account.uid) return &call.account;
    if (const auto changed = call.others.find(uid); changed != call.others.end()) return &changed->second;
    if (isMadeUp(uid)) return call.world.inhabitants.find(call.account.areaId, uid, call.content());
    const auto saved = call.world.accounts.byUid().find(uid);
    const bool isHere = saved != call.world.accounts.byUid().end() && saved->second.areaId == call.account.areaId;
    return isHere && saved->second.hasLeader() ? &saved->second : nullptr;
}

// The cheap test goes first, so that asking about a made-up uid doesn't make his account.
bool People::isReal(const Call& call, std::string_view uid) {
    return !isMadeUp(uid) && find(call, uid);
}

// An empty text is refused as well, because `find` gives null for it.
const Account& People::namedBy(const Call& call, std::string_view field) {
    const Account* account = find(call, call.text(field));
    require(account, "There is no such player.");
    return *account;
}

const Account& People::of(const Call& call, const Resident& resident) {
    return inhabitant(call, resident.uid);
}

const Account& People::of(const Call& call, const Doing& doing) {
    return inhabitant(call, doing.uid);
}

bool People::isMadeUp(std::string_view uid) {
    return Inhabitants::isTheirs(uid);
}

std::string People::nameOf(const Call& call, std::string_view uid) {
    if (isMadeUp(uid)) {
        const Resident* resident = madeUp(call, uid);
        return resident ? resident->name : "";
    }
    const Account* player = find(call, uid);
    return player ? player->property.username : "";
}

// Filters before it shuffles, so that low levels and the sender take up none of the places, and
// makes accounts only for those chosen. With 3 left and a `count` of 5, it returns those 3.
std::vector<const Account*> People::someOthers(const Call& call, size_t count, int lowestLv) {
    std::vector<Resident> all = ofArea(call);
    std::erase_if(all, [&](const Resident& one) { return one.lv < lowestLv || one.uid == call.account.uid; });
    call.world.random.shuffle(all);
    std::vector<const Account*> others;
    for (size_t i = 0; i < std::min(count, all.size()); ++i) others.push_back(&of(call, all[i]));
    return others;
}

Json People::lookOf(const Account& account, const Content& content) {
    const Property& property = account.property;
    const Leader& leader = account.state<Leader>();
    // `lgw_deck` may name a weapon that the leader doesn't have. Then "wid" is an empty Json and
    // "lg_id" its text.
    const auto found = leader.godWeapons.find(leader.lgw_deck);
    const Json weapon = found == leader.godWeapons.end() ? Json() : Json(found->second.lgw_id);
    // The look has room for one pet: if several companions are unlocked with a status above 0, the
    // last one visited wins, and with none the text stays empty.
    std::string pet;
    for (const auto& [id, companion] : leader.companions)
        if (companion.unlocked && companion.status > 0) pet = content.table("beautyconfig")[id]["pet"].toText();
    return {{"uid", account.uid},
            {"name", property.username},
            {"lv", property.lv},
            {"vip_lv", account.vipLv},
            {"guild_name", property.guild_name},
            {"use_title", property.use_title},
            {"avatar_info", toJson(property.avatar_info)},
            {"leader_id", property.leader},
            {"shaper", property.shaper},
            {"leader_fashion", property.leader_fashion},
            {"use_fashion_lgw", property.use_fashion_lgw},
            {"wid", weapon},
            {"lg_id", weapon.toText()},
            {"pet", pet}};
}

// The guild name given here takes the place of the one that `lookOf` read from the property. One
// call of `lastSeen` serves both "online" and "login_time", since it gives exactly `call.now` for
// whoever is there.
Json People::headOf(Call& call, const Account& account) {
    const int64_t seen = lastSeen(call, account.uid);
    return lookOf(account, call.content())
        .with({{"guild_name", guildNameOf(call, account.uid)},
               {"total_strength", strengthOf(call, account).ofBestTeam()},
               {"popular", amountIn(popularityIn(call).of, account.uid)},
               {"online", seen == call.now},
               {"login_time", seen}});
}

Strength People::strengthOf(const Call& call, const Account& account) {
    const Strength* madeUps = call.world.inhabitants.strengthOf(account.areaId, account.uid, call.content());
    if (madeUps) return *madeUps;
    const auto saved = call.world.accounts.byUid().find(account.uid);
    // Compared by address, not by uid: an account opened for a change has the same uid but lies
    // elsewhere, and the strength kept for the saved one may no longer fit it. Such an account is
    // worked out afresh.
    const bool isSaved = saved != call.world.accounts.byUid().end() && &saved->second == &account;
    return isSaved ? call.world.accounts.strengthOf(account, call.content()) : Strength::of(account, call.content());
}

Json People::cardsOf(const Call& call, const Account& account, size_t most) {
    const Json all = allRoutes().blocks.at("cards")(account, call.content());
    std::vector<Json> pairs;
    // The heroes stand strongest first, so the first `most` are the ones wanted: of powers 900,
    // 700 and 400, a `most` of 2 keeps 900 and 700.
    for (const Strength::Hero& hero : strengthOf(call, account).heroes)
        if (pairs.size() < most) pairs.push_back(Json::array({hero.cid, all[hero.cid]}));
    return Json::array(pairs);
}

bool People::isOnline(const Call& call, std::string_view uid) {
    return lastSeen(call, uid) == call.now;
}

int64_t People::lastSeen(const Call& call, std::string_view uid) {
    if (isMadeUp(uid)) {
        const Resident* resident = madeUp(call, uid);
        // A stay that is still going on ends after now, and the smaller of the two makes it
        // exactly now, which means online. At clock 1200, a stay until 1500 gives 1200 and one
        // until 900 gives 900.
        return resident ? std::min(lifeOf(call).lastStay(*resident, call.now).to, call.now) : 0;
    }
    const auto seen = call.world.lastCalls.find(uid);
    if (seen == call.world.lastCalls.end()) {
        const Account* player = find(call, uid);
        if (!player) return 0;
        // A game that stays open logs in but once. Each new day it asks anew.
        const int64_t lastDay = Calendar::startOf(player->state<Rewards>().lastDay);
        // Kept at least one second before now, so that somebody without a noted call doesn't count
        // as online, even if his last login is this very second.
        return std::min(std::max(player->lastLogin, lastDay), call.now - 1);
    }
    // With the clock at 1000, a call at 971 gives 1000, so he is online; one at 970 is 30 seconds
    // old and gives 970.
    return seen->second > call.now - longestSilence ? call.now : seen->second;
}

std::string People::pastimeOf(const Call& call, std::string_view uid) {
    const Resident* resident = madeUp(call, uid);
    return resident ? lifeOf(call).pastimeOf(*resident, call.now) : "";
}

int64_t People::nextOnline(const Call& call, std::string_view uid, int64_t from) {
    const Resident* resident = madeUp(call, uid);
    return resident ? lifeOf(call).nextOnline(*resident, from) : never;
}

std::vector<Doing> People::doings(const Call& call, const Habit& habit, int64_t since) {
    return doings(call, habit, since, call.now);
}

// Goes through the residents that `of` lists, so the lords who only live on the map have no doings
// here.
std::vector<Doing> People::doings(const Call& call, const Habit& habit, int64_t since, int64_t until) {
    const std::vector<Resident>& residents = call.world.inhabitants.of(call.account.areaId, call.content());
    return lifeOf(call).doings(residents, habit, since, until);
}
