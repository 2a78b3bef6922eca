/*
 * Plays the world map and its screens against a game server whose world the tests change directly.
 * A history sets up wounds, marches, wars or rallies for the player's city; live() applies it on
 * the server and then has the client fetch the map, so the screens open on real replies. One table
 * lists screens, another lists actions with a price: how to reach the question, what it promises,
 * how to agree and how to try again. The tests after them cover refusals, races with other
 * players, midnight, and marches and rallies from start to return.
 */
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Player/User.h"
#include "app/Data/WorldMap/SLGData.h"
#include "app/Language/Language.h"
#include "app/Network/ServerClock.h"
#include "app/Openers/GuildHall.h"
#include "app/PromisedAction.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/Guild/GuildStage.h"
#include "app/scenes/SLG/MapHistory.h"
#include "app/scenes/UI/HeroSys/HeroLayerNew.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "app/scenes/UI/SLG/Marshal/MusterActions.h"
#include "app/scenes/UI/SLG/SLGScene.h"
#include "app/scenes/UI/SLG/SLGUI/SLGMonstarMessage.h"
#include "app/scenes/UI/SLG/SLGWallFightChooseLayer.h"
#include "rules/Calendar.h"
#include "server/families/guild/Guilds.h"
#include "server/families/heroes/Army.h"
#include "server/families/map/Cities.h"
#include "server/families/map/Fights.h"
#include "server/families/map/MapClock.h"

using namespace testing;

namespace {

const SLGData& map() {
    return the<SLGData>();
}

// Asks for the player's own map state first, because the position of his city is read from it.
// Then it fetches the square of 9 cells to each side, 19 * 19 = 361 cells. enemyWith() searches
// what the client holds, so this decides which enemies a test can find before the map scene is
// entered.
void lookAround(TestStage& stage) {
    GuildSender lord(stage);
    lord.ask(Req::SlgSlgInfo);
    std::vector<Json> cells;
    const MapCell home = map().getMySPos();
    for (int x = home.x - 9; x <= home.x + 9; ++x)
        for (int y = home.y - 9; y <= home.y + 9; ++y) cells.push_back(MapCell{x, y}.key());
    lord.ask(Req::SlgBlockInfo, {{"target_pos", Json::array(cells)}});
}

// A city without a newcomer's gift and peace.
void live(TestStage& stage, const History& history = {}) {
    const std::string uid = stage.savedAccount().uid;
    stage.server().withWorld([&](World& world) {
        // A call made by hand in the player's name, at the stage's present time, so that the
        // server's own rules can be used outside a request.
        Call call{world, int64_t(stage.clock().now()), {}, world.accounts.byUid().at(uid)};
        // A city that exists is left as it is, and the history isn't applied a second time; such a
        // call just refreshes the client's view.
        if (realmOf(call).cities.contains(uid)) return;
        settle(call, 2);
        Realm::City& city = ownCity(call);
        // Cleared before the history runs, so that a history can still put up a shield of its own.
        city.shieldEnd = 0;
        if (history) history(call, city);
        call.account.changedByOthers = true;
        // A history may change the account as well as the map, so both are kept.
        world.accounts.keep({&call.account}, {&call.area()});
    });
    lookAround(stage);
}

// Returns a copy of the first fitting place, which stays usable when later replies change the map.
// The player's own city is left out even if the condition would accept it.
MapPlace enemyWith(const std::function<bool(const MapPlace&)>& fits) {
    for (const auto& [cell, place] : map().getMapInfo())
        if (cell != map().getMySPos() && map().canAttackCategory(place) && fits(place)) return place;
    throw Stage::NotThere("there is no such enemy in view");
}

// Opens the wall without entering the map scene. Tests that call SLGScene::current() need
// enterMap() instead.
void openWall(TestStage& stage, const char* tab, const History& history) {
    live(stage, history);
    FromMap::wall(stage.scene().content());
    stage.settle().tap(tab).settle();
}

// Must come after live(), since the city has to exist by then, and before any use of
// SLGScene::current().
void enterMap(TestStage& stage) {
    the<Director>().push(FromCity::worldMap(FromCity::MapStart::anywhere));
    stage.wait(2).settle();
}

// What the dialog's question says after "Spend".
int64_t askedPrice(TestStage& stage) {
    // Reading stops at the first character that is no digit, so "Spend 50 diamonds" gives 50. A
    // question without "Spend " throws, so a wrong dialog isn't mistaken for a price of zero.
    const std::string text = stage.text("myContent"), before = "Spend ";
    const size_t at = text.find(before);
    if (at == text.npos) throw Stage::NotThere("the question names no price: " + text);
    return std::stoll(text.substr(at + before.size()));
}

// Amounts are changes to the account, hence the minus. Diamonds are kept under the name "coin".
Amounts askedDiamonds(TestStage& stage) {
    return {{"coin", -askedPrice(stage)}};
}

// Doesn't settle, so the caller decides what happens while the request is under way.
void agree(TestStage& stage) {
    stage.tap("rightBtnNode");
}

// Rich enough for the purchases below. A test about a shortage overrides one stock, as with
// stuff("wood", 0), and one that compares the purse relies on the 2000 coins.
TestAccount lord() {
    TestAccount player = account().full().vip(12).coin(2000);
    for (const char* resource : {"wood", "stone", "iron"}) player.stuff(resource, 5000);
    return player;
}

}  // namespace

