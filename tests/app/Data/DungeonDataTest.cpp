/*
 * Feeds room tables and server replies into the dungeon store and checks what its getters then
 * answer. The fixture writes the configuration tables and a saved deck; a test then merges a reply
 * under a request or sets stars, and reads the store back. The request matters as much as the
 * body: it decides which monster table is used and which parts of a reply are kept. Battle state,
 * decks and progress live in one shared store, so the order of calls inside a test is part of what
 * it checks.
 */
#include <gmock/gmock.h>

#include "app/Data/CampaignStars.h"
#include "app/Data/Player/UserData.h"
#include "app/TestStage.h"
#include "engine/base/Format.h"

using testing::ElementsAre;

namespace {

// TestStage is a base and the store a member, so the stage is fully built before
// the<DungeonData>() is first asked for.
struct Dungeon : testing::Test, TestStage {
    DungeonData& store = the<DungeonData>();

    // Floor 1 has ten rooms, floor 2 two and three elite ones.
    Dungeon() {
        // Types 2 and 3 both count as elite. Room 9_1 stands on a floor that doesn't follow floor
        // 2, and the tests expect just two floors and no room after 2_2.
        Json rooms = Json::parse(R"({"2_13": {"dungeon_type": 3}, "2_2": {"dungeon_type": 1, "need_lv": 30},
            "2_11": {"dungeon_type": 2, "need_room": "2_1"}, "2_12": {"dungeon_type": 2, "need_room": "2_2"},
            "2_1": {"dungeon_type": 1, "title": "2-1"}, "9_1": {"dungeon_type": 1}})");
        // Rooms are added from ten down to one, and "1_10" sorts before "1_2" as text, so the
        // expected order can come about only by comparing the numbers.
        for (int number = 10; number >= 1; --number)
            rooms = rooms.with("1_" + std::to_string(number),
                               {{"dungeon_type", 1}, {"title", "1-" + std::to_string(number)}});
        setTable("roomsconfig", rooms.dump());
        // The two monster tables give "rebel" different cids, m01 here and m15 in the next one, so
        // a cid tells which table was read.
        setTable("dungeonmonsterconfig", R"({"rebel": {"cid": "m01"}, "chief": {"cid": "29_card"}})");
        setTable("monmonsterconfig", R"({"rebel": {"cid": "m15"}})");
        merge(R"({"dungeon": {"card_deck": {"pos_5": "leader"}}})", Req::DungeonInfo);
    }
};

// The first wave mixes a usable monster with two that must leave their places empty: pos_4 has no
// id and "ghost" is in neither monster table. The second has a boss and one group of two helpers.
constexpr std::string_view start =
    R"({"api_return": {"dungeon_id": "d7", "crystal_type": 2, "cids": ["4_card", "7_card"],
    "steps": [{"scene": 3, "pos_1": ["rebel", ["1_item"]], "pos_4": ["", []], "pos_6": ["ghost", []], "boss_info": {},
               "barrier": {"pos_2": "z001"}, "pitfall": {"pos_9": "x001"}},
              {"pos_5": ["chief", []], "boss_info": {"pos_5": 3}, "succor_type": 2, "succor_appear_type": {"1": 8},
               "succor": [[["rebel", ["2_item"]], ["rebel", ["3_item"]]]]}]}})";

}  // namespace

