// What the diligent player does on the world map: his city yields its daily resources, his troops dig, and his heroes
// rise to higher offices.

#include <algorithm>

#include "Diligent.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/Data/WorldMap/SLGData.h"

namespace {

constexpr int reach = 7;  // of his search for ores, in cells each way

const SLGData& map() {
    return the<SLGData>();
}

// The richest free one that a team of that power can take, of the resource that he has least of.
const MapPlace* bestOre(int64_t power) {
    std::map<std::string, const MapPlace*> best;
    for (const auto& [cell, place] : map().getMapInfo()) {
        if (!MapRules::isOre(place.building_type) || !place.occupied_by.empty()) continue;
        if (the<DICT>().mineConfig[std::to_string(place.lv)]["fight_power"].toInt() >= power) continue;
        const MapPlace*& known = best[place.building_type];
        if (!known || place.lv > known->lv) known = &place;
    }
    const auto held = [](const auto& ore) { return map().getMySGRes(ore.first); };
    return best.empty() ? nullptr : std::ranges::min_element(best, {}, held)->second;
}

struct Troop {
    std::vector<Json> team;
    int64_t power = 0;
};

Troop teamAtHome() {
    Troop troop;
    for (const CardModule* hero : Diligent::strongest(SIZE_MAX)) {
        if (map().getCardState(hero->cid_) || map().getCardBoolBy(hero->cid_) < 1) continue;
        if (std::ssize(troop.team) == MapRules::deckSize) break;
        troop.team.push_back(hero->cid_);
        troop.power += hero->attributes_.fightPower;
    }
    return troop;
}

}  // namespace

void Diligent::reign() {
    if (!ComFunc::getIsOpen(Feature::SLG, Quiet::yes)) return;
    if (!map().getMySPos().isOnMap()) {
        ask(Req::SlgReccomendCategory);
        int64_t most = 0;
        std::string kingdom = "1";
        for (const auto& [number, gift] : map().getMyFristInfo()["init_res"].members())
            if (gift.toInt() > most) most = gift.toInt(), kingdom = number;
        if (!ask(Req::SlgChooseCategory, {{"category", kingdom}})) return;
    }
    const MapCell home = map().getMySPos();
    std::vector<Json> cells{home.key()};
    for (int x = -reach; x <= reach; ++x)
        for (int y = -reach; y <= reach; ++y) cells.push_back(MapCell{home.x + x, home.y + y}.key());
    ask(Req::SlgBlockInfo, {{"target_pos", Json::array(cells)}});

    if (map().getSLGCollectResRed()) ask(Req::SlgcollectResources);
    for (const CardModule* hero : strongest(placesInTheTeam()))
        while (Offices::getNewRed(*hero) && ask(Req::CardsUpOfficelv, {{"ucid", hero->cid_}})) {
        }
    if (map().getSLGWallRed()) ask(Req::SlgWallLvUp);
    hunt();
    sendDiggers();
}

// The strongest monster within reach that he beats with little loss, as long as they drop something today.
void Diligent::hunt() {
    constexpr int64_t margin = 130;  // percent
    while (map().getMonsterDropTime() > 0 && map().getMyEventData().free > 0) {
        const auto [team, power] = teamAtHome();
        const MapPlace* prey = nullptr;
        for (const auto& [cell, place] : map().getMapInfo())
            if (place.isMonster() && !map().isMonOutRang(place) && (!prey || place.lv > prey->lv) &&
                the<DICT>().slgmonCfg[std::to_string(place.lv)]["fight_power"].toInt() * margin / 100 < power)
                prey = &place;
        if (!prey || !ask(Req::SlgAttack, {{"target", prey->cell.key()}, {"deck", Json::array(team)}})) return;
    }
}

void Diligent::sendDiggers() {
    while (map().getMyEventData().free > 0) {
        const auto [team, power] = teamAtHome();
        const MapPlace* ore = bestOre(power);
        if (!ore || !ask(Req::SlgAttack, {{"target", ore->cell.key()}, {"deck", Json::array(team)}})) return;
    }
}
