/*
 * Tests the city screen as a player meets it: its bars, marks and locks, the doors and jumps that
 * lead out of it, and the first top-up window. Most tests start from a CityStage or call
 * enterCity, then change the player's data either through a merged reply or directly through
 * user(), and read the result from named nodes. Time is moved by adding to the stage's clock,
 * while waits let the city's own ticks run. Tests that need a real event change the server's
 * calendar and log in again, others only set the local event windows.
 */
#include <gmock/gmock.h>

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Prompts/JumpFunction.h"
#include "app/Common/Screens/BaseScene.h"
#include "app/Common/Screens/JumpFunc.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Player/UserData.h"
#include "app/Language/Language.h"
#include "app/Network/ServerClock.h"
#include "app/Openers.h"
#include "app/Openers/City.h"
#include "app/Road.h"
#include "app/scenes/City/CityStage.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/UI/Arena/PvpSelectNode.h"
#include "app/scenes/UI/GodWeapon/GodWeaponLayer.h"
#include "app/scenes/UI/Leader/Gems/GemDigScene.h"
#include "app/scenes/UI/Leader/Looks/MainHeroDecorationNode.h"
#include "app/scenes/UI/Leader/MainHeroLayer.h"
#include "app/scenes/UI/MainCity/Award/AwardLayer.h"
#include "app/scenes/UI/MainCity/City/ChargeFristLayer.h"
#include "app/scenes/UI/MainCity/City/CityMap.h"
#include "app/scenes/UI/MainCity/Pack/MessageCompositionNode.h"
#include "app/scenes/UI/MainCity/PrayGod/PrayGodOrderLayer.h"
#include "app/scenes/UI/MainCity/Shop/ShopLayer.h"
#include "app/scenes/UI/MainCity/Smithy/SmithyEqList.h"
#include "app/scenes/UI/MainCity/Snatch/SnatchMianLayer.h"
#include "app/scenes/UI/MainCity/TimeCome/TimeComeLayer.h"
#include "app/scenes/UI/MainCity/WuShengCome/WuShengComeLayer.h"
#include "app/scenes/UI/MainCity/ZhaoCai/ZhaoCaiLayer.h"
#include "app/scenes/UI/Notice/NoticeLayer.h"
#include "app/scenes/UI/PlayerInfo/PlayerInfoLayer.h"
#include "engine/draw/ProgressBar.h"
#include "engine/text/Label.h"
#include "rules/Calendar.h"
#include "server/Call.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Returns a reference, so tests can change the player's local data without the server knowing.
UserModule& user() {
    return the<UserData>().getUserInfo();
}

TestAccount atGuideStep(int step) {
    return account().with([step](Account& player) { player.property.next_guide_step = step; });
}

// Each feature's lock then says its guide number.
void numberTheLocks(TestStage& stage) {
    // The whole table is replaced, so each row is carried over with only its description changed:
    // the row with key 33 then says "lock 33".
    std::vector<Json::Member> rows;
    for (const auto& [step, row] : the<DICT>().serverguidHelpConfig.members())
        rows.push_back({step, row.with("desc", "lock " + step)});
    stage.setTable("guidehelpconfig", Json::object(rows).dump());
}

std::string takeToasts(TestStage& stage) {
    std::string texts;
    for (Label* label : stage.all<Label>())
        if (label->text().starts_with("lock ")) {
            texts += label->text();
            // The label may stay on screen for a while; emptied, it is not counted again by the
            // next call.
            label->setText("");
        }
    return texts;
}

// Relies on a feature's enum value being its key in the guide table that numberTheLocks rewrites.
std::string lockOf(Feature feature) {
    return "lock " + std::to_string(int(feature));
}

// Lists the buttons in the order of the bar's children, and looks at each button's own visible
// flag only.
std::vector<std::string> shownIn(TestStage& stage, std::string_view bar) {
    std::vector<std::string> names;
    for (const Node* button : stage.get(bar).children())
        if (button->visible) names.push_back(button->name);
    return names;
}

