/*
 * Plays campaign rooms against the server and compares its replies, the saved account and the
 * client's DungeonData. CampaignStage sends the requests: a start leaves the id of the battle with
 * the client, and the end that follows sends it back, so the two belong in that order. Most tests
 * set up an account at a chosen room with just the stamina, coins or stars that matter, and count
 * what is left. The last test needs no battle and checks the config tables against each other.
 */
#include <gmock/gmock.h>

#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Dict/ConfigFunc.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Rules/Unlocks.h"
#include "app/scenes/Campaign/MapStage.h"
#include "server/Routes.h"
#include "server/families/battles/Battles.h"
#include "server/families/battles/Campaign.h"
#include "server/families/heroes/Army.h"

namespace {

const Json team{{"pos_3", "21_card"}, {"pos_5", "leader"}};

class CampaignStage : public TestStage {
public:
    using TestStage::TestStage;

    // The reply's result; nothing when it was refused.
    std::optional<Json> ask(Request request, const Json& fields = {}) {
        // The result stays empty unless cbRequest is called, which is how a refusal shows.
        struct Sender final : RequestTarget {
            void cbRequest(Request, const Json& reply) override { result = reply; }
            std::optional<Json> result;
        } sender;
        sender.send(request, fields, anyPrice);
        // The reply arrives while frames pass, so the result is read after them, with the sender
        // still alive.
        frames(3);
        return sender.result;
    }
    std::optional<Json> start(const std::string& room, const Json& deck = team) {
        return ask(Req::DungeonStart, {{"room_id", room}, {"card_deck", deck}});
    }
    // Ends the battle whose id the client holds at this moment. After a battle has ended, a second
    // call is refused.
    std::optional<Json> end(int stars) {
        return ask(Req::DungeonEnd, {{"dungeon_id", the<DungeonData>().getDungeonId()}, {"star", stars}});
    }
    // Gives an empty Json if the start is refused. A refused end throws from value() and so fails
    // the test.
    Json fight(const std::string& room, int stars) { return start(room) ? end(stars).value() : Json(); }
    // Returns how many sweeps were really done, which can be fewer than asked for, and 0 for a
    // refusal.
    int64_t sweep(const std::string& room, int times, bool withStamina) {
        const auto result =
            ask(Req::DungeonClear, {{"room_id", room}, {"times", times}, {"user_stamina", withStamina}});
        return result ? (*result)["times"].toInt() : 0;
    }
    int64_t deeds(std::string_view kind) { return amountIn(savedAccount().deeds.total, kind); }
};

}  // namespace

TEST(ServerCampaign, AFirstWinPaysItsOwnRewardsOnceAndOpensTheNextRoomAndFeature) {
    CampaignStage stage{account().room("1_2").stuff("stamina", 60).gold(0)};
    const Json room = the<DICT>().serverRoomCfg["1_2"];
    EXPECT_FALSE(ComFunc::checkOpen(Feature::leaderEquip, Quiet::yes));
    EXPECT_FALSE(stage.start("1_3"));

    // No stars means a lost battle. It costs one stamina, pays no gold and leaves the next room
    // locked, though the room now has a record.
    stage.fight("1_2", 0);
    EXPECT_EQ(stage.savedCount("stamina"), 59);
    EXPECT_EQ(stage.savedCount("gold"), 0);
    EXPECT_TRUE(the<DungeonData>().getRoomRecord("1_2") && the<DungeonData>().isRoomLocked("1_3"));

    const Json first = stage.fight("1_2", 2);
    EXPECT_TRUE(first["is_first"].toBool());
    EXPECT_EQ(first["extra"]["112_equipment"], Json(1));
    EXPECT_EQ(stage.savedCount("gold"), room["first_gold"].toInt());
    EXPECT_EQ(stage.savedAccount().state<Army>().heroes.at("21_card").exp, room["first_card_exp"].toInt());
    EXPECT_TRUE(ComFunc::checkOpen(Feature::leaderEquip, Quiet::yes));
    EXPECT_FALSE(ComFunc::checkOpen(Feature::award, Quiet::yes));
    EXPECT_FALSE(stage.end(3)) << "the battle is over";

    // The room was won with 2 stars, and is now won with 3 and then with 1. The record keeps the
    // best, 3. The deeds count three wins, one room and three stars: 2 for the first win, 1 for
    // the improvement and none for the last.
    const Json again = stage.fight("1_2", 3);
    EXPECT_FALSE(again["is_first"].toBool() || again["extra"]["112_equipment"].exists());
    stage.fight("1_2", 1);
    EXPECT_EQ(the<DungeonData>().starsOfRoom("1_2"), 3);
    EXPECT_EQ((std::array{stage.deeds("campaign_win"), stage.deeds("campaign_room"), stage.deeds("campaign_star")}),
              (std::array<int64_t, 3>{3, 1, 3}));
}

