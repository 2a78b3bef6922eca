/*
 * Runs the award hub on top of HubLayer, with ActivityAwardData as its store. Opening it builds
 * the common window and asks the server for the entries; replies then refresh the current entry.
 * The table here gives the hub the icon, title and page for an id, and tabOf adds the red dots.
 * Pages send nothing themselves: they call the host methods that this layer implements, and those
 * turn a claim into a request.
 */
#include "app/scenes/UI/MainCity/Award/AwardLayer.h"

#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Activities/ActivityAwardData.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/MainCity/Activity/Pages/LoginDays.h"
#include "app/scenes/UI/MainCity/Award/Pages/AchievementLayer.h"
#include "app/scenes/UI/MainCity/Award/Pages/DailyTaskLayer.h"
#include "app/scenes/UI/MainCity/Award/Pages/DailywardLayer.h"
#include "app/scenes/UI/MainCity/Award/Pages/GetStaminaNode.h"
#include "app/scenes/UI/MainCity/Award/Pages/Milestones.h"
#include "app/scenes/UI/MainCity/Award/Pages/MonthYearNode.h"
#include "app/scenes/UI/MainCity/Award/Pages/PicturePages.h"
#include "app/scenes/UI/MainCity/Award/Pages/SevenTaskNode.h"

namespace {

using enum HubBody::Title;

// Names the hub's page maker for one page type, which keeps the table rows short.
template <class Page>
constexpr auto page = HubBody::page<Page>;

constexpr HubBody unknown{};
// Found by id, so the order of the rows does not matter as long as each id stands here once. A new
// kind of entry needs a row, or bodyOf gives it the blank body.
constexpr HubBody bodies[]{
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

AwardLayer::AwardLayer(std::string select)
    : HubLayer(the<ActivityAwardData>(), "CSB/MainCity/Award/AwardLayer.csb", std::move(select)) {}

// The base class sets up the window first; the request goes out last, when the handler for late
// meals is in place.
void AwardLayer::initUI() {
    HubLayer::initUI();
    // A meal whose page was left before its reply.
    afterMerge(*this, {Req::BuyGetStamimaFree}, [this] {
        // Such a reply can come while no page is open, and then there is nothing to refresh.
        if (page_) updateActivity();
    });
    send(Req::ActiveGetUsualActiveInfo);
}

const HubBody& AwardLayer::bodyOf(std::string_view id) const {
    const auto body = std::ranges::find(bodies, id, &HubBody::id);
    return body == std::end(bodies) ? unknown : *body;
}

// The month's entry has two reasons for a red dot: its own, and a chest for signed days, which the
// store files under another id. Either one is enough. The value set here replaces the one from the
// base class.
TabList::Tab AwardLayer::tabOf(const ActivityEntry& entry) const {
    const bool chestWaits = entry.myId == "month_award" && store_.getRedTip("full_sign_award");
    TabList::Tab tab = HubLayer::tabOf(entry);
    tab.red = chestWaits || the<ActivityAwardData>().isRed(entry.myId);
    return tab;
}

// The refresh comes before the toast and runs for each request answered here, so a claim made on a
// page shows up on it without more work there.
void AwardLayer::cbRequest(Request request, const Json&) {
    updateActivity();
    if (request == Req::ActiveBuyGrowthFund) showToast(getLanText("ActivityTip1"));
}

// A guide on its way to the first page finds none.
void AwardLayer::cbRefused(Request) {
    // With a page already open, a refusal leaves the guide as it is.
    if (!page_) NewbieDialog::removeOpenTouch();
}

void AwardLayer::requestToGetAward(const Claim& claim) {
    // An ordinary claim carries an empty Json here, not false; only a make-up claim carries true.
    const Json replenish = claim.replenish ? Json(true) : Json();
    send(Req::ActiveGetUsualAward,
         {{"award_type", claim.award_type}, {"award_id", claim.award_id}, {"replenish", replenish}}, claim.shown);
}
