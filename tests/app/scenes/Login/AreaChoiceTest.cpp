/*
 * Drives the choice of a server and the wait for a full one, by tapping the login scene and
 * reading back its texts, open layers and the requests sent. One fixture feeds the scene a canned
 * server list, the other begins with the player already queued at area 2. Both act through a
 * LoginStage, on which launch must come before any tap. Reading the stage's requests also empties
 * their list, so each reading covers what was sent since the one before.
 */
#include <gmock/gmock.h>

#include "app/Common/Screens/BaseScene.h"
#include "app/Language/Language.h"
#include "app/scenes/Login/LoginStage.h"
#include "app/scenes/UI/Login/AreaChooseLayer.h"
#include "app/scenes/UI/Login/QueueLayer.h"
#include "engine/draw/Sprite.h"
#include "engine/text/Label.h"
#include "server/Account.h"

using namespace testing;
using Language::getLanText;

namespace {

// Ids and positions differ, and neither sorts rightly as text. Positions 21 to 30 are empty.
constexpr char servers[] = R"({"rc": 0, "data": {"open_id": "me", "recent_login": "4",
    "partition": {
        "9":  {"id": 9,  "name": "Nine", "area_pos_show": "10", "state": 1},
        "10": {"id": 10, "name": "Ten", "area_pos_show": "9", "state": 4,
               "url": "http://ten/", "ws_url": "ws://ten/", "charge_url": "http://pay.ten/"},
        "4":  {"id": 4,  "name": "Four", "area_pos_show": "2", "state": 0},
        "20": {"id": 20, "name": "Twenty", "area_pos_show": "31", "state": 3}},
    "uids": [{"area_id": "77", "username": "Gone"}, {"area_id": "4", "username": "Locked"},
             {"area_id": "9", "username": "Third"}, {"area_id": "20", "username": "Fourth"}]}})";

class AreaChoice : public Test {
protected:
    // The reply must be queued before the launch, whose request for the open id uses it up.
    void openWith(std::string reply) {
        stage.server().failNext(Fault::answer(std::move(reply)));
        stage.launch().click("areaBtn");
    }
    bool chooserIsOpen() { return stage.isOpen<AreaChooseLayer>(); }

    LoginStage stage;
};

class Queue : public Test {
protected:
    // The closing requests() throws away those of the launch and the first login, so that the
    // tests count just what the queue itself sends.
    Queue() { stage.launch().pickArea(2).click("enterBtn").requests(); }
    size_t boxes() { return stage.all<QueueLayer>().size(); }

    LoginStage stage;
};

}  // namespace

TEST_F(AreaChoice, AGroupShowsItsServersByPositionAndAPickSetsAreaAndAddresses) {
    openWith(servers);
    // Twenty stands at position 31, which falls into the fourth group of ten, 31 to 40.
    EXPECT_EQ(stage.text("group4"), "S31 - S40");
    EXPECT_FALSE(stage.find("group5"));
    stage.click("group1");
    const auto placeOf = [&](const char* name) { return Stage::middleOf(stage.get(name)); };
    // Group 1 holds positions 2, 9 and 10, two to a row: Four and Ten above, Nine below. Sorted by
    // id, or by position as text, Nine would land in the upper row.
    EXPECT_EQ(placeOf("area4").y, placeOf("area10").y);
    EXPECT_LT(placeOf("area4").x, placeOf("area10").x);
    EXPECT_LT(placeOf("area9").y, placeOf("area4").y);
    EXPECT_EQ(stage.get<Sprite>("area9/mark").file(), "IMGUI/LogonRes/serverHot.png");
    EXPECT_EQ(stage.get<Label>("area10/mark").style().color, Color(255, 0, 0));

    stage.click("area10");
    EXPECT_FALSE(chooserIsOpen());
    // The number on the button is the id, 10, and not the position, 9.
    EXPECT_EQ(stage.text("areaBtn"), "S10   Ten");
    const MyApp& app = the<MyApp>();
    EXPECT_EQ(app.LOGICURL + app.CHATCURL + app.CHARGEURL, "http://ten/ws://ten/http://pay.ten/");
}

TEST_F(AreaChoice, TabsRestAfterATapAndTheSameTabKeepsItsBody) {
    openWith(servers);
    // The second tap follows at once, while the tabs still rest, so the empty group 3 stays open.
    stage.tap("group3").tap("group1");
    EXPECT_EQ(stage.text("bodyTitle"), "Servers 21 - 30");
    EXPECT_THAT(stage.get("areaBtns").children(), IsEmpty());
    // The wait lets the rest pass, or the next click would be ignored and prove nothing. The weak
    // pointer goes empty if the same tab builds its body anew.
    const Weak<Node> body = stage.wait(0.3).get("areaBtns");
    stage.click("group3");
    EXPECT_TRUE(body);
    EXPECT_TRUE(stage.click("group4").shows("area20"));
    EXPECT_TRUE(stage.shows("group4/chosen") && !stage.shows("group3/chosen"));
}

