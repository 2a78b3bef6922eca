// What is on its way: worked out anew from the own city's record, and those of guild mates, with each reply of the map.

#include <algorithm>

#include "app/Data/Module/Fields.h"
#include "app/Data/Player/User.h"
#include "app/Data/Rules/GameTime.h"
#include "app/Data/Rules/LeaderLook.h"
#include "app/Data/WorldMap/SLGData.h"
#include "app/Language/Language.h"
#include "app/Network/ServerClock.h"
#include "app/Openers/Toast.h"

namespace {

using Kind = EventLine::Kind;

// Server time, the same clock that the stamps in the records are compared with below, so the
// device's own clock plays no part.
int64_t now() {
    return the<ServerClock>().getTimeStamp();
}

// The text depends on `doWhat` for `help` alone, and is empty there unless the troop is a
// reinforcement. `addLine` is the caller, so lines of enemies and scouts, which are pushed
// directly, get no text from here.
std::string stateText(Kind kind, EventLine::With with) {
    switch (kind) {
    case Kind::attack: return Language::getLanText("SLGJQTip1");
    case Kind::liveIn: return Language::getLanText("SLGJQTip2");
    case Kind::back: return Language::getLanText("SLGReturning");
    case Kind::marshaling: return Language::getLanText("SLGJQTip8");
    case Kind::help: return with == EventLine::With::reinforcement ? Language::getLanText("SLGJQTip9") : "";
    case Kind::defence:
    case Kind::look: return {};
    }
    return {};
}

// The join time is passed in because the records differ: a rally's player has a "join_time", while
// for a reinforcement the start of its march counts. `troop_id` is left for the caller to fill.
Muster::Member memberOf(std::string_view uid, const Json& player, int64_t joined) {
    return {.uid = std::string(uid),
            .name = player["name"].toText(),
            .join_time = joined,
            .lv = int(player["lv"].toInt()),
            .leaderPic = "IMGUI/SLGRes/Marshal/" +
                         ComFunc::getShowLeader(player["leader_id"].toText(), player["shaper"].toText()) + ".png"};
}

}  // namespace

// Gives a copy, or a blank place for a cell that isn't known, so callers can read its fields
// without a null check and keep it after the cells are replaced.
MapPlace SLGData::placeAt(MapCell cell) const {
    const MapPlace* place = getMapPosInfo(cell);
    return place ? *place : MapPlace();
}

// Rebuilds the lines and the lists drawn from the same records. Without the own city among the
// known cells just the lines are cleared, and the decks, rallies and declarations stay as they
// were. The order of the steps matters: `addRallyLine` needs the rallies collected before it, and
// `noteCardStates` reads the lines added so far.
void SLGData::setEventLine() {
    eventLine_.clear();
    const MapPlace* city = getMyCityData();
    if (!city) return;
    const Json record = city->record;
    mine_ = {city->category, city->user_guild};
    lord_category_ = int(record["lord_category"].toInt(city->category));
    // Decks are keyed from "1" in the record but indexed from 0 here, so deck "1" lands in
    // `defenceTeam_[0]`.
    for (size_t deck = 0; deck < defenceTeam_.size(); ++deck)
        for (size_t place = 0; place < defenceTeam_[deck].size(); ++place)
            defenceTeam_[deck][place] = record["decks"][std::to_string(deck + 1)][place].toText();
    cardBool_.clear();
    record["card_info"].eachMember([this](std::string_view cid, const Json& hero) {
        cardBool_[std::string(cid)] = double(hero["hp"].toInt()) / MapRules::wholeHero;
    });

    addMyTroops(record);
    rallies_.clear();
    helps_.clear();
    // Rallies and reinforcements are kept in the records of the cities that lead or receive them,
    // so the known cells are searched for them. A rally elsewhere counts too if the player is
    // among its "userinfo"; reinforcements elsewhere don't.
    for (const auto& [cell, place] : allmapinfo_) {
        const bool isOurs = cell == pos_ || canHelp(place);
        // The player may have left the guild of a rally that he takes part in.
        for (const auto& [target, rally] : place.record["muster_troop"].members())
            if (isOurs || rally["userinfo"][user().uid_].exists()) addRally(place, rally);
        if (isOurs && !place.record["other_reinforce_troop"].empty()) addReinforcements(place);
    }
    // Rallies without the player stay in `rallies_` for the lists, but give no line.
    for (const Muster& rally : rallies_)
        if (rally.haveMe) addRallyLine(rally);
    for (const auto& [id, troop] : record["my_reinforce_troop"].members()) addMyHelp(troop);
    // Must come before the enemies and scouts are added: their lines carry decks too, and a hero
    // in an enemy's deck would otherwise mark the player's own hero with the same id as being
    // away.
    noteCardStates();
    addEnemies(record);
    addScouts(record);

    // Rebuilt from nothing, so a declaration that has left the record disappears. The place may
    // come as an array or as text, hence the two ways to read it.
    sayRecord_.clear();
    for (const auto& [lord, war] : record["war_declare_time"].members())
        sayRecord_[std::string(lord)] = {
            MapRules::War::declaredAt(settings(), war["start_stamp"].toInt()),
            war["pos"].isArray() ? MapCell::of(war["pos"]) : MapCell::at(war["pos"].toText())};
}

