/*
 * Keeps what the player knows of the world map and answers the screens' questions about it.
 * Replies that the constructor and `takeReplies` listen for bring cells, the own city, tips,
 * messages and guild research; the queries combine these with `MapRules` and the settings. Many of
 * them read the record of the own city's cell and fall back to zero or nothing while that cell
 * isn't loaded. Requests go out through `sendRequest`, which holds back the map's refresh until a
 * reply releases it. The `Offices` functions at the end decide on the heroes' promotions with the
 * same resources.
 */
#include "app/Data/WorldMap/SLGData.h"

#include <algorithm>
#include <cmath>

#include "app/Data/Dict/DICT.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Module/Fields.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/GameTime.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/Language/Language.h"
#include "app/MyApp.h"
#include "app/Network/Replies.h"
#include "app/Network/ServerClock.h"
#include "app/Openers/Toast.h"
#include "app/Session.h"
#include "engine/scene/Director.h"
#include "rules/Calendar.h"

namespace {

int64_t now() {
    return the<ServerClock>().getTimeStamp();
}

// A technology that names no level counts as level 1.
Json technologyRow(const Json& technology) {
    return the<DICT>().guildSkillCfg[std::to_string(technology["lv"].toInt(1))];
}

// That the guild's research goes on faster, and what its member has earned by that.
void tellHurried(const Json& data) {
    if (data["msgEx"].exists()) return;  // it had ended already
    showToast(Language::getLanText("SLGTenTop5"));
    // Works only while `user()` still has the count from before this reply: 120 held and 150 told
    // make a gain of 30. A reply without the number gives 0, and no second toast.
    const int64_t held = user().guildToken_, gain = data["property"]["guildToken"].toInt(held) - held;
    if (gain <= 0) return;
    the<Director>().running().content().after(
        0.3, [gain] { showToast(Language::getLanText("ComFuncGStuffInfoById9") + ':' + std::to_string(gain)); });
}

}  // namespace

SLGData::SLGData() {
    Replies& replies = the<Replies>();
    replies.take(*this, Merge::myCity, [this](const Json& property) { setMyCityImmediatelyInfo(property); });
    replies.take(*this, Merge::worldMapTips, [this](const Json& points) { tips_ = points; });
    // Sets the countdown back to `MapRefresh::afterReply` and lets the map ask again.
    replies.take(*this, Merge::mapThrottle, [this](const Json&) { refresh.setReqState(false); });
    // Offices count from the win on that opens the map, for every hero.
    replies.take(*this, Merge::user, [this](const Json&) {
        const bool isOpen = ComFunc::getIsOpen(Feature::SLG, Quiet::yes);
        // The attributes are worked out again only when the answer flips, not at each reply about
        // the user, and not before the login.
        if (std::exchange(isOpen_, isOpen) != isOpen && the<Session>().HASLOGIN) the<CardData>().updateCardAttributes();
    });
    takeReplies();
}

