/*
 * Checks the arena stores by merging server replies into a test stage and reading back what the
 * stores made of them. Each reply goes in together with the request it answers, because the same
 * fields can count for one request and not for another. The fights are also read from DungeonData,
 * which receives the opponent's team when a fight starts. The last two tests need no replies and
 * build both sides of a ban round from lists of powers.
 */
#include <gmock/gmock.h>

#include "app/Data/Arena/Bans.h"
#include "app/Data/Arena/FuzionData.h"
#include "app/Data/Arena/PvpData.h"
#include "app/Data/Arena/WarlordsData.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/TestStage.h"

using testing::ElementsAre;

namespace {

// A hero is named by cid and a leader by leader_id; an empty place gives an empty text, so the
// positions stay visible.
std::vector<std::string> idsOf(const BattleTeam& team) {
    std::vector<std::string> ids;
    for (const Json& record : team) ids.push_back(record["cid"].orElse(record["leader_id"]).toText());
    return ids;
}

// Heroes of these powers on positions 1, 2, 3 and so on.
Bans bansOf(const std::vector<int>& enemy, const std::vector<int>& own) {
    Json records = Json::object(), powers = Json::object();
    Deck deck;
    for (int position = 0; const int power : enemy)
        records = records.with(Deck::keyOf(++position), {{"cid", "1_card"}, {"fightPower", power}});
    for (int position = 0; const int power : own) {
        deck[++position] = "2_card";
        powers = powers.with(Deck::keyOf(position), power);
    }
    return {records, deck, powers};
}

}  // namespace

// The second reply has an empty page of opponents and the third answers a friend fight, so the
// rank stays 7 and both old pages remain. The defending deck is different: it ends up empty after
// pvp blocks that leave it out.
TEST(ArenaData, KeepsWhatAReplyDoesNotBring) {
    TestStage stage;
    const PvpData& arena = the<PvpData>();
    stage.merge(R"({"pvp": {"user_rank": 9, "award": {"coin": 5}, "defend_pos_deck": {"pos_5": "leader"}},
        "api_return": {"opponents": [[{"uid": "A"}, {"uid": "B"}], [{"uid": "C"}, {"uid": "D"}]]}})",
                Req::PvpGetPvpInfo);
    EXPECT_EQ(arena.getMyDefendDeck()[5], "leader");

    stage.merge(R"({"pvp": {"user_rank": 7}, "api_return": {"opponents": [[]]}})", Req::PvpEndFight);
    stage.merge(R"({"pvp": {"user_rank": 1}})", Req::FriendFightEnd);
    EXPECT_EQ(arena.getBaseInfo().user_rank, 7);
    EXPECT_EQ(arena.getAward()["coin"].toInt(), 5);
    EXPECT_EQ(arena.getOpponentFirst()["uid"].toText(), "A");
    EXPECT_EQ(arena.getOpponentList().size(), 2u);
    EXPECT_TRUE(arena.getMyDefendDeck().empty());
}

// The bands are sorted as numbers, since as text 12 would come before 2. In band 2 the hero
// 21_card moves ahead of the coins and the item, though it is written last.
TEST(ArenaData, SortsTheWeeksBandsAndPutsHeroesFirst) {
    TestStage stage;
    stage.merge(R"({"api_return": {"show_week_award": "1_card",
        "week_award": {"12": {"gold": 1}, "2": {"coin": 50, "12_item": 2, "21_card": 1}, "1": {"gold": 9}}}})",
                Req::PvpGetPvpInfo);
    stage.merge(R"({"api_return": {}})", Req::PvpRefreshOpponent);
    const auto& bands = the<PvpData>().getWeekAwardInfo();
    ASSERT_EQ(bands.size(), 3u);
    EXPECT_EQ(bands[2].week_award, 12);
    EXPECT_EQ(bands[1].awardData.front().id_, "21_card");
    EXPECT_EQ(the<PvpData>().getWeekAwardShowInfo().id_, "1_card");
}

