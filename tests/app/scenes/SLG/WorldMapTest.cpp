/*
 * Tests the world map and the screens opened from it, through a TestStage that taps nodes and a
 * server that can answer late or refuse. Most scenes begin with settleDown, which founds a city
 * and loads the cells around it; find then picks targets from those cells alone, so it has to come
 * after. The screen table says how to reach each screen and how to leave it. The tests on a bad
 * line check the final state for exact values, so that an order carried out twice would show.
 */
#include <gmock/gmock.h>

#include "app/Common/Dialogs/TipNode.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/WorldMap/SLGData.h"
#include "app/Language/Language.h"
#include "app/Network/ServerClock.h"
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
#include "server/Call.h"

using namespace testing;

namespace {

// Sends requests on behalf of a test where no screen is there to do it.
struct Asker : RequestTarget {};

const SLGData& map() {
    return the<SLGData>();
}

// Works with or without a city. A player without one is offered the kingdoms, which is where the
// newcomer's test starts.
void enterMap(TestStage& stage) {
    the<Director>().push(FromCity::worldMap(FromCity::MapStart::anywhere));
    stage.wait(2).settle();
}

// Gives the player a city, and has the land about it told.
void settleDown(TestStage& stage) {
    Asker lord;
    // The answer must be in before getMySPos is read below, hence the settle between the two
    // requests.
    lord.send(Req::SlgChooseCategory, {{"category", 2}});
    stage.settle();
    std::vector<Json> cells;
    const MapCell home = map().getMySPos();
    // Nine cells to each side make a square of 19 by 19, 361 cells, all asked for in one request.
    // A test that needs a place farther off has to load it itself.
    for (int x = home.x - 9; x <= home.x + 9; ++x)
        for (int y = home.y - 9; y <= home.y + 9; ++y) cells.push_back(MapCell{x, y}.key());
    lord.send(Req::SlgBlockInfo, {{"target_pos", Json::array(cells)}});
    stage.settle();
}

// The nearest place in view of which that holds.
template <class F>
MapPlace find(F fits) {
    // Nearness is the march time from the player's city, whose own cell is left out. On a tie the
    // place met first stays. If nothing fits, the result is a default MapPlace and not a failure,
    // so a caller that needs a real target must be sure one is in view.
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

// His city is founded already: what that sends is no part of a road.
void standOnTheMap(TestStage& stage) {
    settleDown(stage);
    enterMap(stage);
    stage.takeSent();
}

// getFindFightPos is read by the tests only after this, since the tap on find is what looks for a
// rival. What the search sent is cleared away too.
void standBeforeARival(TestStage& stage) {
    standOnTheMap(stage);
    stage.tap("find").settle();
    stage.takeSent();
}

void touchCell(TestStage& stage, MapCell cell) {
    stage.tap(cell.key() + "/touch").settle();
}

void sendTheBest(TestStage& stage) {
    // The list of heroes belongs to a screen the previous tap has just opened, so it has to settle
    // before the first card is tapped. Nothing settles after fightBtn; that is left to the caller.
    stage.settle();
    for (const char* hero : {"list_1_card", "list_2_card", "list_8_card", "list_9_card", "list_13_card"})
        stage.tap(hero);
    stage.tap("fightBtn");
}

TestAccount richLord() {
    return account().full().stuff("wood", 100'000).stuff("stone", 100'000).stuff("iron", 100'000);
}

// Needs settleDown first, for the rival is taken from the cells in view. The settle in the middle
// matters: the second request names the enemies that the answer to the first has put into the
// map's data. The last answer is still on its way on return, so callers settle again.
void declareWar(TestStage& stage) {
    const MapPlace rival = find([](const MapPlace& place) { return place.isCity() && map().canAttackCategory(place); });
    Asker lord;
    lord.send(Req::SlgDeclareWar, {{"target_uid", rival.lord}});
    stage.settle();
    lord.send(Req::SlgUserResumes, {{"all_users", map().getEnemyInfoUidArray()}});  // as the map does for the wall
}

// Does not enter the map scene: the screen is opened over whatever scene is current, with the
// map's data loaded. openScreen is captured by copy because the returned function runs after this
// one has ended.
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
    // Screens opened over the current scene, all for the same full account. Pass wayOut where the
    // screen is left by another node, as the march deck is by backBtn.
    const auto row = [&](std::string name, std::function<void(Node&)> openScreen, std::string wayOut = "closeBtnNode") {
        return ScreenRow{
            .name = std::move(name), .reach = onTheMap(openScreen), .wayOut = std::move(wayOut), .player = veteran};
    };
    const auto wallTab = [&](std::string name, std::string tab) {
        return ScreenRow{.name = std::move(name),
                         .reach =
                             [=](TestStage& stage) {
                                 settleDown(stage);
                                 // Comes before the wall is opened, so that the data already holds
                                 // an enemy for its tabs.
                                 declareWar(stage);
                                 FromMap::wall(stage.scene().content());
                                 stage.settle().tap(tab);
                             },
                         .player = veteran};
    };
    // Stands in for the answer about a city's or an ore's holder. Rows that use it capture by
    // copy, since they run after this function has returned its table.
    const Json lord{{"name", "Zhang Liao"},     {"lv", 55},
                    {"leader_id", "1_leader"},  {"guild_name", "Red Cliffs"},
                    {"total_strength", 123456}, {"avatar_info", {{"avatar", "3_card"}, {"frame", "normal"}}}};
    return {
        {.name = "Map",
         .reach =
             [](TestStage& stage) {
                 settleDown(stage);
                 declareWar(stage);  // the reports tell of it
                 enterMap(stage);
                 stage.tap("reports/tab").settle();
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
                // find returns a copy, so marking the ore as held changes only what this screen is
                // given and leaves the map's data as it was.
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
        wallTab("Map-enemies", "tab4"),
        {.name = "Map-technology",
         .reach =
             [](TestStage& stage) {
                 settleDown(stage);
                 // The guild's technology is asked for and settled before the screen opens, so the
                 // screen finds the answer already there.
                 Asker member;
                 member.send(Req::GuildTechInfo);
                 stage.settle();
                 FromHall::technology(stage.scene().content());
             },
         .player = veteran},
        {.name = "Map-office",
         .reach =
             [](TestStage& stage) {
                 // The office is reached through the hero screen's btnPos, so it needs neither a
                 // city nor the map. It is left by btnBack.
                 stage.open<HeroLayerNew>(0, std::vector<std::string>{"13_card", "1_card"});
                 stage.settle().tap("btnPos");
             },
         .wayOut = "btnBack",
         .player = veteran},
    };
}

// Two taps on plus and one use cost 40, which leaves 960 of 1000 coins; paying twice would leave
// less. Herbs start at 0, so any at the end came from the pack. The requests from opening the
// screen are cleared first and do not count among the steps.
TEST(WorldMap, APackOfResourcesIsPaidForOnce) {
    walkOnABadLine({.player = richLord().vip(12).coin(1000).stuff("herb", 0),
                    .steps = {{[](TestStage& stage) {
                                  settleDown(stage);
                                  FromMap::resources(stage.scene().content());
                                  stage.settle();
                                  stage.takeSent();
                              }},
                              {[](TestStage& stage) { stage.tap("plus").tap("plus"); }},
                              {[](TestStage& stage) { stage.tap("btnUse"); }}},
                    .arrived = [](TestStage& stage) {
                        EXPECT_EQ(stage.savedCount("coin"), 960);
                        EXPECT_GT(stage.savedCount("herb"), 0);
                    }});
}

TEST(WorldMap, EscapeLeavesItAlsoWhileItsButtonsAreHidden) {
    TestStage stage{account().full()};
    standOnTheMap(stage);
    // Hides the hud. The first back key only brings it back; it takes a second one to leave the
    // map, after which the hud is gone again.
    stage.tap("showUI").settle();
    EXPECT_FALSE(stage.shows("hud"));
    the<Input>().backKey();
    EXPECT_TRUE(stage.settle().shows("hud"));
    the<Input>().backKey();
    EXPECT_FALSE(stage.settle().shows("hud"));
}

TEST(WorldMap, OpensOnArrivalOnlyWhatATouchWould) {
    TestStage stage{account().full()};
    standOnTheMap(stage);
    // Goes to a place with opening allowed and tells whether any screen came up. Those screens are
    // deleted and settled away, so that the next call starts from none and cannot count an old
    // one.
    const auto opensAt = [&](const MapPlace& place) {
        SLGScene::current()->goToNow(place.cell, SLGScene::Opens::yes);
        stage.settle();
        const std::vector<CLayerBase*> open = stage.all<CLayerBase>();
        for (CLayerBase* screen : open) screen->deleteMe();
        stage.settle();
        return !open.empty();
    };
    const auto isMonster = [](const MapPlace& place) { return place.isMonster(); };
    EXPECT_TRUE(opensAt(find(isMonster)));
    EXPECT_FALSE(opensAt(find([](const MapPlace& place) { return place.building_type.empty(); })));
    // Moves the view far off without asking for anything to open. The monster that opened a screen
    // above must now open none, and a toast with 00:10:00 appears instead.
    SLGScene::current()->goToNow({250, 250});
    stage.settle();
    EXPECT_FALSE(opensAt(find(isMonster)));
    EXPECT_TRUE(stage.toasted(Language::getLanText("SLGQuone1", "00:10:00")));
}

// The map is left by popToRoot while the mail is still open over it. Clearing the sent requests
// after the second entry makes sure that the SlgSlgInfo found after the wait of 35 is a refresh
// and not part of entering.
TEST(WorldMap, RefreshesAgainAfterOneThatWasLeftWithAScreenOpen) {
    TestStage stage{account().full()};
    standOnTheMap(stage);
    stage.tap("mail").settle();
    the<Director>().popToRoot();
    stage.frame();
    enterMap(stage);
    stage.takeSent();
    stage.wait(35).settle();
    EXPECT_THAT(stage.takeSent(), Contains(Field(&TestStage::Sent::request, Req::SlgSlgInfo)));
}

TEST(WorldMap, ShowsTheCellsThatWereAskedForLast) {
    TestStage stage{account().full()};
    settleDown(stage);
    // Two neighbours to the right of the city, so both are on ground he could drag over. The
    // handler below answers only for the first cell asked for, always as wood of level 1.
    const MapCell home = map().getMySPos(), here{home.x + 1, home.y}, there{home.x + 2, home.y};
    stage.server().serve(Req::SlgBlockInfo, [](Call& call) {
        const std::string cell = call.fields["target_pos"][0].toText();
        call.reply("map_info", {{cell, {{"building_type", "wood"}, {"lv", 1}}}});
    });
    // Goes through SLGData's own sendRequest and not through the Asker's send, because the data
    // has to know which cells were asked for last.
    const auto ask = [](Asker& drag, MapCell cell) {
        the<SLGData>().sendRequest(drag, Req::SlgBlockInfo, {{"target_pos", Json::array({cell.key()})}});
    };
    // Back where he was before the first answer has come, and the second comes last.
    Asker drag;
    stage.fail(Req::SlgBlockInfo, Fault::late(1));
    ask(drag, here);
    stage.frame();
    stage.fail(Req::SlgBlockInfo, Fault::late(2));
    ask(drag, there);
    stage.frame();
    // The view is back at here while both late answers are still out. The one for there comes last
    // of them and must not replace here. Waiting 3 outlasts both delays, of 1 and 2.
    ask(drag, here);
    stage.wait(3);
    EXPECT_TRUE(map().getMapPosInfo(here));
    EXPECT_FALSE(map().getMapPosInfo(there));
}

// Both sites are confirmed before the first answer. Four waits of 0.5 come to 2, while the answer
// is 3 late, so the second touch still reads as free. The city must end on the first site with all
// five items unspent, and only a later choice names the price of one map.
TEST(WorldMap, TheCityMovesOnceThoughAnotherSiteIsTouchedMeanwhile) {
    TestStage stage{account().full().stuff("120_item", 5)};
    standOnTheMap(stage);
    SLGScene::current()->chooseSite();
    const auto isSite = [](const MapPlace& place) { return map().canMoveCategory(place); };
    // second leaves out first explicitly, since the same search would otherwise return the same
    // nearest site.
    const MapCell first = find(isSite).cell,
                  second = find([&](const MapPlace&place) { return isSite(place) && place.cell != first; }).cell;
    stage.fail(Req::SlgMigrate, Fault::late(3));
    const auto touch = [&](MapCell site) { stage.tap(site.key() + "/touch").wait(0.5); };
    for (const MapCell site : {first, second}) {
        touch(site);
        EXPECT_THAT(stage.text("myContent"), testing::HasSubstr("free this time"));
        stage.tap("rightBtnNode").wait(0.5);
    }
    stage.wait(3).settle();
    EXPECT_EQ(map().getMySPos(), first);
    EXPECT_EQ(stage.savedCount("120_item"), 5) << "only the first move is free";
    SLGScene::current()->chooseSite();
    touch(second);
    EXPECT_THAT(stage.text("myContent"), testing::HasSubstr("one Surveyor's Map"));
}

TEST(WorldMap, TheWallOpensThoughNobodySaysWhoTheEnemiesAre) {
    TestStage stage{richLord()};
    standBeforeARival(stage);
    // War is declared by taps here, on the rival that standBeforeARival has found. The assertion
    // stops the test if no enemy came of it, for then the wall would have nobody to ask about.
    touchCell(stage, map().getFindFightPos());
    stage.settle().tap("sayFIghtBtn").settle().tap("rightBtnNode").settle();
    ASSERT_EQ(map().getEnemyInfo().size(), 1u);
    the<Director>().popToRoot();
    stage.frame();
    enterMap(stage);
    // Set after the map is entered again and before btnCity2 opens the wall, so the wall has to
    // open with the resumes refused.
    stage.fail(Req::SlgUserResumes, Fault::refuse(5));
    stage.settle().tap("btnCity2").settle();
    EXPECT_TRUE(stage.shows("tab4"));
}

TEST(WorldMapOnABadLine, WhoIsToldOfNoKingdomIsTakenBack) {
    TestStage stage{account().full()};
    // Must be set before enterMap, which waits and settles by itself. With no kingdom to offer, no
    // map scene may remain.
    stage.fail(Req::SlgReccomendCategory, Fault::refuse(5));
    enterMap(stage);
    EXPECT_FALSE(SLGScene::current());
}

TEST(WorldMapOnABadLine, ANewcomerFoundsHisCity) {
    const Road::Play enterAnew = [](TestStage& stage) {
        the<Director>().popToRoot();
        stage.frame();
        enterMap(stage);
    };
    // Picks the kingdom and confirms. If this has to be repeated, it is chosen again only while
    // difficultyNode2 still shows; otherwise the player is out of the map and enters it anew.
    const Road::Play choose = [](TestStage& stage) { stage.tap("openLb2").settle().tap("rightBtnNode"); };
    walkOnABadLine(
        {.player = account().full(),
         .steps = {{.take = enterMap, .again = enterAnew},
                   {.take = choose,
                    .again =
                        [=](TestStage& stage) { stage.shows("difficultyNode2") ? choose(stage) : enterAnew(stage); }}},
         .arrived = [](TestStage& stage) {
             // Asserted and not just expected, because the next check goes through this pointer.
             // Category 2 is the one that openLb2 stands for.
             ASSERT_TRUE(map().getMyCityData());
             EXPECT_EQ(map().getMyCityData()->category, 2);
             EXPECT_TRUE(stage.shows(map().getMySPos().key()));
         }});
}

// What a lord does from the map, each from a fresh start.
TEST(WorldMapOnABadLine, WhatALordOrdersHappensOnce) {
    // One order in parts: arrive brings the player to the right state, open shows the screen with
    // the button, and confirm does what follows the tap. isDone reads the map's data and must hold
    // only if the order went through exactly once.
    struct Order {
        const char* name;
        Road::Play arrive, open;
        const char* button;  // of the opened screen
        Road::Play confirm;
        std::function<bool()> isDone;
    };
    // The position is read when this runs and not when it is defined, since it is known only after
    // standBeforeARival has searched.
    const Road::Play openRival = [](TestStage& stage) { touchCell(stage, map().getFindFightPos()); };
    const Road::Play sayYes = [](TestStage& stage) { stage.tap("rightBtnNode"); };
    // The checks count exactly. One scouting leaves most - 1, two would leave most - 2; one
    // raising takes the wall to level 2; there must be one event, one enemy or one rally and no
    // more.
    const Order orders[]{
        {"take an ore", standOnTheMap, [](TestStage& stage) { touchCell(stage, freeOre().cell); }, "attackBtn",
         sendTheBest,
         [] { return map().getEventLine().size() == 1 && map().getCardState("1_card") == EventLine::Kind::attack; }},
        {"scout", standBeforeARival, openRival, "findBtn", sayYes,
         [] { return map().getScoutTimeTip().left == map().getScoutTimeTip().most - 1; }},
        {"declare war, which ends his own peace", standBeforeARival, openRival, "sayFIghtBtn", sayYes,
         [] {
             // Peace that ends at or before the server's present time is over.
             return map().getEnemyInfo().size() == 1 &&
                    map().getMyCityData()->war_avoid_end <= the<ServerClock>().getTimeStamp();
         }},
        {"call a rally", standOnTheMap,
         [](TestStage& stage) { touchCell(stage, find([](const MapPlace& place) { return place.isMonster(); }).cell); },
         "togeherBtn",
         [=](TestStage& stage) {
             // A rally is confirmed first and manned afterwards. sendTheBest settles before it
             // taps, which gives the list of heroes time to open.
             sayYes(stage);
             sendTheBest(stage);
         },
         [] { return map().getMarshalRecordArr().size() == 1 && map().getMarshalRecordArr()[0].haveMe; }},
        {"raise the wall", standOnTheMap, [](TestStage& stage) { stage.tap("btnCity2").settle().tap("tab3").settle(); },
         "upAddNode", sayYes, [] { return map().getMyCityData()->lv == 2; }},
    };
    for (const Order& order : orders) {
        SCOPED_TRACE(order.name);
        // Looks at the state before it acts, so it can be played again after a failure: an order
        // already carried out is not given twice, and a closed screen is opened anew.
        const Road::Play give = [&order](TestStage& stage) {
            if (order.isDone()) return;                         // only what the map asks by itself was refused
            if (!stage.shows(order.button)) order.open(stage);  // it was closed before a refusal
            stage.tap(order.button).settle();
            order.confirm(stage);
        };
        // Each order gets an account of its own, so none sees the wars, marches or spent goods of
        // the one before.
        walkOnABadLine({.player = richLord(),
                        .steps = {{.take = order.arrive}, {.take = order.open}, {.take = give}},
                        .arrived = [&](TestStage&) { EXPECT_TRUE(order.isDone()); }});
    }
}

// Opening the office is a step of its own with its requests cleared, so the promotion stands alone
// in the next one.
TEST(WorldMapOnABadLine, AHeroIsPromotedOnce) {
    walkOnABadLine({.player = richLord(),
                    .steps = {{.take =
                                   [](TestStage& stage) {
                                       settleDown(stage);
                                       stage.open<HeroLayerNew>(0, std::vector<std::string>{"13_card"});
                                       stage.settle().tap("btnPos").settle();
                                       stage.takeSent();
                                   }},
                              {.take = [](TestStage& stage) { stage.tap("btnUp"); }}},
                    .arrived = [](TestStage&) {
                        // The exact level is checked, since a test for a mere rise would also pass
                        // after two promotions.
                        EXPECT_EQ(the<CardData>().getAllUserCardsByUcid("13_card")->office_system_.lv, 6);
                    }});
}
