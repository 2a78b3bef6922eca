// The city's buttons and buildings, a row for each: where it is, its lock, when it is shown and red, and what it opens.

#include "app/Common/Buttons/TapControl.h"
#include "app/Common/Screens/ResDirector.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Activities/ActivityAwardData.h"
#include "app/Data/Activities/ActivityData.h"
#include "app/Data/Activities/HappySkyData.h"
#include "app/Data/Companions/HaremData.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Draws/BarGachaData.h"
#include "app/Data/Draws/PrayGodOrderData.h"
#include "app/Data/Draws/WeaponGachaData.h"
#include "app/Data/Events/WorshipData.h"
#include "app/Data/Events/ZhaoCaiData.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Items/ItemData.h"
#include "app/Data/Leader/LeaderData.h"
#include "app/Data/Leader/LeaderGodData.h"
#include "app/Data/Player/User.h"
#include "app/Data/Shops/ChargeData.h"
#include "app/Data/StarSigns/StarFaceData.h"
#include "app/Data/Temple/GachaData.h"
#include "app/Data/Temple/TempleData.h"
#include "app/Session.h"
#include "app/scenes/UI/MainCity/Award/AwardLayer.h"
#include "app/scenes/UI/MainCity/City/ChargeFristLayer.h"
#include "app/scenes/UI/MainCity/City/City.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "app/scenes/UI/MainCity/WilOpen/WillOpenLayer.h"

namespace {

// Both the row without a button and pickArena(), which taps it, use this. Among the buildings 3 is
// the tag of dailyTrials, so the number names this row only together with `Place::none`.
constexpr int threeTeamArenaTag = 3;

UserData& player() {
    return the<UserData>();
}

// Rows that ask this in `shown` stay out of the city while the session's flag is set. It is read
// anew on each ask, so the flag may change after the rows are built.
bool inReview() {
    return the<Session>().GoToApple;
}

// The feature is a template argument so that each use is a plain function of `Quiet`, which a row
// can name as its `unlocked` without a lambda.
template <Feature feature>
bool byGuide(Quiet quiet) {
    return ComFunc::checkOpen(feature, quiet);
}

// Same shape as byGuide(), but the question goes to getIsOpen() and not to checkOpen(). The
// expedition and the two world map rows use it.
template <Feature feature>
bool byRoom(Quiet quiet) {
    return ComFunc::getIsOpen(feature, quiet);
}

// The level itself is enough: with `level` 30 a player at 30 passes and one at 29 does not. A
// refusal shows a toast only with `Quiet::no`, so code that merely wants to know the lock's state
// must pass `Quiet::yes`.
bool byLevel(int64_t level, Quiet quiet) {
    if (user().lv_ >= level) return true;
    if (quiet == Quiet::no) showToast(getLanText("ComFuncHeroLvOpen", level));
    return false;
}

// A feature answers null when nothing is to open, and then the director is left alone. Otherwise
// the scene is moved into it.
void push(Owned<Scene> scene) {
    if (scene) the<Director>().push(std::move(scene));
}

bool templeIsRed() {
    TempleData& temple = the<TempleData>();
    // Runs on each ask, ahead of the reads below, so that getCfgRedTip() is not read before it.
    temple.setCfgRedTip();
    return temple.getRedTip() || the<GachaData>().getRedTip() || temple.getCfgRedTip();
}

// The check answers an optional, and a value in it counts as the event running. The messageComeBtn
// row uses this twice: with `!GAME_OPEN` to show the button, and alone in watchEvent(), which has
// to know when to close the screen.
bool craftingRuns() {
    return player().checkShowMessageCome().has_value();
}

// Serves both as the button's `shown` and as the condition for watchEvent(), so the button and its
// open screen go by the same answer.
bool featuredDrawRuns() {
    return player().checkShowTimePray().has_value();
}

bool jackpotRuns() {
    return player().checkShowTimeZhaoCai().has_value();
}

}  // namespace

