/*
 * Drives the city map without the city around it: how it scrolls, which touches count as a press
 * on a building, who walks about and what stands at the altar. MapStage builds the map, starts its
 * figures and gathers the ids of pressed buildings. Tests with several presses take these ids out
 * after each one, so a case sees its own reports only. Tests of the figures hold weak references
 * to tell a kept node from a rebuilt one.
 */
#include <gmock/gmock.h>

#include "app/Common/Figures/ComHeroArmature.h"
#include "app/Data/Events/WorshipData.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Player/UserData.h"
#include "app/TestStage.h"
#include "app/scenes/UI/MainCity/City/CityMap.h"

namespace {

// The map alone, at its left end.
struct MapStage : TestStage {
    explicit MapStage(const TestAccount& player = account())
        : TestStage(player), map(add<CityMap>("-1", [this](int id) { reports.push_back(id); })) {
        map.createHero();
        wait(2.5);
    }

    std::vector<std::string> walkingHeroes() {
        std::vector<std::string> ids;
        // Figures without an id, such as the leader and the statue, are left out, so the result
        // holds the walking heroes alone.
        for (const ComHeroArmature* figure : all<ComHeroArmature>())
            if (!figure->getUcid().empty()) ids.push_back(figure->getUcid());
        return ids;
    }

    // Declared before the map, and therefore built before it, because the map's callback writes
    // here.
    std::vector<int> reports;
    CityMap& map;
};

}  // namespace

TEST(CityMap, AFlingBringsAllLayersToTheirRightEndsTogether) {
    MapStage stage;
    // The finger moves 300 points in 0.05 seconds, and the map has to run on by itself to reach
    // its end within the next second.
    stage.drag({900, 60}, {600, 60}, 0.05).wait(1);
    for (const char* layer : {"n1Node", "n2Node", "n3Node"})
        EXPECT_NEAR(stage.get(layer).worldBox().right(), designSize.width, 0.01) << layer;
}

TEST(CityMap, OneFingerReportsOneBuildingAtMost) {
    // A finger may stray 40 points and still press: from x 380 to 340 reports building 1, to 339
    // reports nothing. Where guild and market overlap, the guild's 9 is the only report.
    const struct {
        const char* what;
        Point from, to;
        std::vector<int> reports;
    } cases[] = {
        {"a drag of 40", {380, 300}, {340, 300}, {1}},     {"a drag of 41", {380, 300}, {339, 300}, {}},
        {"lifted outside", {360, 230}, {360, 210}, {}},    {"the guild's upper strip", {700, 460}, {700, 460}, {9}},
        {"beside that strip", {900, 440}, {900, 440}, {}}, {"the guild before the market", {830, 490}, {830, 490}, {9}},
        {"a name plate", {1290, 545}, {1290, 545}, {6}},   {"the pass on the back layer", {570, 640}, {570, 640}, {11}},
    };
    MapStage stage;
    for (const auto& [what, from, to, reports] : cases) {
        // An earlier case may have dragged the map, and the points below hold for its left end
        // only.
        stage.map.scrollTo(0);
        stage.press(from).moveTo(to).release().wait(0.5);
        EXPECT_EQ(std::exchange(stage.reports, {}), reports) << what;
    }
}

TEST(CityMap, EachSignIsItsOwnBuildingsDoor) {
    MapStage stage;
    stage.map.building(2)->visible = false;  // as the city has it
    for (const int id : {1, 3, 4, 5, 6, 7, 8, 9, 10, 11, 13, 14}) {
        const Node& sign = stage.map.building(id)->nameSp();
        stage.map.scrollTo(0);
        // Signs far to the right are brought into view first; the tap then works out the sign's
        // middle again, at its new place.
        if (Stage::middleOf(sign).x > 1250) stage.map.scrollTo(-486);
        stage.tap(Stage::middleOf(sign)).wait(0.5);
        EXPECT_EQ(std::exchange(stage.reports, {}), std::vector{id});
    }
}

TEST(CityMap, TheFourStrongestWalkAndAreReplacedOnlyWhenTheyChange) {
    MapStage stage{account().full()};
    // This copy keeps the old order, so the indexes below still mean the same heroes after the
    // merge.
    const std::vector<CardModule> heroes = the<CardData>().getAllUserCardsSort();
    EXPECT_THAT(stage.walkingHeroes(),
                testing::UnorderedElementsAre(heroes[0].ucid_, heroes[1].ucid_, heroes[2].ucid_, heroes[3].ucid_));
    const Weak<Node> first = stage.get("n1Node").childByTag(1001);
    stage.map.refreshMoveGuy();
    EXPECT_TRUE(first);

    // At level 1 the fourth hero drops out of the first four, and the fifth takes his place.
    stage.merge(Json{{"cards", {{heroes[3].ucid_, {{"lv_system", {{"lv", 1}}}}}}}}.dump());
    stage.map.refreshMoveGuy();
    EXPECT_FALSE(first);
    stage.wait(2);
    EXPECT_THAT(stage.walkingHeroes(),
                testing::UnorderedElementsAre(heroes[0].ucid_, heroes[1].ucid_, heroes[2].ucid_, heroes[4].ucid_));
}

TEST(CityMap, HeroesWaitForTheEndOfTheFirstTutorialAndTheStatueStaysFrozen) {
    TestStage stage{account()};
    the<UserData>().getUserInfo().first_newbie_ = true;
    auto& map = stage.add<CityMap>("-1", nullptr);
    map.createHero();
    map.refreshMoveGuy();
    stage.wait(1);
    EXPECT_THAT(stage.all<ComHeroArmature>(), testing::SizeIs(2)) << "the leader and the statue";

    the<UserData>().getUserInfo().first_newbie_ = false;
    // Covering the map with a scene and coming back is what brings the heroes out here;
    // refreshMoveGuy is not called again.
    the<Director>().push<Scene>();
    the<Director>().popToRoot();
    stage.wait(2);
    EXPECT_THAT(stage.all<ComHeroArmature>(), testing::SizeIs(testing::Gt(2u)));
    // Coming back to the scene must not set the statue moving.
    EXPECT_TRUE(stage.get<ComHeroArmature>("statue").getArmature()->paused());
}

TEST(CityMap, TheAltarIsEmptyWhileNobodyIsRanked) {
    MapStage stage;
    const Json record = the<WorshipData>().getInfo();
    const Weak<Node> statue = stage.get("statue");
    EXPECT_EQ(stage.text("statueName"), the<WorshipData>().getOrderInfo().front()["name"].toText());

    the<WorshipData>().setInfo(record.with("top_uids", {}));
    stage.map.createHero();
    EXPECT_TRUE(stage.shows("emptyAltar") && !stage.shows("statue"));

    the<WorshipData>().setInfo(record);
    stage.map.createHero();
    // The weak reference still holds, so the statue was hidden and shown again, not rebuilt.
    EXPECT_TRUE(statue && statue->visible && !stage.shows("emptyAltar"));
}