TEST_F(Dungeon, AStartPreparesTheWavesAndForgetsTheBattleBefore) {
    // These calls leave traces of an earlier battle, which the checks after the merge look for.
    store.setCurRoomId("who_2");
    store.setReviveIdx(3);
    store.setReviveDataByIdx(5);
    store.addToAllCidArr("a13");
    store.addToAllCidArr("29_card");
    merge(start, Req::DungeonStart);

    const Wave &first = store.getStepInfo().at(0), &second = store.getStepInfo().at(1);
    EXPECT_EQ(first.scene, 3);
    EXPECT_EQ(first.monArr[0]->monDrop[0], Json("1_item"));
    // Positions count from one and the arrays from zero, so monArr[3] is pos_4 and monArr[5] is
    // pos_6.
    EXPECT_FALSE(first.monArr[0]->bBoss || first.monArr[3] || first.monArr[5]);
    EXPECT_EQ(first.hinderArr[1] + first.pitfallArr[8], "z001x001");
    EXPECT_TRUE(second.monArr[4]->bBoss);
    EXPECT_EQ(second.monArr[4]->hpLine, 3);
    EXPECT_EQ(second.succorArr.at(0).at(1).monDrop[0], Json("3_item"));
    EXPECT_EQ(second.succor_type, SuccorType::walkIn);
    // The key "1" in succor_appear_type selects the timer, and its value 8 becomes the delay.
    EXPECT_EQ(second.appearType, SuccorAppearType::onTimer);
    EXPECT_EQ(second.appearDelay, 8);
    // The list isn't cleared by a start: a13 survives. Nothing is listed twice, though chief has
    // the card 29 already added and rebel occurs three times, twice among the helpers.
    EXPECT_THAT(store.getAllCidArr(), ElementsAre("a01C", "a13", "29", "m01", "z001", "x001"));

    EXPECT_EQ(store.getDungeonId(), Json("d7"));
    EXPECT_EQ(store.getCurRoomId() + store.getCurBattelRoomId(), "");
    EXPECT_FALSE(store.getCurRoomStar());
    EXPECT_EQ(store.getReviveIdx() + store.getReviveDataByIdx(5), 1);
    store.setDungeonType(DungeonType::Star);
    // In this mode the deck comes from the reply's cids, placed at pos_1 and pos_3, with the
    // leader at pos_5.
    EXPECT_THAT(store.getMyDeck(), ElementsAre("4_card", "", "7_card", "", "leader", "", "", "", ""));
}

TEST_F(Dungeon, OnlyTheMonsterDungeonTakesItsMonstersFromItsOwnTable) {
    store.setDungeonType(DungeonType::Warcraft);
    merge(start, Req::DungeonSpecialStart);
    EXPECT_EQ(store.getStepInfo().at(0).monArr[0]->cid, "m15");
    // The dungeon type is not set again in between, so the request alone makes the same reply
    // yield m01 instead of m15.
    merge(start, Req::GodStart);
    EXPECT_EQ(store.getStepInfo().at(0).monArr[0]->cid, "m01");
}

TEST_F(Dungeon, ModesWithDecksOfTheirOwnLeaveTheSavedOneAlone) {
    store.setDungeonType(DungeonType::Warcraft);
    store.clearMyDeck();
    int slot = 0;
    for (DungeonType type :
         {DungeonType::Special, DungeonType::KillGeneral, DungeonType::Warcraft, DungeonType::Friend}) {
        store.setDungeonType(type);
        // Slots 1 to 4 go to the four modes in turn. Only Friend, with slot 4, writes to the saved
        // deck; the cards in slots 1 to 3 must not show up there, and the clearing done under
        // Warcraft must not have removed the leader.
        store.setMyDeck("12_card", ++slot);
    }
    EXPECT_THAT(store.getMyDeck(), ElementsAre("", "", "", "12_card", "leader", "", "", "", ""));
    store.setAllNowDeck(store.getMyDeck());
    EXPECT_EQ(store.getNowDeck().toJson()["pos_9"], Json(""));
    store.setAllCidArr();
    EXPECT_TRUE(store.getNowDeck().empty());
}

TEST_F(Dungeon, AnotherPlayersTeamFacesOursAndCarriesItsCompanions) {
    const Json team = store.setStartInit(Json::parse(R"({"pvp_fight_info": {"name": "Cao", "beauty": {"1_beauty": 1},
        "pos_1": {"cid": "a"}, "pos_2": {}, "pos_6": {"cid": "b"}, "pos_8": {"cid": "c"}}})"));
    std::string cids;
    for (const Json& unit : Deck::mirrored(team)) cids += unit["cid"].toText("-");
    // Each row of three is reversed: pos_1 moves to place 3, pos_6 to place 4, and pos_8 stays in
    // the middle of its row. A dash marks an empty place.
    EXPECT_EQ(cids, "--ab---c-");
    EXPECT_EQ(team["pos_6"]["beauty"], team["beauty"]);
    EXPECT_TRUE(team["pos_2"].empty());

    // Each call appends one team's list, even an empty one, so two calls give two entries. The
    // empty object within the second list adds no god.
    store.addOppGodLvData({});
    store.addOppGodLvData(Json::parse(R"([{"2_god": 5}, {}])"));
    ASSERT_EQ(store.getOppGodLvData().size(), 2u);
    EXPECT_THAT(store.getOppGodLvData()[1], ElementsAre(DeckGod{"2_god", 5, 1}));
}

