#pragma once

#include <string>
#include <string_view>

#include "engine/base/Json.h"
#include "engine/base/WeakCallback.h"

// What stands between the player and a purchase: diamonds, or the limit of his VIP level.
struct Lack {
    enum What { diamonds, purchases };

    Lack(What what, int vipWithMore = 0) : what(what), vipWithMore(vipWithMore) {}
    static Lack dailyLimit(std::string_view limitField);  // of "vipconfig"

    What what;
    int vipWithMore;  // the first level that allows more; 0: none does
};

// What the player is shown when something is short. The `host` is whoever asks: the prompt goes on the nearest open
// screen above it, also when the host itself is closing, and the callbacks fall silent with the host.
namespace ComFunc {

// The prompt that leads to the top-up screen. `done` comes when that screen closes; `after` comes then too, and when
// the player declines. True: no VIP level above his allows more purchases, a toast says so, and neither comes.
bool jumpToCharge(Mortal& host, Lack = Lack::diamonds, Callback<> done = {}, Callback<> after = {});
// For a quantity picker, whose toast tells "no more than these" from "none at all".
bool jumpToChargeXuMing(Mortal& host, Lack, Callback<> done = {}, int64_t leftTimes = 0);
// Always a plain question, as the guild's scenes put it.
bool jumpToChargeLoong(Mortal& host, Lack, Callback<> done = {}, Callback<> after = {});
void jumpToChargeWithContent(std::string text, std::string buttonTitle);
// Toasts the first VIP level that allows more a day, and how many more, by a text that takes both; else the other text.
void tellVipWithMore(std::string_view limitField, std::string_view text,
                     std::string_view noneHasMore = "ComFuncDayTimeOver");

// Whether any of a cost, {"gold": 500}, is short; the where-to-obtain popup of the first such is open then. `done`
// closes the host's screens: when the player leaves through that popup, or returns to the city from a later jump.
bool checkRes(Mortal& host, const Json& costs, Callback<> done = {});

}  // namespace ComFunc