// Both ends are seconds from the server's present time, so window(-20, -10) ended ten seconds ago
// and window(60, 99) begins in a minute.
Json window(int64_t from, int64_t to, int icon = 1) {
    const int64_t now = the<ServerClock>().getTimeStamp();
    return {{"start_time", now + from}, {"end_time", now + to}, {"tip_icon", icon}};
}

// The event has begun on this day.
void enterDuring(TestStage& stage, std::string_view event) {
    stage.server().withWorld([&](World& world) {
        // The event starts at today's place in a cycle of 14 days. On day 20005, for example, the
        // remainder is 13, so the event starts that day, runs for 7 days and comes again on day
        // 20019.
        const int64_t today = Calendar::dayOf(int64_t(stage.clock().now()));
        const Json days{{"from", today % 14}, {"days", 7}, {"every", 14}};
        world.content.replaceOwn("events", world.content.own("events").with(event, days));
    });
    // The calendar was changed on the server alone; the new login brings the event to the client
    // before the city is built.
    stage.logInAgain();
    enterCity(stage);
}

void toLastSecondOf(TestStage& stage, std::string_view event) {
    const int64_t end = the<UserData>().getActiveTime()[event]["end_time"].toInt();
    // With the end at 1000 and the time at 400 the clock moves on by 599, to 999. The client must
    // already know the event, so enterDuring comes first.
    stage.clock().played += double(end - the<ServerClock>().getTimeStamp() - 1);
}

}  // namespace

TEST(City, MarksWhatTheNewDayOffersWhenMidnightFindsItOpen) {
    // Six palace guards already count for today and there is no StarStamina, so the palace starts
    // without a mark.
    CityStage stage{
        account().room("5_5").stuff("StarStamina", 0).with([](Account& player) { player.today["palace_guards"] = 6; })};
    EXPECT_FALSE(stage.isRed("palace"));
    // One whole day passes while the same city stays open, so the mark cannot come from building
    // the city anew.
    stage.clock().played += double(Calendar::day);
    RequestTarget touch;  // the first one of the new day asks
    touch.send(Req::NewDayInfo);
    stage.settle().wait(0.1);
    EXPECT_TRUE(stage.isRed("palace"));
}

TEST(City, TheBottomBarClosesRanksOverWhatTheEditionHides) {
    {
        CityStage stage{account()};
        EXPECT_THAT(shownIn(stage, "lBtn1"),
                    ElementsAre("playBtn", "heroBtn", "templeBtn", "godWeaponBtn", "starBtn", "friendBtn", "packBtn"));
        // Six buttons stand before this one, each 113.5 wide, which puts it at 681.
        EXPECT_EQ(stage.get("packBtn").pos.x, 6 * 113.5f);
        EXPECT_FALSE(stage.shows("armoury") || stage.shows("expedition"));
    }
    CityStage stage{account().vip(3), {.settings = {.featureLevel = 3}}};
    EXPECT_TRUE(stage.shows("haremBtn") && stage.shows("vipGiftBtn") && stage.shows("expedition"));
    // Set while the city is open; its tick has to notice the change without a new entry.
    the<Session>().GoToApple = true;
    stage.wait(1);
    EXPECT_FALSE(stage.shows("haremBtn") || stage.shows("vipGiftBtn"));
    // Seven buttons now stand before it, one more than at the start, and the two hidden ones leave
    // no gap: 7 times 113.5 is 794.5.
    EXPECT_EQ(stage.get("packBtn").pos.x, 7 * 113.5f);
}

