/*
 * Turns a tap in the guild's hall into a check, a request and then a screen. cbMap() looks the
 * building up in the rules and either refuses with a toast or sends the building's request;
 * cbRequest() opens the screen once the reply is in. Screens passed to show() bring updateUI()
 * back when they close, which renews marks and locks. Nothing is drawn from the guild's data by
 * updateUI() until GuildEnterGuild has been answered, and a player found without a guild is led
 * out by leave().
 */
#include "app/scenes/UI/MainCity/LaborUnion/Hall/AUNLayer.h"

#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Icons/LittleLock.h"
#include "app/Common/Screens/AfterMerge.h"
#include "app/Common/Screens/JumpFunc.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Guild/GuanGongData.h"
#include "app/Data/Guild/LaborUnionData.h"
#include "app/Data/Guild/LoongData.h"
#include "app/Data/Guild/MonsTowerData.h"
#include "app/Data/Guild/RedBagData.h"
#include "app/Data/Guild/TripodData.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/GameTime.h"
#include "app/Data/Shops/ShopData.h"
#include "app/Network/TeamHttpComm.h"
#include "app/Openers/GuildHall.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "app/scenes/UI/MainCity/LaborUnion/GroupBuy/GroupBuyLayer.h"
#include "app/scenes/UI/MainCity/LaborUnion/GuanGong/GuanGongLayer.h"
#include "app/scenes/UI/MainCity/LaborUnion/Hall/AUNMap.h"
#include "app/scenes/UI/MainCity/LaborUnion/Hall/AUNScene.h"
#include "app/scenes/UI/MainCity/LaborUnion/MoneyTree/MoneyTreeLayer.h"

namespace {

constexpr char guildShop[] = "guild_shop";

int guildLevel() {
    return the<LaborUnionData>().getMyUnInfo().lv;
}

// A building whose asks is empty opens without a request. tooLow is the key of the text for a
// guild below level, and may stay empty where level is 0.
struct Rule {
    int building;
    std::optional<Request> asks;
    bool isEvent = true;  // closed on the day of a change of guild
    int level = 0;        // of the guild
    std::string_view tooLow{};
};
// With level 4 for the tower, a guild of level 3 is shown MonsTowerTip28 and one of level 4 goes
// in. Rows that stop after the request are events without a level.
constexpr Rule rules[] = {
    {AUNLayer::moneyTree, Req::GuildMyGuildTree, true, 2, "LabUnTipA2"},
    {AUNLayer::tripod, Req::GuildMyGuildTripod},
    {AUNLayer::shop, Req::ShopShopInfo, false},
    {AUNLayer::dragonGate, Req::GuildMyLoongSystem},
    {AUNLayer::donations, Req::GuildMyDonateSystem},
    {AUNLayer::information, {}, false},
    {AUNLayer::tower, Req::GuildMonsTowerInfo, true, 4, "MonsTowerTip28"},
    {AUNLayer::technology, Req::GuildTechInfo, true, 3, "LabUnTipE6"},
};

// Used for taps and for red marks alike, so a building that would turn the player away today does
// not call him. A number that is not in the rules is not refused here.
bool refusesToday(int building) {
    const auto rule = std::ranges::find(rules, building, &Rule::building);
    return rule != std::end(rules) && rule->isEvent && !user().can_join_guild_active_;
}

// Why the building is closed to this guild or player; empty when it is open.
std::string closedBy(const Rule& rule) {
    // The dragon gate is judged by LoongData alone; a level in its rule would have no effect here.
    if (rule.building == AUNLayer::dragonGate) return LoongData::isLoongOpen().message;
    return guildLevel() < rule.level ? getLanText(rule.tooLow) : "";
}

// On the upper right corner of a name, past its last letter, or of a button, which lies around its node.
void showRedTip(Node& face, bool red) {
    UIRedTipEx::extend(face, face.size.width > 0 ? Point{face.size.width + 4, face.size.height} : Point{34, 34}, red);
}

}  // namespace

