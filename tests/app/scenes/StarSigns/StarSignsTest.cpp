// The star signs' screens, and their rules on the local server.

#include <gmock/gmock.h>

#include "app/Data/StarSigns/StarFaceData.h"
#include "app/Language/Language.h"
#include "app/PromisedAction.h"
#include "app/Road.h"
#include "app/Screens/ScreenTable.h"
#include "app/scenes/UI/MainCity/StarFace/StarFaceBattleWin.h"
#include "app/scenes/UI/MainCity/StarFace/StarFaceExchangeNode.h"
#include "app/scenes/UI/MainCity/StarFace/StarFaceHeroInfo.h"
#include "app/scenes/UI/MainCity/StarFace/StarFaceLayer.h"
#include "app/scenes/UI/MainCity/StarFace/StarFaceSelectNode.h"
#include "app/scenes/UI/MainCity/StarFace/StarRooms.h"
#include "server/families/heroes/StarSigns.h"

namespace {

void openRoom(TestStage& stage) {
    // The tests that look into faces.at("1_sroom") depend on this room being the one opened.
    stage.open<StarFaceLayer>("1_sroom");
}

// The button of the first constellation on the list.
const Node& firstLight(TestStage& stage) {
    // The cast is unchecked, so the cells of the first grid must be UiNodes. The button belongs to
    // its cell, so tap it at once and don't keep the reference while the list may be rebuilt.
    return static_cast<UiNode*>(stage.all<GridView>().at(0)->cellAt(0))->ui().get("btnCall");
}

TestAccount beginner() {
    // There is no 3_star among the pieces, which gives the screens below one piece that is missing
    // next to others that are held.
    return account().room("4_5").stuff("1_star", 2).stuff("2_star", 1).stuff("4_star", 1).coin(500).stuff("soul", 120);
}

}  // namespace

SCREENS(StarSigns) {
    const auto tab = [](int number) {
        // The number is captured by value, since the returned function runs long after this one
        // has ended.
        return [number](TestStage& stage) {
            openRoom(stage);
            stage.tap("tab" + std::to_string(number)).settle();
        };
    };
    return {
        {.name = "StarHall",
         .reach = [](TestStage& stage) { open<StarFaceSelectNode>(stage.scene(), WeakCallback<const std::string&>{}); },
         .wayOut = "btnBack",
         .player = beginner()},
        {.name = "StarBoss", .reach = openRoom, .wayOut = "btnBack", .player = beginner()},
        {.name = "StarBossOfAVeteran",
         .reach = [](TestStage& stage) { stage.open<StarFaceLayer>("3_sroom"); },
         .wayOut = "btnBack",
         .player = account().full()},
        {.name = "StarPieces", .reach = tab(2), .wayOut = "btnBack", .player = account().full()},
        {.name = "StarExchange", .reach = tab(3), .wayOut = "btnBack", .player = beginner()},
        {.name = "StarPiece",
         .reach = [](TestStage& stage) { stage.open<StarFaceHeroInfo>("3_star", StarFaceHeroInfo::Mode::display); },
         .player = beginner()},
        {.name = "StarPieceToBreak",
         .reach =
             [](TestStage& stage) {
                 // Breaking needs the manage mode and a piece the player holds, so this takes
                 // 1_star, where the screen above merely displays 3_star.
                 stage.open<StarFaceHeroInfo>("1_star", StarFaceHeroInfo::Mode::manage);
                 stage.tap("btnDecompose").settle();
             },
         .player = beginner()},
        {.name = "StarOffer",
         .reach = [](TestStage& stage) { stage.open<StarFaceExchangeConfirm>("3_star"); },
         .player = beginner()},
        {.name = "StarOfferOfASpare",
         .reach = [](TestStage& stage) { stage.open<StarFaceExchangeConfirm>("1_star"); },
         .player = beginner().stuff("1_star", 9)},
        {.name = "StarSpoils",
         .reach =
             [](TestStage& stage) {
                 // The spoils are written by hand, so the window can be shown without a fight.
                 // They mix pieces with an item, so both kinds of drop appear.
                 stage.open<StarFaceBattleWin>(Json::parse(
                     R"({"drop": {"2_star": 1, "5_item": 4, "6_star": 2}, "soul": 28, "need_user_again": true,
                         "need_coin": 10, "sroom_type": "1_sroom"})"));
             },
         .wayOut = "btnSure",
         .player = beginner()},
    };
}