TEST(City, TheRightBarAndTheDoubleMarksFollowTheEvents) {
    CityStage stage{account().with([](Account& player) { player.property.has_charged = 2; })};
    // Clears the events the login brought, so that the bar shows only what the test sets.
    stage.merge(R"({"active": [], "active_type": []})");
    the<UserData>().setActiveTime(Json::object());
    stage.wait(1);
    EXPECT_THAT(shownIn(stage, "activity"), ElementsAre("activityBtn", "awardBtn", "chargeRBtn"));

    // The lottery begins in a minute, so its button must not appear yet. The guild has two windows
    // at once, and the one with icon 2 decides its mark.
    the<UserData>().setActiveTime(
        {{"card_god", window(0, 3)},
         {"limit_gacha_open", window(0, 3)},
         {"lottery", window(60, 99)},
         {"all_doule_award", {{"guild", window(0, 3)}, {"guild_dragon_defense", window(0, 3, 2)}}}});
    stage.wait(1);
    EXPECT_THAT(shownIn(stage, "activity"),
                ElementsAre("activityBtn", "awardBtn", "wuShengBtn", "chargeRBtn", "timeGachaBtn"));
    // Places are 106 apart and counted leftwards from 0, so the fourth button stands at -318. The
    // fifth starts a second row, 146 lower.
    EXPECT_EQ(stage.get("chargeRBtn").pos, Point(-318, 0));
    EXPECT_EQ(stage.get("timeGachaBtn").pos, Point(0, -146));
    EXPECT_TRUE(stage.shows("guild/haveDownTip") && !stage.shows("guild/haveDoubleTip"));

    // The three-second windows run out by themselves. With wuShengBtn gone, chargeRBtn moves up
    // from the fourth place to the third, at -212.
    stage.wait(3.1);
    EXPECT_EQ(stage.get("chargeRBtn").pos, Point(-212, 0));
    EXPECT_FALSE(stage.shows("guild/haveDownTip"));
}

TEST(City, TheTickRegrowsStaminaAndLightsItsTipsButRestsUnderAnotherScene) {
    CityStage stage{account().stuff("statima", 119)};
    user().ticket_ = 10;
    // The next ticket is far away, so tickets change only where the test changes them.
    user().refresh_ticket_time_ = the<ServerClock>().getTimeStamp() + 9999;
    stage.wait(1);
    EXPECT_EQ(stage.get<Label>("staminaLabel").style().color, Color(255, 255, 255));
    EXPECT_FALSE(stage.isRed("btnFight"));

    // Kept as a reference, because the label must still be read while another scene covers the
    // city.
    const auto& stamina = stage.get<Label>("staminaLabel");
    the<Director>().push<Scene>();
    stage.frame();
    user().ticket_ = 11;
    // One full gap makes one point of stamina due, enough to go from 119 to 120.
    stage.clock().played += the<DICT>().serverMainCfg["stamina_gap"].toReal();
    stage.wait(2);
    // Two seconds of ticks have passed under the other scene and the label has not moved.
    EXPECT_EQ(stamina.text(), "119");

    the<Director>().popToRoot();
    // A single frame after the return must be enough; the city may not wait for its next full
    // second.
    EXPECT_EQ(stage.frame().text("staminaLabel"), "120");
    EXPECT_EQ(stamina.style().color, Color(162, 255, 0));
    EXPECT_TRUE(stage.isRed("btnFight"));
}

TEST(City, GoldCountsUpAndAChangeMeanwhileStartsFromWhatIsShown) {
    CityStage stage{account().gold(0)};
    stage.merge(R"({"property": {"gold": 300}})");
    // After 0.26 seconds a third of the way is done: 300 / 3 is 100.
    EXPECT_EQ(stage.frame(0.26).text("userGold"), "100");
    stage.merge(R"({"property": {"gold": 40}})");
    // The new count starts from the 100 on show: 100 minus a third of 60 is 80. Starting from the
    // real 300 would show more than 200.
    EXPECT_EQ(stage.frame(0.26).text("userGold"), "80");
    EXPECT_EQ(stage.wait(0.6).text("userGold"), "40");
}

