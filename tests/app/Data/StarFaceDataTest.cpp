/*
 * Checks the store of star pieces and constellations: what a new block keeps or resets, when dots
 * show, and how a room lists its pieces. The fixture has two rooms, the second locked behind a
 * level and a lit constellation elsewhere. Most tests send a `star_info` block through `merge` and
 * then question the store. Pieces add up over these blocks while the other values start afresh, so
 * the order of the merges matters.
 */
#include <gmock/gmock.h>

#include "app/Data/Player/UserData.h"
#include "app/Data/StarSigns/StarFaceData.h"
#include "app/TestStage.h"

using namespace testing;

namespace {

struct StarStore : Test {
    // Must stay above the two references, which are bound in order of declaration and need the
    // stage to exist.
    TestStage stage;
    StarFaceData& stars = the<StarFaceData>();
    UserModule& user = the<UserData>().getUserInfo();

    StarStore() {
        // 1_star belongs to both a and b, so lighting both takes two of it. 2_sroom needs level 20
        // and one constellation lit.
        stage.setTable("facesconfig", R"({"1_sroom": {"name": "East", "faces": ["a", "b"]},
                                          "2_sroom": {"faces": ["c"], "need": {"lv": 20, "has_relations": 1}}})");
        stage.setTable("starfaceconfig",
                       R"({"a": {"stars": ["1_star", "9_star"]}, "b": {"stars": ["1_star", "10_star"]},
                                             "c": {"stars": ["2_star"]}})");
        stage.setTable("starconfig", R"({"1_star": {"name": "Liu Bei", "get_way": "1_sroom", "stage": 3},
            "9_star": {"get_way": "1_sroom", "cost_soul": 5}, "10_star": {"get_way": "1_sroom", "cost_soul": 5}, "2_star": {}})");
    }

    void merge(const std::string& info) { stage.merge(R"({"star": {"star_info": {)" + info + "}}}"); }
};

}  // namespace

TEST_F(StarStore, ABlockReplacesAllButThePiecesAndTheProgress) {
    stage.merge(R"({"api_return": {"star_progress": {"1_star": {"all": 9, "got": 4}}}, "star": {
        "star_info": {"souls": 7, "stars": {"1_star": 2, "404_star": 1}, "faces": {"1_sroom": ["b"]}, "star_deck": {"pos_2": "1_card"}},
        "star_attr": {"1_sroom": {"attack_add": 10, "hp_add": 100}, "2_sroom": {"attack_add": 5}},
        "boss": {"1_sroom": {"rub": "hard", "stage": 4, "boss_info": {"card_id": "2_card"}, "boss_drop": ["9_star"]}}}})");
    // Summed over the rooms: 10 + 5 attack, and HP from the first alone.
    EXPECT_EQ(stars.getAttributes(), (MainStats{.attack = 15, .hp = 100}));
    EXPECT_THAT(stars.getSomeData("2_sroom"), FieldsAre(20, 1, 1, 0, 1));
    // The last two are the lit constellations and all of them: b is lit out of a and b. A room
    // without needs has zeros in front.
    EXPECT_THAT(stars.getSomeData("1_sroom"), FieldsAre(0, 0, 1, 1, 2));
    EXPECT_THAT(stars.UserFaceStarInfo.boss["1_sroom"], FieldsAre(true, 4, "2_card", "", ElementsAre("9_star")));
    EXPECT_EQ(stars.getStarDeck().size(), 1);

    merge(R"("stars": {"9_star": 1})");
    // The second block names another piece and the first is kept. Souls, lit constellations and
    // deck weren't sent, so they fall back to 0, none and nine empty places.
    EXPECT_EQ(stars.returnStarHeroNumById("1_star"), 2);
    EXPECT_EQ(stars.starProgress["1_star"].got, 4);
    EXPECT_EQ(stars.UserFaceStarInfo.star_info.souls, 0);
    EXPECT_FALSE(stars.getAllUserStarFaceActive("1_sroom", "b"));
    EXPECT_THAT(stars.getStarDeck().items(), AllOf(SizeIs(9), Each(Json(""))));
}

TEST_F(StarStore, RedDotsShowInUnlockedRoomsOnly) {
    const struct {
        std::string info;
        int level;
        bool first, second;
    } cases[] = {
        {R"("left_star_cnt": 10, "stars": {"1_star": 1, "2_star": 1})", 20, false, false},
        {R"("left_star_cnt": 11)", 20, true, false},
        {R"("stars": {"9_star": 1})", 20, true, false},
        {R"("faces": {"1_sroom": ["a"]})", 19, false, false},
        {R"("faces": {"1_sroom": ["a"]})", 20, false, true},
    };
    // The pieces of earlier rows stay, the other values don't. The count needs to be above 10 for
    // a dot. In the third row 9_star joins the 1_star of the first and completes a. Once a is lit
    // it asks for nothing, b lacks 10_star, and the second room opens, but not before level 20.
    for (const auto& [info, level, first, second] : cases) {
        merge(info);
        // Set after the merge, so the dots have to be judged by the level at the time of asking.
        user.lv_ = level;
        EXPECT_THAT((std::array{stars.getRedTip("1_sroom"), stars.getRedTip("2_sroom"), stars.getRedTip()}),
                    ElementsAre(first, second, first || second))
            << info;
    }
    user.next_guide_step_ = 28;
    EXPECT_FALSE(stars.getRedTip() || stars.getRedTip("2_sroom"));
}

TEST_F(StarStore, APieceIsShortWhileUnlitConstellationsNeedMore) {
    merge(R"("stars": {"1_star": 1})");
    // One is owned, but a and b each want one.
    EXPECT_TRUE(stars.getGreenTip("1_star"));
    EXPECT_FALSE(stars.getGreenTip("2_star")) << "its room is locked";
    merge(R"("faces": {"1_sroom": ["a"]})");
    // With a lit, b needs a single 1_star, which is there, and nothing needs 9_star any more.
    EXPECT_FALSE(stars.getGreenTip("1_star") || stars.getGreenTip("9_star"));
}

TEST_F(StarStore, ARoomListsItsPiecesByStageAndThenByText) {
    const StarFaceModule& room = stars.getAllUserStarFace().at("1_sroom");
    const auto piece = [](std::string id) { return Field(&StarFaceHeroModule::star_id_, id); };
    // The one with a stage leads. The other two are in falling order as text, where "9" is above
    // "1". 1_star is listed once although two constellations use it.
    EXPECT_THAT(room.getMyHeroStar(), ElementsAre(piece("1_star"), piece("9_star"), piece("10_star")));
    // Only pieces with a `cost_soul` are for sale.
    EXPECT_THAT(room.getMyHeroStar(StarFaceModule::Pieces::forSale), ElementsAre(piece("9_star"), piece("10_star")));
    EXPECT_EQ(room.getMyHeroStar()[0]->name_, "Liu Bei Star");
    EXPECT_EQ(room.getMyHeroStar()[0]->get_way_name_, "East");
}
