/*
 * Tests the choosing of a team before a fight and the preview of its enemies, by taps and drags on
 * the opened screens. A test makes an account, fills the shared stores and config tables, and then
 * opens FightChooseLayer, which starts from what it finds there. The outcome is read back from the
 * line-up on the screen, from toasts and from the last request sent. Line-ups are mostly compared
 * as text made by written, so one string shows both who is in the team and where. SCREENS lists
 * some of the same states by name, with the way into and out of each.
 */
#include <gmock/gmock.h>

#include "app/Common/Dialogs/TipNode.h"
#include "app/Common/Icons/StuffInfoTip.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Player/UserData.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/Fight/FightCommon/FightData.h"
#include "app/scenes/Fight/TeamSetup/EnemyPreview.h"
#include "app/scenes/Fight/TeamSetup/FightChooseLayer.h"
#include "server/Faults.h"

namespace {

using Params = FightChooseLayer::Params;

Params inRoom(std::string_view room) {
    return {.roomCfg = {{"idStr", room}, {"fight_type", 2}}};
}

Point placeOf(int slot) {
    return FightData::getRealPos(FightData::cellOf(slot, SoldierGroupType::Army));
}

// "5:21_card 6:leader "
std::string written(const Deck& deck) {
    // Slots are walked upwards and empty ones left out, so the text depends on who stands where
    // and not on the order of choosing. The last entry ends with a space too, and expected strings
    // must do the same.
    std::string text;
    for (int slot = 1; slot <= Deck::slots; ++slot)
        if (!deck[slot].empty()) text += std::to_string(slot) + ":" + deck[slot] + " ";
    return text;
}

// 20_card and 21_card need no giving: other tests here choose them with a plain account().
TestAccount withHeroes(int level = 30) {
    TestAccount player = account().lv(level);
    for (const char* hero : {"1_card", "2_card", "3_card"}) player.given(hero);
    return player;
}

void saveDeck(std::string_view deck) {
    the<DungeonData>().initMyDeck(Deck::of(Json::parse(deck)));
}

void showEnemies(TestStage& stage) {
    // Both tables must be set before the layer opens on room 1_1, whose waves have the keys 1_1_1
    // and 1_1_2.
    stage.setTable("dungeonmonsterconfig",
                   R"({"m": {"name": "Rebel", "desc": "Hungry.", "cid": "M01", "mlv": 7, "star": 2, "stage": 5}})");
    // "none" stands for nobody, so the first wave shows two heads, not three. The second wave
    // brings groups of six and of one, which gives the preview a group to turn to.
    stage.setTable("dungeonstepmonsterconfig", R"({"1_1_1": {"pos_3": "m", "pos_7": "m", "pos_5": "none"},
        "1_1_2": {"pos_4": "m", "succor": [["m", "m", "m", "m", "m", "m"], ["m"]]}})");
    stage.open<FightChooseLayer>(inRoom("1_1"));
    stage.tap("tab222").wait(0.3);
}

}  // namespace

SCREENS(TeamSetup) {
    const auto setUp = [](Params params, std::string_view tap = {}) {
        return [params, tap](TestStage& stage) {
            // The deck is stored when the state is reached, not when the list is built, so
            // whatever ran before cannot change the team shown.
            saveDeck(
                R"({"pos_1": "13_card", "pos_5": "14_card", "pos_6": "leader", "pos_7": "2_card", "pos_9": "9_card"})");
            stage.open<FightChooseLayer>(params);
            if (!tap.empty()) stage.tap(tap);
        };
    };
    const TestAccount veteran = account().full();
    const Params palace{.dungeonType = DungeonType::GodWeapon,
                        .reqData = {{"sneedCoin", 50}, {"sneedGood", 2}, {"freeTime", 1}}};
    return {{.name = "TeamSetup", .reach = setUp(inRoom("1_1")), .wayOut = "backBtn", .player = veteran},
            {.name = "TeamSetup-duel",
             .reach = setUp({.dungeonType = DungeonType::Friend}),
             .wayOut = "backBtn",
             .player = veteran},
            {.name = "TeamSetup-palace", .reach = setUp(palace), .wayOut = "backBtn", .player = veteran},
            {.name = "TeamSetup-enemies", .reach = showEnemies, .wayOut = "backBtn"}};
}