TEST(City, LocksAndThePreviewFollowTheGuideWhenAScreenCloses) {
    CityStage stage{atGuideStep(2)};
    EXPECT_TRUE(stage.isLocked("heroBtn") && stage.isLocked("smithy") && !stage.isLocked("tavern"));
    EXPECT_TRUE(stage.shows("willopenBtn"));

    stage.tap("awardBtn").settle();
    // This alone changes nothing on screen; closing the award layer below makes the city look at
    // its locks again.
    user().next_guide_step_ = 0;
    stage.all<AwardLayer>().at(0)->deleteMe();
    stage.tap("awardBtn");
    EXPECT_FALSE(stage.isOpen<AwardLayer>()) << "it rests for a moment";
    EXPECT_FALSE(stage.isLocked("heroBtn") || stage.isLocked("smithy") || stage.shows("willopenBtn"));
    // This lock depends on the rooms won, so the end of the guide does not lift it.
    EXPECT_TRUE(stage.isLocked("worldMap")) << "it opens with a room";
    stage.wait(0.3).tap("awardBtn");
    EXPECT_TRUE(stage.isOpen<AwardLayer>());
}

TEST(City, AnnouncesOnlyWhatTheEditionHas) {
    // Step 39 shows both sides of the rule: nothing is announced at level 1, and at level 2 its
    // button appears.
    for (const auto& [step, level, announced] :
         {std::tuple{32, 1, true}, {33, 1, false}, {39, 1, false}, {39, 2, true}}) {
        CityStage stage{atGuideStep(step), {.settings = {.featureLevel = level}}};
        EXPECT_EQ(stage.shows("willopenBtn"), announced) << "step " << step << " at level " << level;
    }
}

TEST(City, EachJumpMeetsTheLockOfItsFeatureAndSendsNothing) {
    using enum Feature;
    // Several names may share one lock; the pvp, war and chaos shops, for instance, all wait for
    // pvp.
    const std::pair<const char*, Feature> jumps[] = {
        {"goToPvpShop", pvp},     {"goToWarShop", pvp},    {"goToChaosShop", pvp},
        {"goToCatShop", union_},  {"goToGuild", union_},   {"goToKillShop", killGeneral},
        {"goToGift", gift},       {"goToPvp", pvp},        {"goToActivityDungeon", fly},
        {"goToBar", prayGod},     {"goToWho", corwAttack}, {"goToKillGeneral", killGeneral},
        {"goToBarrack", temple},  {"goToStar", star},      {"goToGodWeaponPalace", godWeaponPalace},
        {"goToHero", hero},       {"goToSmithy", smithy},  {"goToGodWeapon", godWeapon},
        {"goToTreasure", smithy}, {"goToFriend", friend_}, {"goToLeader", leaderEquip},
        {"goToGemDig", gemDig},   {"goToSLG", SLG},        {"slgdoor", SLG},
    };
    CityStage stage{atGuideStep(1)};
    numberTheLocks(stage);
    // Throws away what entering the city sent, so the check at the end sees only what the jumps
    // send.
    stage.takeSent();
    for (const auto& [name, feature] : jumps) {
        checkJumpWithType(name);
        EXPECT_EQ(takeToasts(stage), lockOf(feature)) << name;
    }
    checkJumpWithType("goNowhere");
    // This one is held back by the player's level, not by a step of the guide, and so has a text
    // of its own.
    checkJumpWithType("goToWeaponGacha");
    stage.frame();
    EXPECT_TRUE(stage.toasted("Opens at level 25."));
    // With the guide done, the cat shop gets past its lock and meets the next condition, a guild.
    user().next_guide_step_ = 0;
    checkJumpWithType("goToCatShop");
    stage.frame();
    EXPECT_TRUE(stage.toasted(Language::getLanText("ComFuncJoinGuild")));
    EXPECT_THAT(stage.takeSent(), IsEmpty());
    // A refused jump must not leave its shop noted for a later visit.
    EXPECT_EQ(stage.city().gotoShopType, "");
}