void SLGData::takeReplies() {
    Replies& replies = the<Replies>();
    replies.on(*this, {Req::SlgBlockInfo}, [this](const Json& data) {
        // A late answer to an earlier drag would empty the screen.
        if (!window_.exists() || the<Replies>().sent() == window_) setMapInfo(data["map_info"]);
        // Messages are taken even when the cells of the answer were out of date.
        setSLGMessage(data["slg_msg"]);
    });
    // These replies are merged into the known cells, where `SlgBlockInfo` replaces them all.
    replies.on(*this,
               {Req::SlgSlgInfo,
                Req::SlgAttack,
                Req::SlgWithdraw,
                Req::SlgSetDefendDecks,
                Req::SlgMigrate,
                Req::SlgScoute,
                Req::SlgDeclareWar,
                Req::SlgWallLvUp,
                Req::RestoreDeckHp,
                Req::SlgHalfTroopTime,
                Req::SlgRestoreWallHp,
                Req::SlgCancelWallUpCd,
                Req::SlgBuyMaxEvent,
                Req::slg_start_attack_muster,
                Req::slg_join_attack_muster,
                Req::slg_withdraw_attack_muster,
                Req::slg_send_attack_muster,
                Req::slg_join_defend_muster,
                Req::slg_withdraw_defende_muster,
                Req::slg_half_muster_troop,
                Req::SlgcollectResources},
               [this](const Json& data) {
                   setEvnetPtInfo(data["map_info"]);
                   setSLGMessage(data["slg_msg"]);
               });
    replies.on(*this, {Req::SlgHalfTroopTime, Req::slg_half_muster_troop}, [this](const Json&) { tellHalved(); });
    replies.on(*this, {Req::SlgReccomendCategory},
               [this](const Json& data) { reccomend_ = data["reccomend"].orElse(Json::object()); });
    replies.on(*this, {Req::SlgUserResumes},
               [this](const Json& data) { enemies_ = data["all_users"].orElse(Json::object()); });
    replies.on(*this, {Req::SlgFindPersion},
               [this](const Json& data) { opponent_ = MapCell::at(data["slg_random_opp"].toText()); });
    replies.on(*this, {Req::GuildTechInfo, Req::GuildUpgradeTech, Req::GuildAccelerateTech},
               [this](const Json& data) { setGuilTechInfo(data["guild"]); });
    replies.on(*this, {Req::GuildAccelerateTech}, tellHurried);
}

// Made from the dictionary at first need and then kept in `settings_`.
const MapSettings& SLGData::settings() const {
    if (!settings_) settings_ = MapSettings::of(the<DICT>().slgComConfig);
    return *settings_;
}

// ---- Cells ----

void SLGData::keepCells(const Json& map_info) {
    // Each place is built afresh, so nothing of the cell's earlier record survives. Cells that the
    // reply doesn't name stay as they are.
    map_info.eachMember([this](std::string_view key, const Json& record) {
        MapPlace place;
        place.cell = MapCell::at(key);
        place.update(record);
        allmapinfo_.insert_or_assign(place.cell, std::move(place));
    });
}

void SLGData::setMapInfo(const Json& map_info) {
    // A reply without cells must not empty the map, so the old ones go only when new ones have
    // come.
    if (map_info.exists()) allmapinfo_.clear();
    setEvnetPtInfo(map_info);
}

// The cells must be in before `setEventLine` is called; it is called even when the reply brought
// none.
void SLGData::setEvnetPtInfo(const Json& map_info) {
    keepCells(map_info);
    setEventLine();
}

// The pointer leads into `allmapinfo_`. Don't keep it across a reply, since `setMapInfo` clears
// that map.
const MapPlace* SLGData::getMapPosInfo(MapCell cell) const {
    const auto found = allmapinfo_.find(cell);
    return found == allmapinfo_.end() ? nullptr : &found->second;
}

// ---- The player's city ----

void SLGData::setMyCityImmediatelyInfo(const Json& property) {
    // Comes first, because the search for the own cell below must use the new position if the city
    // has moved.
    pos_ = MapCell::at(property["city_pos"].toText());
    resources_ = property["city_resource"];
    wall_hp_ = taken<std::optional<int64_t>>(property["wall_hp"]);
    // The server tells the time that is left, and the end is kept instead: 600 left at 1000 gives
    // 1600. Without a value it ends now.
    wall_up_end_ = now() + property["wall_up_cd"].toInt();
    // The own city's cell has its own copy of the wall's strength, which would otherwise lag
    // behind `wall_hp_` until the next map reply.
    if (const auto own = allmapinfo_.find(pos_); own != allmapinfo_.end())
        take(own->second.wall_hp, property["wall_hp"]);
}

int64_t SLGData::getMySGRes(std::string_view resource) const {
    return resources_[resource].toInt();
}

// The whole number of marches and how many are free: a `max_event` of 5 with two troops out gives
// 5 and 3.
SLGData::Slots SLGData::getMyEventData() const {
    const MapPlace* city = getMyCityData();
    if (!city) return {};
    const int64_t all = city->record["max_event"].toInt();
    return {all, all - int64_t(city->record["my_troop"].size())};
}

