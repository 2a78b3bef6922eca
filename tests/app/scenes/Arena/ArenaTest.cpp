/*
 * Shows the arena's screens in chosen states and checks what they display and allow. Most records
 * are made up here: `answer` prepares the reply to a request, `merge` puts data straight into the
 * client, and then a page is opened and read. The screen table reaches each page in the same way,
 * with heroes and names that fill it. The tests cover who may enter which arena, red tips,
 * cooldown, opponents on offer, records, defence line-ups, bans and the win page. A reply has to
 * be prepared before the step that asks for it.
 */
#include <gmock/gmock.h>

#include "app/Common/Dialogs/TipNode.h"
#include "app/Common/Screens/BaseScene.h"
#include "app/Common/Screens/JumpFunc.h"
#include "app/Data/Arena/FuzionData.h"
#include "app/Data/Arena/PvpData.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Language/Language.h"
#include "app/Network/ServerClock.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/Arena/ArenaSteps.h"
#include "app/scenes/City/CityStage.h"
#include "app/scenes/Fight/FightCommon/FightData.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/UI/Arena/ArenaBattleWin.h"
#include "app/scenes/UI/Arena/ArenaChooseLayer.h"
#include "app/scenes/UI/Arena/ArenaLists.h"
#include "app/scenes/UI/Arena/PlayerCards.h"
#include "app/scenes/UI/Arena/PvpSelectNode.h"
#include "app/scenes/UI/Arena/WarlordsSelectLayer.h"

using namespace ArenaSteps;
using Language::getLanText;