TEST(City, EveryDoorOpensSomethingOrSaysWhyNotAndThenSendsNothing) {
    TestStage stage{account().full(), {.settings = {.featureLevel = 4}}};
    for (const char* door :
         {"btnFight",  "btnStamina",  "btnGold",     "btnCoin",    "playBtn",       "heroBtn",      "templeBtn",
          "starBtn",   "gemDigBtn",   "haremBtn",    "friendBtn",  "packBtn",       "godWeaponBtn", "emailBtn",
          "recordBtn", "activityBtn", "awardBtn",    "vipGiftBtn", "chargeRBtn",    "smithy",       "armoury",
          "tavern",    "expedition",  "dailyTrials", "palace",     "rankings",      "market",       "guild",
          "arena",     "killGeneral", "worship",     "worldMap",   "fristChargeBtn"}) {
        enterCity(stage);
        stage.takeSent();
        // A toast is recognised by the child it adds to the scene or its content, so both are
        // counted before the touch.
        const size_t thingsAtFirst = stage.scene().children().size() + stage.scene().content().children().size();
        // Triggers the button directly, so doors that are off screen or covered can be tried as
        // well.
        ComFunc::getCity()->button(door)->triggerTouch();
        // Counted before settle, which may give a toast the time to disappear.
        const bool toasts = stage.scene().children().size() + stage.scene().content().children().size() > thingsAtFirst;
        stage.settle();
        // A door may open a layer in the city or push a whole scene.
        const bool opened = stage.isOpen<CLayerBase>() || the<Director>().sceneCount() > 1;
        EXPECT_TRUE(opened || (toasts && stage.takeSent().empty())) << door;
        the<Director>().popToRoot();
    }
}

TEST(City, EachEventsDoorOpensItsScreen) {
    // Pairs each event with its door and with the check for its screen, kept as a member function
    // pointer because the screen is a template argument.
    const std::tuple<const char*, const char*, bool (TestStage::*)()> events[]{
        {"card_god", "wuShengBtn", &TestStage::isOpen<WuShengComeLayer>},
        {"time", "timeComeBtn", &TestStage::isOpen<TimeComeLayer>},
        {"lottery", "snatch", &TestStage::isOpen<SnatchMianLayer>},
        {"jackpot", "zhaoCaiBtn", &TestStage::isOpen<ZhaoCaiLayer>},
        {"limit_gacha_open", "timeGachaBtn", &TestStage::isOpen<PrayGodOrderLayer>}};
    TestStage stage{account().full()};
    for (const auto& [event, door, isOpen] : events) {
        enterDuring(stage, event);
        stage.tap(door).settle().wait(0.3);
        EXPECT_TRUE((stage.*isOpen)()) << event;
        the<Director>().popToRoot();
    }
}

TEST(City, AnEventThatEndsShowsHimFirstWhatHeWonInItsLastSecond) {
    TestStage stage{account().full()};
    enterDuring(stage, "limit_gacha_open");
    stage.tap("timeGachaBtn").settle().wait(0.3);
    // The draw is made while the event still runs, and its show then goes on past the end.
    toLastSecondOf(stage, "limit_gacha_open");
    stage.tap("oneNode").settle().wait(3);
    // Taps the show along until its button appears. The limit of 40 taps, about 16 seconds, keeps
    // a stuck show from looping for ever.
    for (int taps = 0; taps < 40 && !stage.shows("surBtnNode"); ++taps) stage.tap(Point{667, 65}).wait(0.4);
    ASSERT_TRUE(stage.shows("surBtnNode"));
    stage.wait(1).tap("surBtnNode").settle().wait(2);
    EXPECT_FALSE(stage.isOpen<CLayerBase>());

    enterDuring(stage, "jackpot");
    stage.tap("zhaoCaiBtn").settle().wait(0.3);
    toLastSecondOf(stage, "jackpot");
    // A change in this number tells that the roll has been paid for, whatever the amount is.
    const std::string purse = stage.text("restNum");
    stage.tap("btnRoll").waitUntil([&] { return stage.text("restNum") != purse; });
    stage.wait(2.5);
    EXPECT_TRUE(stage.isOpen<ZhaoCaiLayer>()) << "its number has only just been complete";
    stage.waitUntil([&] { return !stage.isOpen<ZhaoCaiLayer>(); });
    // The first tap after the screen has closed by itself is swallowed, and the second one, below,
    // opens the smithy.
    stage.wait(0.2).tap("smithy").settle();
    EXPECT_FALSE(stage.isOpen<CLayerBase>()) << "he was still tapping there";
    stage.tap("smithy").settle();
    EXPECT_TRUE(stage.isOpen<SmithyEqList>());
}

