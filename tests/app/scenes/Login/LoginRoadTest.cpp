/*
 * Follows the login from the title to the main scene against the test server, request by request,
 * and then again with something going wrong on the way. The order of the requests is written down
 * once and serves both as the expected result and as the list of places where a fault can strike.
 * Further tests cover returning players, logouts, the loading bar, a change of server, random taps
 * and the layout in different windows. Faults have to be set before the step they should hit, and
 * each reading of the requests empties the list.
 */
#include <gmock/gmock.h>

#include "app/Common/PowerBanners.h"
#include "app/Common/Screens/BaseScene.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Language/Language.h"
#include "app/scenes/Login/LoginStage.h"
#include "engine/base/Settings.h"
#include "engine/draw/ProgressBar.h"
#include "engine/widgets/Control.h"
#include "server/Call.h"
#include "server/families/heroes/Army.h"
#include "server/records/Database.h"

using namespace testing;
using Language::getLanText;

namespace {

// The order counts, since whole lists are compared. Tests that log in again without asking for the
// open id leave out the first entry.
const std::vector<Request> wholeRoad{
    Req::KREQOpenId,          Req::KREQLOGIN,           Req::KREQCONFIGLIST,     Req::GetBaseData,
    Req::DungeonInfo,         Req::GWLGWInfo,           Req::StarStarInfo,       Req::GachaGetGachaInfo,
    Req::FriendGetFriendList, Req::ActiveTimeAwardInfo, Req::MainPublicizePic,   Req::ActiveGetActiveInfo,
    Req::KREQNotice,          Req::MainActivesTime,     Req::WorshipWorshipInfo,
};

double loadBar(LoginStage& stage) {
    return stage.get<ProgressBar>("loadBar").percent();
}

}  // namespace

TEST(LoginRoad, ANewcomerGetsFromTheTitleToTheMainSceneAndFindsTheCharacterAgainAfterANewStart) {
    // The folder outlives both stages, so the second one starts from what the first has saved.
    TempFolder device;
    std::string name;
    {
        LoginStage stage({.stage = {.writable = device.path()}});
        EXPECT_EQ(stage.launch().text("areaBtn"), "S12   Wuzhang Plains");
        EXPECT_FALSE(the<Session>().HASLOGIN);
        ASSERT_TRUE(stage.pickArea(7).click("enterBtn").inMainScene());
        // Equality allows no repeated, missing or additional request on an undisturbed way in.
        EXPECT_EQ(stage.requests(), wholeRoad);
        EXPECT_TRUE(the<Session>().HASLOGIN);
        EXPECT_EQ(stage.savedAccount().areaId, "7");
        EXPECT_GT(stage.user().newbie_step_, 0);
        // Keeps the name for the second start while comparing it with the server's.
        EXPECT_EQ(name = stage.text("userName"), stage.savedAccount().property.username);
        EXPECT_THAT(name, Not(IsEmpty()));
        EXPECT_THAT(stage.log(), Not(HasSubstr("tables lack"))) << "nothing owned may arrive before the tables";
    }
    // Another seed and another device id: a character made anew would not be the one found here by
    // its name.
    LoginStage stage({.stage = {.seed = 2, .writable = device.path()}});
    the<MyApp>().IDFA = "the saved open id counts, not the device";
    EXPECT_EQ(stage.launch().text("areaBtn"), "S7   Red Cliffs");
    EXPECT_EQ(stage.click("enterBtn").text("userName"), name);
}