// The text is made from the kind and `doWhat` as they are now, so a caller has to finish changing
// them before it hands the line over.
void SLGData::addLine(EventLine line) {
    line.msg = stateText(line.eventType, line.doWhat);
    eventLine_.push_back(std::move(line));
}

// The server gives just the arrival at home, so the start is reckoned back from the length of the
// march: arrival at 1000 after a march of 120 seconds gives a line from 880 to 1000. The points
// are swapped last, as the length is taken from the way out.
void SLGData::turnHome(EventLine& line, int64_t arrival) const {
    line.eventType = Kind::back;
    line.startTime = arrival - sPosBySPosTime(line.startPt, line.endPt);
    line.endTime = arrival;
    std::swap(line.startPt, line.endPt);
}

// An end stamp of 500 still gives `attack` at time 500, and `there` from 501 on. A positive
// "back_stamp" overrides both and makes the kind `back`, so callers that test for `there` pass
// over a troop on its way home. `farCell` remains the goal even then, although `endPt` is the home
// cell.
EventLine SLGData::lineOf(std::string_view id, const Json& troop, Kind there) const {
    const MapCell target = MapCell::of(troop["target"]);
    const int64_t end = troop["end_stamp"].toInt(), home = troop["back_stamp"].toInt();
    EventLine line{.idx = std::string(id),
                   .eventType = end < now() ? there : Kind::attack,
                   .startPt = MapCell::of(troop["from"]),
                   .endPt = target,
                   .startTime = troop["start_stamp"].toInt(),
                   .endTime = end,
                   .deck = taken<MarchDeck>(troop["deck"]),
                   .name = user().name_,
                   .farCell = placeAt(target)};
    if (home > 0) turnHome(line, home);
    return line;
}

// Once a troop stays at its goal, the march's times are past. The times of the stay replace them,
// and these are in the record of the occupied cell, not in the troop's.
void SLGData::addMyTroops(const Json& city) {
    for (const auto& [id, troop] : city["my_troop"].members()) {
        EventLine line = lineOf(id, troop, Kind::liveIn);
        if (line.eventType == Kind::liveIn) {
            line.startTime = line.farCell.record["occupied_start"].toInt();
            line.endTime = line.farCell.record["occupied_end"].toInt();
        }
        addLine(std::move(line));
    }
}

