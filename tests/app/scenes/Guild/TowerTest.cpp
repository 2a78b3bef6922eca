/*
 * Plays the guild's tower: its screens, a fight in one of its rooms, the box to be earned, the
 * spoils and the choice of tomorrow's floor. The helpers ask for the guild and then for the tower
 * before they show anything, because the screens draw from the data those answers leave in
 * MonsTowerData. The tests act by taps or direct calls and compare the client's tower data with
 * the server's saved counts. Several make sure that a double tap or a repeated request is paid for
 * or sent only once.
 */
#include <gmock/gmock.h>

#include "app/Data/Guild/MonsTowerData.h"
#include "app/Openers/GuildHall.h"
#include "app/Road.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/FightLayer.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"
#include "app/scenes/Fight/TowerBattle.h"
#include "app/scenes/UI/MainCity/LaborUnion/Tower/MonsTowerDialogs.h"
#include "app/scenes/UI/MainCity/LaborUnion/Tower/MonsTowerFight.h"
#include "app/scenes/UI/MainCity/LaborUnion/Tower/MonsTowerScoreLayer.h"
#include "app/scenes/UI/MainCity/LaborUnion/Tower/MonsTowerSpoilLayer.h"
#include "engine/base/Format.h"
#include "engine/scene/Director.h"
#include "rules/Calendar.h"
#include "server/families/guild/MonsTower.h"

namespace {

// As the hall does, before it shows the tower.
void ask(TestStage& stage, std::initializer_list<Request> requests) {
    // Needs nothing from the answers itself. It lives until the last one is in, because every
    // request is settled before the next is sent.
    RequestTarget asker;
    for (const Request request : requests) {
        asker.send(request);
        stage.settle();
    }
}

void enterTower(TestStage& stage) {
    ask(stage, {Req::GuildEnterGuild, Req::GuildMonsTowerInfo});
    // The answers must be in by now, since the tower is pushed as a scene and draws what they
    // brought.
    the<Director>().push(FromHall::monsterTower());
    stage.settle();
}

template <class Layer, class... A>
std::function<void(TestStage&)> opening(Request request, A... args) {
    // Everything is captured by value, as the function runs after opening has returned. The
    // layer's own request goes last, after the guild and the tower.
    return [=](TestStage& stage) {
        ask(stage, {Req::GuildEnterGuild, Req::GuildMonsTowerInfo, request});
        open<Layer>(stage.scene(), args...);
    };
}

std::function<void(TestStage&)> teamFor(int room) {
    return [room](TestStage& stage) {
        ask(stage, {Req::GuildEnterGuild, Req::GuildMonsTowerInfo});
        const auto* known = the<MonsTowerData>().getTowerMonsDataById(room);
        // Room numbers come from the server's answer, so one may be unknown. Throwing ends the
        // attempt with a reason instead of following a null pointer.
        if (!known) throw Stage::NotThere("the tower's rooms are unknown");
        open<MonsTowerFightChooseLayer>(stage.scene(), *known);
    };
}

void showResult(TestStage& stage) {
    ask(stage, {Req::GuildEnterGuild, Req::GuildMonsTowerInfo});
    pushTowerBattle(stage, "tower5_2", Deck::of({{"pos_6", "leader"}, {"pos_3", "13_card"}}), 0.6);
    // isOpen is checked before front, which must not be called on an empty list. The units can be
    // touched only once the fight itself has begun.
    stage.waitUntil([&] { return stage.isOpen<FightLayer>() && stage.all<FightLayer>().front()->getIsFightState(); });
    // The boss loses an eighth of its strength, so the result has a wound to show although the
    // fight is lost.
    for (BaseSoldier* enemy : the<FightDirector>().getEnemyArr())
        if (enemy->getBBoss()) enemy->underBuffAtk(enemy->hp / 8, nullptr);
    for (BaseSoldier* unit : the<FightDirector>().getLiveArmyArr()) {
        // Revival is forbidden before the kill, or a unit might rise again and the fight would go
        // on.
        unit->setReviveForbbiden();
        unit->kill();
    }
    stage.waitUntil([&] { return stage.isOpen<MonsTowerBattleWin>(); });
}

}  // namespace

