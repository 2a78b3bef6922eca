/*
 * Checks the guides that lead a player by the hand: the numbered steps of the tutorial, the open
 * guides named by a text such as "6_9", the pointer that both use, the pictures of unlocked
 * features and the story dialogs. A stage with two buttons offers steps, taps and reads back which
 * callbacks ran, in which order. Tutorial steps depend on the step that the server holds and on a
 * sub-step kept by the client; open guides have a pair of their own. Most tests end by asking
 * whether the screen is still blocked, as a blocker left behind would stop the player.
 */
#include <gmock/gmock.h>

#include "app/Common/Buttons/QVButton.h"
#include "app/Common/Screens/BaseScene.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Language/Language.h"
#include "app/Screens/HomeStage.h"
#include "app/scenes/Guild/GuildStage.h"
#include "app/scenes/Newbie/NewbieDialog.h"
#include "app/scenes/Newbie/UnlockPictures.h"
#include "engine/text/Label.h"
#include "engine/widgets/ScrollView.h"
#include "server/Refusal.h"

using namespace NewbieDialog;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr char hint[] = "Heroes gather at the tavern. Tap it, and see who answers your call!";
// Three pages, each with a left and a right figure. The leading "name，" is replaced by the
// player's name on a line of its own, an empty content marks the one who listens, and an empty id
// leaves the place without a portrait.
constexpr char talk[] = R"([
    [{"id": "2_card", "content": "name，the rebels are at the garden wall. Will you stand with us?"}, {"id": "leader"}],
    [{"id": "2_card", "content": ""}, {"id": "leader", "content": "To the last. Lead the way!"}],
    [{"id": "1_card", "content": "Onward!"}, {"id": ""}]])";

// Handles its touches itself.
struct Plain final : Node {
    bool touchBegan(const Touch&) override {
        onTouch();
        return true;
    }
    Callback<> onTouch;
};

// Two buttons on a screen; what happens is written into `heard`.
struct GuideStage : HomeStage {
    explicit GuideStage(const TestAccount& player = account(), const Stage::Options& options = {})
        : HomeStage(player, options) {
        wait(0.5);
    }

    // The screen owns the button, so the reference holds until the button is removed or the stage
    // ends.
    QVButton& addButton(const std::string& name, Point at) {
        auto& button = screen.add<QVButton>("IMGUI/Common/anniu2.png");
        button.pos = at;
        button.onClick = hear(name);
        return button;
    }
    // The callback keeps a pointer to this stage and a copy of the text, so it must not run after
    // the stage is gone.
    Callback<> hear(const std::string& what) {
        return [this, what] { heard.push_back(what); };
    }
    void offerSteps(GuideSteps steps) {
        // The wait is longer than the hand needs to arrive, so a tap straight after this call
        // already counts.
        offer(screen, [steps] { return steps; });
        wait(0.6);
    }
    void moveServerTo(int step) { merge(Json{{"property", {{"newbie", true}, {"newbie_step", step}}}}.dump()); }
    bool points() { return shows("guidePointer"); }
    // Either of the two touch layers is enough to keep the player's taps away from the screen.
    bool blocked() { return BaseScene::current()->touchLayer().visible || BaseScene::current()->touchLayer1().visible; }
    // Taps where the pointer stands, not where the target is; the two can differ when the target
    // lies outside the window.
    void tapRing() { tap(get("guideRing").parent()->toWorld({})); }

    std::vector<std::string> heard;
    // Members are set up in this order: the screen must stand before the buttons that are added to
    // it, and all of them before the wait in the constructor's body.
    Node& screen = add<Node>();
    QVButton& target = addButton("target", {400, 300});
    QVButton& other = addButton("other", {900, 300});
};

}  // namespace

