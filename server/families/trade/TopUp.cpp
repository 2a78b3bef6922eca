// Topping up: products, orders, receipts, VIP levels and their packs.

#include "server/families/trade/TopUp.h"

#include "engine/base/Digest.h"
#include "engine/base/Format.h"
#include "engine/base/Url.h"
#include "rules/Calendar.h"
#include "rules/Payments.h"
#include "server/Routes.h"
#include "server/families/awards/Rewards.h"

namespace {

// Payments are kept in an area of their own, apart from the accounts, so they can be recorded
// before anybody is credited.
constexpr char ledgerArea[] = "payments";
constexpr char editionWithoutMoney[] = "standalone";

// A payment stays here after it is credited. Its `credited` mark is how redeem and notify
// recognise one that comes again.
struct Ledger {
    SAVED_AS("ledger")
    Rows<Payment> payments;
    RECORD(payments)
};

constexpr int64_t daysRemembered = 30;
constexpr size_t ordersRemembered = 50;

// `orders` numbers the player's orders. `boughtProducts` decides between the first bonus and the
// usual one, and `boughtPacks` holds the VIP levels whose pack is bought.
struct TopUps {
    SAVED_AS("top_ups")
    int64_t orders = 0;
    bool paidSinceTag = false;            // since the player last went to the page of further payments
    std::vector<std::string> paidOrders;  // the latest last: the client asks while it waits for one
    std::set<std::string> boughtProducts;
    std::set<int> boughtPacks;
    Amounts coinsByDay, largestByDay;  // topped up, in all and at once, for the last weeks' events
    RECORD(orders, paidSinceTag, paidOrders, boughtProducts, boughtPacks, coinsByDay, largestByDay)
};

Json productsOf(const Content& content) {
    return content.own("top_up").need("products");
}

// The last day itself gives 0 and still counts as running; an ended or missing card gives -1. With
// 120 as the last day, day 118 gives 2 and day 125 gives -1.
int64_t daysLeftOf(const Account& account, std::string_view card) {
    return std::max<int64_t>(amountIn(account.state<Rewards>().lastDayOfCard, card) - account.day, -1);
}

// A card counts as bought for as long as it runs.
bool hasBought(const Account& account, const std::string& id, const Json& product) {
    if (product["card"].exists()) return daysLeftOf(account, product["card"].toText()) >= 0;
    return account.state<TopUps>().boughtProducts.contains(id);
}

// A channel with a rate shows whole numbers, one without shows two decimals: 4.99 stays "4.99",
// and at a rate of 30 it becomes "150".
std::string priceOf(const Json& product, const Json& channel) {
    const double price = product["price"].needReal() * channel["rate"].toReal(1);
    return channel["rate"].exists() ? formatText("%.0f", price) : formatText("%.2f", price);
}

// Lists the products once per channel, since the price depends on both: 2 channels and 3 products
// make 6 entries.
Json itemsOf(const Account& account, const Content& content) {
    std::vector<Json> items;
    for (const auto& [channel, terms] : content.own("top_up").need("channels").members())
        for (const auto& [id, product] : productsOf(content).members())
            items.push_back(
                {{"id", id},
                 {"channel", channel},
                 {"item_name", product["name"]},
                 {"icon", product["icon"]},
                 {"price", priceOf(product, terms)},
                 {"price_show", priceOf(product, terms)},
                 {"reward_type", product["card"].orElse("normal")},
                 {"recommend", product["recommend"].toInt()},
                 {"has_buy", hasBought(account, id, product)},
                 {"first_extra_coin", product["first_extra"].toInt()},
                 {"nonfirst_extra_coin", product["extra"].toInt()},
                 {"daily_coin", content.own("rewards")["cards"][product["card"].toText()]["award"]["coin"]}});
    return Json::array(items);
}

// Both prices grow with the level, and the second is what buyPack charges. "can_buy" is 0 while
// the VIP level is too low, 1 when the pack can be bought and 2 once it has been.
Json packOf(const Account& account, const Content& content, int level) {
    const Json price = content.own("top_up").need("pack_price_per_level");
    const bool bought = account.state<TopUps>().boughtPacks.contains(level);
    return {{"price", Json::array({price[0].needInt() * level, price[1].needInt() * level})},
            {"award", content.table("vipconfig")[std::to_string(level)]["vip_pack"]},
            {"can_buy", bought ? 2 : int(account.vipLv >= level)}};
}

// The table's rows start at level 0, so 16 rows mean a top level of 15.
int topLevel(const Content& content) {
    return int(content.table("vipconfig").size()) - 1;
}

void tellPacks(Call& call) {
    std::vector<Json::Member> packs;
    for (int level = 1; level <= topLevel(call.content()); ++level)
        packs.push_back({std::to_string(level), packOf(call.account, call.content(), level)});
    call.reply("vip_pack_info", Json::object(packs));
}

// The diamonds that lead from this level to the next, not the total since level 0.
int64_t spanOf(const Content& content, int level) {
    return content.own("player").need("vip_spans")[size_t(level)].toInt();
}

bool creditsAtOnce(const Call& call) {
    return call.fields["platform"] == editionWithoutMoney;
}

void tellAll(Call& call) {
    const Account& account = call.account;
    call.reply("charge_info", {{"next_viplv", account.vipLv < topLevel(call.content()) ? account.vipLv + 1 : -1},
                               {"this_viplv_now_coin", account.property.this_viplv_now_coin},
                               {"next_viplv_need_coin", spanOf(call.content(), account.vipLv)},
                               {"month_remain_day", daysLeftOf(account, "month")},
                               {"year_remain_day", daysLeftOf(account, "year")},
                               {"credits_at_once", creditsAtOnce(call)},
                               {"charge_item_info", itemsOf(account, call.content())}});
    tellPacks(call);
}

// What is left over after a level counts towards the next. With spans of 100 and 200, 350 diamonds
// at level 0 leave 250 at level 1 and then 50 at level 2. At the top level the loop stops and the
// count just grows.
void raiseVip(Account& account, const Content& content, int64_t diamonds) {
    int64_t& counted = account.property.this_viplv_now_coin;
    for (counted += diamonds; account.vipLv < topLevel(content) && counted >= spanOf(content, account.vipLv);)
        counted -= spanOf(content, account.vipLv++);
}

// Answers what was given. A bonus doesn't count towards the VIP level.
Json credit(Account& account, const Content& content, const std::string& productId, const std::string& order) {
    const Json product = productsOf(content).need(productId);
    const int64_t diamonds = product["coin"].needInt();
    TopUps& state = account.state<TopUps>();
    // insert tells whether the product is new to the player, which picks the bonus below.
    const bool isFirst = state.boughtProducts.insert(productId).second;
    state.paidSinceTag = true;
    if (!order.empty()) state.paidOrders.push_back(order);
    // One order at most was added, so dropping the oldest is enough to keep the limit.
    if (state.paidOrders.size() > ordersRemembered) state.paidOrders.erase(state.paidOrders.begin());
    const std::string today = std::to_string(account.day);
    state.coinsByDay[today] += diamonds;
    state.largestByDay[today] = std::max(state.largestByDay[today], diamonds);
    // On day 100, day 70 is kept and day 69 dropped. Events that look further back than this would
    // miss top-ups.
    for (Amounts* days : {&state.coinsByDay, &state.largestByDay})
        std::erase_if(*days, [&](const auto& day) { return std::stoll(day.first) < account.day - daysRemembered; });

    // The bonus is only in the award; the day's totals, the VIP level and the deed all use the
    // bare diamonds.
    const Json award{{"coin", diamonds + product[isFirst ? "first_extra" : "extra"].toInt()}};
    account.give(award, content);
    raiseVip(account, content, diamonds);
    if (product["card"].exists()) startCard(account, content, product["card"].toText());
    // Opens the first top-up's reward without reopening one already claimed, which is stored as 2.
    account.property.has_charged = std::max(account.property.has_charged, 1);
    account.deed("top_up");
    account.deed("top_up_coin", diamonds);
    return award;
}

// A day belongs to the span if its midnight does, with `start` included and `end` not. A span that
// begins at noon therefore leaves out that whole day.
std::vector<int64_t> daysWithin(const Amounts& byDay, int64_t start, int64_t end) {
    std::vector<int64_t> amounts;
    for (const auto& [day, amount] : byDay)
        if (const int64_t moment = Calendar::startOf(std::stoll(day)); moment >= start && moment < end)
            amounts.push_back(amount);
    return amounts;
}

void createOrder(Call& call) {
    const std::string id = call.text("item_id");
    const Json product = call.rowNamedBy("item_id", productsOf(call.content()));
    // Called only to check the channel; its row isn't needed.
    call.rowNamedBy("channel", call.own("top_up")["channels"]);
    require(!product["card"].exists() || !hasBought(call.account, id, product), "That card is still running.");
    // Unique across players through the uid, and for one player through the counter, which is
    // raised first, so his first order ends in "-1".
    const std::string order = call.account.uid + "-" + std::to_string(++call.account.state<TopUps>().orders);
    call.result({{"billon", order}});
    // Otherwise the order is only a name so far, and the diamonds come when redeem or notify
    // credits the payment.
    if (!creditsAtOnce(call)) return;
    call.reply("award_show", Json::array({credit(call.account, call.content(), id, order)}));
    tellAll(call);
}

// Credits the sender with a store's payment, once. What was paid for is the store's word, never the client's.
void redeem(Call& call, const std::string& paymentId, const std::string& proof, bool saysWhenCompleted) {
    Rows<Payment>& payments = call.area(ledgerArea).state<Ledger>().payments;
    const auto answer = [&](const Json& result) {
        call.reply("status", result["status"]);
        call.result(result);
    };
    // Looks with find first, since indexing by an unknown id would add an empty payment to the
    // ledger.
    const Payment* made = payments.find(paymentId);
    // An unknown payment, an empty proof and a wrong one all get the same answer.
    if (!made || proof.empty() || !equalSecrets(made->proof, proof))
        return answer({{"status", "failed"}, {"msg", "invalid_receipt"}});

    Payment& payment = payments[paymentId];
    const Json price = productsOf(call.content())[payment.product]["price"];
    // Marks the payment in the same step that reads the mark, so a repeat skips the credit. It
    // then hears that the order is completed or, if the caller didn't ask for that, plain success.
    if (!std::exchange(payment.credited, true))
        credit(call.account, call.content(), payment.product, call.fields["cp_define"].toText(payment.order));
    else if (saysWhenCompleted)
        return answer({{"status", "failed"}, {"msg", "order_has_completed"}, {"price", price}});
    answer({{"status", "success"}, {"price", price}});
}

void buyPack(Call& call) {
    const int level = int(call.count("vip", 1, topLevel(call.content())));
    const Json pack = packOf(call.account, call.content(), level);
    require(call.account.vipLv >= level, "Your VIP level is too low for this pack.");
    // Checks and records in one step: insert answers false if the level was there already.
    require(call.account.state<TopUps>().boughtPacks.insert(level).second, "You have bought this pack already.");
    call.pay("coin", pack["price"][1].toInt());
    call.award(pack["award"]);
    tellPacks(call);
}

}  // namespace

