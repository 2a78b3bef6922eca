// The tavern's three draws, and the previews of all pools.

#include <algorithm>

#include "rules/Calendar.h"
#include "rules/trade/Bag.h"
#include "rules/trade/Draws.h"
#include "server/Routes.h"
#include "server/families/draws/Pools.h"

namespace {

// The two times are the earliest moments of the next free draws; 0 has passed long ago and so
// means at once.
struct TavernDraws {
    SAVED_AS("tavern")
    int64_t nextFreeGold = 0, nextFreeCoin = 0;
    int64_t coinDraws = 0;  // ever
    RECORD(nextFreeGold, nextFreeCoin, coinDraws)
};

constexpr char freeGoldDraws[] = "free_gold_draws";

Json rulesOf(const Call& call, std::string_view draw) {
    return call.own("draws").need(draw);
}

int64_t freeGoldLeft(Call& call) {
    // No entry for today means that none was used: with 5 a day and 2 used, 3 are left.
    const auto used = call.account.today.find(freeGoldDraws);
    return rulesOf(call, "gold")["free_a_day"].toInt() - (used == call.account.today.end() ? 0 : used->second);
}

// When the diamond draw's sale ends; 0 on the days without one.
int64_t endOfSale(const Call& call) {
    // Sales go by the day's number: if sale_every_days is 3, day 9 has one, and it ends when day
    // 10 starts. Callers also use the result as a yes or no.
    const int64_t today = Calendar::dayOf(call.now);
    return today % rulesOf(call, "coin")["sale_every_days"].needInt() == 0 ? Calendar::startOf(today + 1) : 0;
}

Json weekOf(const Call& call) {
    const Json rules = rulesOf(call, "vip");
    // Counts whole periods since the start and goes round the list: with periods of 168 hours, 400
    // hours give 2, the third entry. Before the start the number could be negative, which would
    // become a huge index, so it is held at 0.
    const int64_t period = (call.now - rules["start_date"].toInt()) / (3600 * rules["period_hour"].needInt());
    return rules["weeks"][size_t(std::max<int64_t>(period, 0)) % rules["weeks"].size()];
}

Json infoFor(Call& call) {
    const TavernDraws& draws = call.account.state<TavernDraws>();
    const Json gold = rulesOf(call, "gold"), coin = rulesOf(call, "coin"), vip = rulesOf(call, "vip");
    // need_gacha_cnt counts down within each round: if sure_every is 10, 13 draws made give 10 - 1
    // - 3 = 6. At 19 made it is 0, and one draw later it is 9 again.
    const int64_t sureEvery = coin["sure_every"].needInt();
    return {{"gold_gacha_info",
             {{"single_cost", gold["single_cost"]},
              {"ten_cost", gold["ten_cost"]},
              {"next_free_gacha_time", draws.nextFreeGold},
              {"rest_cnt", freeGoldLeft(call)},
              {"total_cnt", gold["free_a_day"]}}},
            {"coin_gacha_info",
             {{"single_cost", coin["single_cost"]},
              {"ten_cost", coin["ten_cost"]},
              {"next_free_gacha_time", draws.nextFreeCoin},
              {"need_gacha_cnt", sureEvery - 1 - draws.coinDraws % sureEvery},
              {"discount", endOfSale(call) ? coin["sale_tenths"].toInt() : 10},
              {"end_stamp", endOfSale(call)}}},
            {"vip_gacha_info",
             {{"single_cost", vip["single_cost"]},
              {"vip_week_card", weekOf(call)["hero"]},
              {"vip_day_card", weekOf(call)["others"]},
              {"start_date", vip["start_date"]},
              {"period_hour", vip["period_hour"]}}}};
}

int64_t drawsAsked(Call& call) {
    // The field holds the count less one, so 0 asks for one draw and 9 for ten. The values between
    // pass the range and are refused by the next check.
    const int64_t count = call.count("is_ten", 0, 9) + 1;
    require(count == 1 || count == 10, "Draw once or ten times.");
    return count;
}

int64_t priceOf(const Json& rules, int64_t count) {
    return rules[count == 1 ? "single_cost" : "ten_cost"].needInt();
}

void goldDraw(Call& call) {
    const Json rules = rulesOf(call, "gold");
    const int64_t count = drawsAsked(call);
    int64_t& nextFree = call.account.state<TavernDraws>().nextFreeGold;
    // A free draw needs both the waiting time to be over and some left for today; otherwise the
    // single draw is paid for.
    if (count == 1 && nextFree <= call.now && freeGoldLeft(call) > 0) {
        ++call.account.today[freeGoldDraws];
        // The draw was counted just above, so this asks about the ones after it. When the last is
        // used, the time becomes 0: today's count then bars further free draws, and the next day's
        // first needs no waiting.
        nextFree = freeGoldLeft(call) > 0 ? call.now + rules["free_gap"].toInt() : 0;
    } else {
        call.pay("gold", priceOf(rules, count));
    }
    drawTimes(call, rules, count);
    call.deed("hero_draw", count);
}

// Answers how many draws that has bought.
int64_t payForCoinDraw(Call& call, const Json& rules) {
    const int64_t count = drawsAsked(call);
    if (call.fields["use_item"].exists()) {
        // Single orders can be spent several at a time, but a ten order only one: 3 single orders
        // buy 3 draws, one ten order buys 10. Paying this way leaves the waiting time of the free
        // draw untouched.
        const int64_t orders = call.count("use_item", 1, count == 1 ? Bag::mostOrdersAtOnce : 1);
        call.pay(count == 1 ? Bag::singleDrawOrder : Bag::tenDrawOrder, orders);
        return count * orders;
    }
    int64_t& nextFree = call.account.state<TavernDraws>().nextFreeCoin;
    // Unlike the gold draw, this one has no daily number, only the gap between free draws. The
    // discount is in tenths, so 10 is the full price.
    if (count == 1 && nextFree <= call.now)
        nextFree = call.now + rules["free_gap"].toInt();
    else
        call.pay("coin", Draws::discounted(priceOf(rules, count), endOfSale(call) ? rules["sale_tenths"].toInt() : 10));
    return count;
}

void coinDraw(Call& call) {
    const Json rules = rulesOf(call, "coin");
    const int64_t count = payForCoinDraw(call, rules);
    int64_t& made = call.account.state<TavernDraws>().coinDraws;
    // drawTimes gets the count from before these draws, while the save already holds the new one,
    // from which infoFor reckons its countdown.
    drawTimes(call, rules, count, std::exchange(made, made + count));
    call.deed("hero_draw", count);
}

void vipDraw(Call& call) {
    const Json rules = rulesOf(call, "vip"), week = weekOf(call);
    require(call.account.vipLv >= Draws::weeklyVipLevel, "Your VIP level is too low for this draw.");
    call.pay("coin", rules["single_cost"].needInt());
    Random& random = call.world.random;
    const auto shardsOf = [&](const Json& cid) {
        call.award({{cid.toText() + "_patch", random.between(rules["shards"][0].toInt(), rules["shards"][1].toInt())}});
    };
    // The week's hero comes whole or as shards, not both. The week's other heroes always come as
    // shards, each with an amount rolled for itself, and the draws from the pool are added on top.
    if (random.chance(rules["whole_chance"].toReal()))
        call.award({{week["hero"].toText(), 1}});
    else
        shardsOf(week["hero"]);
    for (const Json& cid : week["others"].items()) shardsOf(cid);
    drawTimes(call, rules, rules["things"].toInt());
    call.deed("hero_draw");
}

void preview(Call& call) {
    const std::string kind = call.text("gacha_type");
    // The rules also hold draws that are not previewed here, such as "vip", so the name sent by
    // the client is checked before it is looked up.
    require(kind == "gold" || kind == "coin" || kind == "weapon", "There is no such draw.");
    call.reply("candidates", toJson(candidatesOf(call.content(), rulesOf(call, kind)["pool"])));
}

}  // namespace

void addHeroDraws(Routes& routes) {
    routes.on(Req::GachaGetGachaInfo, [](Call& call) { call.result(infoFor(call)); });
    routes.on(Req::NewDayInfo, [](Call& call) { call.reply("gacha_info", infoFor(call)); });
    routes.on(Req::GachaGoldGacha, goldDraw);
    routes.on(Req::GachaCoinGacha, coinDraw);
    routes.on(Req::GachaVipGacha, vipDraw);
    routes.on(Req::gachaPreview, preview);
}