TEST(Tutorial, AnOfferFiresOnlyAtItsStepAndSubStep) {
    struct Case {
        int serverStep, myStep, addstep;
        bool fires;
    };
    GuideStage stage{account().inTutorial(2)};
    // A step fires when the server's step matches and the stored sub-step plus addstep gives
    // myStep. From 0, addstep 2 reaches sub-step 2, but addstep 1 doesn't; server step 3 fails
    // against 2, and sub-step 0 isn't 0 + 1.
    for (const Case& one :
         {Case{2, 1, 1, true}, {2, 2, 2, true}, {2, 2, 1, false}, {3, 1, 1, false}, {2, 0, 1, false}}) {
        // The cases share one stage, so the sub-step and the pointer of the last one have to go
        // first.
        setMyStep(0);
        clearNode();
        stage.offerSteps(
            {{.serverStep = one.serverStep, .myStep = one.myStep, .touchNode = stage.target, .addstep = one.addstep}});
        EXPECT_EQ(stage.points(), one.fires);
        EXPECT_EQ(getMyStep(), one.fires ? one.myStep : 0);
    }
}

TEST(Tutorial, KeepsTheSubStepOfOneStepAndResumesFromTheTable) {
    GuideStage stage{account().inTutorial(12)};
    setStepStep();
    // Sub-steps may be negative. The first entry stores -2, and the second then finds -2 + 1 = -1
    // and fires within the same offer.
    stage.offerSteps({{12, -2, stage.target}, {12, -1, stage.other}});
    EXPECT_EQ(getMyStep(), -1) << "the second offer sees what the first has stored";

    stage.moveServerTo(23);
    EXPECT_EQ(getMyStep(), 0);
    setMyStep(4);
    // Within the same server step a second call leaves the 4 alone. A new login drops it, and the
    // sub-step is 0 again.
    setStepStep();
    EXPECT_EQ(getMyStep(), 4);
    stage.logInAgain();
    EXPECT_EQ(getMyStep(), 0);
}

TEST(Tutorial, OutsideItOnlyTheOpenGuidesDelayCalls) {
    GuideStage stage;
    showNewbieDelay(stage.screen, 0.2, stage.hear("tutorial"));
    showOpenNewbieDelay(stage.screen, 0.2, stage.hear("open"));
    // Both pointers name the very step that is current, and still nothing appears: outside the
    // tutorial the current step alone doesn't make a guide.
    showNewbieT(stage.screen, {getServerStep(), 1, stage.target});
    showOpenNewbie(stage.screen, {noGuide, 1, stage.target});
    EXPECT_FALSE(stage.blocked());
    stage.wait(1);
    EXPECT_THAT(stage.heard, ElementsAre("open"));
    EXPECT_FALSE(stage.points());
}

TEST(Tutorial, OnlyTheTargetCanBeTouchedAndOnlyOnceTheHandIsThere) {
    GuideStage stage{account().inTutorial(5)};
    showNewbieT(stage.screen, {5, 1, stage.target, hint, stage.hear("completion")});
    // After 0.1 seconds the hand is still on its way, and both taps are swallowed without a toast.
    // At 0.4 seconds a tap beside the target is answered with one.
    stage.wait(0.1).tap(stage.target).tap(stage.other);
    EXPECT_FALSE(stage.toasted(Language::getLanText("FightNewbieTip6")));
    stage.wait(0.3).tap(stage.other);
    EXPECT_TRUE(stage.toasted(Language::getLanText("FightNewbieTip6")));
    EXPECT_THAT(stage.heard, IsEmpty());

    // The second tap on the target and the one beside it add nothing to the list: the pointer has
    // gone, but the blocker stays until the next offer.
    stage.tap(stage.target).tap(stage.target).tap(stage.other);
    EXPECT_THAT(stage.heard, ElementsAre("completion", "target"));
    EXPECT_FALSE(stage.points());
    stage.offerSteps({});
    EXPECT_FALSE(stage.blocked()) << "the next screen has nothing to offer";
}

