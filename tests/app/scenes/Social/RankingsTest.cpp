/*
 * Enters the rankings by the same request and opener as the city, then taps from one ranking to
 * another. A small node sends the request, opens the page from the reply and removes itself. The
 * test makes the replies late and counts what is sent, to show that a reply lands in its own
 * ranking and is kept there.
 */
#include <gmock/gmock.h>

#include "app/Data/Social/OrderData.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"

using namespace testing;

namespace {

// Asks which rankings there are, as the city does.
struct RankingsDoor : Node, RequestTarget {
    explicit RankingsDoor(std::optional<int> first) : category(first) {}
    void init() override { send(Req::MainTotalTops); }
    void cbRequest(Request, const Json&) override {
        // The page opens before remove(), while the door and its category are still there. A
        // refusal removes the door too, so none is left in the scene.
        FromCity::rankings(the<Director>().running(), category);
        remove();
    }
    void cbRefused(Request) override { remove(); }

    std::optional<int> category;
};

void enter(TestStage& stage, std::optional<int> category = {}) {
    stage.add<RankingsDoor>(category);
    stage.settle();
}

size_t requests(TestStage& stage) {
    // Taking the list empties it, so a call whose result is dropped starts the count anew.
    return stage.takeSent().size();
}

}  // namespace

SCREENS(Rankings) {
    const auto after = [](std::optional<int> category, std::vector<std::string> taps) {
        return [=](TestStage& stage) {
            enter(stage, category);
            for (const std::string& name : taps) stage.tap(name).settle();
        };
    };
    ScreenRows rows{{.name = "Rankings", .reach = after({}, {})},
                    {.name = "RankingsOfHeroes", .reach = after(1, {"strength/tab4/area"})},
                    {.name = "RankingsOfGuilds", .reach = after(2, {})},
                    {.name = "RankingsOfPopularity", .reach = after(3, {})},
                    {.name = "RankingsPrize", .reach = after(3, {"box"})}};
    for (ScreenRow& row : rows) row.player = account().full();
    return rows;
}

TEST(Rankings, AskForEachKindOnceAndKeepItUnderItsOwnName) {
    TestStage stage{account().full()};
    enter(stage);
    EXPECT_EQ(stage.lastSent(Req::MainSingleTop)["top_type"], "pvp_offline");
    stage.fail(Req::MainSingleTop, Fault::late(1));
    // With replies a second late, the one for strength comes 0.3 seconds or more after its tap,
    // when pvp is already chosen again. It must not fill the page now shown.
    stage.tap("strength/head").wait(0.3).tap("pvp/head").wait(2).settle();
    requests(stage);
    const std::string own = stage.text("myOrderText");
    EXPECT_EQ(stage.text("myHot"), "");
    stage.tap("strength/head").settle();
    EXPECT_THAT(stage.text("myHot"), Not(""));
    EXPECT_NE(stage.text("myOrderText"), own);
    stage.tap("pvp/head").settle();
    EXPECT_EQ(stage.text("myOrderText"), own);
    // Going to strength and back was served from what had been kept.
    EXPECT_EQ(requests(stage), 0);
}
