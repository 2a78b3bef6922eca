// Friends, blocked players, and duels among friends.

#include "server/families/social/Friends.h"

#include <algorithm>

#include "engine/base/Utf8.h"
#include "rules/protocol/TypedText.h"
#include "server/Routes.h"
#include "server/families/battles/ArenaTeams.h"
#include "server/families/battles/Campaign.h"
#include "server/families/social/Gifts.h"
#include "server/people/People.h"

namespace {

// `offeredAtOnce` limits both what is recommended and what a search finds; `ofLikeLevel` is the
// size of the pool from which strangers are drawn by chance.
constexpr size_t offeredAtOnce = 8, ofLikeLevel = 30;

Friends& mine(Call& call) {
    return call.account.state<Friends>();
}

// Keeps the order of `uids` and leaves out whoever isn't found, so there may be fewer rows than
// uids. Popularity is brought up to date first, because the rows show the number of gifts
// received.
Json rowsOf(Call& call, const std::vector<std::string>& uids) {
    if (!uids.empty()) updatePopularity(call);
    const Friends& friends = std::as_const(call.account).state<Friends>();
    const GiftRecords& gifts = std::as_const(call.account).state<GiftRecords>();
    std::vector<Json> rows;
    for (const std::string& uid : uids)
        if (const Account* player = People::find(call, uid))
            rows.push_back(People::headOf(call, *player)
                               .with({{"received_cnt", amountIn(popularityIn(call).received, uid)},
                                      {"has_fight", friends.fought.contains(uid)},
                                      {"has_send", gifts.turns.contains(uid)}}));
    return Json::array(rows);
}

// Those who play come first, then who was there last.
void tell(Call& call) {
    // Works on a copy: the stored list keeps its order, the latest last, and keeps friends who
    // can't be found at the moment.
    std::vector<std::string> uids = mine(call).uids;
    std::erase_if(uids, [&](const std::string& uid) { return !People::find(call, uid); });
    std::ranges::stable_sort(uids, std::greater{}, [&](const std::string& uid) { return People::lastSeen(call, uid); });
    call.reply("friends", rowsOf(call, uids));
    call.reply("black_uid", toJson(mine(call).blocked));
}

// Sends the friends as well, since adding one changes both lists.
void tellOffered(Call& call) {
    call.reply("recommend_friends", rowsOf(call, mine(call).offered));
    tell(call);
}

bool isStranger(Call& call, const std::string& uid) {
    const Friends& friends = mine(call);
    return uid != call.account.uid && !friends.has(uid) && !friends.blocked.contains(uid);
}

// Strangers of about the player's level, by chance: real players first, who are few, then those who play now.
std::vector<std::string> strangers(Call& call, size_t count, const std::vector<std::string>& except) {
    std::vector<Resident> all = People::ofArea(call);
    std::erase_if(all, [&](const Resident& one) {
        return !isStranger(call, one.uid) || std::ranges::count(except, one.uid) > 0;
    });
    // Pairs compare the first part first, and false comes before true. For a player of level 20, a
    // real one of level 45 (false, 25) stands before a made-up one of level 21 (true, 1).
    std::ranges::stable_sort(all, {}, [&](const Resident& one) {
        return std::pair(People::isMadeUp(one.uid), std::abs(one.lv - call.account.property.lv));
    });
    // Cut before the shuffle, so that chance chooses only among the nearest in level.
    all.resize(std::min(all.size(), ofLikeLevel));
    call.world.random.shuffle(all);
    // The later partition weighs more, and each keeps the order within its halves. The result is
    // real players online, real ones offline, made-up ones online, made-up ones offline, each
    // group in shuffled order.
    std::ranges::stable_partition(all, [&](const Resident& one) { return People::isOnline(call, one.uid); });
    std::ranges::stable_partition(all, [](const Resident& one) { return !People::isMadeUp(one.uid); });
    std::vector<std::string> uids;
    for (const Resident& one : all)
        if (uids.size() < count) uids.push_back(one.uid);
    return uids;
}

// By the uid or the name, small letters or capitals. Of a longer name the search field holds only the start.
void search(Call& call, const std::string& wanted) {
    const std::string start = Utf8::lowerCase(wanted);
    // Only a text of exactly the longest length can be the start of a longer name; anything
    // shorter must match in full.
    const bool mayBeCut = Utf8::length(wanted) == TypedText::longestSearch;
    std::vector<std::string>& offered = mine(call).offered;
    offered.clear();
    // Nobody is left out here, not even blocked players, whom `strangers` never offers. So a
    // search can bring up one whom the player wants to befriend again.
    for (const Resident& one : People::ofArea(call)) {
        const std::string name = Utf8::lowerCase(one.name);
        if (one.uid == wanted || name == start)
            offered.insert(offered.begin(), one.uid);
        else if (mayBeCut && name.starts_with(start))
            offered.push_back(one.uid);
    }
    // Cut only after the whole round, since an exact match found late still goes to the front and
    // must push out a partial one.
    offered.resize(std::min(offered.size(), offeredAtOnce));
}

// Without a search text, those now on offer are passed as exceptions, so asking again shows other
// faces. When no other strangers are left, the list becomes empty.
void recommend(Call& call) {
    if (const Json wanted = call.fields["search_uid"]; wanted.exists())
        search(call, wanted.toText());
    else
        mine(call).offered = strangers(call, offeredAtOnce, mine(call).offered);
    tellOffered(call);
}

// Somebody else takes his place among those who are offered.
void addFriend(Call& call) {
    requireFeature(call.account, Friends::guideNumber, call.content());
    const std::string uid = People::namedBy(call, "fid").uid;
    // Refuses by `require`, so the offers below change only once the friendship stands.
    befriend(call, uid);
    call.deed("friend");
    std::vector<std::string>& offered = mine(call).offered;
    if (const auto place = std::ranges::find(offered, uid); place != offered.end()) {
        // All who are on offer are excepted, so the newcomer can't appear twice. He takes the same
        // place, and the others keep theirs.
        const std::vector<std::string> next = strangers(call, 1, offered);
        if (next.empty())
            offered.erase(place);
        else
            *place = next.front();
    }
    tellOffered(call);
}

void removeFriend(Call& call) {
    unfriend(call, call.text("fid"));
    tell(call);
}

void block(Call& call) {
    const std::string uid = People::namedBy(call, "black_uid").uid;
    require(uid != call.account.uid, "You can't block yourself.");
    // Ends the friendship on both sides first; otherwise the blocked one would stay a friend.
    unfriend(call, uid);
    mine(call).blocked.insert(uid);
    std::erase(mine(call).offered, uid);
    tell(call);
}

// Each login asks for the list too, when nobody looks at it.
void list(Call& call) {
    Friends& friends = mine(call);
    // The first request after a login only notes that login, and the second clears the news. With
    // `readAtLogin` at 900 and a login at 1000, the first call stores 1000 and keeps the red
    // point; the next finds 1000 and removes it.
    if (std::exchange(friends.readAtLogin, call.account.lastLogin) == call.account.lastLogin) friends.hasNews = false;
    tell(call);
}

// Against the other's defence of the single arena. Nothing is paid or won.
void startDuel(Call& call) {
    const Account& other = People::namedBy(call, "other_uid");
    require(mine(call).has(other.uid), "You duel with friends only.");
    takeSharedDeck(call);
    // The insertion both tests and uses up the turn: `second` is false when the uid was there
    // already. The set is emptied at midnight.
    require(mine(call).fought.insert(other.uid).second, "You have fought this friend today.");
    Defence theirs(other, call.content(), Arena::single);
    call.deed("friend_fight");
    call.result(
        People::lookOf(other, call.content()).with("pvp_fight_info", theirs.withCompanions(theirs.battleRecords())));
}

}  // namespace

