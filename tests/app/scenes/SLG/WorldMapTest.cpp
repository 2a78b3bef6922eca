#include <gmock/gmock.h>

#include "app/Common/Dialogs/TipNode.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/WorldMap/SLGData.h"
#include "app/Openers/GuildHall.h"
#include "app/Road.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/UI/HeroSys/HeroLayerNew.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "app/scenes/UI/SLG/MapFeatures.h"
#include "app/scenes/UI/SLG/SLGAddBloodNode.h"
#include "app/scenes/UI/SLG/SLGScene.h"
#include "app/scenes/UI/SLG/SLGUI/SLGSearchNode.h"
#include "app/scenes/UI/SLG/SLGUI/SLGWallUpNode.h"

using namespace testing;

namespace {

struct Asker : RequestTarget {};

const SLGData& map() {
    return the<SLGData>();
}

void enterMap(TestStage& stage) {
    the<Director>().push(FromCity::worldMap(FromCity::MapStart::anywhere));
    stage.wait(2).settle();
}

// Gives the player a city, and has the land about it told.
void settleDown(TestStage& stage) {
    Asker lord;
    lord.send(Req::SlgChooseCategory, {{"category", 2}});
    stage.settle();
    std::vector<Json> cells;
    const MapCell home = map().getMySPos();
    for (int x = home.x - 9; x <= home.x + 9; ++x)
        for (int y = home.y - 9; y <= home.y + 9; ++y) cells.push_back(MapCell{x, y}.key());
    lord.send(Req::SlgBlockInfo, {{"target_pos", Json::array(cells)}});
    stage.settle();
}

// The nearest place in view of which that holds.
template <class F>
MapPlace find(F fits) {
    const MapPlace* best = nullptr;
    for (const auto& [cell, place] : map().getMapInfo())
        if (cell != map().getMySPos() && fits(place) &&
            (!best ||
             map().sPosBySPosTime(map().getMySPos(), cell) < map().sPosBySPosTime(map().getMySPos(), best->cell)))
            best = &place;
    return best ? *best : MapPlace();
}

MapPlace freeOre() {
    return find(
        [](const MapPlace& place) { return MapRules::isOre(place.building_type) && place.occupied_by.empty(); });
}

std::function<void(TestStage&)> onTheMap(std::function<void(Node&)> openScreen) {
    return [=](TestStage& stage) {
        settleDown(stage);
        openScreen(stage.scene().content());
        stage.settle();
    };
}

}  // namespace

SCREENS(WorldMap) {
    const TestAccount veteran = account().full();
    const auto row = [&](std::string name, std::function<void(Node&)> openScreen, std::string wayOut = "closeBtnNode") {
        return ScreenRow{
            .name = std::move(name), .reach = onTheMap(openScreen), .wayOut = std::move(wayOut), .player = veteran};
    };
    const auto wallTab = [&](std::string name, std::string tab) {
        return ScreenRow{.name = std::move(name),
                         .reach =
                             [=](TestStage& stage) {
                                 settleDown(stage);
                                 FromMap::wall(stage.scene().content());
                                 stage.settle().tap(tab);
                             },
                         .player = veteran};
    };
    const Json lord{{"name", "Zhang Liao"},
                    {"lv", 55},
                    {"guild_name", "Red Cliffs"},
                    {"total_strength", 123456},
                    {"avatar_info", {{"avatar", "3_card"}, {"frame", "normal"}}}};
    return {
        {.name = "Map",
         .reach =
             [](TestStage& stage) {
                 settleDown(stage);
                 enterMap(stage);
             },
         .wayOut = "back",
         .player = veteran,
         .meant = {"leaves the window", "overlaps", "can't be hit"}},
        {.name = "Map-kingdoms",
         .reach = enterMap,
         .wayOut = "closeBtnNode",
         .player = veteran,
         .meant = {"leaves the window", "overlaps"}},
        row("Map-ore", [](Node& screen) { FromMap::ore(screen, freeOre(), {}); }),
        row("Map-heldOre",
            [=](Node& screen) {
                MapPlace ore = freeOre();
                ore.occupied_by = "910001";
                FromMap::ore(screen, ore, lord);
            }),
        row("Map-monster",
            [](Node& screen) {
                FromMap::monster(screen, find([](const MapPlace& place) { return place.isMonster(); }));
            }),
        row("Map-city",
            [=](Node& screen) {
                FromMap::city(screen, find([](const MapPlace& place) { return place.isCity(); }), lord);
            }),
        row(
            "Map-march", [](Node& screen) { FromMap::marchDeck(screen, 0, {}); }, "backBtn"),
        row("Map-heal",
            [](Node& screen) {
                open<SLGAddBloodNode>(screen, std::vector<std::string>{"13_card"}, Callback<SLGAddBloodNode::Answer>());
            }),
        row("Map-rallies", [](Node& screen) { FromMap::rallies(screen); }),
        row("Map-reinforcements", [](Node& screen) { FromMap::reinforcements(screen); }),
        row(
            "Map-realm",
            [](Node& screen) {
                FromMap::overview(screen, {205, 60}, {});
            },
            "closeNode"),
        row("Map-search",
            [](Node& screen) {
                FromMap::search(screen, {5, 6}, {});
            }),
        row("Map-packs", [](Node& screen) { FromMap::resources(screen); }),
        wallTab("Map-defence", "tab2"),
        wallTab("Map-wall", "tab3"),
        {.name = "Map-technology",
         .reach =
             [](TestStage& stage) {
                 settleDown(stage);
                 Asker member;
                 member.send(Req::GuildTechInfo);
                 stage.settle();
                 FromHall::technology(stage.scene().content());
             },
         .player = veteran},
        {.name = "Map-office",
         .reach =
             [](TestStage& stage) {
                 stage.open<HeroLayerNew>(0, std::vector<std::string>{"13_card", "1_card"});
                 stage.settle().tap("btnPos");
             },
         .wayOut = "btnBack",
         .player = veteran},
    };
}
