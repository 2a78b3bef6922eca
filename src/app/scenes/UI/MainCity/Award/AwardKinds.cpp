/*
 * Maps the id of an award entry to its icon, its way of showing a title and the function that
 * builds its page. A lookup walks a constant table and falls back to a constant blank entry, so it
 * yields a usable reference for an id that the table lacks.
 */
#include "app/scenes/UI/MainCity/Award/AwardKinds.h"

#include "app/scenes/UI/MainCity/Award/Pages/AchievementLayer.h"
#include "app/scenes/UI/MainCity/Award/Pages/DailyTaskLayer.h"
#include "app/scenes/UI/MainCity/Award/Pages/DailywardLayer.h"
#include "app/scenes/UI/MainCity/Award/Pages/GetStaminaNode.h"
#include "app/scenes/UI/MainCity/Award/Pages/Milestones.h"
#include "app/scenes/UI/MainCity/Award/Pages/MonthYearNode.h"
#include "app/scenes/UI/MainCity/Award/Pages/PicturePages.h"
#include "app/scenes/UI/MainCity/Award/Pages/SevenTaskNode.h"

namespace {

// Each page type gets a function of the same signature, so one table can hold the makers of
// different pages. No page is built until its maker is called.
template <class Page>
Owned<ActivityPage> page(ActivityHost& host) {
    return make<Page>(host);
}

using enum AwardKind::Title;

constexpr AwardKind unknown;
// The last row names no maker, so its makePage stays null, as in the blank entry. Test it before
// calling. If an id stood here twice, the first row would win.
constexpr AwardKind kinds[]{
    {"lv_up_award", "IMGUI/MainCityRes/Award/lvupIcon.png", entry, page<PlayerUpAwardLayer>},
    {"growth_fund", "IMGUI/MainCityRes/Award/growthFund.png", entry, page<GrowthFundLayer>},
    {"daily_task", "IMGUI/MainCityRes/Award/dailyTaskIcon.png", none, page<DailyTaskLayer>},
    {"honor_award", "IMGUI/MainCityRes/Award/Achievement.png", entry, page<AchievementLayer>},
    {"month_award", "IMGUI/MainCityRes/Award/monthAwardIcon.png", groundOnly, page<DailywardLayer>},
    {"year_month_allowance", "IMGUI/MainCityRes/Award/monthIcon.png", none, page<MonthYearNode>},
    {"stamina_award", "IMGUI/MainCityRes/Award/GetStaminaRes/dinnerIcon.png", entry, page<GetStaminaNode>},
    {"task_award", "IMGUI/MainCityRes/ActivityRes/sevenTask.png", entry, page<SevenTaskNode>},
    {"dudu_ticket", "IMGUI/MainCityRes/Award/duduIcon.png", none, page<DuduTicketLayer>},
    {"five_star_assess", "IMGUI/MainCityRes/Award/five_star_assess.png", none, page<FiveStarAssessLayer>},
    {"continue_7_login", "IMGUI/MainCityRes/ActivityRes/continue_7_login.png", entry, page<SevenLogonLayer>},
    {"super_vip", "IMGUI/MainCityRes/Award/super_vip.png", none, page<OnePictureLayer>},
    {"cir_8_award", "IMGUI/MainCityRes/ActivityRes/cir_8_award.png"},
};

}  // namespace

// The reference points into static storage and stays valid however long a caller keeps it.
const AwardKind& AwardKind::of(std::string_view id) {
    const auto kind = std::ranges::find(kinds, id, &AwardKind::id);
    return kind == std::end(kinds) ? unknown : *kind;
}