SCREENS(Tower) {
    const TestAccount veteran = account().full();
    // An empty callback: the box is only looked at here, and nobody waits for the wish.
    const auto wish = Callback<MonsTowerOpenLayer::Wish, Shown>();
    return {
        {.name = "Tower", .reach = enterTower, .wayOut = "btnBack", .player = veteran},
        {.name = "Tower-box",
         .reach = opening<MonsTowerOpenLayer>(Req::GuildMonsTowerInfo, 1, wish),
         .player = veteran},
        {.name = "Tower-floor",
         .reach = opening<MonsTowerSetLayer>(Req::GuildMonsTowerInfo, Callback<int>()),
         .player = veteran},
        {.name = "Tower-team", .reach = teamFor(2), .wayOut = "backBtn", .player = veteran},
        {.name = "Tower-heroes", .reach = teamFor(3), .wayOut = "backBtn", .player = veteran},
        {.name = "Tower-ranking", .reach = opening<MonsTowerScoreLayer>(Req::GuildMonTowerTop), .player = veteran},
        {.name = "Tower-spoils", .reach = opening<MonsTowerSpoilLayer>(Req::GuildSpoilInfo), .player = veteran},
        {.name = "Tower-queue",
         .reach = opening<MonsTowerQueueLayer>(Req::GuildSpoilInfo, std::string("3_item")),
         .player = veteran},
        {.name = "Tower-result", .reach = showResult, .wayOut = "btnSure", .player = veteran},
    };
}

TEST(TowerResult, ShowsAFightsShareUpToItsCapAndTheRoomsWounds) {
    // The wounds are what is left, the whole, and what was left before the fight. In the first
    // case 800 - 500 is 0.3 of 1000, capped at 0.2; the room then counts as brought down to 600,
    // so 0.4 of it is wounded. The second stays below the cap and empties the room. The last has a
    // whole of 0 and must give 0 without dividing by it.
    const std::tuple<MonsTowerBattleWin::Wounds, double, double> cases[]{
        {{500, 1000, 800}, 0.2, 0.4}, {{0, 1000, 150}, 0.15, 1}, {{800, 1000, 800}, 0, 0.2}, {{5, 0, 5}, 0, 0}};
    for (const auto& [wounds, fight, room] : cases) {
        const auto shares = MonsTowerBattleWin::sharesOf(wounds);
        EXPECT_NEAR(shares.fight, fight, 1e-9);
        EXPECT_NEAR(shares.room, room, 1e-9);
    }
}

TEST(Tower, TheFloorSliderSaysOnceHowHighItGoes) {
    TestStage stage{account().full()};
    ask(stage, {Req::GuildEnterGuild, Req::GuildMonsTowerInfo});
    stage.open<MonsTowerSetLayer>(Callback<int>());
    const Point middle = Stage::middleOf(stage.get("slider"));
    stage.press(middle);
    // Drags back and forth between two points to the right of the middle, six times to each,
    // without letting go. The slider meets its limit again and again in one drag.
    for (int step = 0; step < 12; ++step) stage.moveTo(middle + Point{step % 2 ? 160.f : 100.f, 0});
    stage.release();
    // Twelve moves may leave one toast, not one for each time the limit was met.
    EXPECT_EQ(std::ranges::count(stage.all<Node>(), "toast", &Node::name), 1);
}

TEST(Tower, ADoubleTapAnswersOneRequestForASpoil) {
    // Builds a server's answer in which the given members, written as JSON objects, are the
    // applicants for one spoil.
    const auto asking = [](std::string_view members) {
        return Fault::answer(
            R"({"rc": 0, "data": {"spoil_info": {"mon_spoil": {"3_item": 2}, "application": {"3_item": [)" +
            std::string(members) + "]}}}}");
    };
    TestStage stage{account().full()};
    stage.fail(Req::GuildSpoilInfo, asking(R"({"uid": "1", "name": "Ann"}, {"uid": "2", "name": "Bob"})"));
    // The answer leaves Bob alone in the list, so a second tap after it would turn him down
    // unasked. It is prepared for two requests, so that a wrong second one would be answered as
    // well and show in the count.
    stage.fail(Req::GuildSpoilReject, asking(R"({"uid": "2", "name": "Bob"})"), 2);
    opening<MonsTowerSpoilLayer>(Req::GuildSpoilInfo)(stage);
    stage.settle().tap("tab2").settle();
    // Forgets the requests made while opening, so that only the rejections are counted.
    stage.takeSent();
    stage.tap("btnReject").wait(0.3).tap("btnReject").settle();
    EXPECT_EQ(stage.takeSent().size(), 1);
}

