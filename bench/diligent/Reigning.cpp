// What the diligent player does on the world map: his city yields its daily resources, his troops dig, and his heroes
// rise to higher offices.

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

// The richest free one that a team of that power can take.
const MapPlace* bestOre(int64_t power) {
    const MapPlace* best = nullptr;
    for (const auto& [cell, place] : map().getMapInfo()) {
        const Json row = the<DICT>().mineConfig[std::to_string(place.lv)];
        if (!MapRules::isOre(place.building_type) || !place.occupied_by.empty()) continue;
        if (row["fight_power"].toInt() < power && (!best || place.lv > best->lv)) best = &place;
    }
    return best;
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
    sendDiggers();
}

void Diligent::sendDiggers() {
    while (map().getMyEventData().free > 0) {
        std::vector<Json> team;
        int64_t power = 0;
        for (const CardModule* hero : strongest(SIZE_MAX)) {
            if (map().getCardState(hero->cid_) || map().getCardBoolBy(hero->cid_) < 1) continue;
            if (std::ssize(team) == MapRules::deckSize) break;
            team.push_back(hero->cid_);
            power += hero->attributes_.fightPower;
        }
        const MapPlace* ore = bestOre(power);
        if (!ore || !ask(Req::SlgAttack, {{"target", ore->cell.key()}, {"deck", Json::array(team)}})) return;
    }
}
