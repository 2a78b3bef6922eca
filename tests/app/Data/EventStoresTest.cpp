/*
 * Checks a group of small stores for events, titles, rankings, gifts and notices, mostly by
 * merging a server reply and reading the result. Each test builds its own stage before it touches
 * a store. The recurring question is what happens to a field the reply lacks: depending on the
 * store and the request it is cleared, kept or given a default. Other checks cover limits, sorting
 * and the conditions for red dots.
 */
#include <gtest/gtest.h>

#include "app/Data/Dict/DICT.h"
#include "app/Data/Draws/PrayGodOrderData.h"
#include "app/Data/Draws/WeaponGachaData.h"
#include "app/Data/Events/SnatchData.h"
#include "app/Data/Events/WorshipData.h"
#include "app/Data/Events/ZhaoCaiData.h"
#include "app/Data/Player/TitleData.h"
#include "app/Data/Player/UserData.h"
#include "app/Data/Social/NoticeData.h"
#include "app/Data/Social/OrderData.h"
#include "app/Data/Social/RecordGiftData.h"
#include "app/Network/ServerClock.h"
#include "app/TestStage.h"

TEST(SnatchData, TellsTheMostSharesAndWhatLimitsThem) {
    using enum SnatchData::Most::Limit;
    TestStage stage;
    // With 100 coins at 30 a share, coins always allow 3. Five tokens at 2 a share allow 2, so
    // tokens limit. On a tie the cap is named before coins and coins before tokens: 6 tokens also
    // allow 3, yet the answer is coin. A token cost of zero sets no token limit and must not be
    // divided by.
    const struct {
        int tokens, tokenCost, cap;
        SnatchData::Most most;
    } cases[] = {{5, 2, 5, {2, token}}, {10, 2, 5, {3, coin}}, {10, 2, 2, {2, max}},
                 {6, 2, 5, {3, coin}},  {10, 2, 3, {3, max}},  {0, 0, 9, {3, coin}}};
    for (const auto& [tokens, tokenCost, cap, most] : cases) {
        stage.merge(Json{{"property", {{"coin", 100}, {"lotteryToken", tokens}}}}.dump());
        EXPECT_EQ(the<SnatchData>().getMaxSnatchNumber(tokenCost, 30, cap), most) << tokens << " " << cap;
    }
}

TEST(SnatchData, ConvertsGoodsAndForgetsWhatAReplyLacks) {
    TestStage stage;
    const SnatchData& lottery = the<SnatchData>();
    stage.merge(R"({"lottery_info": {"tips": [{}], "award": [{"award_id": "gold", "award_value": 500, "cycle": 3}]},
                    "my_lottery_info": [{"end_time": "12:00", "my_hit": true}]})",
                Req::Active_BuyLottery);
    EXPECT_EQ(lottery.getLotteryInfoAward().at(0).award.num_, 500);
    EXPECT_EQ(lottery.getLotteryInfoAward().at(0).end_time, "");
    EXPECT_TRUE(lottery.getMyLotteryInfo().at(0).my_hit);

    // An empty reply to this request clears the general lottery lists but leaves the player's own
    // list, which came with the earlier purchase.
    stage.merge("{}", Req::Active_LotteryInfo);
    EXPECT_TRUE(lottery.getLotteryInfoAward().empty() && lottery.getLotteryInfoRecord().empty());
    EXPECT_EQ(lottery.getMyLotteryInfo().size(), 1u);
}

TEST(WorshipData, PlansTheWeekAndShowsItsDotToAllButTheFirst) {
    TestStage stage;
    WorshipData& worship = the<WorshipData>();
    // Before any configuration arrives the cost is a high default, not zero. Index 1 is silver in
    // the cost arrays.
    EXPECT_EQ(worship.getCost().coins[1], 99999);
    // Today is day 3. Day 2 is past and day 4 is already set, so day 5 is the next one to set.
    // Today's silver box takes its content from silver's other_get, hence the 3000 gold.
    const Json record = Json::parse(R"({"has_worship": false,
        "worship_config": {"silver": {"cost": {"coin": 20}, "get": {"1_item": 2}, "other_get": {"gold": 3000}}},
        "week_message": {"today_week_num": 3, "2": {"has_set": false}, "3": {"box_level": "silver"},
                         "4": {"has_set": true}, "5": {"has_set": false}},
        "top_uids": {"1": {"77": {"uid": "77", "leader_attr": {}}}}})");
    worship.setInfo(record);
    // An empty record must not wipe what the first one set; the checks below all read values from
    // that first record.
    worship.setInfo({});
    EXPECT_EQ(worship.getCost().coins, (std::array<int64_t, 3>{0, 20, 0}));
    EXPECT_EQ(worship.getCost().items[1], "1_item");
    EXPECT_EQ(worship.getWorshipSetDay(), 5);
    EXPECT_EQ(worship.getWorshipDayData().box.at(0).num_, 3000);
    EXPECT_FALSE(worship.getOrderInfo().at(0)["leader_attr"].exists());
    EXPECT_TRUE(worship.redTip());

    // The dot needs has_worship to be false outright; a flag without a value doesn't count as not
    // yet worshipped.
    worship.setInfo(record.with("has_worship", {}));
    EXPECT_FALSE(worship.redTip());
    worship.setInfo(record);
    // User 77 is listed under "1" in top_uids, so the same record that showed the dot to others
    // shows none to this player.
    the<UserData>().getUserInfo().uid_ = "77";
    EXPECT_FALSE(worship.redTip());
}