void AUNLayer::init() {
    name = "hall";
    size = designSize;
    map_ = &add<AUNMap>([this](int building) { cbMap(building); });
    ui_ = Ui::load(*this, "CSB/MainCity/LaborUnion/AUNLayer.csb");
    ui_.button("backBtn", {.picture = "IMGUI/BattleField/Mission/back.png"}, [] { leaveScene(); });
    ui_.button("redBagBtn", {.picture = "IMGUI/MainCityRes/LaborUnionRes/UnRedBagRes/get_on.png"}, [this] {
        if (isMember()) show(FromHall::redPackets(*this));
    });
    ui_.button("groupBuyBtn", {.picture = "IMGUI/MainCityRes/LaborUnionRes/GroupBuyRes/goicon.png"}, [this] {
        if (isMember()) send(Req::guild_guild_groupon_info);
    });
    ComFunc::runTimeTextAction(ui_.get("groupBuyTime"));
    showRedTip(ui_.get("redBagBtn"), the<RedBagData>().getMyRedEnvelopeRed());
    // Called once by hand, so that the group buy is shown or hidden before the timer first fires.
    updataCountdown();
    every(1, [this] { updataCountdown(); });
    afterMerge(*this, {Req::GuildQuit, Req::GuildDelGuild}, [this] { leave(); });
    // Such news changes marks only. updateUI() would also follow a waiting jump, so showTips() is
    // called instead.
    for (const char* news : {"member_data", "envelope_data"})
        the<TeamHttpComm>().watchGuild(news, {*this, [this] { showTips(); }});
    // That reply brings all that the guild counts by the day.
    afterMerge(*this, {Req::NewDayInfo}, [this] { send(Req::GuildEnterGuild); });
}

// exchange() returns the old value, so the request goes out at the first entry and not when the
// layer is entered again.
void AUNLayer::onEnter() {
    if (!std::exchange(entered_, true)) send(Req::GuildEnterGuild);
}

// Pops nothing unless the hall itself is the running scene. With another one on top, isMember()
// tries again at the next tap or refusal.
void AUNLayer::leave() {
    Scene& scene = the<Director>().running();
    if (dynamic_cast<AUNScene*>(&scene)) the<Director>().pop(scene);
}

// More than a question: without a guild it also starts the way out, so callers must stop when it
// returns false.
bool AUNLayer::isMember() {
    if (user().guild_id_.empty()) leave();
    return !user().guild_id_.empty();
}

// An opener may return null; then there is nothing to wait for.
void AUNLayer::show(CLayerBase* screen) {
    if (screen) screen->onClose = [this](Changed) { updateUI(); };
}

// The order decides which reason is heard: on the day of a change of guild an event answers with
// LabUnTipA1, even if the guild's level is too low as well. Unknown numbers and players without a
// guild get no toast.
void AUNLayer::cbMap(int building) {
    const auto rule = std::ranges::find(rules, building, &Rule::building);
    if (rule == std::end(rules) || !isMember()) return;
    MusicDirector::playUIEffect("gongnengopenBtn");
    if (refusesToday(building)) return showToast(getLanText("LabUnTipA1"));
    if (const std::string reason = closedBy(*rule); !reason.empty()) return showToast(reason);
    if (rule->asks)
        send(*rule->asks);
    else
        show(FromHall::ownGuild(*this));
}