TEST_F(AreaChoice, AClosedServerIsReachedByTheRecentRowAlone) {
    openWith(servers);
    // Area 77 is in the player's characters but not in the partition, so it gets no row.
    EXPECT_FALSE(stage.shows("character77") || stage.shows("noRecent"));
    EXPECT_EQ(stage.click("character20").text("areaBtn"), "S20   Twenty");
    // Four has state 0: neither its character nor its button picks it, and area 20 from the pick
    // before remains. The recent row takes it all the same, since recent_login is 4.
    stage.click("areaBtn").click("character4").click("group1").click("area4");
    EXPECT_TRUE(chooserIsOpen());
    EXPECT_TRUE(stage.toasted(getLanText("AreaTip2")));
    EXPECT_EQ(stage.user().areaid_, "20");
    EXPECT_EQ(stage.click("recentRow").text("areaBtn"), "S4   Four");
}

TEST_F(AreaChoice, ClosesWithoutAChoiceOutsideOnTheTopPanelAndOnAnEmptyRecentRow) {
    stage.launch();
    for (const Point point : {Point{20, 375}, Point{420, 590}, Point{807, 590}}) {
        // The tap on the body comes first, to show that the chooser closes because of the point
        // and not because of any tap at all.
        stage.click("areaBtn").tap(Point{800, 300});
        ASSERT_TRUE(chooserIsOpen()) << "its body is no way out";
        stage.tap(point);
        EXPECT_FALSE(chooserIsOpen());
        EXPECT_EQ(stage.user().areaid_, "12");
    }
}

TEST_F(AreaChoice, AnEmptyListHasNoTabsAndSaysThatThereIsNoCharacter) {
    openWith(R"({"rc": 0, "data": {"open_id": "me"}})");
    EXPECT_FALSE(stage.find("group1"));
    EXPECT_TRUE(stage.shows("noCharacter") && stage.shows("noRecent"));
}

TEST_F(AreaChoice, APickOutlastsALateOpenIdReplyWhileItIsListed) {
    stage.launch().pickArea(3);
    BaseScene::current()->send(Req::KREQOpenId);
    // The server's usual list has area 3, so the pick stands. The canned list below lacks it, and
    // the choice falls back to its recent login, 4.
    EXPECT_EQ(stage.settle().text("areaBtn"), "S3   White Horse");
    EXPECT_EQ(stage.user().areaid_, "3");
    stage.server().failNext(Fault::answer(servers));
    BaseScene::current()->send(Req::KREQOpenId);
    EXPECT_EQ(stage.settle().text("areaBtn"), "S4   Four");
}

TEST_F(AreaChoice, DoesNotOpenWhileALoginIsUnderWayNorOnAClientWithOneServer) {
    // The login's reply is held back for a second, so the second tap finds it still under way.
    stage.server().fail(Req::KREQLOGIN, Fault::late(1));
    stage.launch().tap("enterBtn").tap("areaBtn");
    EXPECT_FALSE(chooserIsOpen());
    the<MyApp>().ClientType = "my_rododudu_2";
    stage.launch().click("areaBtn");
    EXPECT_FALSE(chooserIsOpen());
}

TEST_F(Queue, CountsDownAsksOnceAMinuteInOneBoxAndLetsThePlayerInWhenThereIsRoom) {
    EXPECT_EQ(stage.text("queueText"), getLanText("QueueLayerTip2"));
    EXPECT_FALSE(stage.mayPress("enterBtn"));
    EXPECT_THAT(stage.wait(5).text("queueText"), HasSubstr("999"));
    EXPECT_THAT(stage.requests(), IsEmpty());
    // The numbers fit a start at 1000 and one place less every five seconds: 999 after 5 seconds,
    // and 1000 - 13 = 987 after 65. The request made in between does not set the count back.
    EXPECT_THAT(stage.wait(60).text("queueText"), HasSubstr("987"));
    EXPECT_THAT(stage.requests(), ElementsAre(Req::KREQLOGIN));
    EXPECT_EQ(boxes(), 1u);
    // The next question, two minutes after the start, now finds room.
    stage.setAreaState(2, LoginStage::busy);
    stage.wait(60);
    EXPECT_TRUE(stage.inMainScene());
}

TEST_F(Queue, TheChooserTakesItsPlaceAndItsClosingTriesAgain) {
    // 61 seconds would be enough for another question if the queue still ran behind the chooser.
    stage.click("queueBtn").wait(61);
    EXPECT_EQ(boxes(), 0u);
    EXPECT_THAT(stage.requests(), IsEmpty());
    EXPECT_THAT(stage.click("closeNode").requests(), ElementsAre(Req::KREQLOGIN));
    EXPECT_EQ(boxes(), 1u);
    // No press of the enter button is needed: the chooser was opened from the queue, so its
    // closing logs in by itself.
    ASSERT_TRUE(stage.pickArea(5).inMainScene());
    EXPECT_EQ(stage.savedAccount().areaId, "5");
}

TEST_F(Queue, EndsAtTheEnterButtonWhenTheServerCloses) {
    stage.setAreaState(2, LoginStage::closed);
    stage.wait(60);
    EXPECT_EQ(boxes(), 0u);
    EXPECT_TRUE(stage.mayPress("enterBtn"));
}