// As after a return to an older version, for which his character, or all of its server, has something unknown.
TEST(LoginRoad, WhoCantBeReadIsLedToHisServerReadsWhyAndMayChooseAnother) {
    // The unknown record is put first under the character's own key, then under that of the whole
    // area.
    for (const bool isHisOwn : {true, false}) {
        TempFolder device;
        std::string owner = "area/7";
        {
            // The inner block ends this stage before the database is written from outside and
            // opened again by the next stage.
            LoginStage stage({.stage = {.writable = device.path()}});
            stage.launch().pickArea(7).click("enterBtn");
            if (isHisOwn) owner = Accounts::ownerOf(stage.savedAccount());
        }
        Database(device / "accounts/accounts.db").write({{owner, "elephants", "{}"}});

        LoginStage stage({.stage = {.writable = device.path()}});
        // Tells how far the area has been brought up to date. For an unreadable area it gives 0
        // without opening it, so the comparison below has weight in the character's case alone.
        const auto caughtUpTo = [&] {
            return stage.server().withWorld(
                [&](World& world) { return isHisOwn ? world.accounts.area("7").caughtUpTo : 0; });
        };
        const int64_t before = caughtUpTo();
        // Three days pass, so the area has something to catch up on. The old value must be read
        // before that.
        stage.clock().start += 3 * 24 * 3600;
        EXPECT_EQ(stage.launch().text("areaBtn"), "S7   Red Cliffs");
        EXPECT_THAT(stage.click("enterBtn").text("netText"), HasSubstr(owner));
        stage.shot(isHisOwn ? "character-unread" : "server-unread");
        EXPECT_TRUE(stage.click("netConfirm").mayPress("enterBtn"));
        EXPECT_EQ(caughtUpTo(), before) << "his area has lived on without him";
        EXPECT_TRUE(stage.pickArea(3).click("enterBtn").inMainScene());
    }
}

TEST(LoginRoad, AVeteranArrivesWithHeroesWeighedAndAPowerBaselineButNoBanner) {
    // This stage begins past the login, so the open id is saved by hand for the new login to find
    // the same account.
    TestStage stage{account().full().vip(99)};
    the<Settings>().set(SAVED_OPEN_ID, the<UserData>().getUserInfo().openid_);
    const std::string hero = stage.savedAccount().state<Army>().heroes.begin()->first;
    const int64_t power = the<CardData>().getAllUserCardsByUcid(hero)->getAttributes().fightPower;
    the<MyApp>().reLogin();
    stage.settle().tap("enterBtn").settle();
    ASSERT_EQ(stage.text("userName"), "Tester");
    // The power must be worked out again during the login and come to the same value as before it.
    EXPECT_EQ(the<CardData>().getAllUserCardsByUcid(hero)->getAttributes().fightPower, power);
    // A level of 99 must end at the highest one the client knows.
    EXPECT_EQ(the<UserData>().getUserInfo().viplv_, the<UserData>().maxVipLevel);
    EXPECT_EQ(powerBanners(stage), "");
    // A login that left no baseline would show no banner here either, and the check before it
    // would prove nothing.
    stage.merge(R"({"property": {"lv": 2}, "leader": {}})");
    EXPECT_NE(powerBanners(stage), "") << "the first change is measured against the login's power";
}

TEST(LoginRoad, AfterALogoutTheSceneWaitsForItsButton) {
    LoginStage stage;
    stage.launch().click("enterBtn").requests();
    the<MyApp>().reLogon();
    stage.settle().wait(5);
    // Five seconds without a request show that the scene does not log in by itself after this kind
    // of logout.
    EXPECT_THAT(stage.requests(), IsEmpty());
    EXPECT_FALSE(stage.shows("areaBtn"));
    // The first press fetches the open id and with it the list of servers; it takes a second one
    // to enter.
    EXPECT_THAT(stage.click("enterBtn").requests(), ElementsAre(Req::KREQOpenId));
    EXPECT_TRUE(stage.click("enterBtn").inMainScene());
}

TEST(LoginRoad, AnEmptyOpenIdIsToldAndThePressAsksAgain) {
    LoginStage stage;
    stage.server().failNext(Fault::answer(R"({"rc": 0, "data": {"open_id": ""}})"));
    EXPECT_TRUE(stage.launch().toasted(getLanText("logonSenceTip1")));
    // The launch's own request is still in the list, so one press accounts for the second entry.
    // The empty answer was meant for the first alone.
    EXPECT_THAT(stage.click("enterBtn").requests(), ElementsAre(Req::KREQOpenId, Req::KREQOpenId));
    EXPECT_TRUE(stage.shows("areaBtn"));
}