ACTIONS(StarSigns) {
    return {
        {.name = "BuyFight",
         .player = beginner().coin(20),
         .reach =
             [](TestStage& stage) {
                 openRoom(stage);
                 stage.tap("btnStamina").settle();
             },
         .promise =
             [](TestStage&) {
                 // The price comes from the client's own data and is read before the tap, so the
                 // test holds whatever the fight costs.
                 return Amounts{{"coin", -the<StarFaceData>().UserFaceStarInfo.star_info.buy_star_cnt_cost}};
             },
         .act = [](TestStage& stage) { stage.tap("rightBtnNode"); },
         .request = Req::StarBuyStarCnt,
         .outcome = [](TestStage& stage) { EXPECT_EQ(stage.text("staminaLabel"), "16"); },
         .again = [](TestStage& stage) { stage.tap("btnStamina").settle().tap("rightBtnNode"); }},
        {.name = "BuyPiece",
         .player = beginner().stuff("soul", 40),
         .reach =
             [](TestStage& stage) {
                 openRoom(stage);
                 stage.tap("tab3").settle();
             },
         .promise =
             [](TestStage& stage) {
                 // The price is read from the button. The outcome expects no souls left, so the
                 // account is given what this one piece costs.
                 return Amounts{{"soul", -shownNumber(stage, "btnBuy")}, {"1_star", 1}};  // the last on the list
             },
         .act = [](TestStage& stage) { stage.tap("btnBuy").settle().tap("btnConfirm"); },
         .request = Req::StarMakeStar,
         .outcome = [](TestStage& stage) { EXPECT_EQ(stage.text("starSoulNum"), "0"); }},
        {.name = "BreakPieces",
         .player = beginner().stuff("1_star", 1),
         .reach =
             [](TestStage& stage) {
                 stage.open<StarFaceHeroInfo>("1_star", StarFaceHeroInfo::Mode::manage);
                 // Ten more are asked for than the few pieces he holds can fill. The promise
                 // therefore reads the count that the screen settled on and doesn't assume ten.
                 stage.tap("btnDecompose").settle().tap("plusTen").settle();
             },
         .promise =
             [](TestStage& stage) {
                 // Both numbers have to be read before btnConfirm, because the window that shows
                 // them is closed once the pieces are broken.
                 return Amounts{{"1_star", -shownNumber(stage, "count/num")}, {"soul", shownNumber(stage, "souls")}};
             },
         .act = [](TestStage& stage) { stage.tap("btnConfirm"); },
         .request = Req::StarMakeSoul,
         .outcome = [](TestStage& stage) { EXPECT_FALSE(stage.isOpen<StarFaceHeroInfo>()); }},
    };
}

TEST(StarSigns, AChallengeAndALitConstellationOnABadLine) {
    walkOnABadLine({.player = account().room("4_5"),
                    .steps = {{.take = openRoom},
                              {.take = [](TestStage& stage) { stage.tap("btnFight"); }},
                              {.take =
                                   [](TestStage& stage) {
                                       // The window with the spoils may be open or already closed
                                       // when this step is taken. Without the question, a second
                                       // try would look for a button that is gone.
                                       if (stage.shows("btnSure")) stage.tap("btnSure").settle();
                                       stage.tap(firstLight(stage));
                                   }}},
                    .arrived = [](TestStage& stage) {
                        // One light and no more may be lit in the room, however often the request
                        // had to be sent.
                        EXPECT_EQ(stage.savedAccount().state<StarSigns>().faces.at("1_sroom").size(), 1u);
                        EXPECT_EQ(stage.text("hpNum"), "+100");
                        // One fight is gone from the count. BuyFight ends on 16 after one
                        // purchase, so both agree with a start of 15.
                        EXPECT_EQ(stage.text("staminaLabel"), "14");
                    }});
}

TEST(StarSigns, AFightCostsWhatItsQuestionSaysLast) {
    TestStage stage{beginner()};
    openRoom(stage);
    stage.tap("btnStamina").settle();
    // The price changes while the question is already on the screen. The short wait gives the open
    // window time to show the new one.
    the<StarFaceData>().UserFaceStarInfo.star_info.buy_star_cnt_cost = 35;
    stage.wait(0.3);
    EXPECT_EQ(stage.text("myContent"), Language::getLanText("Text_PvpLayer12", 35));
    stage.tap("rightBtnNode").settle();
    // The request carries the price that was last shown, so the server can tell what the player
    // agreed to.
    EXPECT_EQ(stage.lastSent(Req::StarBuyStarCnt)["shown_coin"].toInt(), 35);
}

TEST(StarSigns, TheSpoilsOfAnotherFightScaleInAnew) {
    TestStage stage{beginner()};
    // The reference is used again after the second reply, so the same window has to take the new
    // spoils and not be replaced by another.
    auto& spoils = stage.open<StarFaceBattleWin>(
        Json::parse(R"({"drop": {}, "soul": 28, "need_user_again": true, "need_coin": 10, "sroom_type": "1_sroom"})"));
    stage.fail(Req::StarDungeonEnd, Fault::answer(R"({"rc": 0, "data": {"api_return": {"drop": {}, "soul": 28}}})"));
    // A tap that comes as the window opens is ignored, since the player may still be tapping
    // skills. After the second of waiting, the same button works.
    stage.tap("btnAgain").wait(1);
    EXPECT_TRUE(stage.takeSent().empty()) << "the tap was for a skill";
    stage.tap("btnAgain").frames(2);
    // Two frames after the tap the content has to be small again. Had the animation not started
    // anew, it would still stand at its full scale of 1.
    EXPECT_LT(spoils.contentNode().scaleX, 0.9f);
    stage.settle();
    EXPECT_EQ(spoils.contentNode().scaleX, 1);
}

