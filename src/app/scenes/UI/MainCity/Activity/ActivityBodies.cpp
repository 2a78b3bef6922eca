// How the event hub shows the activities of each id. Who builds a page adds its row.

#include "app/Data/Activities/ActivityData.h"
#include "app/Data/Rules/DisplayTexts.h"
#include "app/Data/Rules/StuffInfo.h"
#include "app/scenes/UI/MainCity/Activity/ActivityLayer.h"
#include "app/scenes/UI/MainCity/Activity/Camera/ARGachaLayer.h"
#include "app/scenes/UI/MainCity/Activity/Luck/LuckyGridMain.h"
#include "app/scenes/UI/MainCity/Activity/Luck/LuckyWheelLayer.h"
#include "app/scenes/UI/MainCity/Activity/Luck/OfferPages.h"
#include "app/scenes/UI/MainCity/Activity/Luck/SmashEggLayer.h"
#include "app/scenes/UI/MainCity/Activity/Pages/LoginDays.h"
#include "app/scenes/UI/MainCity/Activity/Pages/NewActiveMainLayer.h"
#include "app/scenes/UI/MainCity/Activity/Pages/Notices.h"
#include "app/scenes/UI/MainCity/Activity/Pages/SpreeChargeLayer.h"
#include "app/scenes/UI/MainCity/Activity/Pages/SpreeGiftLayer.h"
#include "app/scenes/UI/MainCity/Award/Pages/Milestones.h"
#include "engine/base/Files.h"

namespace {

using enum HubBody::Title;

// Lets a row name its page by the class alone. It is constexpr because the table below is.
template <class Page>
constexpr auto page = HubBody::page<Page>;

// The icon is the picture of the id, unless the row has another: a stuff id or a path. A page with a title bar of its
// own has Title::none.
constexpr HubBody bodies[]{
    {"first_7_award", "12_card", entry, page<SevenGachaLayer>},
    {"firest_30_award", "coin", entry, page<WeaponLayer>},
    {"login", {}, entry, page<WeaponLayerInTime>},
    {"continue_7_login", {}, entry, page<SevenLogonLayer>},
    {"cir_8_award", {}, entry, page<AddUpLayer>},
    {"growth_fund", "IMGUI/MainCityRes/Award/growthFund.png", none, page<GrowthFundLayer>},
    {"ar_gacha", "IMGUI/MainCityRes/ActivityRes/arIcon.png", none, page<ARGachaLayer>},
    {"placeholder", "IMGUI/MainCityRes/ActivityRes/charge.png", entry, page<BackChargeLayer>},
    {"concern_gift", {}, none, page<ConcernGiftLayer>},
    {"lucky_wheel", {}, none, page<LuckyWheelLayer>},
    {"lucky_wheel_sale", {}, none, page<LuckyWheelScoreMain>},
    {"lucky_grid", {}, none, page<LuckyGridMain>},
    {"smash_egg", {}, none, page<SmashEggLayer>},
    {"flash_sale", {}, none, page<ServiceBuysMain>},
    {"continuous_charge", {}, none, page<SpreeChargeLayer>},
    {"continuous_charge_Ex", {}, none, page<SpreeChargeExLayer>},
    {"birth_continuous_charge", {}, none, page<SpreeGiftLayer>},
    {"variant_sale", "IMGUI/MainCityRes/ActivityRes/discount_sale.png", none, page<NewActiveMainLayer>},
    {"open_discount_sale", "IMGUI/MainCityRes/ActivityRes/discount_sale.png", none, page<NewActiveMainLayer>},
};

// Whatever else the server lists counts or sells something.
constexpr HubBody others{{}, {}, none, page<NewActiveMainLayer>};
// Like the row above it, this one has no id, since bodyOf() picks it by a rule and not by a
// search.
constexpr HubBody notice{{}, "IMGUI/Stuff/Item/box5.png", entry, page<GoToWhereLayer>};

}  // namespace

// The order decides. An id that getIsPureText() accepts gets the notice page before the table is
// even searched; after that the first row with exactly this id wins, and an id without a row gets
// the common page. "lucky_grid", once past the first test, thus leads to LuckyGridMain. The result
// refers to a constant that lives as long as the program, so callers may keep it.
const HubBody& ActivityLayer::bodyOf(std::string_view id) const {
    if (ComFunc::getIsPureText(id)) return notice;
    const auto body = std::ranges::find(bodies, id, &HubBody::id);
    return body == std::end(bodies) ? others : *body;
}

// Takes the tab that the hub makes and settles its text and its icon. The steps for the icon build
// on each other and must stay in this order: a name is turned into a path, and only the finished
// path is tested.
TabList::Tab ActivityLayer::tabOf(const ActivityEntry& entry) const {
    TabList::Tab tab = HubLayer::tabOf(entry);
    if (entry.value["label"].exists()) tab.text = entry.value["label"].toText();
    // Only an id that passes as a plain name may become part of a path. "smash_egg", whose row has
    // no icon, gives "IMGUI/MainCityRes/ActivityRes/smash_egg.png".
    if (tab.icon.empty() && isPlainName(entry.myId)) tab.icon = "IMGUI/MainCityRes/ActivityRes/" + entry.myId + ".png";
    // A path has a slash, so whatever has none is taken for a stuff id, such as "coin", and
    // replaced by the picture of that stuff.
    if (tab.icon.find('/') == std::string::npos) tab.icon = ComFunc::getStuffInfoById(tab.icon).picture_;
    // Comes last so that it covers icons from all the sources above, including an id for which
    // there is no picture among the files.
    if (!the<Files>().exists(tab.icon)) tab.icon = "IMGUI/MainCityRes/ActivityRes/sevenTask.png";
    return tab;
}