namespace {

// Uses the means for faults to put a chosen reply in place of the server's own. The data is
// wrapped in the envelope of a successful answer, whose `rc` is 0.
void answer(TestStage& stage, Request request, const Json& data) {
    stage.fail(request, Fault::answer(Json{{"rc", 0}, {"data", data}}.dump()));
}

// The rank serves as the id as well, and is written under the keys of two arenas, so that one
// record fits both.
Json rival(int rank) {
    return {{"uid", rank}, {"name", "Rival"}, {"leader_id", "1_leader"}, {"pvp_rank", rank}, {"war_rank", rank}};
}

// The player is seventh. The champion, the sixth and he himself are on offer.
void enterWith(TestStage& stage, Arena arena, const Json& changes) {
    const ArenaTraits& traits = ArenaTraits::of(arena);
    const Json record = Json{{"user_rank", 7}, {"free_cnt", 5}}.with(changes);
    // The opponents come in groups, and the page numbers them straight through: the champion is
    // opponent 0, the sixth is opponent 1 and the player himself opponent 2.
    const Json offer = Json::array({Json::array({rival(1)}), Json::array({rival(6), rival(7)})});
    answer(stage, traits.info, {{traits.word, record}, {"api_return", {{"opponents", offer}}}});
    enter(stage, arena);
}

TestAccount withHeroes(int count, int level) {
    TestAccount player = account().room("3_1").lv(level);
    // The cards are numbered from `1_card` up to the count, so a test can name a hero it knows the
    // player has.
    for (int hero = 1; hero <= count; ++hero) player.given(std::to_string(hero) + "_card");
    return player;
}

// The name of a hero's cell in the editor's list, by his place in the client's own sorting,
// counted from 0. The place must be below the number of heroes owned.
std::string listed(size_t place) {
    return "list_" + the<CardData>().getAllUserCardsSort({})[place].ucid_;
}

void answerRecords(TestStage& stage, Request request) {
    const int64_t now = the<ServerClock>().getTimeStamp();
    const auto fight = [&](int res, int up, int64_t ago) {
        return Json{{"res", res}, {"up_rank", up}, {"fight_time", now - ago}};
    };
    // One fight of each kind: won with 120 places gained half a minute ago, lost with 3 places
    // about an hour ago, and lost without a change 25 hours ago.
    answer(stage, request,
           {{"api_return",
             {{"user_message", Json::array({rival(2), rival(3), rival(4)})},
              {"record", Json::array({fight(1, 120, 30), fight(0, -3, 3700), fight(0, 0, 90'000)})}}}});
}

// One hero for each slot, from `6_card` in the first to `14_card` in the ninth, as an object with
// the slots as keys.
Json nineHeroes() {
    Json heroes = Json::object();
    for (int position = 1; position <= Deck::slots; ++position)
        heroes =
            heroes.with(Deck::keyOf(position),
                        {{"cid_", formatText("%d_card", position + 5)}, {"lv_", 100}, {"stage_", 9}, {"star_", 5}});
    return heroes;
}

// With more heroes than any card has room for.
Json fullCard() {
    // The same heroes as a plain list. The card below holds both forms, because the arenas send
    // their defences differently.
    const Json heroes = Json::array(nineHeroes().items());
    return rival(120).with({{"lv", 100},
                            {"guild_name", "Peach Garden Oath"},
                            {"total_pvp_win", 1234},
                            {"total_strength", 123456},
                            {"war_strength", 123456},
                            {"chaos_strength", 1234567},
                            {"pvp_defend_deck", heroes},
                            {"war_defend_deck", nineHeroes()},
                            {"chaos_defend_deck", {{"1", heroes}, {"2", heroes}}}});
}

// The best rank and its gain are sent in either case, so the page has to go by `is_max_rank` when
// it decides whether to show a gain and a prize.
Json wonFight(bool best) {
    return {
        {"show_attack_deck", Json::array(nineHeroes().items())},
        {"award", {{"gold", 2000}, {"featsToken", 30}, {"chaosToken", 20}, {"coin", best ? 45 : 0}}},
        {"rank", {{"new_rank", 120}, {"up_rank", 14}, {"is_max_rank", best}, {"max_rank", 98}, {"max_up_rank", 6}}}};
}

// The arena of three teams needs feature level 4, the level that `withThreeArenas` sets as well.
ScreenRows arenaRow(std::string name, Arena arena) {
    return {{.name = name,
             .reach = [=](TestStage& stage) { enter(stage, arena); },
             .player = account().full(),
             .featureLevel = arena == Arena::fuzion ? 4 : 1}};
}

}  // namespace

SCREENS(ArenaSingle) {
    return arenaRow("ArenaSingle", Arena::single);
}

SCREENS(ArenaWarlords) {
    return arenaRow("ArenaWarlords", Arena::warlords);
}

SCREENS(ArenaThreeTeams) {
    return arenaRow("ArenaThreeTeams", Arena::fuzion);
}

SCREENS(ArenaList) {
    const auto ranking = [](TestStage& stage) {
        // The reply must be ready first, since the list asks for its rows when it opens.
        answer(stage, Req::PvpGetTop50,
               {{"api_return", Json::array({rival(1), rival(2), rival(3), rival(4), rival(5)})}});
        open<PvpRankLayer>(stage.scene(), Arena::single);
    };
    const auto records = [](TestStage& stage) {
        answerRecords(stage, Req::PvpRecord);
        open<PvpRecordLayer>(stage.scene(), Arena::single);
    };
    const auto rooms = [](TestStage& stage) { open<PvpSelectNode>(stage.scene(), WeakCallback<int>{}); };
    return {{.name = "ArenaRooms", .reach = rooms, .wayOut = "backBtn"},
            {.name = "ArenaRoomsThree", .reach = rooms, .wayOut = "backBtn", .featureLevel = 4},
            {.name = "ArenaRanking", .reach = ranking},
            {.name = "ArenaRecords", .reach = records}};
}

SCREENS(ArenaDefence) {
    // Ten heroes are one more than the largest line-up holds, so the list still has somebody to
    // offer when the field is full.
    const auto row = [](std::string name, std::function<void(TestStage&)> reach, int featureLevel = 1) {
        return ScreenRow{.name = name,
                         .reach = reach,
                         .wayOut = "backBtn",
                         .player = withHeroes(10, 60),
                         .featureLevel = featureLevel};
    };
    return {row("ArenaDefenceSingle", [](TestStage& stage) { open<PvpChooseLayer>(stage.scene()); }),
            row("ArenaDefenceWarlords", [](TestStage& stage) { open<WarlordsChooseLayer>(stage.scene()); }),
            row(
                "ArenaDefenceTeam", [](TestStage& stage) { open<FuzionChooseLayer>(stage.scene(), 2); }, 4)};
}

SCREENS(ArenaCard) {
    const auto row = [](std::string name, Arena arena) {
        return ScreenRow{.name = name,
                         .reach = [=](TestStage& stage) { PlayerCard::show(stage.scene(), arena, fullCard()); },
                         .featureLevel = arena == Arena::fuzion ? 4 : 1};
    };
    const auto bans = [](TestStage& stage) {
        // The player's own line-up has to be in the client before the page opens, because the card
        // passed to it describes just the opponent.
        stage.merge(Json{{"war", {{"defend_deck", nineHeroes()}}}}.dump(), Req::WarlordsGetWarInfo);
        open<WarlordsSelectLayer>(stage.scene(), 1, fullCard());
    };
    return {row("ArenaCardSingle", Arena::single),
            row("ArenaCardWarlords", Arena::warlords),
            row("ArenaCardThreeTeams", Arena::fuzion),
            {.name = "ArenaBans", .reach = bans}};
}

SCREENS(ArenaWin) {
    const auto row = [](std::string name, Arena arena) {
        const auto reach = [=](TestStage& stage) {
            stage.merge(Json{{"chaos", {{"defend_deck", fullCard()["chaos_defend_deck"]}}}}.dump(), Req::ChaosEndFight);
            renew<FightDirector>();  // which the statistics read
            // The win page gets a scene of its own above the first, as it has after a battle.
            open<ArenaBattleWin>(the<Director>().push<BaseScene>(), arena, wonFight(true));
        };
        return ScreenRow{
            .name = name, .reach = reach, .wayOut = "btnSure", .featureLevel = arena == Arena::fuzion ? 4 : 1};
    };
    return {row("ArenaWinSingle", Arena::single), row("ArenaWinWarlords", Arena::warlords),
            row("ArenaWinThreeTeams", Arena::fuzion)};
}

TEST(ArenaRooms, LetInOnlyWhoHasTheLevelAndTheHeroes) {
    struct Case {
        int heroes, level, room;
        bool enters;
    };
    // Level 44 fails the second room however many heroes there are, while level 45 with five
    // heroes is just enough. In the third room the level is the same in both cases, and the number
    // of heroes decides.
    for (const auto [heroes, level, room, enters] :
         {Case{20, 44, 2, false}, {5, 45, 2, true}, {8, 60, 3, false}, {15, 60, 3, true}}) {
        SCOPED_TRACE(formatText("%d heroes at level %d", heroes, level));
        CityStage stage{withHeroes(heroes, level), withThreeArenas};
        stage.city().button("arena")->triggerTouch();
        stage.settle().wait(0.3);
        if (level == 44) stage.shot("ArenaRoomsLocked");
        EXPECT_EQ(stage.shows(formatText("room%d/locked", room)), !enters);
        tap(stage, {formatText("room%d", room)});
        EXPECT_EQ(stage.isOpen<ArenaLayer>(), enters);
        EXPECT_EQ(stage.isOpen<PvpSelectNode>(), !enters);
    }
}

TEST(ArenaRooms, CarryOutAPendingJumpOnce) {
    CityStage stage{withHeroes(5, 30)};
    // The first wish has nothing to do with the arena, and is cleared all the same. The one that
    // opens the arena comes last, because the loop closes just the picker before the next turn.
    for (const std::string wanted : {"guild_gg", "pvp_more", "pvp_one"}) {
        the<JumpFunc>().KindDoGo = wanted;
        stage.city().button("arena")->triggerTouch();
        stage.settle().wait(0.3);
        EXPECT_EQ(the<JumpFunc>().KindDoGo, "");
        EXPECT_EQ(stage.isOpen<PvpLayer>(), wanted == "pvp_one");
        // Without the setting for three arenas the picker has no third room at all, not even a
        // locked one.
        EXPECT_FALSE(stage.find("room3"));
        if (stage.isOpen<PvpSelectNode>()) tap(stage, {"backBtn"});
    }
    // At level 30 the player is turned away from the second room, and is told the level and the
    // number of heroes that it takes.
    EXPECT_TRUE(stage.toasted(getLanText("WPvp8", 45, 5)));
}

TEST(Arena, HasARedTipOnlyWhereThePlayerMayGo) {
    const auto tips = [](const TestAccount& player, const TestStage::Options& options) {
        TestStage stage{player, options};
        // The server reports a red point for all three arenas, so what differs between the cases
        // is the player's right to enter. The answer has one character per arena, in the order
        // single, warlords, three teams.
        stage.merge(R"({"property": {"red_point": {"pvp": true, "war": true, "chaos": true}}})");
        std::string on;
        for (const Arena arena : {Arena::single, Arena::warlords, Arena::fuzion})
            on += ArenaData::of(arena).getRedTip() ? 'x' : '-';
        return on;
    };
    EXPECT_EQ(tips(account().room("1_3"), withThreeArenas), "---");
    EXPECT_EQ(tips(withHeroes(15, 44), withThreeArenas), "x--");
    // Level and heroes would do for the third arena, but its feature is off.
    EXPECT_EQ(tips(withHeroes(15, 60), {}), "xx-");
    EXPECT_EQ(tips(withHeroes(15, 60), withThreeArenas), "xxx");
}

TEST(Arena, OffersNothingBeforeItsRecordAndAsksAgainAfterARefusal) {
    TestStage stage{account().full()};
    stage.fail(Req::PvpGetPvpInfo, Fault::refuse(5));
    enter(stage, Arena::single);
    EXPECT_FALSE(stage.shows("opponent1"));
    stage.wait(3);
    stage.takeSent();
    // Without a record the button can't offer other opponents or the end of a wait. It asks for
    // the record again, and that must be the one request sent.
    tap(stage, {"btnChange"});
    EXPECT_FALSE(stage.isOpen<TipNode>());
    EXPECT_THAT(stage.takeSent(), testing::ElementsAre(testing::Field(&TestStage::Sent::request, Req::PvpGetPvpInfo)));
    EXPECT_TRUE(stage.shows("opponent1"));
}

TEST(Arena, CountsTheCooldownDownAndLetsNobodyFightInIt) {
    TestStage stage{account().full()};
    enterWith(stage, Arena::single, {{"next_fight_time", the<ServerClock>().getTimeStamp() + 7300}});
    // 7300 seconds are 121 minutes and 40 seconds: the minutes run past 60 instead of turning into
    // hours.
    EXPECT_THAT(stage.text("time"), testing::StartsWith("121:"));
    EXPECT_EQ(stage.text("btnChange"), getLanText("Text_PvpLayer3"));
    stage.shot("ArenaCooldown");

    // Opponent 1 is the sixth, and tapping his head asks for his card.
    answer(stage, Req::MainUserDeckMessage, {{"api_return", rival(6)}});
    tap(stage, {"opponent1/head", "btnFIght"});
    // The cooldown stops both ways into a fight. The card just says so, while the opponent's
    // button opens a question.
    EXPECT_TRUE(stage.toasted(getLanText("PvpTip3")));
    tap(stage, {"opponent1/btn"});
    EXPECT_TRUE(stage.isOpen<TipNode>());
    EXPECT_FALSE(stage.isOpen<FightChooseLayer>());

    stage.clock().played += 7300;
    // The page needs a moment to notice that the time is over.
    stage.wait(0.3);
    EXPECT_EQ(stage.text("time"), "");
    EXPECT_EQ(stage.text("btnChange"), getLanText("Text_PvpLayer4"));
}

TEST(Arena, OnlyShowsTheChampionAndThePlayerHimself) {
    for (const Arena arena : {Arena::single, Arena::warlords}) {
        TestStage stage{account().full()};
        enterWith(stage, arena, Json::object());
        EXPECT_FALSE(stage.shows("opponent3"));
        EXPECT_FALSE(stage.shows("btnBuy"));
        // The two buttons show a card instead of starting a challenge, and the fight button on
        // that card must lead nowhere either.
        for (const auto& [cell, rank] : {std::pair("opponent0/btn", 1), std::pair("opponent2/btn", 7)}) {
            EXPECT_EQ(stage.text(cell), getLanText("Text_PrayGodLayer3"));
            answer(stage, Req::MainUserDeckMessage, {{"api_return", rival(rank)}});
            tap(stage, {cell});
            EXPECT_EQ(stage.text("guildLabel"), getLanText("ComFuncNoGuild"));
            tap(stage, {"btnFIght"});
            EXPECT_FALSE(stage.isOpen<FightChooseLayer>() || stage.isOpen<WarlordsSelectLayer>());
            // The card would cover the opponents when the next one is tapped.
            if (stage.isOpen<PlayerCard>()) tap(stage, {"closeBtnNode"});
        }
    }
}

TEST(Arena, RecordsShowResultPlacesAndAge) {
    TestStage stage{account().full()};
    enter(stage, Arena::warlords);
    answerRecords(stage, Req::WarlordsRecord);
    tap(stage, {"btnRecord"});
    // Half a minute counts as a full one.
    EXPECT_EQ(stage.text("row1/when"), "1 min ago");
    // The loss of three places is shown without its sign, and a fight that changed nothing shows
    // no change at all.
    EXPECT_EQ(stage.text("row2/places"), "3");
    EXPECT_FALSE(stage.shows("row3/change"));
    EXPECT_FALSE(stage.shows("emptyText"));

    // Opening the records again asks the server anew, so an empty reply replaces the rows seen
    // before.
    answer(stage, Req::WarlordsRecord, Json::object());
    tap(stage, {"closeBtnNode", "btnRecord"});
    EXPECT_TRUE(stage.shows("emptyText"));
}

TEST(ArenaDefence, OfNineFillsFromTheRearAndNeedsFive) {
    TestStage stage{withHeroes(10, 45)};
    Deck saved;
    // Takes the place of the request that would save the line-up, so `saved` stays empty until the
    // editor accepts one.
    stage.open<WarlordsChooseLayer>().cbSetTeam = [&](const Json& deck) { saved = Deck::of(deck); };
    for (size_t hero = 0; hero < 4; ++hero) tap(stage, {listed(hero)});
    tap(stage, {"fightBtn"});
    EXPECT_TRUE(stage.toasted(getLanText("Warlords4")));
    EXPECT_TRUE(saved.empty());

    const auto placeOf = [](int slot) {
        return FightData::getRealPos(FightData::cellOf(slot, SoldierGroupType::Army));
    };
    const std::string first = listed(0).substr(5);
    // The strongest hero was put in slot 7 and moves to the free slot 3. Slot 7 is then the first
    // gap for the next hero.
    stage.drag(placeOf(7), placeOf(3));
    EXPECT_EQ(stage.get("strip_" + first).pos.x, 340);
    for (size_t hero = 4; hero < 10; ++hero) tap(stage, {listed(hero)});
    stage.shot("ArenaDefenceNine");
    tap(stage, {"fightBtn"});
    std::vector<std::string> picked;
    // The editor fills 7, 4, 1, 8, 5, 2, 9, 6 and 3. After the drag the first four heroes stand in
    // 3, 4, 1 and 8, the fifth takes the freed 7, and the rest go to 5, 2, 9 and 6. The tenth tap
    // finds no room.
    for (const int slot : {3, 4, 1, 8, 7, 5, 2, 9, 6}) picked.push_back("list_" + saved[slot]);
    for (size_t hero = 0; hero < picked.size(); ++hero) EXPECT_EQ(picked[hero], listed(hero));
}

TEST(ArenaDefence, OfThreeTeamsKeepsAHeroInOneAndSendsAll) {
    TestStage stage{withHeroes(15, 60)};
    // Teams 1 and 3 have a hero each, and the second team, which is edited here, is still empty.
    stage.merge(R"({"chaos": {"defend_pos_deck": {"1": {"pos_2": "1_card"}, "3": {"pos_9": "3_card"}}}})",
                Req::ChaosGetChaosInfo);
    Json saved;
    stage.open<FuzionChooseLayer>(2).cbSetTeam = [&](const Json& decks) { saved = decks; };
    tap(stage, {"list_1_card", "fightBtn"});
    EXPECT_TRUE(stage.toasted(getLanText("KillGTip1")));
    EXPECT_TRUE(stage.shows("list_3_card/mark"));

    tap(stage, {"list_2_card", "fightBtn"});
    stage.shot("ArenaDefenceThree");
    // The tap on this hero hasn't moved him: he still stands in his slot of the first team.
    EXPECT_EQ(saved["1"]["pos_2"].toText(), "1_card");
    EXPECT_EQ(saved["2"]["pos_5"].toText(), "2_card");
    // Teams that weren't edited are sent along too, with their empty slots.
    EXPECT_EQ(saved["3"].size(), 9u);
    EXPECT_EQ(the<FuzionData>().getTeamId("2_card"), std::nullopt) << "only the reply stores it";
}

TEST(ArenaBans, SpendNothingWhenFourAreImpossible) {
    TestStage stage{account().full()};
    enter(stage, Arena::warlords);
    // With one hero on the other side four bans can't be reached. The page offers the start at
    // once, and the ban must not pay for a challenge.
    const Json lonely = Json::parse(R"({"war_fight_info": {"pos_1": {"cid": "1_card", "fightPower": 5}},
                                        "war_defend_deck": {"pos_1": {"cid_": "1_card"}}})");
    stage.open<WarlordsSelectLayer>(1, lonely);
    ban(stage, 1);
    EXPECT_TRUE(stage.settle().shows("btnStart") && stage.toasted(getLanText("WarlordsTooFew", 4)));
    EXPECT_FALSE(stage.lastSent(Req::WarlordsMinusWarTimes).exists());
}

TEST(Arena, ABusyOpponentStartsNoBattle) {
    TestStage stage{account().full()};
    for (const Arena arena : {Arena::warlords, Arena::fuzion}) {
        const Request start = ArenaTraits::of(arena).start;
        enter(stage, arena);
        // The server accepts the request but reports that the opponent is busy. The client must
        // read that from the reply, as its `rc` is 0 like that of a real start.
        answer(stage, start, {{"api_return", {{"busy", true}}}});
        tap(stage, {"opponent2/btn"});
        if (arena == Arena::warlords) ban(stage, 4);
        stage.settle();
        tap(stage, {arena == Arena::warlords ? "btnStart" : "btnFIght"});
        EXPECT_EQ(stage.lastSent(start)["opp_index"].toInt(), 2);
        EXPECT_EQ(the<Director>().sceneCount(), 1u);
        // One tap is enough to leave no screen open.
        tap(stage, {"closeBtnNode"});
        EXPECT_FALSE(stage.isOpen<CLayerBase>());
    }
}

TEST(ArenaWin, ShowsAPrizeOnlyForABestRankAndTheScoreOfThreeTeams) {
    TestStage stage{account().full()};
    ArenaBattleWin& plain = stage.open<ArenaBattleWin>(Arena::single, wonFight(false));
    EXPECT_EQ(stage.text("newRank"), "120  (up 14)");
    EXPECT_EQ(stage.text("bestRank"), "98");
    EXPECT_FALSE(stage.shows("rankAward"));
    // Two win pages at once would have labels of the same names.
    plain.deleteMe();

    stage.open<ArenaBattleWin>(Arena::fuzion, wonFight(true), 3);
    // A new best rank adds its gain to the text. The first page had the same numbers in its record
    // and showed just the rank.
    EXPECT_EQ(stage.text("bestRank"), "98  (up 6)");
    EXPECT_TRUE(stage.shows("rankAward"));
    EXPECT_EQ(stage.text("score"), "2-1");
}
