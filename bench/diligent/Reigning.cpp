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