TEST(City, TheWaysToAThingArriveAtTheirScreens) {
    const std::pair<const char*, bool (TestStage::*)()> ways[]{
        {"leader_equip", &TestStage::isOpen<MainHeroLayer>},
        {"leader_decoration", &TestStage::isOpen<MainHeroDecorationNode>},
        {"god_wep", &TestStage::isOpen<GodWeaponLayer>},
        {"pvp", &TestStage::isOpen<PvpSelectNode>},
        {"warTime", &TestStage::isOpen<ShopLayer>},
        {"blacksmith_wep", &TestStage::isOpen<SmithyEqList>},
        {"gemDig", &TestStage::isOpen<GemDigScene>}};
    TestStage stage{account().full()};
    for (const auto& [way, hasArrived] : ways) {
        enterCity(stage);
        // Makes sure that the screen is not left over from the way before, which would let the
        // check after the jump pass by itself.
        ASSERT_FALSE((stage.*hasArrived)()) << way;
        ComFunc::jumpFunction(way, [] {});
        stage.settle();
        EXPECT_TRUE((stage.*hasArrived)()) << way;
        the<Director>().popToRoot();
    }
}

TEST(City, ANoticeLeadsToTheTokensWhileTheirEventRuns) {
    CityStage stage{account().full()};
    // Tells whether the jump called back, which it does only when it reaches its goal.
    const auto goThere = [&] {
        bool arrived = false;
        ComFunc::jumpFunction("card_craft2", [&] { arrived = true; });
        stage.settle();
        return arrived;
    };
    the<UserData>().setActiveTime({{"card_craft2", window(-20, -10)}});
    EXPECT_FALSE(goThere() || stage.isOpen<MessageCompositionNode>());
    the<UserData>().setActiveTime({{"card_craft2", window(-20, 10)}});
    EXPECT_TRUE(goThere() && stage.isOpen<MessageCompositionNode>());

    stage.tap("btnHelp").settle();
    // Ends the event while the help lies over the screen. The screen has to wait, and closes once
    // the back key has taken the help away.
    the<UserData>().closeWindow("card_craft2");
    stage.wait(3);
    EXPECT_TRUE(stage.isOpen<MessageCompositionNode>()) << "he is still reading";
    the<Input>().backKey();
    stage.wait(2);
    EXPECT_FALSE(stage.isOpen<CLayerBase>());
}

TEST(City, JumpsFromOtherScenesRunOnceOnTheReturn) {
    CityStage stage{atGuideStep(1)};
    numberTheLocks(stage);
    the<Director>().push<BaseScene>();
    the<Director>().push<BaseScene>();
    stage.frame();
    // Nobody pops the scenes here: setPoPRootSceneJump does it. The jump set by type and the one
    // set by name both run, in this order, while goToHero is replaced by the later goToStar.
    the<JumpFunc>().setJumpType(enJumpType::TempleStren);
    setPoPRootSceneJump("goToHero");
    setPoPRootSceneJump("goToStar");
    stage.frames(2);
    EXPECT_EQ(the<Director>().sceneCount(), 1u);
    EXPECT_EQ(takeToasts(stage), lockOf(Feature::temple) + lockOf(Feature::star));

    the<Director>().push<BaseScene>();
    stage.frame();
    // This jump brings up no lock, but it must be used up on the return like the others.
    the<JumpFunc>().setJumpType("1_1");
    the<Director>().popToRoot();
    stage.frames(2);
    EXPECT_EQ(takeToasts(stage), "");
    EXPECT_FALSE(the<JumpFunc>().willJump());
}