TEST(Tutorial, TheBlockerStaysAfterAStepUnlessItsChainEndsThere) {
    GuideStage stage{account().inTutorial(1)};
    // Each row gives a step, the sub-step that is tapped, and whether the blocker outlives the
    // tap. It goes where the chain of sub-steps ends.
    for (const auto& [step, subStep, stays] :
         {std::tuple{2, 5, false}, {13, 4, true}, {3, 1, false}, {4, 5, true}, {16, 5, false}, {7, 4, true}}) {
        stage.moveServerTo(step);
        // One less than the sub-step on offer, so that exactly this one is due: for {13, 4} it
        // stores 3.
        setMyStep(subStep - 1);
        stage.offerSteps({{step, subStep, stage.target}});
        stage.tap(stage.target);
        EXPECT_EQ(stage.blocked(), stays) << step << ", " << subStep;
    }
    // The last row, {7, 4}, left the blocker up. Here an empty offer doesn't lift it, unlike in
    // step 5 above, because more of the chain is expected.
    stage.offerSteps({});
    EXPECT_TRUE(stage.blocked()) << "steps that belong together";
}

TEST(Tutorial, AFreeStepOnlyLeavesAHandUntilTheNextFires) {
    GuideStage stage{account().inTutorial(5)};
    stage.offerSteps({{.serverStep = 5, .myStep = 1, .touchNode = stage.target, .stopNext = true}});
    // With stopNext the touch beside the target goes through to the other button, and the hand
    // remains as a mere hint.
    stage.tap(stage.other);
    EXPECT_THAT(stage.heard, ElementsAre("other"));
    EXPECT_TRUE(stage.target.seek("guideHand"));
    stage.offerSteps({{5, 2, stage.other}});
    EXPECT_FALSE(stage.target.seek("guideHand"));
}

TEST(Pointer, ActivatesEachKindOfTargetInItsOwnOrder) {
    GuideStage stage;
    const auto pointAndTap = [&](GuideStepParams step) {
        // Each call sets its own completion and empties the list on return, so the three results
        // don't mix.
        step.callback = stage.hear("completion");
        showTint(stage.screen, step);
        stage.wait(0.4);
        stage.tapRing();
        EXPECT_FALSE(stage.points());
        return std::exchange(stage.heard, {});
    };
    auto& plain = stage.screen.add<Plain>();
    plain.size = {100, 100};
    plain.touch = TouchMode::swallows;
    plain.onTouch = stage.hear("plain");
    Node& holder = stage.screen.add<Node>();
    // The other button moves into a plain node, so the pointer is given a holder and has to find
    // the button inside it.
    holder.add(stage.other.detach());

    // A node that handles its own touches acts before the completion, while a button acts after
    // it. An openCallback takes the place of both.
    EXPECT_THAT(pointAndTap({.touchNode = plain}), ElementsAre("plain", "completion"));
    EXPECT_THAT(pointAndTap({.touchNode = holder}), ElementsAre("completion", "other"));
    EXPECT_THAT(pointAndTap({.touchNode = stage.target, .openCallback = stage.hear("instead")}),
                ElementsAre("instead"));
}

TEST(Pointer, LeavesItsTargetToTheQuickTapsThatFollow) {
    GuideStage stage;
    showTint(stage.screen, {.touchNode = stage.target});
    // The first tap, after 0.4 seconds, goes through the pointer. The next two follow at 0.2
    // seconds and must reach the button itself, without being lost.
    for (const double pause : {0.4, 0.2, 0.2}) stage.wait(pause).tap(stage.target);
    EXPECT_THAT(stage.heard, ElementsAre("target", "target", "target"));
}

TEST(Pointer, MayLetOtherTouchesPass) {
    GuideStage stage;
    showTint(stage.screen, {.touchNode = stage.target, .bSwallow = false});
    stage.wait(0.4).tap(stage.other);
    EXPECT_THAT(stage.heard, ElementsAre("other"));
    EXPECT_FALSE(stage.shows("toast"));
    EXPECT_TRUE(stage.points());
}

