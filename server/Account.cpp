#include "server/Account.h"

#include <algorithm>

#include "server/Content.h"
#include "server/Refusal.h"

namespace {

constexpr int64_t maxSkillPoints = 20;

constexpr std::string_view countedWords[] = {"item",         "box",          "ore",     "gem",  "fashion",
                                             "ititle",       "gitem",        "star",    "soul", "card_patch",
                                             "weapon_patch", "card_message", "delicacy"};

// Awards name the two staminas otherwise than "property" does.
std::string_view purseKeyOf(std::string_view stuffId) {
    if (stuffId == "statima") return "stamina";
    return stuffId == "StarStamina" ? "s_stamina" : stuffId;
}

// Days begin at midnight in UTC+8.
int64_t gameDayOf(int64_t time) {
    return (time + 8 * 3600) / (24 * 3600);
}

// At the cap no time is saved up: the next unit comes a whole period after one is spent.
void growBack(int64_t& count, int64_t& lastStep, int64_t now, int64_t period, int64_t cap) {
    if (period > 0 && count < cap && now > lastStep) {
        const int64_t steps = std::min((now - lastStep) / period, cap - count);
        count += steps;
        lastStep += steps * period;
    }
    if (count >= cap) lastStep = now;
}

}  // namespace

int64_t amountIn(const Amounts& amounts, std::string_view key) {
    const auto found = amounts.find(key);
    return found == amounts.end() ? 0 : found->second;
}

std::string_view typeWordOf(std::string_view stuffId) {
    const size_t underscore = stuffId.find('_');
    return underscore == stuffId.npos ? stuffId : stuffId.substr(underscore + 1);
}

int64_t Account::countOf(std::string_view stuffId) const {
    return amountIn(purse, purseKeyOf(stuffId)) + amountIn(stuff, stuffId);
}

int64_t& Account::amountOf(std::string_view stuffId) {
    if (std::ranges::count(countedWords, typeWordOf(stuffId))) return stuff[std::string(stuffId)];
    const auto held = purse.find(purseKeyOf(stuffId));
    if (held == purse.end()) throw DataError("no inventory holds \"" + std::string(stuffId) + '"');
    return held->second;
}

void Account::give(const Json& award, const Content& content) {
    for (const auto& [stuffId, amount] : award.members()) {
        const int64_t count = amount.needInt();
        if (Army::isGear(stuffId)) {
            for (int64_t i = 0; i < count; ++i) army.addGear({stuffId}, content);
        } else if (typeWordOf(stuffId) == "equipment") {
            for (int64_t i = 0; i < count; ++i) leader.addPiece(stuffId, content);
        } else if (typeWordOf(stuffId) == "lgweapon") {
            for (int64_t i = 0; i < count; ++i) leader.addGodWeapon(stuffId, content);
        } else if (typeWordOf(stuffId) == "card") {
            // A hero that is owned already comes as a token.
            if (count > 0) amountOf(stuffId + "_message") += count - army.recruit(stuffId, content);
        } else {
            amountOf(stuffId) += count;
        }
    }
}

void Account::pay(std::string_view stuffId, int64_t count) {
    int64_t& held = amountOf(stuffId);
    require(count >= 0, "That amount is not allowed.");
    require(held >= count, stuffId == "coin" ? "You don't have enough diamonds." : "You can't afford that.");
    held -= count;
}

int64_t Account::starStaminaCap(const Content& content) const {
    std::pair<int64_t, int64_t> band;
    for (const auto& [from, cap] : content.table("mainconfig")["max_star_stamina_lv"].members())
        if (Json(from).toInt() <= property.lv) band = std::max(band, {Json(from).toInt(), cap.toInt()});
    return band.second;
}

void Account::catchUp(int64_t now, const Content& content) {
    const Json main = content.table("mainconfig");
    growBack(amountOf("stamina"), property.refresh_time, now, main["stamina_gap"].toInt(), main["max_stamina"].toInt());
    growBack(amountOf("ticket"), property.refresh_ticket_time, now, main["ticket_gap"].toInt(),
             main["max_ticket"].toInt());
    growBack(amountOf("skill_point"), property.skill_point_update_time, now,
             main["skill_point_vip_cd"][std::to_string(vipLv)].toInt(), maxSkillPoints);
    growBack(amountOf("StarStamina"), starSigns.refresh_time, now, main["star_stamina_gap"].toInt(),
             starStaminaCap(content));
    const Json starLimits = content.own("stars").need("limits");
    growBack(starSigns.left_star_cnt, starSigns.refresh_left_star_cnt_time, now, starLimits["star_cnt_period"].toInt(),
             starLimits["max_star_cnt"].toInt());

    if (gameDayOf(now) <= day) return;
    day = gameDayOf(now);
    today.clear();
    property.gift.left_gift_times = content.own("player").need("gifts_a_day").needInt();
    property.gift.has_send_free_flower = false;
}