TEST(EventStores, OnlyTheJackpotsDotOutlastsAReplyWithoutRedPoints) {
    TestStage stage;
    stage.merge(R"({"property": {"red_point": {"jackpot": true, "weapon_gacha": true, "limit_gacha": true}}})");
    EXPECT_TRUE(the<WeaponGachaData>().getRed() && the<PrayGodOrderData>().getRedTip());
    // This property block has no red_point, which puts out the weapon and limit dots. The
    // jackpot's dot stays lit, and its reply still reports two left.
    stage.merge(R"({"property": {}, "jackpot": {"left_cnt": 2}, "award_show": {"coin": 88}})", Req::ActiveRollJackpot);
    EXPECT_FALSE(the<WeaponGachaData>().getRed() || the<PrayGodOrderData>().getRedTip());
    EXPECT_TRUE(the<ZhaoCaiData>().getRed());
    EXPECT_EQ(the<ZhaoCaiData>().getResultInfo(), 88);
}

TEST(TitleData, AnswersTheBonusOfTheTitleInUse) {
    TestStage stage;
    stage.setTable("titleconfig", R"({"1_title": {"offer": {"hp": 500, "attack": 50}}})");
    EXPECT_EQ(TitleData::getAddInfo(), MainStats{});
    the<UserData>().getUserInfo().use_title_ = "1_title";
    // Designated initialisers must follow the order in which MainStats declares its fields, so
    // attack stands before hp here although the table lists hp first.
    EXPECT_EQ(TitleData::getAddInfo(), (MainStats{.attack = 50, .hp = 500}));
}

TEST(OrderData, TidiesAwardsAndTheBoxesOfTheFirstRowOnly) {
    TestStage stage;
    // Boxes are read from the first row alone, so the third row's sepcial_award is ignored while
    // its award is still converted. The fight data is dropped from the second row's record, and a
    // reply without an own rank gives -1.
    stage.merge(R"({"api_return": {"top50": [
        {"award": {"gold": 9}, "box": {"guild_award": {"coin": 5}}}, {"pvp_fight_info": {}, "value": 7},
        {"award": {"gold": 1}, "box": {"sepcial_award": {"coin": 1}}}]}})",
                Req::MainSingleTop);
    const Leaderboard& board = the<OrderData>().getSingleInfo();
    EXPECT_EQ(board.guild_award.at(0).num_, 5);
    EXPECT_TRUE(board.sepcial_award.empty());
    EXPECT_EQ(board.top50.at(1).record, (Json{{"value", 7}}));
    EXPECT_EQ(board.top50.at(2).award.at(0).num_, 1);
    EXPECT_EQ(board.me_rank, -1);
}

TEST(RecordGiftData, KeepsFourListsInTheirOrder) {
    TestStage stage;
    stage.merge(R"({"gift": {"flower": [{"uid": 5}, {"can_send": false}]}})", Req::GiftGiftInfo);
    // Lists the reply doesn't mention are still present, only empty, so callers can rely on fixed
    // indices: flower is 1 and has_send is 3. An entry without can_send counts as sendable.
    const std::vector<GiftList>& lists = the<RecordGiftData>().getAllInfo();
    ASSERT_EQ(lists.size(), 4u);
    EXPECT_EQ(lists[1].myName, "Golden Lotuses");
    EXPECT_TRUE(lists[1].myData.at(0).can_send && !lists[1].myData.at(1).can_send);
    EXPECT_TRUE(lists[3].myId == "has_send" && lists[3].myData.empty());
}

TEST(NoticeData, ShowsANoticeFromItsFirstSecondUpToItsLast) {
    TestStage stage;
    the<ServerClock>().setServerNow(1000);
    // The start second is included and the end second is not. At 1000, "Over" has just ended,
    // "Now" is open for this one second and "Soon" begins a second later.
    stage.merge(R"({"inside_notice": [{"Over": {"start_date": 0, "end_date": 1000}},
        {"Now": {"start_date": 1000, "end_date": 1001}, "Soon": {"start_date": 1001, "end_date": 2000}}]})",
                Req::KREQNotice);
    const std::vector<Notice> open = the<NoticeData>().getInsideNoticeContent();
    ASSERT_EQ(open.size(), 1u);
    EXPECT_EQ(open[0].title, "Now");
}

TEST(PrayGodOrderData, LeavesAMissingBandEmpty) {
    TestStage stage{account()};
    stage.merge(R"({"limit_gacha_info": {"award_top_30": {"6": {"gold": 1}, "8": {"23_item": 1, "3_item": 1}}}})",
                Req::gachaLimitGachaInfo);
    // Band numbers start at one, so "6" lands at index 5 and the absent "7" leaves index 6 empty
    // rather than shifting "8" forward. Within a band 3_item precedes 23_item, which neither text
    // order nor the reply's order would give.
    const auto& bands = the<PrayGodOrderData>().getInfo().value().awardTop30Data;
    EXPECT_TRUE(bands[5].size() == 1 && bands[6].empty());
    EXPECT_EQ(bands[7].at(0).id_, "3_item");
}