bool SLGData::sendRequest(RequestTarget& target, Request request, const Json& data, std::optional<Shown> shown) {
    if (request == Req::SlgBlockInfo) window_ = data;  // also when the same question is still under way
    // A request that wasn't sent must not mark the refresh as under way, since no reply to it
    // would come to release it.
    if (!target.send(request, data, shown)) return false;
    refresh.setReqState(true);
    return true;
}

// ---- Prices, times and the day's counts ----

int64_t SLGData::buyResInfo() {
    return MapRules::resourcesBought(user().lv_);
}

// The guild's `hurry_troop` research enters as a bonus from the row of its level, or as 0 if the
// city isn't loaded or the guild doesn't have it.
int64_t SLGData::sPosBySPosTime(MapCell from, MapCell to) const {
    const MapPlace* city = getMyCityData();
    const Json hurry = city ? city->record["guild_tech"]["hurry_troop"] : Json();
    return MapRules::marchTime(settings(), from, to,
                               hurry.exists() ? technologyRow(hurry)["hurry_troop_add"].toReal() : 0);
}

// What the `loot` research adds in one hour, as text: where `gathered` gives 1100 for a rate of
// 1000, this is "+100". Empty without the research.
std::string SLGData::getMyGuilAdd(int64_t ratePerHour) const {
    const MapPlace* city = getMyCityData();
    const Json loot = city ? city->record["guild_tech"]["loot"] : Json();
    if (!loot.exists()) return {};
    const double share = technologyRow(loot)["loot_add"].toReal();
    return '+' + std::to_string(MapRules::gathered(ratePerHour, share, Calendar::hour) - ratePerHour);
}

// The day's limit and what is left of it, never below zero: 12 attacks against a limit of 10 leave
// 0. While the city isn't loaded, none count as left.
SLGData::DayCount SLGData::getAttackTimeTip() const {
    const int64_t most = settings().max_attack_cnt;
    const MapPlace* city = getMyCityData();
    return {most, city ? std::max<int64_t>(most - city->record["attack_cnt"].toInt(), 0) : 0};
}

SLGData::DayCount SLGData::getScoutTimeTip() const {
    const int64_t most = settings().max_scout_cnt;
    const MapPlace* city = getMyCityData();
    return {most, city ? std::max<int64_t>(most - city->record["scout_cnt"].toInt(), 0) : 0};
}

int64_t SLGData::getMonsterDropTime() const {
    const MapPlace* city = getMyCityData();
    return city ? city->record["mon_p_drop_cnt"].toInt() : 0;
}

// The range is a time of marching from the own city, not a distance, so the guild's research
// counts in it. A time equal to the limit is already out of range.
bool SLGData::isMonOutRang(const MapPlace& monster) const {
    return sPosBySPosTime(pos_, monster.cell) >= settings().mon_attack_range;
}

// ---- Who may do what ----

bool SLGData::isSameGuilOrSameCate(const MapPlace& place) const {
    // While `mine_` isn't known, category 0 stands for the own kingdom.
    return MapRules::isOwnSide({mine_ ? mine_->category : 0, user().guild_id_}, place.building_type, place.side());
}

bool SLGData::canAttackCategory(const MapPlace& place) const {
    // Without `mine_` the comparison would rest on category 0, so nothing may be attacked until it
    // is known.
    return mine_ && !isSameGuilOrSameCate(place);
}

bool SLGData::canMoveCategory(const MapPlace& place) const {
    // Asks the record, because the field `category` is 0 by default and can't show whether the
    // server told a kingdom.
    return moveCityState && mine_ && place.record["category"].exists() &&
           MapRules::mayMoveTo(place.cell, place.lord, place.category, lord_category_);
}

bool SLGData::canHelp(const MapPlace& city) const {
    // Two empty guild ids are equal, so without the first test players outside any guild would
    // count as mates.
    return !user().guild_id_.empty() && city.user_guild == user().guild_id_;
}

