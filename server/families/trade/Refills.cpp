// Gold, stamina, star stamina and sweep tickets for diamonds.

#include "rules/trade/GoldYield.h"
#include "server/Purchases.h"
#include "server/Routes.h"

namespace {

constexpr int64_t mostAtOnce = 999;

// Luck is rolled once for the whole purchase, after it is paid for. If ten servings yield 5000 and
// the lucky factor is 2, all of it doubles to 10000.
void buyGold(Call& call) {
    const int64_t count = call.count("num", 1, mostAtOnce);
    const int64_t bought = buyDaily(call, PurchaseKind::of("gold"), count);
    const Json luck = call.own("refills").need("lucky_gold");
    const bool isLucky = call.world.random.chance(luck["chance"].needReal());
    const Json row = call.table("buygoldconfig").need(std::to_string(call.account.property.lv));
    const int64_t gold = goldYield(row, bought, count) * (isLucky ? luck["times"].needInt() : 1);
    call.account.amountOf("gold") += gold;
    call.deed("buy_gold", count);
    call.result({{"gold", gold}, {"beishu_show", isLucky ? luck["text"].needText() : ""}});
}

// Makes a handler for one kind of refill. The names are captured by value, as the handler outlives
// this call.
Routes::Handler refill(std::string kind, std::string deed) {
    return [=](Call& call) {
        const int64_t count = call.count("num", 1, mostAtOnce);
        buyDaily(call, PurchaseKind::of(kind), count);
        const Json serving = call.own("refills").need(kind);
        // A serving is either the id of an item, whose "offer" is then given directly, or the
        // amounts themselves.
        std::vector<Json::Member> award =
            (serving.isText() ? call.table("itemconfig").need(serving.toText()).need("offer") : serving).members();
        // Multiplies the amounts of one serving: 60 bought 3 times gives 180.
        for (auto& [id, amount] : award) amount = amount.needInt() * count;
        call.award(Json::object(award));
        call.deed(deed, count);
    };
}

}  // namespace

void addRefills(Routes& routes) {
    routes.on(Req::BuyBuyGold, buyGold);
    routes.on(Req::BuyBuyStamina, refill("stamina", "buy_stamina"));
    routes.on(Req::BuyBuySStamina, refill("sstamina", "buy_star_stamina"));
    routes.on(Req::BuyBuyTicket, refill("ticket", "buy_ticket"));
}
