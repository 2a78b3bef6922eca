// The player's level and purse, and what grows back in it.

#include "server/Routes.h"

namespace {

// Each of the three has its own stored moment and its own rule, so they grow independently of each
// other, and `since` isn't needed here.
void regrow(const TimePassed& passed) {
    const auto& [account, content, since, now] = passed;
    const Json main = content.table("mainconfig");
    Property& property = account.property;
    growBack(account.amountOf("stamina"), property.refresh_time, now, Regrowth::ofStamina(main));
    growBack(account.amountOf("ticket"), property.refresh_ticket_time, now, Regrowth::ofTickets(main));
    // The only rule of the three that also depends on the VIP level.
    growBack(account.amountOf("skill_point"), property.skill_point_update_time, now,
             Regrowth::ofSkillPoints(main, account.vipLv));
}

// The count is set, not added to, so gifts left over from the day before don't pile up.
void renewGifts(const TimePassed& passed) {
    Property::Gift& gift = passed.account.property.gift;
    gift.left_gift_times = passed.content.own("player").need("gifts_a_day").needInt();
    gift.has_send_free_flower = false;
}

void fillPurse(Account& account, const Content& content) {
    account.property.lv = int(content.table("mainconfig")["max_leader_lv"].toInt());
    account.give({{"gold", 50'000'000}, {"coin", 100'000}, {"food", 500'000}, {"soul", 20'000}}, content);
    // Set outright: whatever was there before, each token stands at 20,000 afterwards.
    for (const auto token :
         {"generalToken", "pvpToken", "featsToken", "chaosToken", "guildToken", "gachaToken", "lotteryToken"})
        account.amountOf(token) = 20'000;
}

}  // namespace

void addPlayer(Routes& routes) {
    // A level whose `expOfLevel` is 0 shows -1 instead of the experience. The gap below is then 0,
    // because the difference is never let under it.
    routes.property["now_lv_exp"] = [](const Account& account, const Content& content) -> Json {
        return account.expOfLevel(content) == 0 ? -1 : account.exp;
    };
    routes.property["next_lv_gap"] = [](const Account& account, const Content& content) -> Json {
        return std::max<int64_t>(account.expOfLevel(content) - account.exp, 0);
    };
    // The VIP level is the index, so the first span belongs to level 0.
    routes.property["next_viplv_need_coin"] = [](const Account& account, const Content& content) -> Json {
        return content.own("player").need("vip_spans")[size_t(account.vipLv)].toInt();
    };
    routes.givers["leader_exp"] = [](Account& account, const Content& content, const std::string&, int64_t count) {
        account.gainExp(count, content);
    };
    routes.asTimePasses(regrow);
    routes.atMidnight(renewGifts);
    routes.whenFull(fillPurse);
}