std::span<const City::Entry> City::entries() {
    // Built on the first call and unchanged from then on, so the span stays valid until the
    // program ends. Whatever may change meanwhile, such as a level, an event or a flag, must
    // therefore be read inside a row's functions; a value worked out while the rows are built
    // would stay frozen.
    static const std::vector<Entry> all = [] {
        std::vector<Entry> rows;
        // The order of this list, and the order within each part, is the order of the rows. part()
        // returns a fresh vector, so its rows can be moved out.
        for (const auto part : {barEntries, eventEntries, buildingEntries})
            std::ranges::move(part(), std::back_inserter(rows));
        return rows;
    }();
    return all;
}

// clang-format off
std::vector<City::Entry> City::barEntries() {
    using enum Place;
    const auto buy = [](int tag, std::string_view holder, auto action) {
        return Entry{.place = top, .tag = tag, .name = holder, .picture = "IMGUI/MainCityRes/City/addBtn.png",
                     .sound = "sureBtn", .action = action};
    };
    // Designated initializers must follow the order in which Entry declares its fields, or the row
    // does not compile; a field left out takes its default. The vector copies its rows out of the
    // braced list, so whatever an action captures must be copyable. In the first row the tip needs
    // more than 10 tickets: 10 are not enough, 11 are, if the feature is open.
    return {
        {.place = top, .tag = TagFightBtn, .name = "btnFight", .picture = "Img/UiSpine/zhanyi/zhanyi.ExportJson",
         .sound = "fightStartBtn",
         .redEachSecond = [] { return user().ticket_ > 10 && byGuide<Feature::ticket>(Quiet::yes); },
         .doubles = {"normal_dungeon", "elite_dungeon"},
         .action = [](City&, const Json&) { push(FromCity::campaign()); }},
        {.place = top, .tag = TagWillOpen, .name = "willopenBtn",
         .action = [](City& city, const Json&) { city.watch(&open<WillOpenLayer>(city)); }},
        buy(TagBuyStamina, "btnStamina", [](City& city, const Json&) { city.watch(FromCity::buyStamina(city)); }),
        buy(TagBuyGold, "btnGold", [](City& city, const Json&) { city.watch(FromCity::buyGold(city)); }),
        buy(TagBuyCoin, "btnCoin", [](City& city, const Json&) { city.watch(FromCity::topUp(city, {})); }),

        {.place = bottom, .tag = TagLBtnBase + 1, .name = "playBtn", .picture = "IMGUI/MainCityRes/City/lBtn1.png",
         .unlocked = byGuide<Feature::leaderEquip>,
         .red = [] { return the<LeaderData>().getRedTip() || the<LeaderData>().checkRedTipDec(); },
         .action = [](City& city, const Json&) { city.openMainHero(); }},
        {.place = bottom, .tag = TagLBtnBase + 2, .name = "heroBtn", .picture = "IMGUI/MainCityRes/City/lBtn2.png",
         .unlocked = byGuide<Feature::hero>,
         .red = [] { return CityTips::offices() || the<CardData>().checkRedTip() || the<CardData>().getArmorRedTip(); },
         .action = [](City& city, const Json&) {
             // A second tap while `heroList` is set opens nothing, so two lists never lie on top
             // of each other. The pointer has to be empty again once the list has closed, or the
             // button would stay dead.
             if (!city.heroList) city.heroList = city.watch(FromCity::heroList(city), guide | walkers);
         }},
        {.place = bottom, .tag = TagLBtnBase + 3, .name = "templeBtn", .picture = "IMGUI/MainCityRes/City/lBtn3.png",
         .unlocked = byGuide<Feature::temple>,
         .red = templeIsRed,
         .action = [](City& city, const Json&) { city.heroTempleList = city.watch(FromCity::templeGods(city)); }},
        {.place = bottom, .tag = TagLBtnBase + 4, .name = "godWeaponBtn", .picture = "IMGUI/MainCityRes/City/lBtn4.png",
         .unlocked = byGuide<Feature::godWeapon>,
         .red = [] { return the<LeaderGodData>().getRedTip(); },
         .action = [](City& city, const Json&) { city.watch(FromCity::godWeapons(city), figures); }},
        {.place = bottom, .tag = TagLBtnBase + 9, .name = "gemDigBtn", .picture = "IMGUI/MainCityRes/City/lBtn9.png",
         .unlocked = byGuide<Feature::gemDig>,
         .shown = [] { return UserData::getShowFeaturesEN(2); },
         .red = [] { return CityTips::freeDig() || the<ItemData>().checkGemRedTip(); },
         .asks = Req::GemMineInfo,
         .action = [](City&, const Json&) { push(FromCity::gemMine()); }},
        {.place = bottom, .tag = TagLBtnBase + 8, .name = "haremBtn", .picture = "IMGUI/MainCityRes/City/lBtn8fb.png",
         .unlocked = [](Quiet quiet) { return byLevel(the<HaremData>().openLv(), quiet); },
         .shown = [] { return !inReview() && UserData::getShowFeaturesEN(3); },
         .red = [] { return the<HaremData>().getRedTip() || the<HaremData>().getFindBeautiy(); },
         .asks = Req::BeautyInfo,
         .action = [](City& city, const Json&) { city.haremLayer = city.watch(FromCity::companions(city), figures); }},
        {.place = bottom, .tag = TagLBtnBase + 5, .name = "starBtn", .picture = "IMGUI/MainCityRes/City/lBtn5.png",
         .unlocked = byGuide<Feature::star>,
         .redEachSecond = [] { return the<StarFaceData>().getRedTip(); },
         .doubles = {"star"},
         .asks = Req::StarStarInfo,
         .action = [](City& city, const Json&) {
             // Runs when the picker reports a room: the picker only gives the id, and the city
             // opens that room and watches it. The function holds the city by reference, so it
             // must not run once the city is gone; the callback below is tied to the city for
             // that.
             const auto enter = [&city](const std::string& room) { city.watch(FromCity::starRoom(city, room)); };
             FromCity::starRoomPicker(city, {city, enter});
         }},
        {.place = bottom, .tag = TagLBtnBase + 6, .name = "friendBtn", .picture = "IMGUI/MainCityRes/City/lBtn6.png",
         .unlocked = byGuide<Feature::friend_>,
         .red = CityTips::friends,
         .asks = Req::FriendGetFriendList,
         .action = [](City& city, const Json&) { city.watch(FromCity::friends(city)); }},
        {.place = bottom, .tag = TagLBtnBase + 7, .name = "packBtn", .picture = "IMGUI/MainCityRes/City/lBtn7.png",
         .red = [] { return the<ItemData>().getRedTip(); },
         .action = [](City& city, const Json&) { city.watch(FromCity::bag(city), guide); }},

        {.place = left, .tag = TagLeftBtnBase + 1, .name = "emailBtn", .picture = "IMGUI/MainCityRes/City/leftBtn1.png",
         .sound = "huodongopenBtn",
         .red = CityTips::mail,
         .action = [](City& city, const Json&) { city.watch(FromCity::mail(city)); }},
        {.place = left, .tag = TagLeftBtnBase + 2, .name = "recordBtn", .picture = "IMGUI/MainCityRes/City/leftBtn2.png",
         .unlocked = byGuide<Feature::gift>,
         .action = [](City& city, const Json&) { city.openGiftRecords(); }},
        {.place = left, .tag = TagLeftBtnBase + 5, .name = "backAwardBtn", .picture = "IMGUI/MainCityRes/City/leftBtn5.png",
         .shown = [] { return player().checkBackAward(); },
         .red = [] { return the<BackAwardData>().getRedTip(); },
         .action = [](City& city, const Json&) {
             city.backAwardLayer = city.watch(FromCity::comebackAwards(city), guide);
         }},
    };
}