TEST(City, TheTutorialKeepsTheActivitiesShutAndTheirKeyWaits) {
    CityStage stage{account()};
    user().second_newbie_ = true;
    // The activities stay shut, but the key of the wanted one is kept until activityBtn is tapped,
    // which uses it up.
    checkJumpWithType("goToActivitySoul");
    EXPECT_EQ(stage.city().gotoActivityType, "soul_sale");
    user().second_newbie_ = false;
    stage.tap("activityBtn");
    EXPECT_EQ(stage.city().gotoActivityType, "");
}

TEST(City, ANewFashionSwapsTheMapWithItsMarksAtOnce) {
    CityStage stage{atGuideStep(1)};
    Weak<Node> map = stage.city().cityMap();
    // The fashion is the one already worn, so the map must stay the same node. Only a different
    // value, as in the next merge, replaces it.
    stage.merge(R"({"property": {"city_fashion": "-1", "next_guide_step": 1}})");
    EXPECT_TRUE(map);
    stage.merge(R"({"property": {"city_fashion": "17_fashion", "next_guide_step": 1}})");
    EXPECT_FALSE(map);
    // The new map must have its locks, its statue and its hidden armoury at once, with no refresh
    // asked for by the test.
    EXPECT_TRUE(stage.isLocked("smithy") && stage.shows("statue") && !stage.shows("armoury"));
}

TEST(City, TheNoticesOpenAtTheLoginButNotInTheTutorial) {
    for (const bool inTutorial : {false, true}) {
        TestStage stage{inTutorial ? account().inTutorial(5) : account()};
        // Not done through enterCity, which would remove the very notices this test looks for.
        the<Director>().replace(makeMainScene());
        stage.frame();
        EXPECT_EQ(stage.isOpen<NoticeLayer>(), !inTutorial);
    }
}

TEST(City, TheHostsAnswerShowsItsButtonOnEnglishEditionsOnly) {
    TestStage stage{account()};
    stage.host().target = TargetSystem::android;
    enterCity(stage);
    // On this platform alone the host is not asked; the question needs the English edition set
    // below.
    EXPECT_THAT(stage.host().argumentsOf("SubmitData"), IsEmpty());

    the<MyApp>().MYPlatform = "android_en";
    enterCity(stage);
    stage.host().callBack("SubmitData", "callback", "1,3,0,1");
    EXPECT_TRUE(stage.wait(1.5).shows("fbBtn/redTip"));
    // The tap takes the mark away and hands the player's id and area to the host.
    EXPECT_FALSE(stage.tap("fbBtn").wait(1).shows("fbBtn/redTip"));
    EXPECT_THAT(stage.host().argumentsOf("ShowFBAction"), ElementsAre(Json::array({user().uid_, user().areaid_})));
}

TEST(CityLeaderNode, ShowsTheExperienceAndReactsAHundredPointsLeftOfItsGround) {
    CityStage stage{account()};
    // The bar shows the experience gathered as a share of that plus what is still needed: 200 /
    // (200 + 800) is 20 percent. A value of -1 fills it, whatever the gap says.
    for (const auto& [gathered, percent] : {std::pair{200, 20}, {-1, 100}}) {
        user().now_lv_exp_ = gathered;
        user().next_lv_gap_ = 800;
        stage.city().refreshInfo();
        EXPECT_NEAR(stage.get<ProgressBar>("leaderExp").percent(), percent, 0.01);
    }
    // Measured from the right edge of the ground: 90 points inside it is still within the dead
    // hundred, so the tap there does nothing.
    const Point end{stage.get("infoBg").worldBox().right(), 700};
    stage.tap(end - Point{90, 0});
    EXPECT_FALSE(stage.isOpen<PlayerInfoLayer>());
    // A finger that strays 11 points no longer counts as a tap, while 10 points still open the
    // layer.
    stage.press({20, 700}).moveTo({31, 700}).release();
    EXPECT_FALSE(stage.isOpen<PlayerInfoLayer>());
    stage.press({20, 700}).moveTo({30, 700}).release();
    EXPECT_TRUE(stage.isOpen<PlayerInfoLayer>());
}