int64_t toppedUpWithin(const Account& account, int64_t start, int64_t end) {
    int64_t coins = 0;
    for (const int64_t amount : daysWithin(account.state<TopUps>().coinsByDay, start, end)) coins += amount;
    return coins;
}

// Needs its own record, as the daily totals hide single payments: two of 100 on one day make a
// total of 200 but a largest of 100.
int64_t largestTopUpWithin(const Account& account, int64_t start, int64_t end) {
    int64_t largest = 0;
    for (const int64_t amount : daysWithin(account.state<TopUps>().largestByDay, start, end))
        largest = std::max(largest, amount);
    return largest;
}

void PaymentProvider::take(World& world, const Payment& payment) {
    Area ledger = world.accounts.area(ledgerArea);
    Rows<Payment>& payments = ledger.state<Ledger>().payments;
    // A payment reported again keeps its first entry; overwriting it would clear the `credited`
    // mark and let it be credited twice.
    if (!payments.contains(payment.id)) payments[payment.id] = payment;
    world.accounts.keep(ledger);
}

// True means that the payment is credited, now or earlier, so a repeated notice is answered as a
// success. False means that the payment or its payer is unknown.
bool PaymentProvider::notify(World& world, const std::string& paymentId, int64_t now) {
    Area ledger = world.accounts.area(ledgerArea);
    Rows<Payment>& payments = ledger.state<Ledger>().payments;
    const Payment* made = payments.find(paymentId);
    if (!made || !world.accounts.byUid().contains(made->uid)) return false;
    Payment& payment = payments[paymentId];
    if (std::exchange(payment.credited, true)) return true;

    Account payer = world.accounts.byUid().at(payment.uid);
    // Brings the account to the present day first, because credit files the top-up under
    // `account.day` and counts a card's days from it.
    payer.catchUp(now, world.content);
    credit(payer, world.content, payment.product, payment.order);
    payer.changedByOthers = true;
    // Saves both in one call, so that the mark in the ledger and the diamonds in the account
    // belong together.
    world.accounts.keep({&payer}, {&ledger});
    return true;
}