TEST(LoginRoad, WithTheServerAwayTheDialogOrTheEnterButtonLeadsOnOnceItIsBack) {
    LoginStage stage;
    // Swaps in a local address where nothing is expected to answer and keeps the real one for
    // later.
    const std::string address = std::exchange(the<MyApp>().INFOURL, "http://127.0.0.1:1/");
    EXPECT_EQ(stage.launch().text("netText"), getLanText("exceptMsg1"));
    EXPECT_FALSE(stage.mayPress("enterBtn"));
    stage.shot("server-away");
    // Closing the dialog gives up the try but not the scene: the button starts another, which
    // fails with the same dialog.
    EXPECT_TRUE(stage.click("netClose").click("enterBtn").shows("netConfirm"));
    the<MyApp>().INFOURL = address;
    EXPECT_TRUE(stage.click("netConfirm").click("enterBtn").inMainScene());
}

TEST(LoginRoad, TheNoticesDoNotMoveTheBarAndARefusalSetsItBack) {
    LoginStage stage;
    // A renewed table makes the client download it during the login.
    stage.renewTable("mainconfig");
    stage.server().fail(Req::MainActivesTime, Fault::late(1));
    stage.server().fail(Req::WorshipWorshipInfo, Fault::refuse(11, "Come back later."));
    stage.launch().tap("enterBtn").wait(0.6);
    // The late reply is the one after the notices. Counted from GetBaseData, nine steps are done,
    // up to ActiveGetActiveInfo, and two are left. If the notices counted, it would be 10 of 12.
    EXPECT_NEAR(loadBar(stage), 100.0 * 9 / 11, 0.01);

    EXPECT_FALSE(stage.settle().shows("loadBar"));
    EXPECT_TRUE(stage.toasted("Come back later."));
    EXPECT_FALSE(the<Session>().HASLOGIN);
    stage.requests();
    stage.server().fail(Req::DungeonInfo, Fault::late(1));
    stage.tap("enterBtn").wait(0.6);
    // Now just GetBaseData is done: 1 of 11. A bar that kept its old state would stand far higher.
    EXPECT_NEAR(loadBar(stage), 100.0 / 11, 0.01);
    stage.settle();
    // The open id is kept after the refusal, so the second try begins with the login itself.
    EXPECT_EQ(stage.requests(), std::vector(wholeRoad.begin() + 1, wholeRoad.end()));
}

TEST(LoginRoad, AReplyThatIsNoStepOfTheRoadLogsNobodyIn) {
    LoginStage stage;
    stage.launch().server().failNext(Fault::answer(R"({"rc": 0, "data": {}})"));
    // The launch has already used its own request, so the empty success goes to this one, which
    // has no place on the road.
    BaseScene::current()->send(Req::CardStarUp);
    stage.settle();
    EXPECT_TRUE(stage.mayPress("enterBtn"));
    EXPECT_FALSE(the<Session>().HASLOGIN || stage.shows("loadBar"));
}

TEST(LoginRoad, AnotherServerAfterABrokenLoginKnowsNothingOfTheFirstCharacter) {
    LoginStage stage;
    // The card goes to the character in area 12, where the launch leads, and to no other.
    // DungeonInfo comes before the refused notice, so the card reaches the client before the login
    // breaks off.
    stage.server().serve(Req::DungeonInfo, [](Call& call) {
        if (call.account.areaId == "12") call.account.give({{"7_card", 1}}, call.world.content);
    });
    stage.server().fail(Req::KREQNotice, Fault::refuse(11));
    stage.launch().click("enterBtn");
    // Without this the last check could pass because the card never arrived.
    ASSERT_TRUE(the<CardData>().getAllUserCardsByUcid("7_card"));
    EXPECT_EQ(stage.pickArea(3).text("areaBtn"), "S3   White Horse");
    ASSERT_TRUE(stage.click("enterBtn").inMainScene());
    EXPECT_FALSE(the<CardData>().getAllUserCardsByUcid("7_card"));
}