// The right bar, from the edge inwards.
std::vector<City::Entry> City::eventEntries() {
    using enum Place;
    // Makes the action for one activity page. The key is copied into the returned function,
    // because the row outlives this call.
    const auto page = [](std::string key) {
        return [key](City& city, const Json&) { city.watch(FromCity::activities(city, key)); };
    };
    // One key drives the whole row: the button is shown while getAllActivityInfoById() finds the
    // key, is red by that key's tip and opens that key's page. Number 13 with "charge" gives the
    // tag TagRightBtnBase + 13. A further activity of this sort needs one more line below.
    const auto listed = [page](int number, std::string_view name, std::string_view picture, std::string key) {
        return Entry{.place = right, .tag = TagRightBtnBase + number, .name = name, .picture = picture,
                     .shown = [key] { return the<ActivityData>().getAllActivityInfoById(key) != nullptr; },
                     .redEachSecond = [key] { return the<ActivityData>().getRedTip(key); },
                     .action = page(key)};
    };
    // A button's position comes from its place in this list and not from its number: 20 stands
    // between 14 and 15, and 5 comes after 19. The fristChargeBtn row goes by `has_charged_`: at 0
    // the button is shown without a tip, at 1 it is shown red, at 2 it is not shown. The tip of
    // vipGiftBtn is constantly true, so that button is red whenever it is shown.
    return {
        {.place = right, .tag = TagRightBtnBase + 1, .name = "activityBtn", .picture = "IMGUI/MainCityRes/City/rightBtn1.png",
         .sound = "huodongopenBtn",
         .red = [] { return the<ActivityData>().getRedTip(); },
         .action = [](City& city, const Json&) { city.openActivities(); }},
        {.place = right, .tag = TagRightBtnBase + 2, .name = "awardBtn", .picture = "IMGUI/MainCityRes/City/rightBtn2.png",
         .sound = "huodongopenBtn",
         .redEachSecond = [] { return the<ActivityAwardData>().isAnyRed(); },
         .action = [](City& city, const Json&) { city.openAwards(); }},
        {.place = right, .tag = TagRightBtnBase + 3, .name = "happyBtn", .picture = "IMGUI/MainCityRes/City/rightBtn3.png",
         .shown = [] { return player().checkShowHappySky(); },
         .redEachSecond = [] { return the<HappySkyData>().getRedTip(); },
         .asks = Req::ActiveGetJoyInfo,
         .action = [](City& city, const Json&) { city.watch(FromCity::carnival(city)); }},
        {.place = right, .tag = TagRightBtnBase + 4, .name = "wuShengBtn", .picture = "IMGUI/MainCityRes/City/rightBtn4.png",
         .shown = [] { return player().checkShowWuSheng(); },
         .action = [](City& city, const Json&) { city.watch(FromCity::powerRanking(city)); }},
        {.place = right, .tag = TagRightBtnBase + 6, .name = "vipGiftBtn", .picture = "IMGUI/MainCityRes/City/rightBtn6.png",
         .shown = [] { return !inReview() && the<ChargeData>().firstVipPackOnSale(); },
         .red = [] { return true; },
         .action = [](City& city, const Json&) {
             // The pack is looked up again at the tap, since the row keeps nothing from when the
             // button was shown. If none is on sale by then, page 1 is used.
             city.watch(FromCity::topUp(city, the<ChargeData>().firstVipPackOnSale().value_or(1)));
         }},
        {.place = right, .tag = TagRightBtnBase + 7, .name = "chargeRBtn", .picture = "IMGUI/MainCityRes/City/rightBtn7.png",
         .action = [](City& city, const Json&) { city.watch(FromCity::topUp(city, {})); }},
        {.place = rightColumn, .tag = TagRightBtnBase + 8, .name = "timeComeBtn", .picture = "IMGUI/MainCityRes/City/rightBtn8.png",
         .shown = [] { return !GAME_OPEN && player().checkShowTimeCome(); },
         .action = [](City& city, const Json&) { city.watch(FromCity::timeDungeon(city)); }},
        {.place = rightColumn, .tag = TagRightBtnBase + 9, .name = "messageComeBtn", .picture = "IMGUI/MainCityRes/PackRes/message.png",
         .shown = [] { return !GAME_OPEN && craftingRuns(); },
         .action = [](City& city, const Json&) { city.watchEvent(FromCity::tokenCrafting(city), craftingRuns); }},
        {.place = rightColumn, .tag = TagRightBtnBase + 12, .name = "timeGachaBtn", .picture = "IMGUI/MainCityRes/City/rightBtn12.png",
         .shown = featuredDrawRuns,
         .redEachSecond = [] { return the<PrayGodOrderData>().getRedTip(); },
         .asks = Req::gachaLimitGachaInfo,
         .action = [](City& city, const Json&) { city.watchEvent(FromCity::featuredDraw(city), featuredDrawRuns); }},
        listed(13, "chargeAwardBtn", "IMGUI/MainCityRes/City/rightBtn13.png", "charge"),
        listed(14, "continuoushargeAwardBtn", "IMGUI/MainCityRes/City/rightBtn14.png", "continuous_charge"),
        listed(20, "continuoushargeExBtn", "IMGUI/MainCityRes/City/rightBtn20.png", "continuous_charge_Ex"),
        listed(15, "consumeAwardBtn", "IMGUI/MainCityRes/City/rightBtn15.png", "consume"),
        {.place = right, .tag = TagRightBtnBase + 16, .name = "zhaoCaiBtn", .picture = "IMGUI/MainCityRes/City/rightBtn16.png",
         .shown = jackpotRuns,
         .redEachSecond = [] { return the<ZhaoCaiData>().getRed(); },
         .asks = Req::ActiveGetJackpotInfo,
         .action = [](City& city, const Json&) { city.watchEvent(FromCity::jackpot(city), jackpotRuns); }},
        {.place = right, .tag = TagRightBtnBase + 17, .name = "luckyWheel", .picture = "IMGUI/MainCityRes/City/rightBtn17.png",
         .shown = [] { return player().checkLuckyWheel(); },
         .action = page("lucky_wheel")},
        {.place = right, .tag = TagRightBtnBase + 18, .name = "luckyGrid", .picture = "IMGUI/MainCityRes/City/rightBtn18.png",
         .shown = [] { return player().checkLuckyGrid(); },
         .action = page("lucky_grid")},
        {.place = right, .tag = TagRightBtnBase + 19, .name = "snatch", .picture = "IMGUI/MainCityRes/City/rightBtn19.png",
         .shown = [] { return player().checkLottery(); },
         .asks = Req::Active_LotteryInfo,
         .action = [](City& city, const Json&) { city.watch(FromCity::lottery(city)); }},
        {.place = right, .tag = TagRightBtnBase + 5, .name = "fristChargeBtn", .picture = "Img/UiSpine/ShouChu/ShouChu.ExportJson",
         .shown = [] { return user().has_charged_ != 2; },
         .redEachSecond = [] { return user().has_charged_ == 1; },
         .asks = Req::MainGetFirstChargeAwardInfo,
         .action = [](City& city, const Json&) { city.chargeFrist(); }},
        {.place = right, .tag = TagRightBtnBase + 30, .name = "fbBtn", .picture = "IMGUI/MainCityRes/City/fbIcon.png",
         .shown = [] { return !inReview() && player().getFBShow(); },
         .redEachSecond = [] { return player().getFBActionCount() > 0; },
         .action = [](City& city, const Json&) { city.showFBAction(); }},
    };
}