// Turns the record of a rally into a `Muster`. The leader is the lord of the city that holds the
// record, and the strength adds up the decks of those who take part, whether or not the player is
// one of them.
void SLGData::addRally(const MapPlace& leaders, const Json& record) {
    Muster rally{.kind = Muster::Kind::rally,
                 .troop_id = record["troop_id"].toText(),
                 .teamleaderlord = leaders.lord,
                 .teamname = leaders.lord_name,
                 .teamleaderPos = leaders.cell,
                 .goal = placeAt(MapCell::of(record["target"])),
                 .from = MapCell::of(record["from"]),
                 .target = MapCell::of(record["target"]),
                 .start_stamp = record["start_stamp"].toInt(),
                 .attack_stamp = record["attack_stamp"].toInt(),
                 .end_stamp = record["end_stamp"].toInt(),
                 .back_stamp = record["back_stamp"].toInt()};
    // A rally that has set out may have no end stamp yet. It is then worked out from the way:
    // setting out at 1000 with 300 seconds to go gives 1300. `addRallyLine` relies on it for the
    // end of the attack.
    if (rally.attack_stamp > 0 && rally.end_stamp <= 0)
        rally.end_stamp = rally.attack_stamp + sPosBySPosTime(rally.from, rally.target);
    for (const auto& [uid, deck] : record["decks"].members()) rally.allpower += powerOf(taken<MarchDeck>(deck));
    for (const auto& [uid, player] : record["userinfo"].members())
        rally.userinfo.push_back(memberOf(uid, player, player["join_time"].toInt()));
    // In order of joining; those who joined in the same second keep the record's order.
    std::ranges::stable_sort(rally.userinfo, {}, &Muster::Member::join_time);
    rally.haveMe = record["userinfo"][user().uid_].exists();
    rally.myDeck = taken<MarchDeck>(record["decks"][user().uid_]);
    rallies_.push_back(std::move(rally));
}

// Makes one `Muster` for the whole city, whose goal and target are the city itself. The troops
// come from different places, so `from` isn't set, and each member carries his own troop's id.
void SLGData::addReinforcements(const MapPlace& city) {
    Muster help{.kind = Muster::Kind::reinforcement,
                .teamleaderlord = city.lord,
                .teamname = city.lord_name,
                .teamleaderPos = city.cell,
                .goal = city,
                .target = city.cell};
    for (const auto& [id, troop] : city.record["other_reinforce_troop"].members()) {
        const std::string uid = troop["uid"].toText();
        Muster::Member member = memberOf(uid, troop, troop["start_stamp"].toInt());
        member.troop_id = std::string(id);
        help.userinfo.push_back(std::move(member));
        const int64_t end = troop["end_stamp"].toInt(), home = troop["back_stamp"].toInt();
        // Just troops that have arrived and aren't going home add to the strength; one still
        // marching is listed as a member without counting.
        if (home == 0 && end < now()) help.allpower += powerOf(taken<MarchDeck>(troop["deck"]));
        // The stamps, troop id and deck of the whole are those of the player's own troop. With
        // several of his in one city, the last one read stands.
        if (uid != user().uid_) continue;
        help.haveMe = true;
        help.troop_id = std::string(id);
        help.start_stamp = troop["start_stamp"].toInt();
        help.end_stamp = end;
        help.back_stamp = home;
        help.myDeck = taken<MarchDeck>(troop["deck"]);
    }
    std::ranges::stable_sort(help.userinfo, {}, &Muster::Member::join_time);
    helps_.push_back(std::move(help));
}

// A rally passes through three stages. It gathers from `start_stamp` for the prepare time, marches
// from `attack_stamp` to `end_stamp`, then goes home. `doWhat` stays `rally` throughout, which
// lets `getBtnEvent` recognise it at any stage.
void SLGData::addRallyLine(const Muster& rally) {
    EventLine line{.idx = rally.troop_id,
                   .eventType = Kind::marshaling,
                   .doWhat = EventLine::With::rally,
                   .startPt = rally.from,
                   .endPt = rally.target,
                   .startTime = rally.start_stamp,
                   .endTime = rally.start_stamp + settings().attack_muster_prepare_time,
                   .deck = rally.myDeck,
                   .name = rally.teamname,
                   .farCell = rally.goal,
                   .teamleaderPos = rally.teamleaderPos,
                   .teamleaderlord = rally.teamleaderlord};
    // Going home is tested first, since `attack_stamp` may still be set by then and would show the
    // troop as attacking.
    if (rally.back_stamp > 0) {
        turnHome(line, rally.back_stamp);
    } else if (rally.attack_stamp > 0) {
        line.eventType = Kind::attack;
        line.startTime = rally.attack_stamp;
        line.endTime = rally.end_stamp;
    }
    addLine(std::move(line));
}