TEST(ServerCampaign, ABattleThatIsLeftForAnotherCostsNoMoreThanALostOne) {
    CampaignStage stage{account().room("2_3").stuff("stamina", 60)};
    // A start takes 6 stamina, and leaving the battle before it gives 5 back. So 60 falls to 54,
    // and each further start lowers it by 1.
    for (const int64_t left : {54, 53, 52, 51}) {
        EXPECT_TRUE(stage.start("2_1"));
        EXPECT_EQ(stage.savedCount("stamina"), left);
    }
    // The loss gives 5 back as well: 51 becomes 56, which is 60 less one for each of the four
    // battles.
    stage.end(0);
    EXPECT_EQ(stage.savedCount("stamina"), 56);
    // The win keeps its 6, so 56 becomes 50, and the new start takes it to 44. A refund for the
    // finished battle would have left 49.
    stage.fight("2_1", 3);
    stage.start("2_1");
    EXPECT_EQ(stage.savedCount("stamina"), 44) << "nothing comes back of one that has ended";
}

TEST(ServerCampaign, RefusesAStartThatIsNotDue) {
    // Eleven stamina is one short of the 12 that an elite room such as 2_11 takes, yet enough for
    // the 6 of 1_1. So the last two cases fail by their decks and not by their price.
    CampaignStage stage{account().room("4_1").lv(16).stuff("stamina", 11).with(starred("2_3", 2))};
    const std::pair<std::string, Json> cases[]{{"9_99", team},
                                               {"4_1", team},   // by level
                                               {"2_11", team},  // two stars in the room that opens it
                                               {"2_14", team},  // the other elite rooms
                                               {"2_12", team},  // stamina
                                               {"1_1", {{"pos_1", "1_card"}}},
                                               {"1_1", team.with("pos_9", "leader")}};
    for (const auto& [room, deck] : cases) EXPECT_FALSE(stage.start(room, deck)) << room << ' ' << deck.dump();
    EXPECT_EQ(stage.savedCount("stamina"), 11);
}

TEST(ServerCampaign, NoHeroOutgrowsItsLordByFeedingAndABattle) {
    CampaignStage stage{account().room("2_3").lv(9).stuff("stamina", 60).stuff("3_item", 1000)};
    // Reads the saved account anew at each call, so it shows the hero as the last request left
    // him.
    const auto hero = [&] { return stage.savedAccount().state<Army>().heroes.at("21_card"); };
    stage.ask(Req::CardEatItem, {{"ucid", "21_card"}, {"3_item", 1000}});
    stage.fight("2_1", 3);
    EXPECT_EQ(hero().lv, 9);
    EXPECT_GT(stage.savedCount("3_item"), 990) << "it takes no more than it needs";

    Account grown = stage.savedAccount();
    // A hero saved above the level of his lord. The limit stops further growth, but a battle must
    // not pull him down to it.
    grown.state<Army>().heroes.at("21_card").lv = 30;
    stage.server().withWorld([&](World& world) { world.accounts.keep(grown); });
    stage.fight("2_1", 3);
    EXPECT_EQ(hero().lv, 30) << "as it was saved";
}