namespace {

// A fault, how many times in a row it strikes, and what must appear on the way. The names do more
// than label the case: the test looks for "late" and "neverAnswered", so renaming one changes what
// is checked.
struct Mishap {
    std::string name;
    Fault fault;
    int times;
    std::string shown;  // what the player sees of it
};

class EveryRequestOfTheRoad : public TestWithParam<Mishap> {};

}  // namespace

TEST_P(EveryRequestOfTheRoad, MayMeetItAndThePlayerStillGetsIn) {
    const auto& [name, fault, times, shown] = GetParam();
    // A reply that doesn't come has to run into the timeout, which is cut short to save time. The
    // others get 15 seconds, so that a reply one second late still counts as one.
    const double timeout = name == "neverAnswered" ? 0.3 : 15;
    LoginStage stage({.settings = {.requestTimeout = timeout, .downloadTimeout = timeout}});
    // An empty entry stands for the download, which is no request of the road.
    std::vector<std::optional<Request>> stops(wholeRoad.begin(), wholeRoad.end());
    if (fault.kind != Fault::Kind::refuse) stops.emplace_back();  // a table's download, which knows no return codes
    for (const std::optional<Request> stop : stops) {
        SCOPED_TRACE(stop ? Requests::methodOf(*stop) : "download");
        stop ? stage.server().fail(*stop, fault, times) : stage.server().failDownloads(fault, times);
        // Each round needs a table to fetch, or the download fault would have nothing to strike.
        stage.renewTable("mainconfig");
        the<MyApp>().reLogin();
        stage.frame();
        // Empties the list, so that the tries counted below start from here.
        stage.requests();
        EXPECT_THAT(stage.playOn(), Contains(shown));
        const int64_t tries = std::ranges::count(stage.requests(), stop);
        // Three dropped replies, for example, need at least four sendings. A late reply still
        // arrives and needs no second one, and a download is not in the list of requests.
        EXPECT_TRUE(!stop || name == "late" || tries > times) << "it was sent " << tries << " times";
        EXPECT_TRUE(the<Session>().HASLOGIN);
        EXPECT_EQ(stage.text("userName"), stage.savedAccount().property.username);
        EXPECT_TRUE(the<DICT>().serverMainCfg["renewed"].exists());
        EXPECT_FALSE(stage.shows("netText") || stage.shows("spinner"));
    }
    // Lost replies are the hard case: the server has done its work and the client asks again. The
    // repeats must find the account that is there and not make another.
    EXPECT_EQ(stage.server().withWorld([](World& world) { return world.accounts.byUid().size(); }), 1u);
}

INSTANTIATE_TEST_SUITE_P(Login, EveryRequestOfTheRoad,
                         Values(Mishap{"refusedWithAToast", Fault::refuse(11), 1, "toast"},
                                Mishap{"refusedWithADialog", Fault::refuse(7), 1, "netConfirm"},
                                Mishap{"refusedForNow", Fault::httpStatus(502), 1, "netConfirm"},
                                Mishap{"loggedOut", Fault::refuse(20), 1, "netConfirm"},
                                Mishap{"late", Fault::late(1), 1, "spinner"},
                                Mishap{"neverAnswered", Fault::late(1e6), 1, "logonLayer"},
                                Mishap{"rubbish", Fault::rubbish(), 3, "netConfirm"},
                                Mishap{"requestDropped", Fault::lostRequest(), 3, "netConfirm"},
                                Mishap{"replyDropped", Fault::lostReply(), 3, "netConfirm"}),
                         [](const auto& mishap) { return mishap.param.name; });