// `lookRecord_` has the time at which the state ends; at that very second it is already over.
bool SLGData::getLookState(MapCell cell) const {
    const auto found = lookRecord_.find(cell);
    return found != lookRecord_.end() && now() < found->second;
}

MapRules::War SLGData::warOn(std::string_view lord) const {
    const auto found = sayRecord_.find(lord);
    if (found == sayRecord_.end()) return {};
    return found->second;
}

bool SLGData::getSay72State(std::string_view lord) const {
    return warOn(lord).lastsAt(now());
}

bool SLGData::getSayHHouerState(std::string_view lord) const {
    return warOn(lord).isPreparingAt(now());
}

// Decides whether the player may rally against a place or join a rally there. Only monsters and
// cities qualify. With no rally yet he may start one; his own comes before all others; after that
// the first rally of his guild, or one he marches in, is taken. If there are only strangers'
// rallies, the result is the default state.
SLGData::RallyState SLGData::getMarshalState(const MapPlace& place) const {
    if (!place.isMonster() && !place.isCity()) return {};
    const Json rallies = place.record["attacked_by_muster"];
    if (rallies.empty()) return {.may = true};
    if (const Json mine = rallies[user().uid_]; mine.exists())
        return {.may = true, .isMine = true, .from = MapCell::of(mine["from"])};
    for (const auto& [leader, rally] : rallies.members()) {
        const MapCell from = MapCell::of(rally["from"]);
        // Finds the rally among the known ones, so that one the player has joined counts even if
        // its `guild_id` doesn't match his.
        const Muster* known = getMarshalRecordByPos(from, place.cell);
        const bool isGuilds = !user().guild_id_.empty() && rally["guild_id"].toText() == user().guild_id_;
        if (isGuilds || (known && known->haveMe)) return {.may = true, .leader = std::string(leader), .from = from};
    }
    return {};
}

SLGData::Flag SLGData::getIsShowMarshalFlag(const MapPlace& place) const {
    // Places without a rally must be sorted out first: `getMarshalState` lets the player rally
    // there too, and they would get the flag `guilds`.
    if ((!place.isMonster() && !place.isCity()) || place.record["attacked_by_muster"].empty()) return Flag::none;
    const RallyState state = getMarshalState(place);
    return state.isMine ? Flag::mine : state.may ? Flag::guilds : Flag::others;
}

// ---- Heroes on the map ----

int SLGData::getTeamId(std::string_view cid) const {
    // Teams count from 1, as 0 means that the hero defends in none.
    for (size_t i = 0; i < defenceTeam_.size(); ++i)
        if (std::ranges::count(defenceTeam_[i], cid) > 0) return int(i) + 1;
    return 0;
}

double SLGData::getCardBoolBy(std::string_view cid) const {
    const auto found = cardBool_.find(cid);
    return found == cardBool_.end() ? 0 : found->second;
}

int64_t SLGData::getHarbTip(const std::vector<std::string>& deck) const {
    double herbs = 0;
    // Heroes who are out on the map, and ids that no card belongs to, add nothing.
    for (const std::string& id : deck)
        if (const CardModule* hero = the<CardData>().getAllUserCardsByUcid(id); hero && !getCardState(hero->cid_))
            herbs += MapRules::herbsOf(double(hero->attributes_.fightPower), getCardBoolBy(hero->cid_));
    // Rounds up, but takes off a trace first: a sum of 12.0000000001 from inexact fractions gives
    // 12, not 13, while 12.2 still gives 13.
    return int64_t(std::ceil(herbs - 1e-9));
}

std::optional<EventLine::Kind> SLGData::getCardState(std::string_view cid) const {
    const auto found = cardState_.find(cid);
    return found == cardState_.end() ? std::nullopt : std::optional(found->second);
}

// ---- Technologies, tips and messages ----

