// A player lives through ten weeks of the calendar, and uses whatever the event hub lists by its buttons.

#include <gmock/gmock.h>

#include "app/Common/Dialogs/TipNode.h"
#include "app/Data/Activities/ActivityData.h"
#include "app/Data/Player/UserData.h"
#include "app/Days.h"
#include "app/scenes/UI/MainCity/Activity/ActivityLayer.h"
#include "server/Call.h"

namespace {

const ActivityEntry* entryOf(std::string_view id) {
    return the<ActivityData>().getAllActivityInfoById(id);
}

// Taps the first row whose button claims or buys, and answers whether that has been granted.
bool takeARow(TestStage& stage, const std::string& id) {
    const std::vector<ClaimRow> rows = entryOf(id)->myData;
    for (size_t row = 0; row < rows.size(); ++row) {
        Node* cell = stage.all<GridView>().front()->cellAt(int(row));
        if (!cell || !rows[row].claimable()) continue;
        stage.tap(static_cast<UiNode*>(cell)->ui().get("btnNode")).settle();
        for (TipNode* question : stage.all<TipNode>()) question->deleteMe(TipNode::Answer::one);
        if (stage.shows("btnSure")) {  // a choice
            stage.tap("check").settle().tap("btnSure").settle();
        }
        const ClaimRow& after = entryOf(id)->myData[row];
        return after.has_got || after["left_cnt"].toInt() < rows[row]["left_cnt"].toInt();
    }
    return false;
}

bool buyTheFund(TestStage& stage, const std::string& id) {
    stage.tap("btnBuy").settle();
    stage.all<TipNode>().at(0)->deleteMe(TipNode::Answer::one);
    stage.settle().wait(0.3);
    return takeARow(stage, id);
}

// Whoever is led elsewhere has left the hub.
bool goThere(TestStage& stage, const std::string&) {
    stage.tap(stage.find("goToNode") ? "goToNode" : "btnGo").settle();
    return true;
}

bool look(TestStage& stage, const std::string&) {
    return stage.shows("wxGifts");
}

// How an entry is used whose page isn't a list of rows to claim or buy.
const std::map<std::string, bool (*)(TestStage&, const std::string&), std::less<>> uses{
    {"growth_fund", buyTheFund},
    {"placeholder", goThere},
    {"concern_gift", look},
};

bool use(TestStage& stage, const std::string& id) {
    const auto special = uses.find(id);
    if (special != uses.end()) return special->second(stage, id);
    return id.starts_with("pure_text_") ? goThere(stage, id) : takeARow(stage, id);
}

// What he does on a day before he looks at the hub.
void playADay(TestStage& stage, Days& days) {
    stage.server().withWorld([](World& world) {
        Account player = *world.accounts.find("tester", "1");
        for (const char* deed : {"campaign_win", "elite_win", "star_win", "palace_win"}) player.deed(deed, 25);
        player.changedByOthers = true;
        world.accounts.keep({&player}, {});
    });
    days.ask(Req::MainCreate_Order,
             {{"item_id", "com.example.threekingdoms.rd.1599"}, {"channel", "paypal"}, {"platform", "standalone"}});
    days.ask(Req::BuyBuyGold, {{"num", 1}});
}

}  // namespace

TEST(TheCalendar, IsMetWholeInTenWeeks) {
    TestAccount player = account().lv(60).vip(12).gold(50'000'000).coin(100'000).stuff("soul", 5000);
    for (const char* id : {"7_item", "12_item", "23_item", "30_item", "31_item"}) player.stuff(id, 500);
    TestStage stage{player};
    Days days(stage);
    std::set<std::string> met, used;
    for (int day = 0; day < 70; ++day) {
        days.sleepUntil(9);
        ASSERT_TRUE(days.ask(Req::NewDayInfo));
        playADay(stage, days);
        ASSERT_TRUE(days.ask(Req::ActiveGetActiveInfo));
        std::vector<std::string> listed;
        for (const ActivityEntry& entry : the<ActivityData>().getAllActivityInfo()) listed.push_back(entry.myId);
        EXPECT_GE(listed.size(), 6u) << "on day " << day << ": " << testing::PrintToString(listed);
        EXPECT_LE(listed.size(), 12u) << "on day " << day << ": " << testing::PrintToString(listed);
        met.insert(listed.begin(), listed.end());

        for (const std::string& id : listed) {
            if (used.contains(id)) continue;
            stage.open<ActivityLayer>(id);
            stage.wait(0.3);
            if (use(stage, id)) used.insert(id);
            stage.settle().scene().content().removeChildren();
        }
    }
    stage.server().withWorld([&](World& world) {
        for (const auto& [id, rules] : world.content.own("activities").members()) {
            EXPECT_TRUE(met.contains(id)) << id << " was never listed";
            EXPECT_TRUE(used.contains(id)) << id << " was of no use";
        }
    });
}