TEST_F(Dungeon, RoomsFollowOneAnotherAcrossFloors) {
    ASSERT_EQ(store.getRoomCfg().size(), 2u);
    EXPECT_EQ(store.getFloorInfo(1)->normal.back().idStr, "1_10");
    EXPECT_EQ(store.getRoomList(RoomKind::elite).at(1).size(), 3u);
    // Each row holds the previous room, the room and the next one. Normal rooms run on from 1_10
    // to 2_1, elite rooms are not part of the chain, and an unknown id has no neighbours.
    const std::array<const char*, 3> cases[] = {
        {"", "1_1", "1_2"}, {"1_9", "1_10", "2_1"}, {"1_10", "2_1", "2_2"}, {"2_1", "2_2", ""}, {"", "who_2", ""}};
    for (const auto& [last, room, next] : cases) {
        EXPECT_EQ(store.getLastRoom(room), last);
        EXPECT_EQ(store.getNextRoom(room), next);
    }
}

TEST_F(Dungeon, ALockSaysWhatOpensIt) {
    // Each row gives stars, a room and the expected message. One star in 1_10 opens 2_1, while a
    // record with zero stars doesn't; 2_13 waits for both 2_11 and 2_12.
    const std::tuple<Json, const char*, const char*> cases[] = {
        {{}, "1_1", ""},
        {{{"1_10", 0}}, "2_1", "First win battle 1-10"},
        {{{"1_10", 1}}, "2_1", ""},
        {{{"2_1", 1}}, "2_2", "Needs level 30"},
        {{{"2_1", 2}}, "2_11", "Battle 2-1 needs three stars first"},
        {{{"2_1", 3}}, "2_11", ""},
        {{{"2_11", 3}}, "2_13", "First earn three stars in all other elite battles of its chapter"},
        {{{"2_11", 3}, {"2_12", 3}}, "2_13", ""},
    };
    for (const auto& [stars, room, message] : cases) {
        setStars(stars);
        EXPECT_EQ(store.checkLock(room).message, message);
        // The first character is zero only for an empty message, so a room must be locked exactly
        // when there is a reason to show.
        EXPECT_EQ(store.isRoomLocked(room), *message != 0) << room;
    }
    EXPECT_TRUE(store.isRoomLocked("7_7"));
}

TEST_F(Dungeon, TheFurthestRoomsIgnoreTheLevelButNewRoomsDoNot) {
    EXPECT_EQ(store.getNowRoom(), "1_1");
    EXPECT_EQ(store.getMaxRoomId(), "");
    EXPECT_TRUE(store.hasNewRoom());

    setStars({{"1_1", 0}, {"2_1", 3}, {"2_11", 3}});
    merge("{}", Req::NewDayInfo);
    EXPECT_EQ(store.getNowRoom(), "2_11");
    EXPECT_EQ(store.getNowNorRoom(), "2_2");
    EXPECT_EQ(store.getNowFloor(), 2);
    EXPECT_EQ(store.getMaxRoomId(), "2_1");
    // Room 2_2 is already the furthest normal room, but it needs level 30, so it isn't announced
    // as new until the level is raised below.
    EXPECT_FALSE(store.hasNewRoom());
    the<UserData>().getUserInfo().lv_ = 30;
    EXPECT_TRUE(store.hasNewRoomNormal(2));
    EXPECT_FALSE(store.hasNewRoomElite(2) || store.hasNewRoomNormal(1) || store.hasNewRoomNormal(3));

    store.setCurRoomId("2_1");
    EXPECT_EQ(store.getCurRoomStar(), 3);
}

TEST_F(Dungeon, EveryCampaignReplyBringsTheProgressAndAChestItsAwards) {
    int times = 0;
    for (const Request request : {Req::DungeonStart, Req::DungeonEnd, Req::DungeonClear, Req::DungeonGetWorldAward,
                                  Req::BuyResetRoom, Req::NewDayInfo}) {
        // The counter goes up once per request, in the check below. Clear is third and leaves
        // times 3 as its result, which the later replies must not replace; the world award is
        // fourth and shows 700 + 3 gold.
        merge(formatText(R"({"dungeon": {"dungeon_info": {"1_1": {"today_times": %d}}}, "api_return": {"times": %d},
                             "award_show": [{"gold": %d}]})",
                         times + 1, times + 1, 700 + times),
              request);
        EXPECT_EQ(store.getRoomRecord("1_1")->today_times, ++times);
    }
    EXPECT_EQ(store.getSaoDangResult()["times"], Json(3));
    wait(0.5);
    EXPECT_TRUE(toasted("You received: Gold x 703"));
}
