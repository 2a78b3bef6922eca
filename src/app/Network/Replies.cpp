/*
 * Takes the data of a reply through a fixed sequence of places and calls, at each, the handlers
 * that stores have registered for it. `succeed` gives the city its block, lets the request's own
 * branches alter the data, runs the common merge, and then shows or holds back level and karma
 * changes. `setUserData` is that merge alone. Handlers are held weakly, so a store needs no call
 * to leave.
 */
#include "app/Network/Replies.h"

#include <algorithm>

#include "engine/scene/Guard.h"

namespace {

struct RedPoint {
    std::string_view key;
    bool lasts = false;  // stays as it is when "property" has no "red_point"; the others go off
};

// clang-format off
constexpr RedPoint redPointTable[] = {
    {"active"}, {"return"}, {"who"}, {"mails"}, {"gweps"}, {"friend"}, {"pvp"}, {"war"}, {"chaos"},
    {"weapon_gacha"}, {"limit_gacha"},
    {"guild", true}, {"kill_general", true}, {"red_envelope", true}, {"god_fight", true}, {"god_clear", true},
    {"beauty", true},
    {"lv_up_point"}, {"honor_point"}, {"continue_7_point"}, {"daily_task_point"}, {"month_award"},
    {"year_month_allowance"}, {"five_star_assess"}, {"full_sign_award"}, {"task_award"},
    {"joy_point", true}, {"jackpot", true}, {"night_strike_msg", true}, {"night_strike_cnt", true},
};
// clang-format on

// Requests whose own result arrives beside "api_return".
constexpr std::pair<Request, std::string_view> resultsElsewhere[] = {
    {Req::gachaPreview, "candidates"},
    {Req::ActiveSmashEggAwardPreview, "smash_egg_award_preview"},
    {Req::GiftOtherGiftInfo, "other_user"},
};

// What is renewed for each battle would pile up its dead handlers.
template <class Key, class Handler>
void enter(std::multimap<Key, Handler>& handlers, Key key, Handler handler) {
    // The sweep covers the whole map, not just this key, so a dead handler stays at most until the
    // next registration in the same map.
    std::erase_if(handlers, [](const auto& entry) { return !entry.second; });
    handlers.emplace(key, std::move(handler));
}

// Over a copy: a handler may add more.
template <class Key, class Handler, class Argument>
void callEach(const std::multimap<Key, Handler>& handlers, Key key, Argument& argument) {
    // Equal keys keep their order of insertion, so handlers of one place run as they were
    // registered. One added meanwhile waits for the next reply. Branches share `argument`, and
    // each sees what the earlier ones made of it.
    const auto [first, last] = handlers.equal_range(key);
    for (const auto& entry : std::vector<std::pair<Key, Handler>>(first, last))
        guarded([&] { entry.second(argument); });
}

bool hasAny(const Json& data, std::initializer_list<std::string_view> keys) {
    return std::ranges::any_of(keys, [&](std::string_view key) { return data[key].exists(); });
}

// A single award map becomes a list of one, {"a": 1} giving [{"a": 1}], and an empty map an empty
// list. A list, or no "award_show", passes unchanged.
Json withAwardList(const Json& data) {
    const Json award = data["award_show"];
    if (!award.isObject()) return data;
    return data.with("award_show", award.empty() ? Json::array() : Json::array({award}));
}

}  // namespace

// These are registered before any store's branch, so later branches for the same requests already
// find the result under "api_return".
Replies::Replies() {
    for (const auto& row : resultsElsewhere)
        on(*this, {row.first}, [key = row.second](Json& data) { data = data.with("api_return", data[key]); });
}

void Replies::take(const Mortal& owner, Merge place, Taker taker) {
    enter(takers_, place, {owner, std::move(taker)});
}

void Replies::on(const Mortal& owner, std::initializer_list<Request> requests, const Branch& branch) {
    for (const Request request : requests) enter(branches_, request, {owner, branch});
}

// The row's index is the key that `mergeProperty` turns back into name and `lasts`: "mails" is
// kept under 3. An unknown key fails here, at registration, instead of leaving a tip that never
// changes.
void Replies::onRedPoint(const Mortal& owner, std::string_view key, Taker taker) {
    const RedPoint* row = std::ranges::find(redPointTable, key, &RedPoint::key);
    if (row == std::end(redPointTable)) throw std::logic_error("there is no red point \"" + std::string(key) + '"');
    enter(redPoints_, size_t(row - redPointTable), {owner, std::move(taker)});
}