void SLGData::setGuilTechInfo(const Json& guild) {
    const Json system = guild["tech_system"];
    // A reply without `tech_info` leaves the times and levels known so far.
    if (!system["tech_info"].exists()) return;
    guildTimes_ = system["accelerate_times"].toInt();
    guildinfo_.clear();
    // Both entries are made in this order even if the guild has neither technology; such a one
    // gets level 1 and end time 0.
    for (const char* typ : {"hurry_troop", "loot"}) {
        const Json technology = system["tech_info"][typ];
        guildinfo_.push_back({typ, int(technology["lv"].toInt(1)), technology["end_time"].toInt()});
    }
}

// Whatever isn't said to be off is on.
bool SLGData::isOn(std::string_view tip) const {
    const Json on = tips_[tip];
    // A tip that was never told is off. One that was told is on unless it is the boolean false, so
    // a number 0 is on as well.
    return on.exists() && !(on.isBool() && !on.toBool());
}

bool SLGData::getSLGRed() const {
    return getSLGWallRed() || getSLGBloodRed() || getSLGDQRed() || getSLGCollectResRed();
}

void SLGData::setSLGMessage(const Json& slg_msg) {
    // No list keeps the old messages, while an empty list clears them.
    if (!slg_msg.exists()) return;
    messages_.clear();
    for (const Json& text : slg_msg.items()) {
        // Each entry is a text that holds JSON itself, so it is parsed a second time. Entries
        // without a time are dropped.
        const Json message = Json::parse(text.toText());
        if (message["time"].exists())
            messages_.push_back({ComFunc::getDateWithZone("%H:%M", message["time"].toInt()), message["type"].toText(),
                                 message["attacker_name"].toText(), message["defender_name"].toText()});
    }
    the<MyApp>().SLGMessage();
}

// ---- Offices ----

namespace {

Json officeRow(int lv) {
    return the<DICT>().officeConfig[std::to_string(lv)];
}

}  // namespace

// The gifts depend on the map being open, which is why the constructor has the cards' attributes
// worked out again when that changes.
OfficeGifts Offices::giftsOf(int lv) {
    if (!ComFunc::getIsOpen(Feature::SLG, Quiet::yes)) return {};
    return MapRules::officeGifts(the<SLGData>().settings(), lv, officeRow(lv));
}

int64_t Offices::coolDownEnd(const CardModule& hero) {
    // The table has minutes and the clock seconds: an `up_time` of 1000 and 5 minutes give 1300.
    return hero.office_system_.up_time + officeRow(hero.office_system_.lv)["cool_down_time"].toInt() * 60;
}

Json Offices::costOf(const CardModule& hero) {
    // The price of a promotion stands in the row of the present level, but only a next row makes
    // it possible. At the top there is no cost, and so `canPay` is false.
    if (!officeRow(hero.office_system_.lv + 1).exists()) return {};
    return officeRow(hero.office_system_.lv)[std::to_string(hero.belong_) + "_resource"];
}

bool Offices::canPay(const CardModule& hero) {
    const Json cost = costOf(hero);
    return cost.exists() && std::ranges::all_of(std::array{"wood", "stone", "iron"}, [&](std::string_view resource) {
               // A resource that the row doesn't name counts as 99999 rather than as free.
               return cost[resource].toInt(99999) <= the<SLGData>().getMySGRes(resource);
           });
}

// True when the hero can be promoted right now: the map is open, the cool-down has ended, which
// includes its last second, and the city can pay.
bool Offices::getNewRed(const CardModule& hero) {
    return ComFunc::getIsOpen(Feature::SLG, Quiet::yes) && coolDownEnd(hero) <= now() && canPay(hero);
}

bool Offices::getNewRed() {
    // Asks about the map first, so the heroes aren't gone through while it is closed; the search
    // stops at the first who can rise.
    return ComFunc::getIsOpen(Feature::SLG, Quiet::yes) &&
           std::ranges::any_of(the<CardData>().getAllUserCards(),
                               [](const auto& entry) { return getNewRed(entry.second); });
}

int Offices::highest() {
    // Starts at 1, which is also the answer for a player without heroes.
    int highest = 1;
    for (const auto& [id, hero] : the<CardData>().getAllUserCards())
        highest = std::max(highest, hero.office_system_.lv);
    return highest;
}