TEST(CityGuide, PointsAtEachStopOnceAndScrollsItIntoView) {
    {
        CityStage stage{account().inTutorial(14)};
        stage.waitUntil([] { return NewbieDialog::getMyStep() == 2; }, 5).wait(0.5);
        EXPECT_THAT(stage.all<Label>(),
                    testing::Contains(testing::Property(&Label::text, Language::getLanText("HeroListTip1"))));
        stage.shot("CityGuide");
        // While the guide points at something, a tap on another button must not get through.
        stage.tap("awardBtn");
        EXPECT_FALSE(stage.isOpen<AwardLayer>());
    }
    CityStage stage{account()};
    // Both steps have to be set before myNewBie, which starts the guide from them.
    NewbieDialog::setOpenStep("3_4");
    NewbieDialog::setMyOpenStep(1);
    stage.city().myNewBie();
    stage.waitUntil([] { return NewbieDialog::getMyOpenStep() == 2; }, 5).wait(0.5);
    // The guide has scrolled the map itself, since the test never does.
    EXPECT_EQ(stage.get("n1Node").pos.x, -480);
    stage.shot("CityGuideGuild");
    // Tapping the building pointed at ends this guide.
    stage.tap("guild").settle();
    EXPECT_EQ(NewbieDialog::getOpenStep(), NewbieDialog::noGuide);
}

TEST(CityGuide, HidesTheCityAtTheFirstStepOnlyWhileTheTutorialRuns) {
    TestStage stage{account().inTutorial(1)};
    the<Director>().replace(makeMainScene());
    stage.frame();
    City& city = *ComFunc::getCity();
    EXPECT_FALSE(city.visible);
    // The city shows itself again only when myNewBie looks at the flag once more.
    user().newbie_ = false;
    city.myNewBie();
    EXPECT_TRUE(city.visible);
}

TEST(FirstTopUp, IsClaimedOnceAndItsButtonGoes) {
    walkOnABadLine({.player = account().coin(0).with([](Account& player) { player.property.has_charged = 1; }),
                    .steps = {{enterCity},
                              {[](TestStage& stage) { stage.tap("fristChargeBtn"); }},
                              {[](TestStage& stage) { stage.tap("haveBtn"); }}},
                    .arrived = [](TestStage& stage) {
                        // Exactly one award: a claim paid twice would leave 160.
                        EXPECT_EQ(stage.savedCount("19_card_patch"), 80);
                        EXPECT_FALSE(stage.isOpen<ChargeFristLayer>() || stage.shows("fristChargeBtn"));
                    }});
}

TEST(FirstTopUp, ShowsItsAwardsAlsoAfterABattleToWhoHasNeverAskedInTheCity) {
    TestStage stage{account()};
    // Opened without ever entering the city, so the layer has to get the list of awards by itself.
    open<ChargeFristLayer>(stage.scene(), WeakCallback<>{});
    stage.settle();
    EXPECT_EQ(stage.all<ComStuffHead>().size(), 4u);
}

TEST(FirstTopUp, CannotBeClaimedWithoutToppingUp) {
    CityStage stage{account().coin(0)};
    stage.tap("fristChargeBtn").settle();
    // Sent past the window's button, so that it is the server that has to refuse.
    stage.all<ChargeFristLayer>().at(0)->send(Req::MainGetFirstChargeAward);
    stage.settle();
    EXPECT_TRUE(stage.toasted("Top up first."));
    EXPECT_EQ(stage.savedCount("coin"), 0);
    stage.tap("cBtn");
    EXPECT_FALSE(stage.isOpen<ChargeFristLayer>());
}