bool PaymentProvider::serves(std::string_view path) {
    return path == std::string("/payment/") + Payments::myCardSync;
}

// Works out the signature again from the form's own fields and the key; a missing field reads as
// empty. Only if it matches does notify run, because && stops at the first false.
std::string PaymentProvider::answerMyCardSync(World& world, std::string_view form, std::string_view key, int64_t now) {
    const QueryFields fields = parseQuery(form);
    const auto field = [&](std::string_view name) { return fieldOf(fields, name).value_or(""); };
    const std::string sign = Payments::myCardSign(field("mode"), field("time"), field("orderid"), key);
    return equalSecrets(field("sign"), sign) && notify(world, field("orderid"), now) ? "success" : "fail";
}

void addTopUp(Routes& routes) {
    routes.on(Req::GetBaseData, tellPacks);
    routes.on(Req::MainGetChargeInfo, tellAll);
    routes.on(Req::MainCreate_Order, createOrder);
    routes.on(Req::MainBuy_VipPack, buyPack);
    // Starts a new wait: the check below reports success only for a payment credited after this.
    routes.on(Req::MainSetChargeTag, [](Call& call) { call.account.state<TopUps>().paidSinceTag = false; });
    routes.on(Req::MainCheckPfDefine, [](Call& call) {
        call.result({{"charge_success", call.account.state<TopUps>().paidSinceTag}});
        tellAll(call);
    });
    routes.on(Req::MainCheckCpDefine, [](Call& call) {
        // Asks about one order by name, unlike the check above. Only the last 50 orders are
        // remembered.
        const auto& paid = std::as_const(call.account).state<TopUps>().paidOrders;
        call.result({{"charge_success", std::ranges::count(paid, call.text("cp_define")) > 0}});
        tellAll(call);
    });
    routes.on(Req::KREQ_ChargeApple, [](Call& call) {
        redeem(call, call.fields["transaction_id"].toText(), call.fields["receipt"].toText(), true);
    });
    routes.on(Req::KREQ_ChargeGoogle, [](Call& call) {
        // The purchase arrives as JSON text inside a field. Its signature is percent-encoded and
        // must be decoded before it is compared with the stored proof.
        const Json purchase = Json::parse(call.fields["responseData"].toText());
        redeem(call, purchase["orderId"].toText(), percentDecode(call.fields["signature"].toText()), false);
    });
}