TEST(Pointer, PutsItsTextAtTheFirstPlaceThatFits) {
    GuideStage stage;
    // Each pair is a target's place and the offset expected there. Above is tried first, then
    // below near the upper edge, then right and left where neither fits.
    for (const auto& [at, offset] : {std::pair<Point, Point>{{600, 300}, {0, 100}},
                                     {{600, 690}, {0, -150}},
                                     {{100, 690}, {80, 0}},
                                     {{1250, 300}, {-80, 0}}}) {
        stage.target.pos = at;
        showTint(stage.screen, {.touchNode = stage.target, .text = hint});
        const Node& box = stage.wait(0.1).get("guideBox");
        // The box is placed by its centre, so beside the target half its width is added: at x =
        // 100 the centre lies at 100 + 80 + width / 2, and the edge stays 80 away.
        const float beside = offset.x > 0 ? box.size.width / 2 : offset.x < 0 ? -box.size.width / 2 : 0;
        EXPECT_EQ(box.pos, at + offset + Point(beside, 0));
    }
}

TEST(Pointer, ItsTextLeavesThePriceInSight) {
    GuideStage stage;
    auto& price = stage.screen.add<Label>("50", TextStyle{.size = 24});
    const auto isHidden = [&] { return !stage.get("guideBox").worldBox().intersected(price.worldBox()).empty(); };
    // The price is put above, below and to the right of the target, each a place that the text
    // might take, so the text has to move to another one.
    for (const Point place : {Point{0, 70}, {0, -130}, {200, 0}}) {
        price.pos = stage.target.pos + place;
        showTint(stage.screen, {.touchNode = stage.target, .text = hint});
        stage.wait(0.1);
        EXPECT_FALSE(isHidden()) << place.x << " " << place.y;
    }
}

TEST(Pointer, CanBeFollowedWhereverItsTargetLiesInAnyWindow) {
    for (const Size window : {designSize, Size{1024, 768}, Size{1280, 600}}) {
        GuideStage stage{account(), {.window = window}};
        // With a scale other than 1, a mix-up of the screen's own coordinates with those of the
        // world would show.
        stage.screen.setScale(0.9f);
        // The last two places can lie outside the window, and the target goes there after the
        // pointer has appeared. The ring has to follow, yet stay within the scene.
        for (const Point at : {Point{400, 300}, {60, 10}, {1400, 820}, {2500, -400}}) {
            showTint(stage.screen, {.touchNode = stage.target, .text = hint, .deltaPt = {0, 200}});
            stage.wait(0.2);
            stage.target.pos = at;
            stage.wait(0.2);
            EXPECT_TRUE(stage.scene().worldBox().contains(stage.get("guideRing").parent()->toWorld({})));
            // The target itself may be reported for lying outside, as the test put it there. Any
            // other complaint fails, and an empty list passes.
            EXPECT_THAT(stage.blemishes(), testing::Each(testing::HasSubstr("the control")));
            stage.tapRing();
            EXPECT_THAT(std::exchange(stage.heard, {}), ElementsAre("target"));
        }
    }
}

TEST(OpenGuide, RunsFromStepToStepUntilItsEnd) {
    GuideStage stage;
    auto& list = stage.screen.add<ScrollView>();
    // The steps are listed backwards on purpose: the sub-step number decides which one fires, not
    // the place in the list.
    const GuideSteps steps{{.serverStep = "6_9", .myStep = 3, .touchNode = stage.target, .myEnd = true},
                           {.serverStep = "6_9", .myStep = 2, .touchNode = stage.other, .myPotEnd = true},
                           {.serverStep = "6_9",
                            .myStep = 1,
                            .touchNode = stage.target,
                            .tableView = &list,
                            .cityMapScroll = stage.hear("scroll")}};
    setOpenStep("6_9");
    stage.offerSteps(steps);
    // The list can't be scrolled while the pointer stands on the target; the tap gives it free
    // again.
    EXPECT_TRUE(list.touchLock.held());
    stage.tapRing();
    EXPECT_FALSE(list.touchLock.held());
    EXPECT_TRUE(stage.blocked());

    // Naming the running guide again doesn't start it over: the next offer fires sub-step 2, not
    // 1.
    setOpenStep("6_9");
    stage.offerSteps(steps);
    stage.tapRing();
    // After a step with myPotEnd the player may do as he likes, but the guide is still open and
    // goes on with sub-step 3, whose myEnd closes it.
    EXPECT_FALSE(stage.blocked());
    EXPECT_EQ(getOpenStep(), "6_9");

    stage.offerSteps(steps);
    stage.tapRing();
    EXPECT_FALSE(stage.blocked());
    EXPECT_EQ(getOpenStep(), noGuide);
    EXPECT_THAT(stage.heard, ElementsAre("scroll", "target", "other", "target"));
    // Once the guide has ended, opening it again begins at sub-step 0.
    setOpenStep("6_9");
    EXPECT_EQ(getMyOpenStep(), 0);
}