SCREENS(MapTogether) {
    // Builds a row from a screen and the history it needs. Everything is captured by copy because
    // the row outlives this call.
    const auto row = [](std::string name, std::function<void(TestStage&)> openScreen, History history) {
        return ScreenRow{.name = std::move(name),
                         .reach =
                             [=](TestStage& stage) {
                                 // The history has to be in the client's data before the screen is
                                 // built from it.
                                 live(stage, history);
                                 openScreen(stage);
                                 stage.settle();
                             },
                         .player = lord().stuff("herb", 500)};
    };
    const auto tab = [](const char* name) {
        return [=](TestStage& stage) {
            FromMap::wall(stage.scene().content());
            stage.settle().tap(name);
        };
    };
    // Finds the map place that a rally or a helped city points to. It throws both when the list is
    // too short and when the target lies outside the cells the client has fetched.
    const auto placeOf = [](const std::vector<Muster>& all, size_t number) {
        const MapPlace* place = number < all.size() ? map().getMapPosInfo(all[number].target) : nullptr;
        if (!place) throw Stage::NotThere("the mates have gone home");
        return *place;
    };
    return {
        row(
            "Map-ralliesOfMates", [](TestStage& stage) { FromMap::rallies(stage.scene().content()); }, gatherMates),
        row(
            "Map-helpedCities", [](TestStage& stage) { FromMap::reinforcements(stage.scene().content()); },
            gatherMates),
        row(
            "Map-ownRally",
            [=](TestStage& stage) {
                FromMap::monster(stage.scene().content(), placeOf(map().getMarshalRecordArr(), 0));
            },
            gatherMates),
        row(
            "Map-matesCity",
            [=](TestStage& stage) {
                // The city screen is handed its lord's details, so they are asked for first, with
                // the uid that the map place names.
                const MapPlace city = placeOf(map().getMyHelpInfoArr(), 1);
                FromMap::city(stage.scene().content(), city,
                              GuildSender(stage).ask(Req::MainUserDetailMessage, {{"other_uid", city.lord}}));
            },
            gatherMates),
        row("Map-woundedDecks", tab("tab1"),
            [](Call& call, Realm::City& city) {
                // Each hero of the first deck gets 2100 more health than the one before him: 2100,
                // 4200, 6300 and so on, which shows the bars at different lengths.
                int64_t health = 0;
                for (const std::string& cid : city.decks["1"]) city.wounds[cid] = {health += 2100, call.now};
                // The second deck has two heroes and three empty places, and one of the two is
                // then sent out, so the screen also shows a deck with an absent hero.
                city.decks["2"] = {"22_card", "27_card", "", "", ""};
                sendOut(call, {"22_card"});
            }),
        row("Map-troops", tab("tab2"),
            [](Call& call, Realm::City& city) {
                sendOut(call, {"22_card", "14_card"});
                gatherMates(call, city);
            }),
        row(
            "Map-enemies",
            [=](TestStage& stage) {
                // The tab lists people by what this reply tells of them, so it is asked for before
                // the tab is opened.
                GuildSender(stage).ask(Req::SlgUserResumes, {{"all_users", map().getEnemyInfoUidArray()}});
                tab("tab4")(stage);
            },
            [](Call& call, Realm::City& city) {
                const RealmPlace ready = nearest(call, [&](const RealmPlace& place) {
                    return place.isCity() && !isOwnSide(call, call.account.uid, place);
                });
                // Leaves out the first lord, as the same search would otherwise find him again.
                const RealmPlace waiting = nearest(call, [&](const RealmPlace& place) {
                    return place.isCity() && place.lord != ready.lord && !isOwnSide(call, call.account.uid, place);
                });
                // The first war was declared a whole preparation period ago, so it can be fought
                // now. The second is declared this moment and still has the full period to wait;
                // its lord has a troop on its way to the player's city as well.
                city.wars[ready.lord] = {call.now - mapSettings(call).war_prepare_period};
                city.wars[waiting.lord] = {call.now};
                sendTroop(call, {.lord = waiting.lord, .target = city.at, .team = teamOfMadeUp(call, waiting.lord)});
            }),
    };
}

