/*
 * Keeps the books of one character: what he holds, gains, spends and has done. Stuff ids lead to
 * one of two maps, `purse` or `stuff`, and amountOf() is the way by which payments and plain
 * awards change them. Features take part through allRoutes(): their givers handle awards of their
 * own kinds, and their clockworks run whenever catchUp() moves the account on in time.
 */
#include "server/Account.h"

#include <algorithm>

#include "rules/Calendar.h"
#include "rules/StuffId.h"
#include "server/Routes.h"

namespace {

constexpr std::string_view countedWords[] = {"item",     "box",  "ore",   "gem",        "fashion",      "ititle",
                                             "gitem",    "star", "soul",  "card_patch", "weapon_patch", "card_message",
                                             "delicacy", "wood", "stone", "iron",       "herb"};

constexpr size_t receiptsKept = 32;

// Awards name the two staminas otherwise than "property" does.
std::string_view purseKeyOf(std::string_view stuffId) {
    if (stuffId == "statima") return "stamina";
    return stuffId == "StarStamina" ? "s_stamina" : stuffId;
}

const Routes::Giver* giverOf(std::string_view stuffId) {
    // The whole id goes before its type word, so a giver for one single id wins over that of its
    // type.
    for (const std::string_view key : {stuffId, StuffId::typeWordOf(stuffId)})
        if (const auto giver = allRoutes().givers.find(key); giver != allRoutes().givers.end()) return &giver->second;
    return nullptr;
}

}  // namespace

// Looks without adding an entry, which amountOf() may do.
int64_t Account::countOf(std::string_view stuffId) const {
    return amountIn(purse, purseKeyOf(stuffId)) + amountIn(stuff, stuffId);
}

int64_t& Account::amountOf(std::string_view stuffId) {
    // Counted stuff starts at 0 when it is first asked for. Anything else must be in the purse
    // already, so a mistyped id throws instead of opening a new currency.
    if (std::ranges::count(countedWords, StuffId::typeWordOf(stuffId))) return stuff[std::string(stuffId)];
    const auto held = purse.find(purseKeyOf(stuffId));
    if (held == purse.end()) throw DataError("no inventory holds \"" + std::string(stuffId) + '"');
    return held->second;
}

Json Account::give(const Json& award, const Content& content) {
    Json given = Json::object();
    for (const auto& [stuffId, amount] : award.members()) {
        const int64_t count = amount.needInt();
        if (count < 0) amount.fail("is below 0");
        const std::string token = stuffId + "_message";
        const int64_t tokens = amountIn(stuff, token);
        if (const Routes::Giver* giver = giverOf(stuffId))
            (*giver)(*this, content, stuffId, count);
        else
            amountOf(stuffId) += count;
        // A giver may hand out tokens instead, and only the growth of their count shows it. If one
        // of 2 turns into one token, the answer names 1 of each.
        const int64_t turned = amountIn(stuff, token) - tokens;
        if (turned > 0) given = given.with(token, given[token].toInt() + turned);
        if (turned < count) given = given.with(stuffId, given[stuffId].toInt() + count - turned);
    }
    return given;
}

void Account::pay(std::string_view stuffId, int64_t count) {
    // Both checks come before the subtraction, so a refusal leaves the amount as it was. A
    // negative count would add to it.
    int64_t& held = amountOf(stuffId);
    require(count >= 0, "That amount is not allowed.");
    require(held >= count, stuffId == "coin" ? "You don't have enough diamonds." : "You can't afford that.");
    held -= count;
    if (stuffId == "coin" && count > 0) deed("coin_spent", count);
}

int64_t Account::expOfLevel(const Content& content) const {
    if (property.lv >= content.table("mainconfig")["max_leader_lv"].toInt(INT32_MAX)) return 0;
    const Json rules = content.own("player");
    const int64_t late = std::max<int64_t>(property.lv - rules["late_from"].toInt(), 0);
    return rules.need("exp_of_level_1").needInt() + (property.lv - 1) * rules.need("exp_step").needInt() +
           late * rules["late_exp_step"].toInt();
}

void Account::gainExp(int64_t amount, const Content& content) {
    exp += amount;
    // The span is asked for anew at each level. With 250 held and spans of 100 and 120, two levels
    // are gained and 30 stays. At the top the span is 0, and the rest is dropped.
    for (int64_t span; (span = expOfLevel(content)) > 0; ++property.lv) {
        if (exp < span) return;
        exp -= span;
        amountOf("stamina") += content.own("player")["stamina_of_a_level"].toInt();
    }
    exp = 0;
}

void Account::deed(std::string_view kind, int64_t times) {
    deeds.today[std::string(kind)] += times;
    deeds.total[std::string(kind)] += times;
}

void Account::addReceipt(const Receipt& receipt) {
    int64_t latest = 0;
    // Ends with the last number. The size won't do for numbering: once old receipts are dropped it
    // stays the same, and numbers would repeat.
    for (const auto& [number, older] : receipts) latest = Json(number).toInt();
    receipts[numberId(latest + 1)] = receipt;
    if (receipts.size() > receiptsKept) receipts.erase(receipts.begin()->first);
}

void Account::catchUp(int64_t moment, const Content& content) {
    const int64_t now = std::max(moment, caughtUpTo);  // nobody grows younger
    // Must be built before `day` and `caughtUpTo` change, as its start comes from their old
    // values. The clockworks run last and find the daily counts already cleared.
    const TimePassed passed{*this, content, std::max(caughtUpTo, Calendar::startOf(day)), now};
    caughtUpTo = std::max(passed.since, now);
    if (Calendar::dayOf(now) > day) {
        day = Calendar::dayOf(now);
        today.clear();
        deeds.today.clear();
    }
    for (const Routes::Clockwork& clockwork : allRoutes().clockworks) clockwork(passed);
}