TEST(Tower, AMemberFightsForItAndOpensTheBoxThatHeHasEarned) {
    TestStage stage{account().full()};
    enterTower(stage);
    // Kept for the check that the fight uses up exactly one challenge.
    const int64_t left = the<MonsTowerData>().getTowerMons().left_cnt;
    stage.tap("room2").settle();
    stage.tap("list_13_card").tap("fightBtn").settle();
    stage.waitUntil([&] { return stage.isOpen<FightLayer>() && stage.all<FightLayer>().front()->getIsFightState(); });
    // Each enemy takes its whole strength at once, so the fight is won without waiting for the
    // units to do it.
    for (BaseSoldier* enemy : the<FightDirector>().getEnemyArr()) enemy->underBuffAtk(enemy->hp, nullptr);
    stage.waitUntil([&] { return stage.isOpen<MonsTowerBattleWin>(); });
    // The whole room fell in this fight, but one fight's share is capped at a fifth.
    EXPECT_EQ(stage.text("addPercent"), "+20.00%");
    stage.wait(1.1).tap("btnSure").settle();
    EXPECT_EQ(the<MonsTowerData>().getTowerMons().left_cnt, left - 1);

    stage.tap("box1").settle();
    // The first press only starts the unlocking. The same button, pressed while that is going on,
    // opens the box at once for diamonds.
    stage.tap("btnOpenNow").settle();
    EXPECT_EQ(the<MonsTowerData>().getTowerBoxState(1), TowerBoxState::unlocking);
    stage.tap("box1").settle();
    // Read between the two presses, so the drop in diamonds belongs to the opening alone.
    const int64_t coins = stage.savedCount("coin");
    stage.tap("btnOpenNow").settle();
    EXPECT_EQ(the<MonsTowerData>().getTowerBoxState(1), TowerBoxState::empty);
    EXPECT_LT(stage.savedCount("coin"), coins);
}

TEST(Tower, ABoxAndAChallengeArePaidForOnce) {
    const auto asking = [](Request request) { return Road::Step{[=](TestStage& stage) { ask(stage, {request}); }}; };
    // Serves for two steps, since what the button does depends on the state the box is in by then.
    const auto press = [](TestStage& stage) {
        stage.tap("box1").settle();
        stage.tap("btnOpenNow");
    };
    int64_t coins = 0, challenges = 0;
    walkOnABadLine({.player = account().full().vip(4),
                    .steps = {asking(Req::GuildEnterGuild),
                              asking(Req::GuildMonsTowerInfo),
                              {[&](TestStage& stage) {
                                  the<Director>().push(FromHall::monsterTower());
                                  stage.settle();
                                  // Both figures are taken after the tower has opened and before
                                  // anything is bought, for the differences checked at the end.
                                  coins = stage.savedCount("coin");
                                  challenges = the<MonsTowerData>().getTowerMons().left_cnt;
                              }},
                              {[](TestStage& stage) { stage.tap("btnPlus").settle().tap("rightBtnNode"); }},
                              {press},   // unlocks it
                              {press}},  // opens it, for diamonds
                    .arrived = [&](TestStage& stage) {
                        // The challenge and the box cost 90 together. Paying twice for either of
                        // them would make it 120 or 150.
                        EXPECT_EQ(coins - stage.savedCount("coin"), 60 + 30);
                        EXPECT_EQ(the<MonsTowerData>().getTowerBoxState(1), TowerBoxState::empty);
                        EXPECT_EQ(the<MonsTowerData>().getTowerMons().left_cnt, challenges + 1);
                    }});
}

