/*
 * Offers the three meals of the day, and a missed one for diamonds. What stays fixed is filled in
 * once; after that a half-second tick reads the clock and the meal rules anew, so the page keeps
 * no state of its own. Both ways to claim send the same request, and its reply runs the tick at
 * once before the host refreshes.
 */
#include "app/scenes/UI/MainCity/Award/Pages/GetStaminaNode.h"

#include "app/Common/Hub/ClaimList.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Rules/GameTime.h"
#include "app/Data/Rules/Timers.h"
#include "rules/trade/Prices.h"

namespace {

// The meal is at once the key into the server's settings and the name compared and sent in
// requests. Cover and hours name nodes of the layout, and nameKey names a text.
struct Course {
    std::string_view meal, cover, hours, nameKey;
};
constexpr Course courses[]{{"lunch", "coverLunch", "lunchHours", "GetStaminatempBuf1"},
                           {"supper", "coverDinner", "dinnerHours", "GetStaminatempBuf2"},
                           {"late_supper", "coverSupper", "supperHours", "GetStaminatempBuf3"}};

}  // namespace

void GetStaminaNode::initUI() {
    for (const Course& course : courses) {
        const Json hours = the<DICT>().serverMainCfg[course.meal];
        ui_.text(course.hours, getLanText("GetStaminaHours", hours[0].toInt(), hours[1].toInt()));
    }
    ui_.button("btnMakeUp", {anniu(2), getLanText("GetStaminaNodeTip1"), 30, Click::silent}, [this] { askToMakeUp(); });
    auto& cost = ui_.keep<ColorLabel>("cost");
    cost.addSprite("IMGUI/Common/diamond.png");
    cost.addString("  " + std::to_string(lateMealPrice));
    tick();
    every(0.5, [this] { tick(); });
}

void GetStaminaNode::tick() {
    const DateTable now = ComFunc::getDateWithZone();
    ui_.text("serverTime", getLanText("GetStaminaClock", now.hour, now.min));
    const Meal meal = ComFunc::checkGetStamina();
    // The handler holds its own copy of the meal, so the button has to be set again at each tick.
    // While nothing can be claimed a tap does nothing.
    ui_.button("btnGet", ClaimRows::claimLook(meal.canGet), [this, meal] {
        if (meal.canGet) send(Req::BuyGetStamimaFree, {{"statima_free_type", meal.name}});
    });
    // Covers lie on every meal but the current one: for "lunch" only coverLunch is hidden. With no
    // meal named they stay as they were.
    if (!meal.name.empty())
        for (const Course& course : courses) ui_.show(course.cover, course.meal != meal.name);

    const bool missed = ComFunc::getInReplenishStatimaType().canGet;
    ui_.show("makeUp", missed);
    ui_.get("btnGet").pos.x = missed ? 200 : 360;
}

void GetStaminaNode::askToMakeUp() {
    const auto course = std::ranges::find(courses, ComFunc::getInReplenishStatimaType().name, &Course::meal);
    if (course == std::end(courses) || isSending(Req::BuyGetStamimaFree)) return;
    const auto makeUp = [this] {
        MusicDirector::playUIAward();
        // The answer may come long after the question, so the missed meal is looked up again
        // before anything is sent.
        const Meal missed = ComFunc::getInReplenishStatimaType();
        if (missed.canGet)
            send(Req::BuyGetStamimaFree, {{"statima_free_type", missed.name}, {"replenish", 1}}, Shown{lateMealPrice});
    };
    open<TipNode>(*this,
                  TipNode::okCancel(getLanText("GetStaminaNodeTip2", getLanText(course->nameKey)), whileAlive(makeUp)));
}

void GetStaminaNode::cbRequest(Request, const Json&) {
    tick();
    host_.updateActivity();
}
