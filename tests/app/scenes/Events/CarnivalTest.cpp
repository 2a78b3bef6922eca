/*
 * Tests the carnival, a week of daily tasks with a final prize. onDay places the account on a
 * given day, openCarnival fetches the event's data before showing its layer, and claimFirst and
 * task reach single tasks on the screen and in HappySkyData. The tests cover wording, claims,
 * tasks of later days and what is mailed at the end.
 */
#include "app/Data/Activities/HappySkyData.h"
#include "app/Days.h"
#include "app/Language/Language.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/Guild/GuildStage.h"
#include "app/scenes/UI/MainCity/HappySky/HappyLastAwardNode.h"
#include "app/scenes/UI/MainCity/HappySky/HappySkyLayer.h"
#include "server/families/awards/Rewards.h"
#include "server/families/battles/Arenas.h"

namespace {

// So many days after his first visit; what he owns reaches a good part of the tasks.
TestAccount onDay(int day) {
    // Day 1 is the day of the first visit itself. For day 4, firstDay lies 3 days back and days is
    // 3. Gold starts at 0, so that the saved count equals what was claimed.
    return account().lv(25).gold(0).with([day](Account& player) {
        player.state<Rewards>().firstDay = player.day - day + 1;
        player.state<Rewards>().days = day - 1;
        player.deed("arena_win", 7);
    });
}

void openCarnival(TestStage& stage) {
    GuildSender(stage).ask(Req::ActiveGetJoyInfo);
    stage.open<HappySkyLayer>();
}

void claimFirst(TestStage& stage) {
    // The cast is unchecked: the first grid on the stage has to be the task list, with cells that
    // are UiNodes.
    stage.tap(static_cast<UiNode*>(stage.all<GridView>().at(0)->cellAt(0))->ui().get("btnNode"));
}

// All three numbers count from 1, so task(4, 2, 3) reads the indices 3, 1 and 2.
const ClaimRow& task(size_t day, size_t category, size_t row) {
    return the<HappySkyData>().getAllHappySkyInfo().at(day - 1).myData.at(category - 1).myData.at(row - 1);
}

}  // namespace

SCREENS(Carnival) {
    return {{.name = "Carnival", .reach = openCarnival, .wayOut = "closeNode", .player = onDay(3)},
            {.name = "CarnivalPrize",
             .reach =
                 [](TestStage& stage) {
                     GuildSender(stage).ask(Req::ActiveGetJoyInfo);
                     stage.open<HappyLastAwardNode>();
                 },
             .player = onDay(3)}};
}

TEST(Carnival, PutsItsTasksIntoWords) {
    TestStage stage;
    const auto words = [](std::string_view category, const Json& fields) {
        const ClaimRow row{.fields = fields};
        return HappySkyTexts::titleOf(category, row) + "|" + HappySkyTexts::progressOf(category, row);
    };
    EXPECT_EQ(words("card_stage", {{"need_cnt", 3}, {"need_meet", 4}, {"now_cnt", 1}}), "Purple heroes: 3|1/3");
    // An unknown need_meet becomes a question mark, and a missing now_cnt reads as 0. For pvp_rank
    // a missing now_cnt means unranked instead.
    EXPECT_EQ(words("card_stage", {{"need_cnt", 3}, {"need_meet", 99}}), "? heroes: 3|0/3");
    EXPECT_EQ(words("pvp_rank", {{"need_cnt", 50}, {"now_cnt", 12}}), "Arena rank 50 or higher|Rank 12");
    EXPECT_EQ(words("pvp_rank", {{"need_cnt", 50}}), "Arena rank 50 or higher|Unranked");
}

TEST(Carnival, ATaskIsClaimedOnceOnItsDay) {
    TestStage stage{onDay(1)};
    openCarnival(stage);
    // The refusal hits only the first claim. It must pay nothing and leave the button usable, as
    // the second tap on it earns the 20,000.
    stage.fail(Req::ActiveGetJoyAward, Fault::refuse(5, "Not now."));
    claimFirst(stage);
    stage.settle();
    EXPECT_EQ(stage.savedCount("gold"), 0);
    claimFirst(stage);
    stage.settle();
    EXPECT_EQ(stage.savedCount("gold"), 20'000);
    EXPECT_TRUE(task(1, 1, 1).has_got);
    stage.tap("btnSure").settle();

    stage.tap("daypvp").settle();
    EXPECT_TRUE(stage.toasted("Day 4 of the carnival hasn't come yet."));
    // The seven arena wins already meet this task, so claimable speaks of progress alone. The day
    // is a separate condition, which the server checks too and refuses here.
    EXPECT_TRUE(task(4, 1, 1).claimable());
    const Json early{{"day", 4}, {"joy_name", "pvp_win"}, {"award_id", task(4, 1, 1).award_id}};
    EXPECT_FALSE(Days(stage).ask(Req::ActiveGetJoyAward, early));
}

TEST(Carnival, AnArenaRankOnceReachedCounts) {
    // The present rank of 160 is worse than the best of 100. The third task is met by the best
    // rank, while the fourth asks for more than that.
    TestStage stage{onDay(4).with(
        [](Account& player) { player.state<ArenaStandings>().of["pvp"] = {.rank = 160, .bestRank = 100}; })};
    openCarnival(stage);
    EXPECT_TRUE(task(4, 2, 3).claimable());
    EXPECT_FALSE(task(4, 2, 4).claimable());
}

TEST(Carnival, ThePrizeComesAfterAWeekAndTheRestByMail) {
    TestStage stage{onDay(1).full()};
    Days days(stage);
    // The full account may own patches already, so the prize is measured as a difference.
    const int64_t before = stage.savedCount("13_card_patch");
    EXPECT_FALSE(days.ask(Req::ActiveGetJoyFinalAward));
    // Seven nights lead from day 1 to day 8, when the final prize refused above can be had.
    for (int day = 0; day < 7; ++day) days.sleepUntil(0);
    days.logIn();
    ASSERT_TRUE(days.ask(Req::ActiveGetJoyInfo));
    const int64_t value = the<HappySkyData>().getHappySkyLastInfo().fields["award_value"].toInt();
    EXPECT_GT(value, 0);
    stage.open<HappyLastAwardNode>();
    stage.tap("haveBtnNode").settle().tap("rightBtnNode").settle();
    EXPECT_EQ(stage.savedCount("13_card_patch"), before + value);

    for (int day = 0; day < 4; ++day) days.sleepUntil(0);
    days.logIn();
    ASSERT_TRUE(days.ask(Req::MailGetMails));
    // Searching the whole mailbox as text finds the letter wherever it stands.
    const std::string mails = stage.savedAccount().savedStates()["mailbox"].dump();
    EXPECT_NE(mails.find("You had earned this in the Carnival"), std::string::npos);
}