void SLGData::addMyHelp(const Json& troop) {
    EventLine line = lineOf(troop["troop_id"].toText(), troop, Kind::help);
    line.doWhat = EventLine::With::reinforcement;
    // After arrival the line runs over the wait instead of the march. Arrival at 2000 with a wait
    // of 600 gives 2000 to 2600; the start has to be set before the end is moved.
    if (line.eventType == Kind::help) {
        line.startTime = line.endTime;
        line.endTime += settings().defend_muster_wait_time;
    }
    addLine(std::move(line));
}

// Here `farCell` is the place that the attack comes from, not its goal, because `getEnemyInfo`
// takes the enemy's uid from the lord of that cell.
void SLGData::addEnemies(const Json& city) {
    for (const auto& [id, troop] : city["enemy_troop"].members()) {
        const MapCell from = MapCell::of(troop["from"]);
        MapPlace attackers = placeAt(from);
        const std::string name = attackers.lord_name;
        eventLine_.push_back({.idx = std::string(id),
                              .eventType = Kind::defence,
                              .startPt = from,
                              .endPt = MapCell::of(troop["target"]),
                              .startTime = troop["start_stamp"].toInt(),
                              .endTime = troop["end_stamp"].toInt(),
                              .deck = taken<MarchDeck>(troop["deck"]),
                              .name = name,
                              .farCell = std::move(attackers)});
    }
}

// A scout takes `scout_period` whatever the distance. His report counts as fresh from his arrival,
// so the limit is the start plus the period plus `scoutIsFresh`.
void SLGData::addScouts(const Json& city) {
    lookRecord_.clear();
    for (const auto& [key, scout] : city["scout_time"].members()) {
        const int64_t start = scout["start_stamp"].toInt(), arrival = start + settings().scout_period;
        const MapCell target = MapCell::of(scout["target"]);
        lookRecord_[MapCell::at(key)] = arrival + MapRules::scoutIsFresh;
        eventLine_.push_back({.idx = std::string(key),
                              .eventType = Kind::look,
                              .startPt = pos_,
                              .endPt = target,
                              .startTime = start,
                              .endTime = arrival,
                              .deck = taken<MarchDeck>(scout["deck"]),
                              .name = user().name_,
                              .farCell = placeAt(target)});
    }
}

// Heroes of no line are missing from the map, which means that they are at home. A troop that
// doesn't march counts as `liveIn`, whatever its line's kind; if a hero is in several lines, the
// last one added decides.
void SLGData::noteCardStates() {
    cardState_.clear();
    for (const EventLine& line : eventLine_)
        for (const auto& [cid, power] : line.deck) cardState_[cid] = line.marches() ? line.eventType : Kind::liveIn;
}

// ---- Lists for the screens ----

std::vector<EventLine> SLGData::getBtnEvent() const {
    // A lower rank comes first. `attack` and `back` share one, so marches out and home are mixed
    // by their end; `help` falls to the last rank.
    const auto rank = [](Kind kind) {
        switch (kind) {
        case Kind::liveIn: return 0;
        case Kind::attack:
        case Kind::back: return 1;
        case Kind::look: return 2;
        case Kind::marshaling: return 3;
        default: return 4;
        }
    };
    std::vector<EventLine> lines;
    // A rally appears just for its leader; one that the player has merely joined is left out here,
    // but not in `getJunQinInfo`.
    for (const EventLine& line : eventLine_)
        if (line.eventType != Kind::defence && line.endTime >= now() &&
            (line.doWhat != EventLine::With::rally || line.teamleaderlord == user().uid_))
            lines.push_back(line);
    // Rank comes before time: a troop back at 100 precedes an attack that ends at 200, and both
    // precede a scout who arrives at 50.
    std::ranges::stable_sort(lines, {},
                             [&](const EventLine& line) { return std::pair(rank(line.eventType), line.endTime); });
    return lines;
}