TEST(OpenGuide, SoonGivesWayWhenWhatItsNextStepNeedsIsRefused) {
    GuideStage stage;
    setOpenStep("2_10");
    stage.offerSteps({{"2_10", 1, stage.target}});
    stage.tapRing();
    EXPECT_TRUE(stage.blocked());
    // The refusal stands for data that the next screen can't do without. The blocker has to go
    // within a second, while the guide keeps its name for another try.
    stage.fail(Req::PvpGetPvpInfo, Fault::refuse(ReturnCode::toast));
    GuildSender(stage).ask(Req::PvpGetPvpInfo);
    stage.wait(1);
    EXPECT_FALSE(stage.blocked());
    EXPECT_EQ(getOpenStep(), "2_10") << "it goes on when he tries again";
}

TEST(OpenGuide, ATimedPointerShowsNoHandAndEndsIt) {
    GuideStage stage;
    setOpenStep("4_4");
    stage.offerSteps({{.serverStep = "4_4",
                       .myStep = 1,
                       .touchNode = stage.target,
                       .callback = stage.hear("completion"),
                       .myEnd = true,
                       .deleteTime = 3}});
    EXPECT_TRUE(stage.shows("guideRing"));
    EXPECT_FALSE(stage.shows("guideHand"));
    // When the time is up the pointer goes by itself. The completion isn't called, as nobody
    // tapped, but myEnd still closes the guide.
    stage.wait(3);
    EXPECT_FALSE(stage.points() || stage.blocked());
    EXPECT_EQ(getOpenStep(), noGuide);
    EXPECT_THAT(stage.heard, IsEmpty());
}

TEST(Guides, AskTwiceMoreForATapThatCameToNothing) {
    // A number is a step of the tutorial and a text names an open guide; both have to behave
    // alike.
    for (const Json& guide : {Json(4), Json("2_5")}) {
        GuideStage stage{guide.isNumber() ? account().inTutorial(4) : account()};
        if (guide.isText()) setOpenStep(guide.toText());
        stage.offerSteps({{guide, 1, stage.target}});
        // The button does nothing that leads on, so the pointer returns within two seconds of the
        // first tap and again after the second. After the third it stays away.
        stage.tap(stage.target).wait(1);
        EXPECT_FALSE(stage.points());
        stage.wait(1).tap(stage.target);
        EXPECT_THAT(stage.heard, ElementsAre("target", "target")) << guide.dump();
        stage.wait(2).tap(stage.target).wait(2);
        EXPECT_FALSE(stage.points()) << guide.dump();
        EXPECT_EQ(getOpenStep(), noGuide);
    }
}

TEST(Guides, AreNotHeldUpByPicturesThatThePlayerHasWalkedAwayFrom) {
    GuideStage stage{account().inTutorial(3)};
    stage.offerSteps({{.serverStep = 3,
                       .myStep = 1,
                       .touchNode = stage.other,
                       .stopNext = true,
                       .openNewId = {{1015, {{stage.other}}}}}});
    // Another scene covers the one where the pictures are still flying. Back there, step 4 must
    // get its pointer and not wait for them.
    Scene& map = the<Director>().push<Scene>();
    stage.frame();
    the<Director>().pop(map);
    stage.frame();
    stage.moveServerTo(4);
    stage.offerSteps({{4, 1, stage.target}});
    EXPECT_TRUE(stage.points());
}