TEST(TeamSetup, HeroesFillTheirPlacesInOrderAndAreDraggedAndDropped) {
    TestStage stage{withHeroes()};
    auto& screen = stage.open<FightChooseLayer>(inRoom("1_1"));
    // Places are given in the order of the taps: 21_card gets slot 5, 20_card 4, 1_card 7 and
    // 2_card 1. With the leader in 6 the team is full, so 3_card raises the toast.
    for (const char* hero : {"list_21_card", "list_20_card", "list_1_card", "list_2_card", "list_3_card"})
        stage.tap(hero).wait(0.2).tap(hero);  // a double tap takes nobody out again
    EXPECT_EQ(written(screen.lineUp()), "1:2_card 4:20_card 5:21_card 6:leader 7:1_card ");
    EXPECT_TRUE(stage.toasted("Your team is full."));

    // A drop on a taken place swaps the two, so 2_card moves to 6 when the leader takes 1. A drop
    // on a free place moves the hero, one at {510, 300} lets 20_card fall back to 4, and one at
    // {800, 300} takes 21_card out.
    stage.drag(placeOf(6), placeOf(1))
        .drag(placeOf(7), placeOf(3))
        .drag(placeOf(4), {510, 300})
        .drag(placeOf(5), {800, 300});
    EXPECT_EQ(written(screen.lineUp()), "1:leader 3:1_card 4:20_card 6:2_card ");
    // The same drop that took out 21_card is refused for the leader, while a tap in the strip does
    // remove 2_card.
    stage.drag(placeOf(1), {800, 300}).wait(0.2).tap("strip_2_card");
    EXPECT_TRUE(stage.toasted("Your leader can't stay behind."));
    EXPECT_EQ(written(screen.lineUp()), "1:leader 3:1_card 4:20_card ");
}

TEST(TeamSetup, OnlyUnlockedPlacesAreFilledAndTheTutorialsTeamStays) {
    // Level, vip and the number of heroes let in beside the leader. Level 2 has room for none, but
    // vip 4 opens all four places at that same level.
    const std::tuple<int, int, size_t> cases[]{{2, 0, 0}, {3, 0, 1}, {9, 0, 2}, {2, 4, 4}};
    for (const auto& [level, vip, heroes] : cases) {
        TestStage stage{withHeroes(level).vip(vip).inTutorial(11)};
        the<UserData>().getUserInfo().newbie_ = false;  // no pointers
        the<UserData>().getUserInfo().next_guide_step_ = 1;
        // Names more heroes than the lower levels have places for, one that withHeroes does not
        // give, and no leader, so opening the screen has to cut the deck down and still put the
        // leader in.
        saveDeck(
            R"({"pos_1": "1_card", "pos_2": "2_card", "pos_3": "3_card", "pos_4": "21_card", "pos_8": "gone_card"})");
        auto& screen = stage.open<FightChooseLayer>(inRoom("1_1"));
        EXPECT_FALSE(stage.toasted("Opens when you have won battle 2-7.")) << "nobody has asked for more";
        stage.tap("list_1_card");
        // Taken slots are all slots less the empty ones, and the added 1 is the leader. At level 2
        // without vip the count stays 1 even after the tap on 1_card.
        EXPECT_EQ(size_t(Deck::slots - std::ranges::count(screen.lineUp(), "")), 1 + heroes) << level;
        EXPECT_EQ(stage.shows("lock4"), heroes < 4);
    }
}

TEST(TeamSetup, TheLeadersSkillLightsWithAllThreeColours) {
    TestStage stage{account().full()};
    Deck deck;
    // The skill type serves as the slot number. Of several heroes with one type the last
    // overwrites the others, so the deck keeps a single hero for each colour and taking out
    // deck[2] removes that colour altogether.
    for (const auto& [ucid, hero] : the<CardData>().getAllUserCards()) deck[hero.super_skill_type_] = ucid;
    the<DungeonData>().initMyDeck(deck);
    stage.open<FightChooseLayer>(inRoom("1_1"));
    EXPECT_TRUE(stage.shows("hideSkill"));
    stage.tap("strip_" + deck[2]);
    EXPECT_FALSE(stage.shows("hideSkill") || stage.shows("guang2"));
    EXPECT_TRUE(stage.shows("guang1"));
}