// The tags are also used as plain numbers elsewhere: openGiftRecords() calls cbCityMap(7) for the
// rankings, so renumbering a row breaks such a jump. The using-directive lets screens go by their
// bare names, but a City member of the same name would be found first; that is why heroList in
// barEntries() needs its FromCity:: prefix.
std::vector<City::Entry> City::buildingEntries() {
    using enum Place;
    using namespace FromCity;
    // Both rows lead to the same scene and share lock, condition and tip; they differ in where the
    // map starts.
    const auto toMap = [](int id, std::string_view name, MapStart start) {
        return Entry{.place = building, .tag = id, .name = name,
                     .unlocked = byRoom<Feature::SLG>,
                     .shown = UserData::getShowZQOnePointFour,
                     .red = CityTips::worldMap,
                     .action = [start](City&, const Json&) { push(worldMap(start)); }};
    };
    // The armoury's level is read from the server's settings on each ask, not when the rows are
    // built. The tavern is red as soon as its free draws differ in any way from a default
    // FreeDraws. threeTeamArena has no place in the city; it is a row so that tap() can reach it
    // and have its request answered first. The killGeneral scene is pushed from the loader's
    // callback, because it expects its resources to be loaded.
    return {
        {.place = building, .tag = 1, .name = "smithy",
         .unlocked = byGuide<Feature::smithy>,
         .action = [](City& city, const Json& treasures) {
             // The one row that reads its second argument: true opens the treasures, and whatever
             // toBool() takes for false opens the weapons.
             city.smithyEqList = city.watch(smithy(city, treasures.toBool() ? SmithyTab::treasures : SmithyTab::weapons));
         }},
        {.place = building, .tag = 2, .name = "armoury",
         .unlocked = [](Quiet quiet) { return byLevel(the<DICT>().serverMainCfg["weapon_gacha_open"].toInt(), quiet); },
         .shown = [] { return false; },  // only jumps lead here
         .redEachSecond = [] { return the<WeaponGachaData>().getRed(); },
         .action = [](City& city, const Json&) { city.watch(weaponDraw(city)); }},
        {.place = building, .tag = 3, .name = "dailyTrials",
         .unlocked = byGuide<Feature::fly>,
         .redEachSecond = CityTips::dailyTrials,
         .doubles = {"fly", "food", "party", "sky"},
         .action = [](City& city, const Json&) { city.watch(dailyTrials(city)); }},
        {.place = building, .tag = 4, .name = "tavern",
         .unlocked = byGuide<Feature::prayGod>,
         .redEachSecond = [] { return the<BarGachaData>().getRedTip() != BarGachaData::FreeDraws{}; },
         .asks = Req::GachaGetGachaInfo,
         .action = [](City& city, const Json&) { city.watch(heroDraws(city), guide); }},
        {.place = building, .tag = 5, .name = "expedition",
         .unlocked = byRoom<Feature::corwAttack>,
         .shown = [] { return UserData::getShowFeaturesEN(2); },
         .red = CityTips::expedition,
         .doubles = {"night_strike", "who"},
         .action = [](City& city, const Json&) { city.watch(expedition(city)); }},
        {.place = building, .tag = 6, .name = "palace",
         .unlocked = byGuide<Feature::godWeaponPalace>,
         .red = [] { return CityTips::palace() || the<LeaderGodData>().getRedTip(); },
         .doubles = {"god_weapon"},
         .asks = Req::GodPalceInfo,
         .action = [](City&, const Json&) { push(godWeaponPalace()); }},
        {.place = building, .tag = 7, .name = "rankings",
         .unlocked = byGuide<Feature::rank>,
         .asks = Req::MainTotalTops,
         .action = [](City& city, const Json&) { city.watch(rankings(city, std::exchange(city.exTag, {}))); }},
        {.place = building, .tag = 8, .name = "market",
         .redEachSecond = [] { return CityTips::shop("normal_shop"); },
         .asks = Req::ShopShopInfo,
         .action = [](City& city, const Json&) {
             // Taking the wanted shop out also empties the field. With "guild_shop" stored, this
             // opening shows that shop, and the next plain tap is back at "normal_shop". The
             // rankings row treats `exTag` in the same way.
             const std::string type = std::exchange(city.gotoShopType, {});
             city.shopLayer = city.watch(shop(city, type.empty() ? "normal_shop" : type));
         }},
        {.place = building, .tag = 9, .name = "guild",
         .unlocked = byGuide<Feature::union_>,
         .redEachSecond = [] { return CityTips::guild() || CityTips::shop("guild_shop"); },
         .doubles = {"guild", "guild_dragon_defense"},
         .asks = Req::CheckGuildInfo,
         .action = [](City& city, const Json&) { city.GoToUn(); }},
        {.place = building, .tag = 10, .name = "arena",
         .unlocked = byGuide<Feature::pvp>,
         .redEachSecond = [] {
             // CityTips::arena() covers the single and the nine-position arena; the shops are
             // asked one by one, and the first red one settles it.
             return CityTips::arena() || CityTips::shop("pvp_shop") || CityTips::shop("war_shop") || CityTips::shop("chaos_shop");
         },
         .action = [](City& city, const Json&) { arenaPicker(city, {city, [&city](int choice) { city.pickArena(choice); }}); }},
        {.place = none, .tag = threeTeamArenaTag, .name = "threeTeamArena", .sound = {},
         .asks = Req::ChaosGetChaosInfo,
         .action = [](City& city, const Json&) { city.watch(threeTeamArena(city)); }},
        {.place = building, .tag = 11, .name = "killGeneral",
         .unlocked = byGuide<Feature::killGeneral>,
         .redEachSecond = [] { return CityTips::shop("general_shop") || CityTips::killGeneral(); },
         .doubles = {"kill_general"},
         .asks = Req::DungeonKillGeneralInfo,
         .action = [](City& city, const Json&) { ResDirector::loadKillGeneralRes(city, [] { push(killGeneral()); }); }},
        {.place = building, .tag = 12, .name = "worship",
         .unlocked = byGuide<Feature::leaderDec>,
         .redEachSecond = [] { return the<WorshipData>().redTip(); },
         .asks = Req::WorshipWorshipInfo,
         .action = [](City& city, const Json&) { city.watch(worship(city), figures); }},
        toMap(13, "worldMap", MapStart::anywhere),
        toMap(14, "cityWall", MapStart::ownWall),
    };
}
// clang-format on

