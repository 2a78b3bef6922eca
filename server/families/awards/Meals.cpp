// The day's three free helpings of stamina, and making up for one that was missed.

#include "rules/Calendar.h"
#include "rules/Regrowth.h"
#include "rules/trade/Prices.h"
#include "server/Routes.h"
#include "server/families/awards/Rewards.h"

namespace {

constexpr int firstHour = 5;  // until then yesterday's meals can be made up for

void takeMeal(Call& call) {
    std::set<std::string>& taken = call.account.state<Meals>().taken;
    const Json rules = call.table("mainconfig");
    const bool late = call.fields["replenish"].toBool();
    const Meal meal = (late ? Meal::missed : Meal::at)(rules, Calendar::dateOf(call.now).hour, toJson(taken));
    require(meal.canGet && meal.name == call.text("statima_free_type"), "That meal isn't served now.");
    if (late) call.pay("coin", lateMealPrice);
    taken.emplace(meal.name);
    call.account.give({{"stamina", rules["free_stamina"]}}, call.content());
    call.deed("meal");
}

}  // namespace

void addMeals(Routes& routes) {
    routes.on(Req::BuyGetStamimaFree, takeMeal);
    routes.dailyAt(firstHour, [](const TimePassed& time) { time.account.state<Meals>().taken.clear(); });
}