TEST(ServerCampaign, LevelsWonInBattleCountForTheTaskToRaiseAHero) {
    CampaignStage stage{account().room("9_1").stuff("stamina", 60)};
    Account player = stage.savedAccount();
    // From level 1 the experience of a late room is sure to raise him, and the deed must count the
    // levels gained, not the battle.
    player.state<Army>().heroes.at("21_card").lv = 1;
    stage.server().withWorld([&](World& world) { world.accounts.keep(player); });
    stage.fight("8_1", 3);
    const int levels = stage.savedAccount().state<Army>().heroes.at("21_card").lv - 1;
    EXPECT_GT(levels, 0);
    EXPECT_EQ(stage.deeds("hero_level_up"), levels);
}

TEST(ServerCampaign, OnlyALostRoomOfTheTutorialsLessonsCanBeTriedAgainAtOnce) {
    // Six stamina pays for just one start. In 1_6 it is still there after the start, while 2_3
    // takes it whole.
    for (const auto& [room, stamina] : {std::pair{"1_6", 6}, {"2_3", 0}}) {
        CampaignStage stage{account().room(room).inTutorial(7).stuff("stamina", 6)};
        EXPECT_TRUE(stage.start(room));
        EXPECT_EQ(stage.savedCount("stamina"), stamina) << room;
    }
}

TEST(ServerCampaign, SweepsAsOftenAsThePlayerMayAndCanPay) {
    struct Case {
        TestAccount player;
        std::string room;
        bool withStamina;
        int64_t done;
    };
    const auto at = [](const char* room) { return account().room(room).stuff("stamina", 20).stuff("ticket", 2); };
    // Five sweeps are asked for each time. By stamina 1_1 costs 6, so 20 pays for 3, and 2_11
    // costs 12, so 20 pays for 1. With tickets the two in stock allow 2. A single star in 1_1
    // rules out stamina but not tickets, and 2_11 takes no tickets.
    const Case cases[]{{at("3_8"), "1_1", true, 3},
                       {at("3_8").stuff("stamina", 5), "1_1", true, 0},
                       {at("3_8").lv(14), "1_1", true, 0},
                       {at("3_8").with(starred("1_1", 1)), "1_1", true, 0},
                       {at("3_8").with(starred("1_1", 1)), "1_1", false, 2},
                       {at("3_8"), "3_8", false, 0},
                       {at("3_7"), "1_1", false, 0},
                       {at("3_8").with(starred("2_11", 3)), "2_11", true, 1},
                       {at("3_8").with(starred("2_11", 3)), "2_11", false, 0},
                       {at("3_1").with(starred("2_11", 3)), "2_11", true, 0}};
    for (const Case& one : cases) {
        SCOPED_TRACE(&one - cases);
        CampaignStage stage{one.player};
        const int64_t stamina = stage.savedCount("stamina");
        EXPECT_EQ(stage.sweep(one.room, 5, one.withStamina), one.done);
        // The bool counts as 0 or 1, so a sweep by ticket must leave the stamina untouched.
        EXPECT_EQ(stamina - stage.savedCount("stamina"), one.withStamina * one.done * (one.room == "2_11" ? 12 : 6));
        EXPECT_EQ(stage.savedCount("ticket"), one.withStamina ? 2 : 2 - one.done);
    }
}