void AUNLayer::cbRequest(Request request, const Json&) {
    const auto push = [](Owned<Scene> scene) {
        if (scene) the<Director>().push(std::move(scene));
    };
    switch (request) {
    case Req::GuildEnterGuild:
        // Must stand before updateUI(), which sets peopled_. The same reply comes again with a new
        // day, and would otherwise start a second timer.
        if (!peopled_) every(1, [this] { update(); });
        updateUI();
        update();
        break;
    case Req::GuildMyGuildTripod: show(FromHall::tripod(*this)); break;
    case Req::ShopShopInfo: show(FromCity::shop(*this, guildShop)); break;
    case Req::GuildMyGuildTree: open<MoneyTreeLayer>(*this); break;
    case Req::GuildMyDonateSystem: show(&open<GuanGongLayer>(*this)); break;
    case Req::GuildMyLoongSystem: push(FromHall::dragonPulse({*this, [this] { updateUI(); }})); break;
    case Req::GuildMonsTowerInfo: push(FromHall::monsterTower()); break;
    case Req::GuildTechInfo: show(FromHall::technology(*this)); break;
    case Req::guild_guild_groupon_info: open<GroupBuyLayer>(*this); break;
    default: break;
    }
}

// Whoever has been expelled while he stood here learns it by a refusal.
void AUNLayer::cbRefused(Request request) {
    // A refused entry drops the waiting jump, or a later updateUI() would still follow it.
    if (request == Req::GuildEnterGuild) the<JumpFunc>().takeKind();
    isMember();
}

// Renews the marks that depend on stored data. The tower's is left to update(), which looks at it
// by the second.
void AUNLayer::showTips() {
    const std::pair<int, bool> red[]{
        {shop, the<ShopData>().checkShopRedTip(guildShop)},
        {information, the<LaborUnionData>().getGuildApplicationRed()},
        {tripod, the<TripodData>().getMyDingRed()},
        {donations, the<GuanGongData>().getGuanGongRed()},
        {dragonGate, the<LoongData>().getLoongRed()},
        {technology, FromHall::technologyRedTip()},
    };
    for (const auto& [building, isRed] : red) showRedTip(map_->nameOf(building), isRed && !refusesToday(building));
    showRedTip(ui_.get("redBagBtn"), the<RedBagData>().getMyRedEnvelopeRed());
    for (const auto& [building, event] : {std::pair(donations, "guild"), {dragonGate, "guild_dragon_defense"}}) {
        Node& face = map_->nameOf(building);
        UIRedTipEx::extendDouble(face, {face.size.width / 2, face.size.height + 6},
                                 the<UserData>().checkDouble(event).value_or(0));
    }
    // Buildings left out here have nothing to lock: their level is 0, and they are not the dragon
    // gate with its own opening.
    for (const Rule& rule : rules)
        if (rule.level > 0 || rule.building == dragonGate) {
            const bool isClosed = rule.building == moneyTree ? !LoongData::isLoongOpen().open : !closedBy(rule).empty();
            ComFunc::showLittleLock(&map_->nameOf(rule.building), {20, 22}, isClosed);
        }
}

void AUNLayer::updateUI() {
    showTips();
    // The hall is peopled at the first call only; later ones, after a screen has closed, leave the
    // figures alone.
    if (!std::exchange(peopled_, true)) map_->updateCreatPlayer();

    // takeKind() also removes the wish, so it is followed once. It goes through cbMap() and meets
    // the same checks as a tap.
    const std::string wanted = the<JumpFunc>().takeKind();
    if (wanted == "guild_gg") cbMap(donations);
    if (wanted == "guild_monster") cbMap(tower);
}

// Does nothing until the tower's data has arrived. Then the challenge time is brought up to date
// before the mark is decided.
void AUNLayer::update() {
    MonsTowerData& store = the<MonsTowerData>();
    if (!store.isKnown()) return;
    ComFunc::updateChallengeTime(store.getTowerInfo());
    showRedTip(map_->nameOf(tower), store.checkTowerRedTip() && !refusesToday(tower));
}

// No value means that there is no group buy to show, and the whole node is hidden.
void AUNLayer::updataCountdown() {
    const std::optional<int64_t> left = the<UserData>().checkShowTimeGroupBuy();
    ui_.show("groupBuy", left.has_value());
    if (left) ui_.text("groupBuyTime", ComFunc::getHourMinSec(*left).text());
}