Json Replies::succeed(Request request, const Json& received, const Json& sent) {
    Json data = withAwardList(received);
    // Must precede the branches, which read it through `sent()`. It stays until the next success.
    sent_ = sent;
    giveIfThere(Merge::myCity, data["property"]);
    callEach(branches_, request, data);
    // An unmerged request also skips the release of the throttle at the end of the merge, but not
    // its branches or the changes below.
    if (!Requests::has(request, Requests::unmerged)) {
        // Set for the common merge only: in branches, in `showChanges` and after a refusal,
        // `succeeding` is false.
        succeeding_ = request;
        setUserData(data);
        succeeding_.reset();
    }
    showChanges(request, data);
    if (request == Req::NewDayInfo) outdated();
    // Read after the branches, so one that replaced "api_return" decides the result. Without any,
    // the caller gets an empty object.
    return data["api_return"].orElse(Json::object());
}

void Replies::setUserData(const Json& data) {
    mergeStores(data);
    // From here on takers find the stores of this reply filled. Those for the leader's and heroes'
    // power also come after "property".
    give(Merge::shardTips);
    if (hasAny(data, {"cards", "armor"})) give(Merge::armorTips);
    if (const Json property = data["property"]; property.exists()) mergeProperty(property);
    if (hasAny(data, {"casern", "god", "gitem", "leader", "star", "god_weapons"}) ||
        data["client_message"]["lv_up"].exists() || succeeding(Req::MainUseTitle) || succeeding(Req::LeaderShapeshift))
        give(Merge::leaderPower);
    if (hasAny(data, {"cards", "weapon", "treasure", "armor"})) give(Merge::heroPower);
    giveIfThere(Merge::nextRedGiftTime, data["next_red_gift_time"]);
    releaseThrottle();
}

// `block` hands over just the named block, `whole` the entire data when that block is there.
// "cards" is given even when missing, so its takers must bear nothing.
void Replies::mergeStores(const Json& data) const {
    const auto block = [&](Merge place, std::string_view key) { giveIfThere(place, data[key]); };
    const auto whole = [&](Merge place, std::string_view key) {
        if (data[key].exists()) give(place, data);
    };
    block(Merge::item, "item");
    block(Merge::weaponPatch, "weapon_patch");
    block(Merge::cardPatch, "card_patch");
    block(Merge::weapon, "weapon");
    block(Merge::armor, "armor");
    give(Merge::cards, data["cards"]);
    block(Merge::casern, "casern");
    give(Merge::user, data);
    block(Merge::god, "god");
    block(Merge::gitem, "gitem");
    block(Merge::treasure, "treasure");
    block(Merge::leader, "leader");
    whole(Merge::star, "star");
    block(Merge::godWeapons, "god_weapons");
    whole(Merge::active, "active");
    block(Merge::timeAward, "time_award");
    whole(Merge::returnInfo, "return_info");
    whole(Merge::usualAward, "usual_award");
    block(Merge::beautyInfo, "beauty_info");
}

void Replies::mergeProperty(const Json& property) const {
    give(Merge::userInfoEvent, property);
    give(Merge::counters, property);
    const Json points = property["red_point"];
    for (const auto& [place, taker] : std::multimap(redPoints_)) {
        const RedPoint& point = redPointTable[place];
        // Without "red_point", the taker of "mails" is called with nothing and goes off, while
        // that of "guild" isn't called. With "red_point" present, both are called, and a key
        // missing from it turns even a lasting tip off.
        if (points.exists() || !point.lasts) guarded([&, &taker = taker] { taker(points[point.key]); });
    }
    giveIfThere(Merge::worldMapTips, points);
    give(Merge::flowersAndEggs, property);
}

void Replies::showChanges(Request request, const Json& data) {
    // Holding back replaces what was held before; two held changes don't add up.
    const auto showOrHold = [&](const Json& change, Merge place, bool holds, Json& held) {
        if (!holds) return give(place, change);
        held = change;
    };
    if (Requests::has(request, Requests::recomputesHeroes)) give(Merge::heroAttributes);
    if (const Json lvUp = data["client_message"]["lv_up"]; lvUp.exists())
        showOrHold(lvUp, Merge::levelUp, Requests::has(request, Requests::holdsLevelUp), userLvUpInfo);
    if (const Json karma = data["karma_lv_change"]; !karma.empty())
        showOrHold(karma, Merge::karmaChange, Requests::has(request, Requests::holdsKarma), karmaChangeInfo);
}

void Replies::give(Merge place, const Json& what) const {
    callEach(takers_, place, what);
}

void Replies::giveIfThere(Merge place, const Json& block) const {
    if (block.exists()) give(place, block);
}