void City::openMainHero(bool isDec) {
    using FromCity::LeaderTab;
    // The pointer is kept because cleanCityChildren() removes the screen through it.
    mainHeroLayer =
        watch(FromCity::leader(*this, isDec ? LeaderTab::decorations : LeaderTab::equipment), guide | figures);
}

void City::openGiftRecords() {
    // The records screen calls this as it closes. The friends exit uses the tag of the friendBtn
    // row, so it takes the same way as a tap on that button; the other exit goes to the rankings.
    const auto leave = [this](FromCity::GiftsExit exit) {
        if (exit == FromCity::GiftsExit::friends) return menuCallback(TagLBtnBase + 6);
        // 7 is the tag of the rankings building. Its action, which waits for the answer to
        // MainTotalTops, takes the 3 out of `exTag` as the category and leaves the field empty, so
        // the 3 counts for one opening.
        cbCityMap(7);
        exTag = 3;
    };
    watch(FromCity::giftRecords(*this, {*this, leave}));
}

void City::openActivities() {
    const int step = user().newbie_step_;
    // While `first_newbie_` is set, activities open only at steps 6 to 8 and at 19: at 7 the page
    // opens, at 9 the call is ignored. `second_newbie_` blocks them at any step.
    const bool tutorialAllows = (step >= 6 && step <= 8) || step == 19;
    if (user().second_newbie_ || (user().first_newbie_ && !tutorialAllows)) return;
    // An empty key opens the first page. Taking the key out resets it, so the next opening is not
    // sent to the same page again.
    watch(FromCity::activities(*this, std::exchange(gotoActivityType, {})), guide);
}

