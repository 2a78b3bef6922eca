/*
 * Checks a request's fields and lets its handlers change copies of accounts and areas. An unfit
 * field or a limit that is passed ends in a refusal, so handlers can use the answers as they are.
 * Other accounts and areas are copied from the saved ones when first asked for; they stay in
 * `others` and `areas`, where later calls find what earlier ones changed.
 */
#include "server/Call.h"

#include <algorithm>

#include "engine/base/Utf8.h"
#include "rules/protocol/TypedText.h"

namespace {

constexpr char unfitField[] = "That request is not allowed.";

}  // namespace

int64_t Call::count(std::string_view field, int64_t least, int64_t most) const {
    const Json value = fields[field];
    const int64_t whole = value.toInt();
    // No whole number equals the fallback 0.5, so a field that gives no number is refused instead
    // of passing for 0. 2.5 is refused too.
    const bool isWhole = !value.isBool() && value.toReal(0.5) == double(whole);
    require(isWhole && whole >= least && whole <= most, "That amount is not allowed.");
    return whole;
}

std::string Call::text(std::string_view field) const {
    const Json value = fields[field];
    require((value.isText() || value.isNumber()) && !value.toText().empty(), unfitField);
    return value.toText();
}

std::string Call::typed(std::string_view field, size_t most) const {
    std::string text = fields[field].toText();
    const std::u32string letters = Utf8::decode(text);
    // The length counts code points, not bytes. `Utf8::replacement` is U+FFFD: the comparison
    // refuses what couldn't be decoded and also whatever lies beyond, such as U+1F600.
    const auto isUnfit = [](char32_t letter) { return TypedText::isUnseen(letter) || letter >= Utf8::replacement; };
    require(letters.size() <= most, "That text has more than " + std::to_string(most) + " characters.");
    require(std::ranges::none_of(letters, isUnfit), "That text holds characters that can't be used.");
    return text;
}

std::string Call::name(std::string_view field, size_t most) const {
    const std::u32string name = Utf8::decode(fields[field].toText());
    require(!name.empty() && name.size() <= most, "A name has 1 to " + std::to_string(most) + " characters.");
    // An announcement would show a name only up to its first bar.
    require(std::ranges::none_of(name, [](char32_t letter) { return letter == '|' || TypedText::isBlank(letter); }),
            "A name has no spaces or bars.");
    return typed(field, most);
}

Json Call::rowNamedBy(std::string_view field, const Json& rows) const {
    const Json row = rows[text(field)];
    require(row.exists(), unfitField);
    return row;
}

int64_t Call::useDaily(std::string_view kind, int64_t limit, int64_t times) {
    const int64_t used = amountIn(account.today, kind);
    // Subtracting avoids the overflow that `used + times` could have. With a limit of 5 and 3
    // used, 2 more pass and 3 are refused.
    require(times > 0 && times <= limit - used, "You can't do that any more today.");
    account.today[std::string(kind)] += times;
    return used;
}

void Call::payAll(const Json& cost, int64_t times) {
    for (const auto& [stuffId, count] : cost.members()) {
        int64_t sum = 0;
        // A wrapped product could come out small or negative. What precedes the refused row is
        // already paid from `account`, so whoever catches the refusal must drop that copy.
        require(times >= 0 && !__builtin_mul_overflow(count.needInt(), times, &sum), "That amount is not allowed.");
        account.pay(stuffId, sum);
    }
}

void Call::award(const Json& stuff) {
    if (stuff.empty()) return;
    std::vector<Json> shown = data["award_show"].items();
    shown.push_back(account.give(stuff, world.content));
    reply("award_show", Json::array(shown));
}

Account& Call::player(std::string_view uid) {
    if (uid == account.uid) return account;
    if (const auto asked = others.find(uid); asked != others.end()) {
        // The area's clockwork hands `others` on from one work to the next with a later `now`, so
        // an account found here may lag behind.
        if (asked->second.caughtUpTo < now) asked->second.catchUp(now, world.content);
        return asked->second;
    }
    // `savedPlayer` refuses before anything is inserted. References into the map stay valid when
    // more players are added.
    Account& other = others.emplace(uid, savedPlayer(uid)).first->second;
    other.catchUp(now, world.content);
    return other;
}

const Account& Call::savedPlayer(std::string_view uid) const {
    const auto saved = world.accounts.byUid().find(uid);
    require(
        saved != world.accounts.byUid().end() && saved->second.areaId == account.areaId && saved->second.hasLeader(),
        "There is no such player.");
    return saved->second;
}

std::vector<const Account*> Call::playersOfArea() const {
    std::vector<const Account*> players;
    for (const auto& [uid, saved] : world.accounts.byUid()) {
        if (saved.areaId != account.areaId) continue;
        const auto changed = others.find(uid);
        // The changed copy decides about the leader, so a player who got one in this request
        // already counts.
        const Account& now = uid == account.uid ? account : changed == others.end() ? saved : changed->second;
        if (now.hasLeader()) players.push_back(&now);
    }
    return players;
}

Area& Call::area(std::string_view id) {
    if (const auto asked = areas.find(id); asked != areas.end()) return asked->second;
    return areas.emplace(id, world.accounts.area(id)).first->second;
}