TEST(TeamSetup, EachModeSendsItsStartAndTakesNoTapUntilItIsAnswered) {
    using enum DungeonType;
    // The deck travels as attack_deck in Pvp and as card_deck in the others. Acheron's room_id
    // comes from myRoodid in its roomCfg, and GodWeapon's reqData goes into the request as it is.
    const std::tuple<Params, Request, std::string_view, Json> cases[]{
        {inRoom("1_1"), Req::DungeonStart, "card_deck", {{"room_id", "1_1"}}},
        {{.dungeonType = Pvp, .pvpIndex = 2}, Req::PvpStartFight, "attack_deck", {{"opp_index", 2}}},
        {{.dungeonType = Friend, .frUid = "7"}, Req::FriendFightStart, "card_deck", {{"other_uid", "7"}}},
        {{.dungeonType = GodWeapon, .reqData = {{"step", 3}}}, Req::GodPalceFightStart, "card_deck", {{"step", 3}}},
        {{.dungeonType = Acheron, .roomCfg = {{"myRoodid", "who_2"}}},
         Req::DungeonSpecialStart,
         "card_deck",
         {{"room_id", "who_2"}}},
    };
    for (const auto& [params, request, deckField, fields] : cases) {
        TestStage stage{withHeroes()};
        stage.fail(request, Fault::late(1));
        stage.open<FightChooseLayer>(params);
        // With one hero chosen and others still free, a tip comes up before anything is sent.
        // Answer::two goes on with the small team.
        stage.tap("list_1_card").tap("fightBtn").settle();
        stage.all<TipNode>().at(0)->deleteMe(TipNode::Answer::two);
        // The answer is still due after three frames, so the back button must do nothing.
        stage.frames(3).tap("backBtn");
        ASSERT_TRUE(stage.isOpen<FightChooseLayer>());
        const Json sent = stage.lastSent(request);
        // Laying the expected fields over the message changes nothing if they are already there
        // with the same values. Further fields in the message don't matter.
        EXPECT_EQ(sent.with(fields), sent);
        EXPECT_EQ(written(Deck::of(sent[deckField])), "5:1_card 6:leader ");
    }
}

TEST(TeamSetup, AsksForMoreHeroesOnlyWhileOneCouldJoin) {
    TestStage stage{account()};
    stage.fail(Req::DungeonStart, Fault::refuse(11));
    stage.open<FightChooseLayer>(inRoom("1_1"));
    stage.tap("list_20_card").tap("fightBtn").settle();
    ASSERT_TRUE(stage.isOpen<TipNode>());
    stage.all<TipNode>()[0]->deleteMe(TipNode::Answer::closed);
    // Once 21_card has joined 20_card nobody is left to add, so the second start goes out without
    // a tip. Here 20_card was tapped first and has slot 5.
    stage.settle().tap("list_21_card").tap("fightBtn").settle();
    EXPECT_FALSE(stage.isOpen<TipNode>());
    EXPECT_EQ(written(Deck::of(stage.lastSent(Req::DungeonStart)["card_deck"])), "4:21_card 5:20_card 6:leader ");
}

TEST(TeamSetup, AHeroIsLentToWhoLacksHerAndTheServerIsNotToldOfHer) {
    for (const bool owned : {false, true}) {
        TestStage stage{owned ? withHeroes().given("19_card") : withHeroes()};
        stage.setTable("roomsconfig",
                       R"({"1_1": {"room_id": "1_1", "dungeon_type": 1}, "2_1": {"room_id": "2_1", "dungeon_type": 1},
                           "3_1": {"room_id": "3_1", "dungeon_type": 1}, "3_2": {"room_id": "3_2", "dungeon_type": 1}})");
        the<DungeonData>().reorgCfg();
        // Rooms up to 3_1 have a star and 3_2 has none, which is the state in which 19_card is
        // lent for 3_2.
        the<DungeonData>().setUsrDungeonInfo(
            Json::parse(R"({"dungeon_info": {"1_1": {"star": 1}, "2_1": {"star": 1}, "3_1": {"star": 1}}})"));
        saveDeck(owned ? R"({"pos_1": "19_card", "pos_6": "leader"})" : R"({"pos_1": "1_card", "pos_6": "leader"})");
        stage.fail(Req::DungeonStart, Fault::refuse(11));
        stage.open<FightChooseLayer>(inRoom("3_2"));
        stage.wait(0.5).tap("fightBtn").settle();
        stage.all<TipNode>().at(0)->deleteMe(TipNode::Answer::two);
        stage.settle();
        // The deck for the battle and the deck sent differ only for the player without 19_card:
        // the battle also gets 19_card and 20_card, while the server hears of 1_card and the
        // leader. An owned 19_card is sent like anyone else.
        EXPECT_EQ(written(the<DungeonData>().getNowDeck()),
                  owned ? "1:19_card 6:leader " : "1:1_card 4:19_card 5:20_card 6:leader ");
        EXPECT_EQ(written(Deck::of(stage.lastSent(Req::DungeonStart)["card_deck"])),
                  owned ? "1:19_card 6:leader " : "1:1_card 6:leader ");
    }
}