TEST(Guides, LeaveNoBlockerBehindWhenTheyEndInABattle) {
    GuideStage stage{account().inTutorial(16)};
    // The blocker is up when the battle begins, and the tutorial ends while the battle covers this
    // scene. Nothing here can react until the scene is back, hence the two frames before the
    // check.
    checkNewbieTouch(true);
    Scene& battle = the<Director>().push<Scene>();
    stage.frame();
    stage.merge(R"({"property": {"newbie": false, "newbie_step": 17}})");
    the<Director>().pop(battle);
    stage.frames(2);
    EXPECT_FALSE(stage.blocked());
}

TEST(Guides, NeverLeaveThePlayerWithNothingToTap) {
    using Mishap = void (*)(GuideStage&, const Json& guide);
    // Each mishap leaves a guide in a state from which its target can't be tapped: no target at
    // all, pictures without a target, a target removed while the hand waits, and a hidden one
    // after the tap. A tap on the other button must get through after each.
    const Mishap mishaps[]{
        [](GuideStage& stage, const Json& guide) {
            stage.offerSteps({{guide, 1}});
        },
        [](GuideStage& stage, const Json& guide) {
            stage.offerSteps({{.serverStep = guide, .myStep = 1, .openNewId = {{1015, {{stage.other}}}}}});
            stage.wait(2);
        },
        [](GuideStage& stage, const Json& guide) {
            stage.offerSteps({{guide, 1, stage.target}});
            stage.wait(10);
            EXPECT_TRUE(stage.blocked());
            stage.target.remove();
            stage.frame();
        },
        // The screen that was to go on never opens, and the target is gone.
        [](GuideStage& stage, const Json& guide) {
            stage.offerSteps({{guide, 1, stage.target}});
            stage.tap(stage.target);
            stage.target.visible = false;
            stage.wait(6.1);
        },
    };
    for (const Json& guide : {Json(4), Json("2_5")})
        for (const Mishap& mishap : mishaps) {
            GuideStage stage{guide.isNumber() ? account().inTutorial(4) : account()};
            if (guide.isText()) setOpenStep(guide.toText());
            mishap(stage, guide);
            stage.tap(stage.other);
            EXPECT_THAT(stage.heard, testing::Contains("other")) << guide.dump() << ", mishap " << &mishap - mishaps;
            // An open guide outlives just the last mishap, since its step was tapped and it may go
            // on later. Comparing addresses works because the loop takes the array's elements by
            // reference.
            const bool mayGoOn = guide.isText() && &mishap == std::end(mishaps) - 1;
            EXPECT_EQ(getOpenStep() != noGuide, mayGoOn);
        }
}

TEST(UnlockPictures, FlyToTheirTargetsOneAfterTheOtherBeforeThePointer) {
    GuideStage stage{account().inTutorial(9)};
    stage.target.setScale(0.8f);
    // Id 1006 flies to two targets at once, the first with an offset, and 1019 follows without
    // any.
    const GuideSteps steps{{.serverStep = 9,
                            .myStep = 1,
                            .touchNode = stage.target,
                            .openNewId = {{1006, {{stage.target, {0, 50}}, {stage.other}}}, {1019}}}};
    stage.offerSteps(steps);
    // The same offer again, while the pictures are in the air, must not start a second flight.
    stage.offerSteps(steps);
    EXPECT_EQ(stage.all<UnlockPictures>().size(), 1u);
    stage.wait(1.1);
    std::vector<Point> landed;
    for (const Sprite* picture : stage.all<Sprite>())
        if (picture->file() == "IMGUI/Newbie/6_newpic.png") landed.push_back(picture->pos);
    // {400, 300} plus the offset {0, 50} gives {400, 350}; the other button has no offset and is
    // met at its own place.
    EXPECT_THAT(landed, ElementsAre(Point{400, 350}, Point{900, 300}));
    EXPECT_GT(stage.other.scaleX, 1);

    EXPECT_EQ(stage.wait(0.5).get<Sprite>("unlockPicture").file(), "IMGUI/Newbie/33_newpic.png");
    // The sub-step is stored when the pointer appears, so it stays 0 as long as the pictures run.
    EXPECT_EQ(getMyStep(), 0);
    stage.wait(1.2);
    EXPECT_TRUE(stage.points());
    EXPECT_FALSE(stage.shows("unlockPictures"));
    EXPECT_EQ(getMyStep(), 1);
    // A target swells when its picture lands and has to return to the scale it had, here 0.8, not
    // to 1.
    EXPECT_FLOAT_EQ(stage.target.scaleX, 0.8f);
    for (int id = 1001; id <= 1030; ++id) EXPECT_TRUE(the<Files>().exists(UnlockPictures::fileOf(id))) << id;
}