ACTIONS(Map) {
    // Rows for buttons on the wall that ask for diamonds. reach ends with the question open, so
    // that the promise can be read from it before act agrees. again goes the whole way from the
    // button, since the question has closed by then.
    const auto wallRow = [](std::string name, const char* tab, const char* button, Request request, History history) {
        return PromisedAction{.name = std::move(name),
                              .player = lord(),
                              .reach =
                                  [=](TestStage& stage) {
                                      openWall(stage, tab, history);
                                      stage.tap(button).settle();
                                  },
                              .promise = askedDiamonds,
                              .act = agree,
                              .request = request,
                              .again = [=](TestStage& stage) { stage.tap(button).settle().tap("rightBtnNode"); }};
    };
    return {
        {.name = "BuyResources",
         .player = lord(),
         .reach =
             [](TestStage& stage) {
                 live(stage);
                 FromMap::resources(stage.scene().content());
                 // Two taps raise the amount, so the shown price and yield are checked for more
                 // than the smallest purchase.
                 stage.settle().tap("plus").tap("plus");
             },
         .promise =
             [](TestStage& stage) {
                 // One shown number holds for each of the four resources. It is read before the
                 // purchase, while the dialog still shows what is about to be bought.
                 const int64_t each = shownNumber(stage, "goldNum");
                 return Amounts{{"coin", -shownNumber(stage, "coinNum")},
                                {"wood", each},
                                {"stone", each},
                                {"iron", each},
                                {"herb", each}};
             },
         .act = [](TestStage& stage) { stage.tap("btnUse"); },
         .request = Req::SlgBuyResources,
         .hindrances = {{"none left", [](Account& player, const Content&) { player.today["buy_slg_res_cnt"] = 99; }}}},
        wallRow("EndTheMasonsWork", "tab3", "upAddNode", Req::SlgCancelWallUpCd,
                [](Call& call, Realm::City& city) { city.wallUpEnd = call.now + 30 * Calendar::minute; }),
        wallRow("MendTheWall", "tab3", "upAddNode", Req::SlgRestoreWallHp,
                [](Call& call, Realm::City& city) {
                    city.hp = 5000;
                    city.hitAt = call.now;
                }),
        wallRow("HalveAMarch", "tab2", "btnNode", Req::SlgHalfTroopTime,
                [](Call& call, Realm::City&) { sendOut(call, {"13_card"}); }),
        {.name = "RaiseTheWall",
         .player = lord(),
         .reach =
             [](TestStage& stage) {
                 openWall(stage, "tab3", {});
                 stage.tap("upAddNode").settle();
             },
         .promise =
             [](TestStage& stage) {
                 Amounts cost;
                 // The dialog's labels are named after the resource, such as "woodNum" and
                 // "goldNum". Gold is a stock of its own here, apart from the diamonds under
                 // "coin".
                 for (const char* kind : {"wood", "stone", "iron", "gold"})
                     cost[kind] = -shownNumber(stage, std::string(kind) + "Num");
                 return cost;
             },
         .act = agree,
         .request = Req::SlgWallLvUp,
         .outcome = [](TestStage& stage) { EXPECT_EQ(stage.text("textLv"), "Lv.2"); },
         .again = [](TestStage& stage) { stage.tap("upAddNode").settle().tap("rightBtnNode"); }},
        {.name = "HealADeck",
         .player = lord().stuff("herb", 5000),
         .reach =
             [](TestStage& stage) {
                 openWall(stage, "tab1", [](Call& call, Realm::City& city) {
                     // Two heroes of the deck are hurt, but one is out with a troop and keeps his
                     // 5000 health in its team. The price must cover just the one at home, and the
                     // heal button must vanish although the other is still hurt.
                     city.wounds[city.decks["1"].front()] = {2500, call.now};
                     const std::string away = city.decks["1"][1];  // herbs don't reach him
                     sendOut(call, {away});
                     Realm& realm = realmOf(call);
                     // Writes only to keys that the loop has just found, so nothing is inserted
                     // while it runs.
                     for (const auto& [id, troop] : realm.troops)
                         if (troop.team.contains(away)) realm.troops[id].team[away].hp = 5000;
                 });
                 stage.tap("addBloodBtn").settle();
             },
         .promise =
             [](TestStage& stage) {
                 return Amounts{{"herb", -shownNumber(stage, "first")}};
             },
         .act = agree,
         .request = Req::RestoreDeckHp,
         .outcome = [](TestStage& stage) { EXPECT_FALSE(stage.shows("addBloodBtn")); },
         .again = [](TestStage& stage) { stage.tap("addBloodBtn").settle().tap("rightBtnNode"); },
         .madeUpFor = {"herb"}},
        {.name = "HealBeforeAMarch",
         .player = lord().stuff("herb", 5000),
         .reach =
             [](TestStage& stage) {
                 // With a wounded hero in the march, fightBtn first leads to a question about
                 // herbs. Agreeing heals him and lets the march go, which the closed deck screen
                 // shows.
                 live(stage, [](Call& call, Realm::City& city) { city.wounds["13_card"] = {2500, call.now}; });
                 FromMap::marchDeck(stage.scene().content(), 0, {});
                 stage.settle().tap("list_13_card").tap("fightBtn").settle();
             },
         .promise =
             [](TestStage& stage) {
                 return Amounts{{"herb", -shownNumber(stage, "first")}};
             },
         .act = agree,
         .request = Req::RestoreDeckHp,
         .outcome = [](TestStage& stage) { EXPECT_FALSE(stage.isOpen<SLGWallFightChooseLayer>()); },
         .again = [](TestStage& stage) { stage.tap("fightBtn").settle().tap("rightBtnNode"); },
         .madeUpFor = {"herb"}},
        {.name = "SendAnotherMarch",
         .player = lord(),
         .reach =
             [](TestStage& stage) {
                 live(stage, [](Call& call, Realm::City&) {
                     // Fills every march slot with a troop without named heroes, so "13_card" is
                     // still free to be chosen. The next march then needs a slot that has to be
                     // bought.
                     for (int64_t troop = marchSlotsOf(call); troop > 0; --troop) sendOut(call, {});
                 });
                 FromMap::marchDeck(stage.scene().content(), 0, {});
                 stage.settle().tap("list_13_card").settle().tap("fightBtn").settle();
             },
         .promise = askedDiamonds,
         .act = agree,
         .request = Req::SlgBuyMaxEvent,
         .outcome = [](TestStage& stage) { EXPECT_FALSE(stage.isOpen<SLGWallFightChooseLayer>()); },
         .again = [](TestStage& stage) { stage.tap("fightBtn").settle().tap("rightBtnNode"); }},
        {.name = "SendAnotherScout",
         .player = lord().with([](Account& player) { player.today[scoutsToday] = 10; }),
         .reach =
             [](TestStage& stage) {
                 live(stage);
                 FromMap::city(stage.scene().content(), enemyWith(&MapPlace::isCity), {{"name", "Zhang Liao"}});
                 // Ten scouts are already counted for today, so agreeing to the first question
                 // opens a second one that names the price. The row stops there.
                 stage.settle().tap("findBtn").settle().tap("rightBtnNode").settle();
             },
         .promise = askedDiamonds,
         .act = agree,
         .request = Req::SlgScoute,
         .again =
             [](TestStage& stage) { stage.tap("findBtn").settle().tap("rightBtnNode").settle().tap("rightBtnNode"); }},
        {.name = "AttackOnceMore",
         .player = lord().with([](Account& player) { player.today[attacksToday] = 10; }),
         .reach =
             [](TestStage& stage) {
                 live(stage);
                 enterMap(stage);
                 // An ore that somebody holds. It is searched for again in the second try, since
                 // the map may have changed after the first attack.
                 const MapPlace ore = enemyWith([](const MapPlace& place) { return !place.occupied_by.empty(); });
                 SLGScene::current()->doSLGAttack(ore.cell, false);
                 stage.settle().tap("list_13_card").settle().tap("fightBtn").settle();
             },
         .promise = askedDiamonds,
         .act = agree,
         .request = Req::SlgAttack,
         .again =
             [](TestStage& stage) {
                 const MapPlace ore = enemyWith([](const MapPlace& place) { return !place.occupied_by.empty(); });
                 SLGScene::current()->doSLGAttack(ore.cell, false);
                 stage.settle().tap("list_13_card").settle().tap("fightBtn").settle().tap("rightBtnNode");
             }},
        {.name = "RaiseAnotherShield",
         .player = lord().stuff("122_item", 1),
         .reach =
             [](TestStage& stage) {
                 // One shield is already counted, so this one takes an item from the bag instead.
                 live(stage, [](Call&, Realm::City& city) { city.shields = 1; });
                 enterMap(stage);
                 SLGScene::current()->openWall();
                 stage.settle().tap("tab3").settle();
             },
         .promise =
             [](TestStage&) {
                 // The price is one item and isn't read from the screen, so the promise is fixed.
                 return Amounts{{"122_item", -1}};
             },
         .act = [](TestStage& stage) { stage.tap("action3/btnNode").settle().tap("rightBtnNode"); },
         .request = Req::SlgWarAvoid,
         .again =
             [](TestStage& stage) {
                 // Opens the wall afresh instead of counting on it still being open after the
                 // action.
                 SLGScene::current()->openWall();
                 stage.settle().tap("tab3").settle().tap("action3/btnNode").settle().tap("rightBtnNode");
             }},
        {.name = "MoveAnywhereOnceMore",
         .player = lord().stuff("121_item", 1),
         .reach =
             [](TestStage& stage) {
                 // The next free move is a day away, which leaves the item as the way to pay.
                 // Afterwards the map must show a node named after the new position.
                 live(stage, [](Call& call, Realm::City& city) { city.freeMoveAt = call.now + Calendar::day; });
                 enterMap(stage);
                 SLGScene::current()->openWall();
                 stage.settle().tap("tab3").settle();
             },
         .promise =
             [](TestStage&) {
                 return Amounts{{"121_item", -1}};
             },
         .act = [](TestStage& stage) { stage.tap("action1/btnNode").settle().tap("rightBtnNode"); },
         .request = Req::SlgMigrate,
         .outcome = [](TestStage& stage) { EXPECT_TRUE(stage.shows(map().getMySPos().key())); },
         .again =
             [](TestStage& stage) {
                 SLGScene::current()->openWall();
                 stage.settle().tap("tab3").settle().tap("action1/btnNode").settle().tap("rightBtnNode");
             }},
        {.name = "Promote",
         .player = lord(),
         .reach =
             [](TestStage& stage) {
                 live(stage);
                 stage.open<HeroLayerNew>(0, std::vector<std::string>{"22_card"});
                 stage.tap("btnPos").settle();
             },
         .promise =
             [](TestStage&) {
                 Amounts cost;
                 // The price comes from the client's own rule for the hero's present office, so it
                 // has to be taken before the promotion changes him.
                 const Json shown = Offices::costOf(*the<CardData>().getAllUserCardsByUcid("22_card"));
                 for (const char* kind : {"wood", "stone", "iron"}) cost[kind] = -shown[kind].toInt();
                 return cost;
             },
         .act = [](TestStage& stage) { stage.tap("btnUp"); },
         .request = Req::CardsUpOfficelv,
         .outcome = [](TestStage& stage) { EXPECT_TRUE(stage.shows("btnHurry")); },
         .hindrances = {{"he rests",
                         [](Account& player, const Content&) {
                             // A promotion at the moment the account is caught up to means that
                             // his rest has only just begun.
                             player.state<Army>().heroes["22_card"].office.up_time = player.caughtUpTo;
                         }}}},
        {.name = "EndAHerosRest",
         .player = lord().with(
             [](Account& player) { player.state<Army>().heroes["22_card"].office.up_time = player.caughtUpTo; }),
         .reach =
             [](TestStage& stage) {
                 live(stage);
                 stage.open<HeroLayerNew>(0, std::vector<std::string>{"22_card"});
                 // btnHurry is there because the player could pay for the next promotion; the
                 // HeroOffice test shows that it stays hidden otherwise.
                 stage.tap("btnPos").settle().tap("btnHurry").settle();
             },
         .promise = askedDiamonds,
         .act = agree,
         .request = Req::CardsInstantOfficeCd,
         .outcome = [](TestStage& stage) { EXPECT_TRUE(stage.shows("btnUp")); },
         .again = [](TestStage& stage) { stage.tap("btnHurry").settle().tap("rightBtnNode"); }},
        {.name = "HurryTheGuildsResearch",
         .player = lord().stuff("herb", 50'000),
         .reach =
             [](TestStage& stage) {
                 // Technology needs a guild, so the player gets mates and the guild is set to
                 // level 8. The client then enters the guild and asks for the research, as the
                 // screen is opened on those replies.
                 live(stage, [](Call& call, Realm::City&) {
                     matesOf(call);
                     guildOf(call, call.account.uid)->lv = 8;
                 });
                 GuildSender(stage).ask(Req::GuildEnterGuild);
                 GuildSender(stage).ask(Req::GuildTechInfo);
                 FromHall::technology(stage.scene().content());
                 stage.settle();
             },
         .promise =
             [](TestStage& stage) {
                 // The label reads as stock, slash, price: "50000/300" would give 300.
                 const std::string herbs = stage.text("herbs");
                 return Amounts{{"herb", -std::stoll(herbs.substr(herbs.find('/') + 1))}};
             },
         .act = [](TestStage& stage) { stage.tap("stateBtn").settle().tap("rightBtnNode"); },
         .request = Req::GuildAccelerateTech,
         .alsoWinsByChance = true},
    };
}

// Plays six ways to an attack under one shield. Five must stop at the question and show the deck
// screen only after the player agrees; the free ore goes straight to it.
TEST(PeaceShield, EndsOnlyAfterAQuestionWhateverLeadsToTheAttack) {
    TestStage stage{lord()};
    std::string rival;  // the city of one whom the player may attack; his guild gathers against another
    live(stage, [&](Call& call, Realm::City& city) {
        const std::string mate = matesOf(call).front();
        // Captures rival by reference, and this matters: the first search runs while it is empty,
        // the second after it was set. The mates' rally thus gets another target than the city
        // that the player attacks. Neither may belong to the player's or the mate's side.
        const auto isRival = [&](const RealmPlace& place) {
            return place.isCity() && place.cell.key() != rival && !isOwnSide(call, call.account.uid, place) &&
                   !isOwnSide(call, mate, place);
        };
        const RealmPlace enemy = nearest(call, isRival);
        rival = enemy.cell.key();
        // With the preparation over, the war allows an attack at once, so the shield is the one
        // thing left to ask about.
        city.wars[enemy.lord] = {call.now - mapSettings(call).war_prepare_period};
        city.shieldEnd = call.now + Calendar::day;
        // A mate's rally that gathers for an hour, long enough to be still open when its turn
        // comes in the loop.
        Realm::Rally rally{.leader = mate,
                           .from = cityOf(call, mate)->key(),
                           .target = nearest(call, isRival).cell.key(),
                           .start = call.now,
                           .gathersUntil = call.now + Calendar::hour};
        rally.members[mate] = {call.now, teamOfMadeUp(call, mate)};
        realmOf(call).rallies[realmOf(call).newId()] = rally;
    });
    enterMap(stage);
    const auto openAt = [&](MapCell cell) {
        SLGScene::current()->goToNow(cell, SLGScene::Opens::yes);
        stage.wait(1).settle();
    };
    const auto oreThat = [&](bool isHeld) {
        return enemyWith([=](const MapPlace& place) {
                   // The last comparison reads as "held or free as asked": for isHeld true the
                   // holder must not be empty, for false he must be.
                   return MapRules::isOre(place.building_type) && place.lv == 1 && place.occupied_by.empty() != isHeld;
               })
            .cell;
    };
    struct Way {
        const char* name;
        std::function<void()> go;
        // True unless said otherwise; the free ore passes false.
        bool endsPeace = true;
    };
    for (const Way& way : {Way{"the city's own screen",
                               [&] {
                                   openAt(MapCell::at(rival));
                                   stage.tap("attackBtn");
                               }},
                           {"a rally that he calls",
                            [&] {
                                openAt(MapCell::at(rival));
                                stage.tap("sayFIghtBtn");
                            }},
                           {"a rally that he joins",
                            [&] {
                                SLGScene::current()->openRallies();
                                stage.settle().tap("btnAct").settle().tap("rightBtnNode");
                            }},
                           {"the list of enemies",
                            [&] {
                                SLGScene::current()->openWall();
                                stage.settle().tap("tab4").settle().tap("btnNode");
                            }},
                           {"a held ore",
                            [&] {
                                openAt(oreThat(true));
                                stage.tap("attackBtn");
                            }},
                           {"a free ore",
                            [&] {
                                openAt(oreThat(false));
                                stage.tap("attackBtn");
                            },
                            false}}) {
        SCOPED_TRACE(way.name);
        way.go();
        stage.settle();
        EXPECT_EQ(stage.isOpen<SLGWallFightChooseLayer>(), !way.endsPeace);
        // No one is sent out from the deck screen, so the shield still stands when the next way is
        // tried.
        if (way.endsPeace) {
            EXPECT_EQ(stage.text("myContent"), Language::getLanText("SLGFiveTop9"));
            agree(stage);
            stage.settle();
            EXPECT_TRUE(stage.isOpen<SLGWallFightChooseLayer>());
        }
        // Closes whatever the way has opened, so that each starts from the bare map.
        for (CLayerBase* screen : stage.all<CLayerBase>()) screen->deleteMe();
        stage.settle();
    }
}

// The client found the ore free, and the server then gives it to somebody else without telling the
// client. The attack has to fail there, cost no attempt and bring the new holder onto the map.
TEST(FreeOre, CostsNothingAndShowsItsNewHolderWhenSomebodyWasQuicker) {
    TestStage stage{lord()};
    live(stage);
    enterMap(stage);
    const MapCell ore = enemyWith([](const MapPlace& place) {
                            return MapRules::isOre(place.building_type) && place.lv == 1 && place.occupied_by.empty();
                        }).cell;
    const std::string uid = stage.savedAccount().uid;
    std::string rival;
    stage.server().withWorld([&](World& world) {
        Call call{world, int64_t(stage.clock().now()), {}, world.accounts.byUid().at(uid)};
        Realm& realm = realmOf(call);
        const RealmPlace city = nearest(call, [](const RealmPlace& place) { return place.isCity(); });
        rival = city.lord;
        const std::string id = realm.newId();
        // The rival set out 900 seconds ago, arrived 600 seconds ago and stays for another hour.
        // The troop and the spot belong together: the spot names the troop by its id, and the
        // troop names the ore as its target.
        realm.troops[id] = {.lord = rival,
                            .from = city.cell.key(),
                            .target = ore.key(),
                            .start = call.now - 900,
                            .end = call.now - 600,
                            .until = call.now + Calendar::hour,
                            .team = teamOfMadeUp(call, rival)};
        realm.spots[ore.key()] = {.left = 1000, .since = call.now, .troop = id};
        world.accounts.keep(call.area());
    });
    SLGScene::current()->doSLGAttack(ore, true);
    for (const char* hero : {"list_1_card", "list_2_card", "list_8_card"}) stage.settle().tap(hero);
    stage.tap("fightBtn").settle();
    EXPECT_TRUE(stage.toasted("Somebody has taken that ore before us."));
    // All of the day's attacks are left, so the failed one wasn't counted.
    EXPECT_EQ(map().getAttackTimeTip().left, map().getAttackTimeTip().most);
    EXPECT_EQ(map().getMapPosInfo(ore)->occupied_by, rival);
}

TEST(DefenceDeck, IsSavedAndItsSetupCloses) {
    TestStage stage{lord()};
    openWall(stage, "tab1", {});
    // A team id of 0 means that the hero is in no deck. The check makes sure that the later one
    // can't pass without the save.
    ASSERT_EQ(map().getTeamId("20_card"), 0);
    stage.tap("taozhenBtn").settle().tap("list_20_card").settle().tap("fightBtn").settle();
    EXPECT_FALSE(stage.isOpen<SLGWallBuZDefChooseLayer>());
    EXPECT_GT(map().getTeamId("20_card"), 0);
}

// Ending the masons' work is pointless if the next level is out of reach, so nothing may be sold.
// One player is at level 44 where 45 is asked for, the other has no wood.
TEST(CityWall, ItsMasonsAreHurriedOnlyWhenItCouldRiseThen) {
    for (const auto& [player, toast] :
         {std::pair(lord().lv(44), "TimeComeTip2"), std::pair(lord().stuff("wood", 0), "notEnough")}) {
        TestStage stage{player};
        openWall(stage, "tab3",
                 [](Call& call, Realm::City& city) { city.wallUpEnd = call.now + 30 * Calendar::minute; });
        stage.tap("upAddNode").settle();
        // Agrees if a question does come up, so that a sale made by mistake would show in the
        // purse.
        if (stage.shows("rightBtnNode")) stage.tap("rightBtnNode");
        EXPECT_TRUE(stage.toasted(getLanText(toast, 45)));
        EXPECT_EQ(stage.savedCount("coin"), 2000);
    }
}

// The player has used a move, has no item for another and has a hero out. The toast about the
// heroes has to come instead of an offer to buy the move.
TEST(CityWall, SellsNoMoveWhileHeroesAreAway) {
    TestStage stage{lord().stuff("120_item", 0)};
    openWall(stage, "tab3", [](Call& call, Realm::City& city) {
        city.moves = 1;
        sendOut(call, {"22_card"});
    });
    stage.tap("action2/btnNode");
    EXPECT_TRUE(stage.toasted(getLanText("SLGSixTop4")));
}

TEST(HeroOffice, ARestIsEndedOnlyForWhoCouldPromoteHimThen) {
    for (const bool rests : {true, false}) {
        SCOPED_TRACE(rests);
        // Sets the time of the last promotion to this moment for a hero who rests, and to 0 for
        // one whose rest is long over.
        const auto promotedNow = [rests](Account& player) {
            player.state<Army>().heroes["22_card"].office.up_time = rests ? player.caughtUpTo : 0;
        };
        TestStage stage{lord().stuff("wood", 0).with(promotedNow)};
        live(stage);
        stage.open<HeroLayerNew>(0, std::vector<std::string>{"22_card"});
        stage.tap("btnPos").settle();
        EXPECT_EQ(stage.shows("needTime"), rests) << "he knows of the rest before he pays for what is missing";
        // Without wood the promotion can't be paid, so ending the rest isn't offered yet, even to
        // the one who rests.
        EXPECT_FALSE(stage.shows("btnHurry"));
        stage.tap("btnUp");
        EXPECT_TRUE(stage.toasted(Language::getLanText("notEnough")));
        // Reaches only the client, like news that arrives while the screen is open. The screen has
        // to notice within the wait: the button follows the rest, and the wood turns white because
        // there is enough.
        stage.merge(R"({"property": {"city_resource": {"wood": 9000, "stone": 9000, "iron": 9000}}})");
        stage.wait(0.6);
        EXPECT_EQ(stage.shows("btnHurry"), rests) << "a march has brought what was missing";
        EXPECT_EQ(stage.get<Label>("woodNeed").style().color, Color::white);
    }
}

// Every slot is taken and the chosen hero has no health, with no herbs to heal him. The toast
// about him must come before any offer to sell a march he couldn't join.
TEST(March, NoneIsSoldToHeroesWhoCannotStand) {
    TestStage stage{lord().stuff("herb", 0)};
    live(stage, [](Call& call, Realm::City& city) {
        for (int64_t troop = marchSlotsOf(call); troop > 0; --troop) sendOut(call, {});
        city.wounds["13_card"] = {0, call.now + Calendar::hour};
    });
    FromMap::marchDeck(stage.scene().content(), 0, {});
    stage.settle().tap("list_13_card").settle().tap("fightBtn").settle();
    EXPECT_TRUE(stage.toasted(Language::getLanText("SLGSecTop9")));
    EXPECT_FALSE(stage.shows("rightBtnNode"));
}

TEST(March, NobodyIsChosenForAnAttackThatIsNeitherLeftNorForSale) {
    TestStage stage{lord().with([](Account& player) {
        // Replaces the day's counters as a whole: the attacks are used up, and so are the ones
        // that can be bought. The cell passed below doesn't matter, since the refusal comes before
        // the deck screen opens.
        player.today = {{attacksToday, 10}, {"buy_slg_attack_cnt", 99}};
    })};
    live(stage);
    enterMap(stage);
    SLGScene::current()->doSLGAttack(map().getMySPos(), false);
    stage.settle();
    EXPECT_TRUE(stage.toasted(Language::getLanText("SLGFourTop7")));
    EXPECT_FALSE(stage.isOpen<SLGWallFightChooseLayer>());
}

TEST(MapAtMidnight, TheWallOffersTheNewDaysResources) {
    TestStage stage{lord()};
    // Collected today, so the wall shows the mark until the date changes.
    openWall(stage, "tab3", [](Call& call, Realm::City& city) { city.collectedOn = Calendar::dayOf(call.now); });
    EXPECT_TRUE(stage.shows("isHave"));
    passMidnight(stage);
    GuildSender(stage).ask(Req::SlgSlgInfo);  // as the map does by itself
    stage.wait(1.1);
    EXPECT_FALSE(stage.shows("isHave"));
}

// The dialog stays open over midnight with its 99 purchases of the old day. It must drop that
// count by itself, so that plus has an effect again.
TEST(MapAtMidnight, SellsResourcesAgain) {
    TestStage stage{lord().with([](Account& player) { player.today["buy_slg_res_cnt"] = 99; })};
    live(stage);
    FromMap::resources(stage.scene().content());
    stage.settle();
    passMidnight(stage);
    stage.tap("plus").settle();
    EXPECT_GT(shownNumber(stage, "goldNum"), 0);
}

// Follows the number of hurries left: full at first, lower after one is used, and full again after
// midnight on the screen that is still open.
TEST(GuildTechnology, TellsWhatHurryingItEarnsAlsoToWhoHasLeftAndMidnightAllowsItAnew) {
    TestStage stage{lord().stuff("herb", 50'000)};
    live(stage, [](Call& call, Realm::City&) {
        matesOf(call);
        guildOf(call, call.account.uid)->lv = 8;
    });
    const auto openIt = [&] {
        GuildSender(stage).ask(Req::GuildTechInfo);
        FromHall::technology(stage.scene().content());
        stage.settle();
    };
    GuildSender(stage).ask(Req::GuildEnterGuild);
    openIt();
    const std::string all = stage.text("restAddTimes");
    stage.tap("stateBtn").settle();
    stage.fail(Req::GuildAccelerateTech, Fault::late(1));
    // The screen is closed half a second after agreeing, before the late reply arrives. The toast
    // must still tell what was earned.
    stage.tap("rightBtnNode").wait(0.5).tap("closeBtnNode").wait(2).settle();
    EXPECT_TRUE(stage.toasted("Guild Token:30"));
    openIt();
    EXPECT_NE(stage.text("restAddTimes"), all);
    passMidnight(stage);
    EXPECT_EQ(stage.text("restAddTimes"), all);
}

TEST(Rally, OffersWhatFitsWhoeverLooksWhileItGathers) {
    using MusterActions::Act;
    TestStage stage{lord()};
    // The rally gathers for a set time from its start, so starting it at now - gathers + 10 leaves
    // ten seconds.
    const int64_t now = the<ServerClock>().getTimeStamp(), gathers = map().settings().attack_muster_prepare_time;
    Muster rally{.teamleaderlord = "a mate", .start_stamp = now - gathers + 10};
    EXPECT_EQ(MusterActions::actOf(rally), Act::join);
    // One field changes per step: a stranger may join, a member may withdraw, the leader may send
    // it off. With one second left even he can do nothing.
    rally.haveMe = true;
    EXPECT_EQ(MusterActions::actOf(rally), Act::withdraw);
    rally.teamleaderlord = user().uid_;
    EXPECT_EQ(MusterActions::actOf(rally), Act::sendNow);
    rally.start_stamp = now - gathers + 1;
    EXPECT_EQ(MusterActions::actOf(rally), Act::none) << "it is about to march";
}

// The server speaks of a rally, but doesn't tell it.
TEST(Rally, ThatIsntToldIsAskedForOnce) {
    TestStage stage{lord()};
    live(stage);
    enterMap(stage);
    const MapCell home = map().getMySPos(), lair{home.x + 1, home.y};
    const Json city = map().getMyCityData()->record;
    // The monster's cell names a rally led by the player, yet no rally is ever told, so the client
    // has reason to ask again.
    stage.server().serve(Req::SlgBlockInfo, [=](Call& call) {
        const Json rallies{{call.account.uid, {{"from", home.pair()}, {"guild_id", ""}}}};
        call.reply("map_info", {{home.key(), city},
                                {lair.key(), {{"building_type", "mon"}, {"lv", 4}, {"attacked_by_muster", rallies}}}});
    });
    // Empties the record, so that the count at the end covers just what opening the lair sends.
    stage.takeSent();
    SLGScene::current()->goToNow(lair, SLGScene::Opens::yes);
    // Five seconds leave room for further requests. Exactly two are allowed: one for the cells and
    // one for the missing rally.
    stage.wait(5).settle();
    EXPECT_TRUE(stage.isOpen<SLGMonstarMessage>());
    EXPECT_EQ(std::ranges::count(stage.takeSent(), Req::SlgBlockInfo, &TestStage::Sent::request), 2);
}

TEST(GuildMates, ShowOnAnOpenScreenWhatTheyBeginMeanwhile) {
    TestStage stage{lord()};
    live(stage, [](Call& call, Realm::City&) { matesOf(call); });
    enterMap(stage);
    SLGScene::current()->openRallies();
    stage.settle();
    EXPECT_FALSE(stage.shows("btnAct"));
    const std::string uid = stage.savedAccount().uid;
    // The mates act on the server alone; nothing is sent to the client. The open screen has to
    // learn of it through its own refresh within the 35 seconds, without a tap.
    stage.server().withWorld([&](World& world) {
        Call call{world, int64_t(stage.clock().now()), {}, world.accounts.byUid().at(uid)};
        gatherMates(call, ownCity(call));
        world.accounts.keep(call.area());
    });
    stage.wait(35).settle();
    EXPECT_TRUE(stage.shows("btnAct"));
}

TEST(GuildMates, MarchTogetherAndHelpEachOther) {
    TestStage stage{lord()};
    live(stage, gatherMates);
    enterMap(stage);
    const auto sendHero = [&](const char* cid) {
        stage.settle().tap("list_" + std::string(cid)).settle().tap("fightBtn").settle();
    };
    SLGScene::current()->openRallies();
    stage.settle().tap("btnAct").settle().tap("rightBtnNode");  // of the last on the list, a mate's
    sendHero("1_card");
    // The history already has the player in one rally, so joining the mate's makes two.
    EXPECT_EQ(std::ranges::count(map().getMarshalRecordArr(), true, &Muster::haveMe), 2);
    stage.tap("closeBtnNode").settle();

    // A mate's city that nobody helps yet. It opens again with the helpers beside it.
    const auto& places = map().getMapInfo();
    const auto mate = std::ranges::find_if(places, [](const auto& entry) {
        return entry.first != map().getMySPos() && map().canHelp(entry.second) && !map().getHelpIn(entry.first);
    });
    // Has to stop the test here, because the iterator is dereferenced right after.
    ASSERT_NE(mate, places.end());
    // Copied out of the map before the scene moves, since new replies may change the entries that
    // the iterator points into.
    const MapCell city = mate->first;
    SLGScene::current()->goToNow(city, SLGScene::Opens::yes);
    stage.wait(1).settle().tap("sayFIghtBtn");
    sendHero("2_card");
    ASSERT_TRUE(map().getHelpIn(city));
    EXPECT_TRUE(map().getHelpIn(city)->haveMe);
    EXPECT_TRUE(stage.shows("muster/members"));
}

namespace {

// Reads the first march on the strip. at() throws when there is none, so it may be called only
// while something is under way.
int64_t secondsLeft() {
    return map().getBtnEvent().at(0).endTime - the<ServerClock>().getTimeStamp();
}

// Moves the clock without playing the seconds in between, then fetches the state, and waits a
// little over a second for the screens to follow.
void pass(TestStage& stage, double seconds) {
    stage.clock().played += seconds;
    GuildSender(stage).ask(Req::SlgSlgInfo);  // as the map does by itself
    stage.wait(1.1);
}

// The only one in the column at the left.
void tapStrip(TestStage& stage) {
    stage.tap("events/touch").settle();
}

// Pays to halve what is left of the march: 200 seconds must become about 100. The margin of 5
// covers the seconds that run while the dialog is open.
void hurryByStrip(TestStage& stage) {
    const int64_t left = secondsLeft(), coins = stage.savedCount("coin");
    tapStrip(stage);
    agree(stage);
    stage.settle().wait(1.1);
    EXPECT_NEAR(double(secondsLeft()), double(left) / 2, 5);
    EXPECT_EQ(stage.savedCount("coin"), coins - map().settings().half_troop_time_cost);
}

}  // namespace

// Plays one march through its whole life by the strip alone: hurried on the way out, called back
// from its goal, hurried home. The same tap leads to a different question at each stage.
TEST(MapStrip, HurriesAMarchCallsItBackAndHurriesItHome) {
    for (const bool helps : {false, true}) {
        SCOPED_TRACE(helps ? "to a mate's city" : "to an ore");
        TestStage stage{lord()};
        live(stage, [&](Call& call, Realm::City&) {
            if (!helps) return sendOut(call, {"13_card"});
            sendTroop(call, {.lord = call.account.uid,
                             .target = cityOf(call, matesOf(call).front())->key(),
                             .helps = true,
                             .team = {{"13_card", {1000, MapRules::wholeHero}}}});
        });
        enterMap(stage);
        // Copied now, because the event changes when the troop turns round.
        const MapCell goal = map().getBtnEvent().at(0).endPt;
        const auto isMarkedAsOwn = [&] {
            return stage.get<Sprite>(goal.key() + "/badge").file() == "IMGUI/SLGRes/cityState1.png";
        };
        hurryByStrip(stage);
        // Five seconds beyond the arrival, so that the troop surely stands at its goal.
        pass(stage, double(secondsLeft() + 5));
        SLGScene::current()->goToNow(goal);
        stage.settle();
        // The badge tells who holds an ore, so it is checked just for that goal: the player's
        // after arrival, no longer his after the recall.
        if (!helps) EXPECT_TRUE(isMarkedAsOwn());
        tapStrip(stage);
        agree(stage);
        stage.settle().wait(1.1);
        if (!helps) EXPECT_FALSE(isMarkedAsOwn());
        hurryByStrip(stage);
        pass(stage, double(secondsLeft() + 5));
        // Home again means both that the strip is empty and that the hero is free.
        EXPECT_TRUE(map().getBtnEvent().empty());
        EXPECT_FALSE(map().getCardState("13_card"));
    }
}

TEST(MapStrip, LeadsToTheOwnRallyWhichIsSentOffAndHurried) {
    TestStage stage{lord()};
    live(stage, [](Call& call, Realm::City& city) {
        // A march of more than 60 seconds is long enough to be still under way when it is hurried.
        const auto isFar = [&](const RealmPlace& place) {
            return place.isMonster() && marchTime(call, call.account.uid, MapCell::at(city.at), place.cell) > 60;
        };
        startRally(call, call.account.uid, nearest(call, isFar), {{"13_card", {100'000, MapRules::wholeHero}}});
    });
    enterMap(stage);
    // While the rally gathers, the strip leads to its target on the map instead of asking a
    // question; the wait lets its screen open.
    tapStrip(stage);
    stage.wait(1).settle().tap("muster/btnAct").settle();
    agree(stage);
    stage.settle().wait(1.1);
    hurryByStrip(stage);
    // Just one second beyond the arrival: the rally turns back by itself, and the way home must
    // still be long enough to be hurried.
    pass(stage, double(secondsLeft() + 1));
    hurryByStrip(stage);
    pass(stage, double(secondsLeft() + 5));
    EXPECT_EQ(map().getMonsterDropTime(), 1);
    EXPECT_TRUE(map().getMarshalRecordArr().empty());
}

// Joins and leaves a mate's rally, then leaves a mate's city. A hero who leaves a rally that still
// gathers is free at once, while one who was helping in a city has to march home first.
TEST(GuildMates, PartAgainWhereTheyHaveJoined) {
    TestStage stage{lord()};
    live(stage, gatherMates);
    enterMap(stage);
    const auto partIn = [&] { return std::ranges::count(map().getMarshalRecordArr(), true, &Muster::haveMe); };
    // The second rally is a mate's that the player isn't in yet, as the count of 2 after joining
    // shows.
    SLGScene::current()->goToNow(map().getMarshalRecordArr().at(1).target, SLGScene::Opens::yes);
    stage.wait(1).settle().tap("muster/btnAct").settle();
    agree(stage);
    stage.settle().tap("list_1_card").tap("fightBtn").settle();
    EXPECT_EQ(partIn(), 2);
    stage.tap("muster/btnAct").settle();
    EXPECT_EQ(partIn(), 1);
    EXPECT_FALSE(map().getCardState("1_card"));
    stage.tap("closeBtnNode").settle();

    // Kept in a variable so that the iterator found below points into a list that still exists.
    // The history has the player helping in one of these cities, so the search finds an entry.
    const std::vector<Muster> helped = map().getMyHelpInfoArr();
    SLGScene::current()->goToNow(std::ranges::find(helped, true, &Muster::haveMe)->target, SLGScene::Opens::yes);
    stage.wait(1).settle().tap("muster/btnAct").settle();
    EXPECT_EQ(map().getCardState("20_card"), EventLine::Kind::back);
}
