/*
 * Turns the player's wishes for a march, a place or his own city into questions, payments and
 * requests through `SLGData`. The march actions look at the server clock twice, when the question
 * opens and when it is confirmed, because the march goes on meanwhile. The callbacks copy the
 * march but hold `host` by reference, so `host` has to outlive the question and the payment.
 */
#include "app/scenes/UI/SLG/MapActions.h"

#include "app/Common/Prompts/PaidAction.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Rules/GameTime.h"
#include "app/Data/Rules/StuffInfo.h"
#include "app/Data/WorldMap/SLGData.h"
#include "app/Network/ServerClock.h"
#include "app/scenes/UI/SLG/SLGScene.h"
#include "rules/map/MapItems.h"

namespace {

constexpr int64_t tooLate = 10;  // seconds before the end of a march
constexpr int halved = 50;       // percent

SLGData& map() {
    return the<SLGData>();
}

int64_t secondsLeft(const EventLine& line) {
    return line.endTime - the<ServerClock>().getTimeStamp();
}

// A rally's requests name it otherwise than a troop's.
void sendHalf(RequestTarget& host, const EventLine& line, Shown shown) {
    // A march with nobody goes by `troop_id` and leaves this type unused; the others go by
    // `muster_id`, as "attack" for a rally and "defende" for a reinforcement.
    const char* type = line.doWhat == EventLine::With::rally ? "attack" : "defende";
    const bool isSent = line.doWhat == EventLine::With::nobody
                            ? map().sendRequest(host, Req::SlgHalfTroopTime, {{"troop_id", line.idx}}, shown)
                            : map().sendRequest(host, Req::slg_half_muster_troop,
                                                {{"muster_id", line.idx}, {"muster_type", type}}, shown);
    // Noted only when the request went out. `line` is the copy from when the question opened, so
    // this is the end time before the halving.
    if (isSent) map().setCdTip(line.idx, line.endTime);
}

}  // namespace

// The order of the checks decides: a monster comes first, then the lord of a held place, and the
// ground only counts when nobody holds it. An ore field with a lord therefore shows the lord's
// name.
std::string MapActions::nameOf(const MapPlace& place) {
    if (place.isMonster()) return getLanText("SLGSMTip4", place.lv);
    if (!place.lord.empty()) return place.lord_name;
    if (!MapRules::isOre(place.building_type)) return getLanText("SLGEleveTip8");
    return getLanText("SLGOreName", place.lv, ComFunc::getStuffInfoById(place.building_type).name_);
}

void MapActions::speedUp(RequestTarget& host, const EventLine& line) {
    // With 9 seconds left nothing opens; with exactly 10 the question still does.
    if (secondsLeft(line) < tooLate) return;
    const int64_t price = map().settings().half_troop_time_cost;
    const std::string time = ComFunc::getHourMinSec(secondsLeft(line)).text();
    const std::string question = line.eventType == EventLine::Kind::back
                                     ? getLanText("SLGSevenTop9", time, price, halved)
                                     : getLanText("SLGSevenTop8", nameOf(line.farCell), time, price, halved);
    open<TipNode>(host, TipNode::okCancel(question, [&host, line, price] {
                      // Checked again before paying: a question opened at 12 seconds and confirmed
                      // at 9 costs nothing and sends nothing. The price stays the one that the
                      // question named.
                      if (secondsLeft(line) >= tooLate)
                          pay(host,
                              {.price = price, .then = [&host, line](Shown shown) { sendHalf(host, line, shown); }});
                  }));
}

void MapActions::withdraw(RequestTarget& host, const EventLine& line, std::string_view question) {
    if (secondsLeft(line) <= 0) return;
    open<TipNode>(host, TipNode::okCancel(std::string(question), [&host, line] {
                      if (secondsLeft(line) <= 0) return;
                      // Only a reinforcement is called back by `muster_id`; any other march goes
                      // by `troop_id`.
                      if (line.doWhat == EventLine::With::reinforcement)
                          map().sendRequest(host, Req::slg_withdraw_defende_muster, {{"muster_id", line.idx}});
                      else
                          map().sendRequest(host, Req::SlgWithdraw, {{"troop_id", line.idx}});
                  }));
}

void MapActions::showOnMap(const EventLine& line) {
    SLGScene* scene = SLGScene::current();
    if (scene && line.farCell.isKnown()) scene->goToNow(line.farCell.cell, SLGScene::Opens::yes);
}

CLayerBase* MapActions::scout(RequestTarget& host, const MapPlace& place, const std::string& holder) {
    const int64_t left = map().getScoutTimeTip().left;
    const std::string note = map().getLookState(place.cell) ? getLanText("SLGOneTop7") : "";
    // The key is copied, as `place` is a reference and this runs after `scout` has returned.
    const auto go = [&host, target = place.cell.key()](Shown shown) {
        map().sendRequest(host, Req::SlgScoute, {{"target", target}}, shown);
    };
    return &open<TipNode>(
        host, TipNode::okCancel(getLanText("SLGOneTopEx7", left, holder, note), [&host, left, go] {
            // `left` is the count that the question showed. Above 0 the scout goes at once;
            // otherwise `go` is handed to `pay` as what follows the payment.
            if (left > 0) return go(Shown{0});
            pay(host, {.price = map().settings().buy_scout_coin, .question = getLanText("SLGOneTop6"), .then = go});
        }));
}

std::string MapActions::itemFor(WithCity action) {
    return action == WithCity::moveAnywhere ? MapItems::randomMove
           : action == WithCity::chooseSite ? MapItems::chosenMove
                                            : MapItems::peace;
}

bool MapActions::isFree(WithCity action) {
    const MapPlace* city = map().getMyCityData();
    const Json record = city ? city->record : Json();
    // Moving anywhere is free by time, once `free_migrate_time` has passed. The other two are free
    // by count: at 0 in `migrate_cnt` or `war_avoid_cnt` the action is free, at 1 it takes the
    // item.
    if (action == WithCity::moveAnywhere)
        return record["free_migrate_time"].toInt() < the<ServerClock>().getTimeStamp();
    return record[action == WithCity::chooseSite ? "migrate_cnt" : "war_avoid_cnt"].toInt() < 1;
}

std::string MapActions::priced(std::string_view question, WithCity action) {
    return getLanText(question) + '\n' +
           (isFree(action) ? getLanText("SLGAskFree")
                           : getLanText("SLGAskItem", ComFunc::getStuffInfoById(itemFor(action)).name_));
}

CLayerBase* MapActions::endPeace(RequestTarget& host, std::string_view question, Callback<> then) {
    const MapPlace* city = map().getMyCityData();
    // A shield counts while its end is later than the server's time. Without one, `then` has
    // already run when this returns null; with one, it waits for the player's consent.
    if (city && city->war_avoid_end > the<ServerClock>().getTimeStamp())
        return &open<TipNode>(host, TipNode::okCancel(getLanText(question), then));
    then();
    return nullptr;
}

CLayerBase* MapActions::setOut(RequestTarget& host, const MapPlace& target, Callback<> then) {
    // The kind of ground is not enough to decide: `endsPeace` is also told whether someone
    // occupies the place.
    if (MapRules::endsPeace(target.building_type, !target.occupied_by.empty()))
        return endPeace(host, "SLGFiveTop9", std::move(then));
    then();
    return nullptr;
}