TEST(ServerCampaign, EliteFightsComeBackByAResetAndAtMidnight) {
    CampaignStage stage{account().room("3_2").vip(5).coin(1000).stuff("stamina", 500)};
    const Json room{{"room_id", "2_11"}};
    stage.fight("2_11", 3);
    // One fight of the day is used and four are left, so a reset is not due yet. The sweep then
    // uses up those four, and a further start is refused.
    EXPECT_FALSE(stage.ask(Req::BuyResetRoom, room));
    EXPECT_EQ(stage.sweep("2_11", 5, true), 4);
    EXPECT_FALSE(stage.start("2_11"));

    ASSERT_TRUE(stage.ask(Req::BuyResetRoom, room));
    EXPECT_LT(stage.savedCount("coin"), 1000);
    EXPECT_EQ(stage.sweep("2_11", 5, true), 5);
    // One fight, four sweeps before the reset and five after it.
    EXPECT_EQ(stage.deeds("elite_win"), 10);
    EXPECT_EQ(the<DungeonData>().getRoomRecord("2_11")->today_reset_times, 1);

    // Moves the clock on by a day of 86,400 seconds. The request that follows brings the client
    // the new day's record: the fights and resets start again from 0, and the stars stay.
    stage.clock().start += 86'400;
    stage.ask(Req::NewDayInfo);
    const RoomRecord record = *the<DungeonData>().getRoomRecord("2_11");
    EXPECT_EQ((std::array{record.star, record.today_times, record.today_reset_times}), (std::array{3, 0, 0}));
}

TEST(ServerCampaign, AChestOpensOnceWithEnoughStars) {
    const auto chest = [](int floor, int stars) { return Json{{"world_id", floor}, {"star", stars}}; };
    // An account that has come no further than 1_6 is refused the chest that one at 2_5 can open
    // below.
    EXPECT_FALSE(CampaignStage{account().room("1_6")}.ask(Req::DungeonGetWorldAward, chest(1, 6)));
    CampaignStage stage{account().room("2_5").coin(0)};
    // These refusals must not use up anything: the chest of six stars still opens after them, and
    // the 60 coins at the end show that it paid once.
    for (const Json& refused : {chest(2, 15), chest(1, 10), chest(99, 9)})
        EXPECT_FALSE(stage.ask(Req::DungeonGetWorldAward, refused));
    EXPECT_TRUE(stage.ask(Req::DungeonGetWorldAward, chest(1, 6)));
    EXPECT_FALSE(stage.ask(Req::DungeonGetWorldAward, chest(1, 6)));
    EXPECT_EQ(stage.savedCount("coin"), 60);
}

TEST(ServerCampaign, EachReviveCostsMoreAndTheCampaignHasNone) {
    CampaignStage stage{
        account().coin(200).with([](Account& player) { player.state<RunningBattle>().canRevive = true; })};
    EXPECT_TRUE(stage.ask(Req::MainRevive) && stage.ask(Req::MainRevive));
    stage.start("1_1");
    EXPECT_FALSE(stage.ask(Req::MainRevive));
    // The two revives cost 60 together, and the refused one in the campaign took nothing.
    EXPECT_EQ(stage.savedCount("coin"), 140);
}

TEST(CampaignTables, EachRoomThatIsNamedAsAWayDropsTheThing) {
    TestStage stage;
    const Json rooms = the<DICT>().serverRoomCfg;
    int ways = 0;
    // The ending turns the id of a row into the id of what drops: for 21_card in cardconfig the
    // room must show 21_card_patch, while items drop under their own id. A way that names no room
    // is passed over, and ++ways counts the others without changing the condition.
    for (const auto& [table, field, ending] : {std::array<std::string, 3>{"itemconfig", "get_way", ""},
                                               {"cardconfig", "patch_getway", "_patch"},
                                               {"weaponconfig", "patch_getway", "_patch"}})
        for (const auto& [id, row] : the<ConfigFunc>().getConfig(table).members())
            for (const Json& way : row[field].items())
                if (const Json room = rooms[way.toText()]; room.exists() && ++ways)
                    EXPECT_THAT(room["drop_show"].items(), testing::Contains(Json(id + ending))) << way.toText();
    // Without this the test would pass if no way named a room at all.
    EXPECT_GT(ways, 0);
}