TEST(StarSigns, NoFightIsSoldToWhomTheBeatenBossWouldStillBeTooDear) {
    // A new fight costs 20 and beating the boss again 10, so 30 coins are needed together. With 29
    // the player could buy the fight but not use it, and the question must not come up.
    for (const auto& [coins, isSold] : {std::pair(29, false), {30, true}}) {
        TestStage stage{beginner().coin(coins)};
        StarInfo& stars = the<StarFaceData>().UserFaceStarInfo.star_info;
        // With no fights left, btnAgain has to lead to the purchase and not straight into a fight.
        stars.left_star_cnt = 0;
        stars.max_buy_star_cnt = 1;
        stars.buy_star_cnt_cost = 20;
        stage.open<StarFaceBattleWin>(Json::parse(R"({"drop": {}, "need_user_again": true, "need_coin": 10})"));
        // The wait outlasts the first moment, in which the window ignores taps.
        stage.wait(1.1).tap("btnAgain").settle();
        EXPECT_EQ(stage.shows("rightBtnNode"), isSold);
    }
}

TEST(StarSigns, NoTopUpIsOfferedForAFightThatIsSoldOut) {
    // The player has neither coins nor a fight left to buy. The toast must name the second reason,
    // because more coins would not help him.
    TestStage stage{beginner().coin(0)};
    StarInfo& stars = the<StarFaceData>().UserFaceStarInfo.star_info;
    stars.left_star_cnt = stars.max_buy_star_cnt = 0;
    stage.open<StarFaceBattleWin>(Json::parse(R"({"drop": {}, "need_user_again": true, "need_coin": 10})"));
    stage.wait(1.1).tap("btnAgain").settle();
    EXPECT_TRUE(stage.toasted(Language::getLanText("ComFuncDayTimeOver")));
}

TEST(StarSigns, WhoTriesToLeaveBeforeAReplyMissesNothing) {
    TestStage stage{beginner()};
    for (const Request request : {Req::StarDungeonEnd, Req::StarMakeStar, Req::StarMakeSoul})
        stage.fail(request, Fault::late(1));
    openRoom(stage);
    // The way back is tapped while the reply is still a second off. The wait of 1.5 outlasts it,
    // and the spoils must then be shown all the same.
    stage.tap("btnFight").tap("btnBack").wait(1.5).settle();
    ASSERT_TRUE(stage.isOpen<StarFaceBattleWin>());

    stage.tap("btnSure").settle().tap("tab3").settle();
    const std::string souls = stage.text("starSoulNum");
    stage.tap("btnBuy").settle().tap("btnConfirm").tap("btnCancel").wait(1.5).settle();
    // The purchase was made on the server, so the souls on the screen have to follow even though
    // btnCancel was tapped before the reply.
    EXPECT_NE(stage.text("starSoulNum"), souls);

    stage.open<StarFaceHeroInfo>("1_star", StarFaceHeroInfo::Mode::manage);
    // Counted before the breaking, as the reply must lower the saved number and close the window.
    const int64_t held = stage.savedCount("1_star");
    stage.tap("btnDecompose").settle().tap("plus").tap("btnConfirm").tap("btnCancel").wait(1.5).settle();
    EXPECT_LT(stage.savedCount("1_star"), held);
    EXPECT_FALSE(stage.isOpen<StarFaceHeroInfo>());
}

TEST(StarSigns, ArrowsLeadAroundThroughOpenRoomsOnly) {
    // The four rooms form a ring: one step left of the first is the fourth, and one step right of
    // the fourth is the first. This is asked before there is a stage, so no account has a say in
    // it.
    EXPECT_EQ(StarRooms::beside("1_sroom", -1), "4_sroom");
    EXPECT_EQ(StarRooms::beside("4_sroom", 1), "1_sroom");
    EXPECT_EQ(StarRooms::beside("2_sroom", 1), "3_sroom");

    TestStage stage{beginner()};
    openRoom(stage);
    const std::string hero = stage.text("bossName");
    stage.tap("right").settle();
    EXPECT_TRUE(stage.toasted(Language::getLanText("StarFaceTip6", 45, 4)));
    // The next room is still closed to this player. The arrow gives its reason in a toast and
    // leaves the boss of the first room in place.
    EXPECT_EQ(stage.text("bossName"), hero);
}
