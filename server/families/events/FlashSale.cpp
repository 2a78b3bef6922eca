// The flash sale: offers of which the whole area has only so many. Made-up players buy too, as long as there are some.

#include <algorithm>

#include "server/families/events/Chance.h"
#include "server/families/events/Wins.h"

namespace {

constexpr char event[] = "flash_sale";

struct Purchase {
    int64_t at = 0;
    std::string name, offer;
    RECORD(at, name, offer)
};

// What real players have bought of the present sale, the earliest first.
struct FlashSale {
    SAVED_AS("flash_sale")
    int64_t start = 0;
    std::vector<Purchase> bought;
    RECORD(start, bought)
};

Json offersOf(const Call& call, const Events::Window& window) {
    const Json sales = call.own("luck").need("flash").need("sales");
    return sales[size_t(window.number) % sales.size()];
}

// The sale as it has gone up to now. What a real player has bought was there then, so nobody's purchase is ever undone.
struct Course {
    Amounts stock;
    Wins wins;

    Course(Call& call, const Events::Window& window) {
        const FlashSale& sale = std::as_const(call.area()).state<FlashSale>();
        const Json offers = offersOf(call, window);
        for (const Json& offer : offers.items()) stock[offer.need("award_id").needText()] = offer["stock"].toInt();

        const Habit habit{.name = event, .aDay = call.own("luck")["flash"]["visits"].toReal()};
        const std::vector<Doing> doings = allDoings(call, habit, window);
        const std::vector<Purchase> real = sale.start == window.start ? sale.bought : std::vector<Purchase>();
        auto next = real.begin();
        const auto sellRealUntil = [&](int64_t moment) {
            for (; next != real.end() && next->at <= moment; ++next) {
                --stock[next->offer];
                wins.push_back({next->at, next->name, Chance::offerNamed(next->offer, offers)["award"]});
            }
        };
        for (const Doing& doing : doings) {
            sellRealUntil(doing.at - 1);
            const Json offer = offers[size_t(doing.seed % offers.size())];
            if (int64_t& left = stock[offer["award_id"].toText()]; left > 0) {
                --left;
                wins.push_back(winOf(call, doing, offer["award"]));
            }
        }
        sellRealUntil(call.now);
    }
};

void buy(Call& call) {
    const Events::Window window = Activities::windowOf(call, event);
    const std::string id = call.text("award_id");
    const Json offer = Chance::offerNamed(id, offersOf(call, window));
    require(amountIn(Course(call, window).stock, id) > 0, "Somebody was faster: that is sold out.");
    require(Chance::counter(call, event, id)++ < offer["limit_cnt"].toInt(), "You have bought all that you may.");
    call.pay("coin", offer.need("cost").needInt());
    call.award(offer.need("award"));
    FlashSale& sale = call.area().state<FlashSale>();
    if (sale.start != window.start) sale = {.start = window.start, .bought = {}};
    sale.bought.push_back({call.now, call.account.property.username, id});
    call.deed(event);
}

Json tell(Call& call, const Events::Window& window) {
    const Course course(call, window);
    std::vector<Json> rows;
    for (const Json& offer : offersOf(call, window).items()) {
        const std::string id = offer["award_id"].toText();
        const int64_t stock = amountIn(course.stock, id);
        const int64_t left = offer["limit_cnt"].toInt() - Chance::counted(call.account, event, id);
        rows.push_back(
            offer.with({{"stock", stock}, {"left_cnt", left}, {"can_get", stock > 0}, {"has_got", left <= 0}}));
    }
    return {{"end_time", window.end}, {"award", Json::array(rows)}, {"tips", latestOf(course.wins)}};
}

}  // namespace

void addFlashSale(Routes& routes) {
    routes.on(Req::KREQ_ActiveBuy_FlashSale, buy);
    routes.activities[event] = {.entry = tell};
}