// Each row of three is mirrored: position 1 lands at index 2 and position 3 at index 0, while
// position 5 stays in the middle of its row at index 4.
TEST(ArenaData, TurnsTheOpponentToFaceThePlayer) {
    TestStage stage;
    stage.merge(
        R"({"api_return": {"pvp_fight_info": {"pos_1": {"cid": "1_card"}, "pos_2": "", "pos_3": {"cid": "3_card"},
        "pos_4": {}, "pos_5": {"leader_id": "2_leader", "gem_offer": {"red": 4}, "godlv": []}, "beauty": {"id": 7}}}})",
        Req::FriendFightStart);
    EXPECT_THAT(idsOf(the<PvpData>().getOppDeckInfo()),
                ElementsAre("3_card", "", "1_card", "", "2_leader", "", "", "", ""));
    EXPECT_EQ(the<PvpData>().getOppLeaderInfo()["beauty"]["id"].toInt(), 7);
    const DungeonData& battle = the<DungeonData>();
    EXPECT_THAT(battle.getAllCidArr(), ElementsAre("3", "1", "a02C", "a02"));
    EXPECT_EQ(battle.getEnemyGemOffer()["red"].toInt(), 4);
    EXPECT_EQ(battle.getOppGodLvData().size(), 2u);
}

// Position 6 of the second team is mirrored to index 3, and that hero carries the beauty given
// beside the teams. The third team is not in the reply and still has nine empty places.
TEST(ArenaData, PreloadsOnlyTheFirstOfThreeTeamsAndKeepsAllThroughABusyStart) {
    TestStage stage;
    stage.merge(R"({"api_return": {"fight_uuid": "f", "chaos_fight_info": {"1": {"pos_1": {"cid": "1_card"}},
        "2": {"pos_1": "", "pos_6": {"cid": "2_card"}}, "beauty": {"id": 7}}}})",
                Req::ChaosStartFight);
    // A busy reply brings no fight, so the teams and the fight_uuid from before must survive it.
    for (const Request start : {Req::ChaosStartFight, Req::WarlordsStartFight})
        stage.merge(R"({"api_return": {"busy": true}})", start);
    const auto& teams = the<FuzionData>().getOppDeckInfoArr();
    EXPECT_THAT(idsOf(teams[1]), ElementsAre("", "", "", "2_card", "", "", "", "", ""));
    EXPECT_EQ(teams[1][3]["beauty"]["id"].toInt(), 7);
    EXPECT_THAT(idsOf(teams[2]), testing::Each(""));
    EXPECT_THAT(the<DungeonData>().getAllCidArr(), ElementsAre("1"));
    EXPECT_EQ(the<FuzionData>().getStartInfo()["fight_uuid"].toText(), "f");
}

// Places are counted by power among those who are left. Enemy 1 is ninth of nine and the own side
// has only six, so its weakest goes, at position 3. After enemy 2 is banned too, enemy 4 with 70
// is second behind 80, and the second own hero is position 5 with power 4. Four bans complete the
// round and leave 60 + 50 + 40 + 30 + 20 = 200.
TEST(Bans, TakeTheOwnHeroAtTheSamePlaceOrElseTheWeakest) {
    TestStage stage;
    Bans bans = bansOf({10, 90, 80, 70, 60, 50, 40, 30, 20}, {3, 6, 1, 5, 4, 2});
    EXPECT_EQ(bans.ban(1), 3);
    EXPECT_EQ(bans.ban(1), std::nullopt);
    EXPECT_EQ(bans.ban(2), 2);
    EXPECT_EQ(bans.ban(4), 5) << "the second of those who are left";
    EXPECT_EQ(bans.ban(3), 4);
    EXPECT_EQ(bans.ban(5), std::nullopt);
    EXPECT_TRUE(bans.complete());
    EXPECT_THAT(bans.own().deck, ElementsAre("2_card", "", "", "", "", "2_card", "", "", ""));
    EXPECT_EQ(bans.enemy().power(), 200);
}

TEST(Bans, LeaveATieToChanceAndNeedFourOnEachSide) {
    TestStage stage;
    std::set<int> taken;
    // The enemies at 2 and 3 tie at power 5, so either may count as second. Forty rounds make it
    // very unlikely that only one outcome shows up.
    for (int i = 0; i < 40; ++i) taken.insert(*bansOf({9, 5, 5, 1}, {4, 3, 2, 1}).ban(3));
    EXPECT_THAT(taken, ElementsAre(2, 3));
    EXPECT_EQ(bansOf({3, 2, 1}, {4, 3, 2, 1}).ban(1), std::nullopt);
    // Four own heroes are given here, but one with power 0 does not count towards the four.
    EXPECT_EQ(bansOf({4, 3, 2, 1}, {4, 3, 2, 0}).ban(1), std::nullopt);
}