TEST(EnemyPreview, ShowsWavesAndGroupsAndTellsWhoIsHeld) {
    TestStage stage{account()};
    showEnemies(stage);
    // A head counts if its middle lies inside the pages of the given part, which leaves out heads
    // scrolled out of view. So five are found for a first group of six.
    const auto headsIn = [&](std::string_view part) {
        std::vector<Point> places;
        for (PreviewHead* head : stage.all<PreviewHead>())
            if (stage.get(std::string(part) + "/pages").worldBox().contains(Stage::middleOf(*head)))
                places.push_back(Stage::middleOf(*head));
        return places;
    };
    const std::vector<Point> wave = headsIn("waves");
    ASSERT_EQ(wave.size(), 2);
    EXPECT_TRUE(wave[0].x > wave[1].x && wave[0].y > wave[1].y);  // top right, bottom left
    EXPECT_EQ(headsIn("groups").size(), 5);
    stage.tap("groups/btnOn").wait(1);
    EXPECT_EQ(stage.text("groups/caption"), "Reinforcements, group 2");
    // The tip with the name belongs to a held press, hence the wait before looking and the release
    // before the next tap.
    stage.press(wave[1]).wait(0.4);
    EXPECT_EQ(stage.text("eTitle"), "Rebel");
    stage.release().tap("tab111");
    EXPECT_FALSE(stage.isOpen<StuffInfoTip>() || stage.isOpen<EnemyPreview>());
}

TEST(TeamSetup, AModeWithoutALeaderSetsItsOwnRules) {
    TestStage stage{withHeroes(9)};
    Params params = Params::leaderless();
    params.dungeonType = DungeonType::Time;
    params.admits = [](const CardModule& hero) { return hero.ucid_ != "21_card"; };
    // 1_card is blocked with no health left and the others have half. That drops 1_card from the
    // saved deck, and 2_card alone stays in slot 9.
    params.markOf = [](const CardModule& hero) -> FightChooseLayer::Mark {
        return {.blocked = hero.ucid_ == "1_card", .health = hero.ucid_ == "1_card" ? 0 : 0.5};
    };
    params.savedDeck = [] { return Deck::of({{"pos_1", "1_card"}, {"pos_9", "2_card"}}); };
    params.powerByHealth = true;
    params.start = {.request = Req::TimeDungeonStart, .data = {{"room_id", "t_1"}}, .fightType = FightType::CountDown};
    auto& screen = stage.open<FightChooseLayer>(params);
    EXPECT_FALSE(stage.shows("list_21_card") || stage.shows("skills"));
    EXPECT_EQ(written(screen.lineUp()), "9:2_card ");
    // The power shown is scaled by health, here 0.5, so half the hero's full power is expected,
    // rounded down by the integer division.
    const int64_t power = the<CardData>().getAllUserCardsByUcid("2_card")->attributes_.fightPower;
    EXPECT_EQ(stage.text("fightPowerLb"), std::to_string(power / 2));

    stage.tap("strip_2_card").tap("fightBtn").settle();
    EXPECT_TRUE(stage.toasted("Choose at least one hero."));
    // 1_card is blocked and 21_card not admitted. That leaves 2_card, 3_card and 20_card for the
    // three places open at level 9, and the check for shown heroes skips names missing from the
    // list.
    for (const char* hero : {"list_1_card", "list_2_card", "list_3_card", "list_20_card", "list_13_card"})
        if (stage.shows(hero)) stage.tap(hero);
    EXPECT_EQ(std::ranges::count(screen.lineUp(), ""), Deck::slots - 3) << "two places, and the leader's";
    stage.tap("fightBtn").settle();
    EXPECT_EQ(stage.lastSent(Req::TimeDungeonStart)["room_id"].toText(), "t_1");
    EXPECT_EQ(Deck::of(stage.lastSent(Req::TimeDungeonStart)["card_deck"]), screen.lineUp());
}