TEST(Story, TurnsAPageWithEachTapAndEndsOnce) {
    GuideStage stage;
    showStoryDialog(Json::parse(talk), stage.screen, stage.hear("end"));
    // Neither the tap right at the opening nor a drag of 40 units turns the page; the first page
    // is still there.
    stage.tap(stage.target).wait(0.1).drag({400, 300}, {440, 300});
    EXPECT_EQ(stage.text("playerLine"), "Tester,");
    EXPECT_EQ(stage.text("storyText"), "the rebels are at the garden wall. Will you stand with us?");
    EXPECT_EQ(stage.get<Sprite>("rightPortrait").file(), "IMGUI/LogonRes/cPlayer1.png");
    // The figure that listens is darkened, and on its own page it gets its full colour back.
    EXPECT_EQ(stage.get("rightPortrait").tint, (Color{100, 100, 100}));

    stage.tap(stage.target);
    EXPECT_EQ(stage.text("speakerName"), "Tester");
    EXPECT_EQ(stage.text("playerLine"), "");
    EXPECT_EQ(stage.get("rightPortrait").tint, Color());
    stage.tap(stage.target);
    EXPECT_FALSE(stage.shows("rightPortrait"));
    // The third page is the last one, so this tap ends the story, and its callback has run exactly
    // once.
    stage.tap(stage.target);
    EXPECT_THAT(stage.heard, ElementsAre("end"));
    EXPECT_FALSE(stage.shows("story"));
}

TEST(Story, OfARoomReplacesAnOlderPointerAndIsSkippedWhereThereIsNone) {
    GuideStage stage;
    // No room has been chosen yet, and later "who_2" has no story after it. In both cases the
    // callback runs at once, so whatever waits for the story goes on.
    showFightDialog(StoryTime::before, stage.screen, stage.hear("no room"));
    the<DungeonData>().setCurRoomId("who_2");
    showFightDialog(StoryTime::after, stage.screen, stage.hear("no story"));
    EXPECT_THAT(stage.heard, ElementsAre("no room", "no story"));

    showTint(stage.screen, {.touchNode = stage.target});
    the<DungeonData>().setCurRoomId("1_1");
    showFightDialog(StoryTime::before, stage.screen, stage.hear("told"));
    EXPECT_TRUE(stage.shows("story"));
    EXPECT_FALSE(stage.points());
}

SCREENS(Guide) {
    const auto addTarget = [](TestStage& stage) -> Node& {
        auto& button = stage.add<QVButton>("IMGUI/Common/anniu2.png", QVButton::Caption{"Tavern", 28});
        button.name = "guided";
        button.pos = {420, 330};
        // The button removes itself when it is tapped, which gives the tap a visible effect.
        button.onClick = [&button] { button.remove(); };
        return button;
    };
    return {
        {"Guide-pointer",
         [=](TestStage& stage) { showTint(stage.scene(), {.touchNode = addTarget(stage), .text = hint}); }, "guided"},
        {"Guide-story", [](TestStage& stage) { showStoryDialog(Json::parse(talk), stage.scene(), {}); }, "storyPanel"},
        {"Guide-unlock", [](TestStage& stage) { NewOpen({{1001}}, stage.scene(), {}); }, ScreenRow::byItself, 0.8},
    };
}