// The button rests until the guide has had its say.
void City::openAwards() {
    // `onClose` is set here and not through watch(), so this handler has to report the closing
    // itself, which it does with screenClosed() at its end.
    open<AwardLayer>(*this).onClose = [this](Changed) {
        auto& awardBtn = dynamic_cast<TapControl&>(*button("awardBtn"));
        awardBtn.setBtnDisable(true);
        // Runs 0.3 seconds later and holds the button by reference, so the button must still exist
        // then.
        after(0.3, [&awardBtn] { awardBtn.setBtnDisable(false); });
        screenClosed(guide);
    };
}

void City::pickArena(int choice) {
    if (choice == 1) watch(FromCity::singleArena(*this));
    if (choice == 2) watch(FromCity::warlordsArena(*this));
    // This arena needs ChaosGetChaosInfo answered first, so it goes through its row; the other two
    // name no request and are opened directly. A number outside 1 to 3 opens nothing.
    if (choice == 3) tap({Place::none}, threeTeamArenaTag);
}

// Each way that stays in the city reports jumpEnded(): when no list opens, as no `onClose` will
// come then, and when the list closes without the player having joined. A player who already has a
// guild skips the list.
void City::GoToUn() {
    if (!user().guild_id_.empty()) return enterGuild();
    CLayerBase* list = FromCity::guildList(*this);
    if (!list) return jumpEnded();
    // Set by hand because the closing has two outcomes: `Changed::yes` leads on to the guild's
    // scene, and only the other counts as a return to the city.
    list->onClose = [this](Changed joined) {
        if (joined == Changed::yes) return enterGuild();
        jumpEnded();
        screenClosed(nothing);
    };
}

// The scene relies on its resources, so it is created inside the callback, once they are loaded,
// and not before.
void City::enterGuild() {
    ResDirector::loadUnRes(*this, [] { push(FromCity::guild()); });
}

void City::chargeFrist() {
    // The layer can lead to the top-up without knowing that screen: its callback uses TagBuyCoin,
    // whose row opens it with no VIP page given.
    watch(&open<ChargeFristLayer>(*this, WeakCallback<>{*this, [this] { menuCallback(TagBuyCoin); }}));
}