std::vector<EventLine> SLGData::getJunQinInfo() const {
    // Keeps the order in which the lines were added. One that ends this very second is already
    // gone, while `getBtnEvent` still has it.
    std::vector<EventLine> lines;
    for (const EventLine& line : eventLine_)
        if (line.eventType != Kind::defence && line.eventType != Kind::look && line.endTime > now())
            lines.push_back(line);
    return lines;
}

std::string SLGData::getLiveInEventIdx(MapCell cell) const {
    // A troop on its way home can't match, as its kind is `back` by then.
    const auto found = std::ranges::find_if(
        eventLine_, [&](const EventLine& line) { return line.eventType == Kind::liveIn && line.endPt == cell; });
    return found == eventLine_.end() ? std::string() : found->idx;
}

std::vector<Muster> SLGData::getMarshalRecordArr() const {
    std::vector<Muster> all = rallies_;
    // Descending, so rallies with the player come first, and the latest started leads within both
    // groups.
    std::ranges::stable_sort(all, std::greater(),
                             [](const Muster& one) { return std::pair(one.haveMe, one.start_stamp); });
    return all;
}

std::vector<Muster> SLGData::getMyHelpInfoArr() const {
    std::vector<Muster> all = helps_;
    // The own city scores 100, or 110 with a troop of the player in it, a mate's city that he
    // helps 10, and another 0. Equal scores are ordered by the lord's id, descending.
    std::ranges::stable_sort(all, std::greater(), [](const Muster& one) {
        return std::pair((one.teamleaderlord == user().uid_ ? 100 : 0) + (one.haveMe ? 10 : 0), one.teamleaderlord);
    });
    return all;
}

const Muster* SLGData::getMarshalRecordByPos(MapCell leader, MapCell target) const {
    // The result points into `rallies_`, so it holds until `setEventLine` rebuilds that list. The
    // same goes for `getHelpIn` and `helps_`.
    const auto found = std::ranges::find_if(
        rallies_, [&](const Muster& one) { return one.teamleaderPos == leader && one.target == target; });
    return found == rallies_.end() ? nullptr : &*found;
}

const Muster* SLGData::getHelpIn(MapCell city) const {
    const auto found = std::ranges::find(helps_, city, &Muster::target);
    return found == helps_.end() ? nullptr : &*found;
}

// Needs the lines of the new reply: an old end of 1000 and a new one of 700 make a toast of 300
// seconds. The note is dropped even if no line has its id, so it is used once at most.
void SLGData::tellHalved() {
    if (!halved_) return;
    const auto line = std::ranges::find(eventLine_, halved_->first, &EventLine::idx);
    if (line != eventLine_.end())
        showToast(Language::getLanText("SLGNightTop6", ComFunc::getHourMinSec(halved_->second - line->endTime).text()));
    halved_.reset();
}

// Attacks under way come first, then the declarations that still last. For an attack `minTime` is
// simply its start; for a war it is the time from which it is ready to be fought.
std::vector<SLGData::Enemy> SLGData::getEnemyInfo() const {
    std::vector<Enemy> enemies;
    for (const EventLine& line : eventLine_)
        if (line.eventType == Kind::defence && line.endTime > now())
            enemies.push_back({.attacks = true,
                               .uid = line.farCell.lord,
                               .startTime = line.startTime,
                               .minTime = line.startTime,
                               .endTime = line.endTime,
                               .pos = line.startPt});
    for (const auto& [lord, war] : sayRecord_)
        if (war.lastsAt(now()))
            enemies.push_back(
                {.uid = lord, .startTime = war.start, .minTime = war.ready, .endTime = war.end, .pos = war.pos});
    return enemies;
}

Json SLGData::getEnemyInfoUidArray() const {
    std::vector<Json> uids;
    // An attacker from an unknown cell has a blank place and so no uid, and is left out. A lord
    // with two attacks under way appears twice.
    for (const Enemy& enemy : getEnemyInfo())
        if (!enemy.uid.empty()) uids.push_back(enemy.uid);
    return Json::array(uids);
}