TEST(Tower, SellsNoChallengeWhileItIsClosed) {
    TestStage stage{account().full().vip(4)};
    enterTower(stage);
    const auto now = int64_t(stage.clock().now());
    // Moves the clock into the next day, to a time when the tower is closed. The time still
    // missing is added, since played counts on from where the clock stands.
    stage.clock().played += double(Calendar::startOf(Calendar::dayOf(now) + 1, 1) - now);
    stage.tap("btnPlus").settle();
    // The toast repeats the opening hours that stand on the screen, and no offer to buy may
    // appear.
    EXPECT_TRUE(stage.toasted(stage.text("openHours")));
    EXPECT_FALSE(stage.shows("rightBtnNode"));
}

TEST(Tower, SellsNoChallengeThatOnlyOfficersCouldUse) {
    TestStage stage{account().full().vip(4)};
    ask(stage, {Req::GuildEnterGuild, Req::GuildMonsTowerInfo});
    const std::string uid = stage.savedAccount().uid;
    stage.server().withWorld([&](World& world) {
        // Calls the server's own rules as if on the player's behalf, at the stage's present time,
        // so the rooms are emptied by the same code that a fight uses.
        Call call{world, int64_t(stage.clock().now()), {}, world.accounts.byUid().at(uid)};
        Guild& guild = *guildOf(call, uid);
        // The player loses his rank, so the room kept for officers is closed to him.
        guild.find(uid)->post = GuildPosts::ordinary;
        const int floor = towerOf(call, guild).floor;
        // Starts at 2, which leaves room 1 as the only one still standing. The rooms are named by
        // floor and number, as "tower5_2".
        for (int room = 2; room <= int(TowerRules::rooms); ++room)
            while (woundGuard(call, guild, uid, formatText("tower%d_%d", floor, room), int64_t{1} << 40) > 0) {
            }
        world.accounts.keep(call.area());
    });
    // Asks for the guild and the tower again, so that the client learns of the lost rank and the
    // emptied rooms.
    enterTower(stage);
    stage.tap("btnPlus").settle();
    EXPECT_TRUE(stage.toasted("Only the officers' room is left to fight in."));
    EXPECT_FALSE(stage.shows("rightBtnNode"));
}

TEST(Tower, ItsMasterChoosesTomorrowsFloor) {
    TestStage stage{account().full()};
    enterTower(stage);
    const int floor = the<MonsTowerData>().getTowerMons().tomorrow_floor;
    // One step down from the floor set so far, which is the one compared with; the choice counts
    // only after it is confirmed.
    stage.tap("btnSet").settle().tap("btnMinus").tap("btnConfirm").settle();
    EXPECT_EQ(the<MonsTowerData>().getTowerMons().tomorrow_floor, floor - 1);
}

TEST(Tower, AMemberAsksForASpoilChangesHisWishAndTakesItBack) {
    TestStage stage{account().full()};
    enterTower(stage);
    stage.tap("btnSpoils").settle();
    // Reads the client's data at each call. An empty text means that the player has asked for
    // nothing.
    const auto wish = [] { return the<MonsTowerData>().getSpoilData()["my_application"].toText(); };
    // The buttons of all rows bear the same name, so they are told apart by their order. They are
    // gathered anew each time, as an answer may have rebuilt the rows.
    const auto tapRow = [&](size_t row) {
        std::vector<Node*> buttons;
        for (Node* node : stage.all<Node>())
            if (node->name == "btnTake") buttons.push_back(node);
        stage.wait(1).tap(*buttons.at(row)).settle();
    };
    tapRow(0);
    const std::string first = wish();
    EXPECT_NE(first, "");
    // Another spoil is already asked for, so the change has to be confirmed before it replaces the
    // first wish.
    tapRow(1);
    stage.tap("btnConfirm").settle();
    EXPECT_NE(wish(), "");
    EXPECT_NE(wish(), first);
    // A tap on the row already wished for takes the wish back, with no confirmation.
    tapRow(1);
    EXPECT_EQ(wish(), "");
}