bool Friends::has(std::string_view uid) const {
    return std::ranges::count(uids, uid) > 0;
}

// The caller has to make sure that they aren't friends yet and that the list is open: `uids` is a
// plain list and would take the same uid twice.
void Friends::welcome(const std::string& uid) {
    uids.push_back(uid);
    unasked.insert(uid);
    hasNews = true;
}

bool Friends::remove(const std::string& uid) {
    // `unasked` must remain a part of `uids`, since `befriend` subtracts their sizes, and unsigned
    // numbers would wrap round if it were larger.
    unasked.erase(uid);
    return std::erase(uids, uid) > 0;
}

void befriend(Call& call, const std::string& uid) {
    Friends& friends = mine(call);
    require(uid != call.account.uid, "You can't befriend yourself.");
    if (friends.has(uid)) return;
    // Only friends of his own choice count. With 50 friends, 12 of them unasked, he has chosen 38
    // and may add more, though `isOpenTo` already turns others away.
    require(friends.uids.size() - friends.unasked.size() < Friends::most, "Your friend list is full.");
    if (!People::isMadeUp(uid)) {
        Friends& theirs = call.player(uid).state<Friends>();
        // `isOpenTo` would refuse a blocked player too, but with the message about a full list, so
        // this test comes first.
        require(!theirs.blocked.contains(call.account.uid), "That player doesn't wish to be your friend.");
        require(theirs.isOpenTo(call.account.uid), "That player's friend list is full.");
        // Comes after every refusal, so neither side is changed unless both are. It needs no test
        // for a double entry, because friendship is kept on both sides.
        theirs.welcome(call.account.uid);
    }
    friends.blocked.erase(uid);  // nothing else lifts it
    friends.uids.push_back(uid);
}

void unfriend(Call& call, const std::string& uid) {
    // The player's own side goes first and in any case; the other's is touched only if they were
    // friends and he is real and still found.
    if (mine(call).remove(uid) && !People::isMadeUp(uid) && People::find(call, uid))
        call.player(uid).state<Friends>().remove(call.account.uid);
}

void addFriends(Routes& routes) {
    routes.on(Req::FriendGetFriendList, list);
    routes.on(Req::FriendGetRecommendFriends, recommend);
    routes.on(Req::FriendAddFriend, addFriend);
    routes.on(Req::FriendDelFriend, removeFriend);
    routes.on(Req::doBlackUid, block);
    routes.on(Req::FriendFightStart, startDuel);
    // The turn was used up at the start, so the result is read and not kept.
    routes.on(Req::FriendFightEnd, [](Call& call) { call.count("result", 0, 1); });
    routes.redPoints["friend"] = [](const Account& account, const Content&) -> Json {
        return account.state<Friends>().hasNews;
    };
    routes.atMidnight([](const TimePassed& passed) {
        if (!std::as_const(passed.account).state<Friends>().fought.empty())
            passed.account.state<Friends>().fought.clear();
    });
}