TEST(LoginRoad, WildTapsOnABadLineNeverBarTheWayIn) {
    LoginStage stage;
    // The fixed seed makes the taps the same in every run, and the round number does so for the
    // faults, so a failure can be repeated.
    Random dice(1);
    stage.launch();
    for (int round = 0; round < 8; ++round) {
        stage.renewTable("mainconfig");
        stage.server().failShare(0.1, uint64_t(round),
                                 {Fault::refuse(1), Fault::refuse(5), Fault::refuse(11), Fault::refuse(12),
                                  Fault::refuse(20), Fault::late(1), Fault::lostReply(), Fault::httpStatus(500)});
        for (int taps = 0; taps < 80; ++taps) {
            std::vector<Control*> controls = stage.all<Control>();
            // Hidden controls are dropped, because a tap at their place would hit something else.
            std::erase_if(controls, [](Control* control) { return !control->shown(); });
            const Point anywhere{dice.real(0, designSize.width), dice.real(0, designSize.height)};
            // Three taps in ten go anywhere, the others to the middle of a control. The list is
            // tested for being empty first, so nothing is picked from an empty one.
            stage.tap(controls.empty() || dice.chance(0.3) ? anywhere : Stage::middleOf(*dice.pick(controls)));
            stage.frame(dice.real(0, 0.25));
        }
        // With the faults off and both barred areas open, nothing but a state left behind by the
        // taps can keep the player out, whichever area they chose.
        stage.server().failShare(0, 0, {});
        for (const int id : {2, 4}) stage.setAreaState(id, LoginStage::busy);
        the<Director>().popToRoot();  // the taps may have led on from the city
        stage.frame();
        stage.playOn();
        EXPECT_EQ(stage.savedAccount().areaId, stage.user().areaid_);
        // Bars the two areas again, so that the next round's taps can run into the queue and the
        // closed server.
        stage.setAreaState(2, LoginStage::full);
        stage.setAreaState(4, LoginStage::closed);
    }
}

TEST(LoginRoad, EveryStationFillsWindowsOfEveryShapeAndKeepsItsControlsInside) {
    const std::pair<std::string, Size> shapes[]{{"design", designSize}, {"tall", {1024, 768}}, {"flat", {1280, 640}}};
    for (const auto& [shape, window] : shapes) {
        LoginStage stage({.stage = {.window = window}});
        const float top = the<Director>().visibleSize().height;
        // A failed ASSERT leaves this lambda but not the test, so the later stations are still
        // looked at.
        const auto look = [&, &shape = shape](const std::string& station, std::vector<std::string> inside) {
            stage.shot(shape + "-" + station);
            for (const std::string& name : inside) {
                ASSERT_TRUE(stage.shows(name)) << name;
                const Node& node = stage.get(name);
                // The node's box is in its parent's coordinates, so it is the parent that carries
                // it into the world.
                const Rect box = node.parent()->toWorld()(node.wholeBox());
                EXPECT_TRUE(box.bottom() >= 0 && box.top() <= top + 0.01) << name << " in " << shape;
            }
        };
        stage.launch();
        look("start", {"logo", "areaBtn", "enterBtn"});
        // The design is centred in a tall window: if 100 more than its height is visible, its
        // upper edge lies 50 below the top, at the mean of both heights. In a flat window the top
        // is the smaller value and counts instead.
        EXPECT_NEAR(stage.get("logo").worldBox().top(), std::min(top, (top + designSize.height) / 2), 0.01)
            << "not under the border of a tall window";
        EXPECT_GE(stage.get("background").worldBox().top(), top);
        stage.click("areaBtn").click("group1");
        look("servers", {"AreaChooseLayer"});
        stage.click("area2").click("enterBtn");
        look("queue", {"queueBox"});

        stage.setAreaState(2, LoginStage::busy);
        for (const char* table : {"mainconfig", "titleconfig", "wallconfig"}) stage.renewTable(table);
        // The first download comes at once and the second a second late, so the progress is caught
        // in the middle 0.6 seconds after the tap.
        stage.server().failDownloads(Fault::late(0));
        stage.server().failDownloads(Fault::late(1));
        stage.server().fail(Req::MainPublicizePic, Fault::late(0.25));
        stage.click("queueBtn").tap("closeNode").wait(0.6);
        look("update", {"tablesProgress"});
        // Seven of eleven steps make 63.6 percent and six make 54.5, so this waits until the bar
        // stands before the delayed MainPublicizePic. The bar is read after it is known to be
        // shown.
        stage.waitUntil([&] { return stage.shows("loadBar") && loadBar(stage) > 63; });
        look("loading", {"loadBar"});
        stage.settle();
        look("main", {"headNode", "userName", "btnFight"});
    }
}
