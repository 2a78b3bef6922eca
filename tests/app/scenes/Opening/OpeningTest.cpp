// From an empty device through the intro card and the creation of a leader to the tutorial's first step.

#include <gmock/gmock.h>

#include "app/Data/Leader/LeaderData.h"
#include "app/Language/Language.h"
#include "app/Screens/Blemishes.h"
#include "app/scenes/Newbie/NewBieInter.h"
#include "app/scenes/Opening/Opening.h"
#include "app/scenes/UI/Login/CreatePlayerLayer.h"
#include "engine/widgets/TextField.h"
#include "server/Call.h"
#include "server/families/heroes/Army.h"

using namespace testing;
using Language::getLanText;

namespace {

// The condition is tested before a look, so the button is found but not yet pressed; one more look
// would tap it and create the leader.
void toTheChoice(LoginStage& stage) {
    playOpeningUntil(stage, [&] { return stage.shows("sureBtnNode"); });
    stage.settle().wait(0.5);
}

// The field already holds a proposed name, which has to go before the typing starts.
void typeName(LoginStage& stage, std::string_view typed) {
    stage.get<TextField>("nameTextField").setText("");
    stage.tap("nameTextField").type(typed).key(Key::enter);
}

// Compares both sides: the account the server saved and the user the game holds must agree on the
// name and on step 1.
void expectAtTheFirstStep(LoginStage& stage) {
    const Account saved = stage.savedAccount();
    EXPECT_TRUE(saved.hasLeader() && saved.property.newbie);
    EXPECT_EQ(saved.property.newbie_step, 1);
    EXPECT_EQ(stage.user().name_, saved.property.username);
    EXPECT_EQ(stage.user().newbie_step_, 1);
}

// The list of effects keeps growing during a stage, so the result is a total since its start and
// not the number since the last call.
size_t voicesHeard(LoginStage& stage) {
    return size_t(std::ranges::count_if(stage.audio().effects,
                                        [](const std::string& name) { return name.starts_with("sound/hero/a0"); }));
}

}  // namespace

TEST(IntroCard, WaitsTwoSecondsAndIsLeftOnce) {
    TestStage stage;
    int ends = 0;
    stage.add<NewBieInter>(NewBieInter::Texts{"Title", "First", "Second"}).onEnd = [&] { ++ends; };
    // The clock stands at 0.9 seconds here and at 1.8 when the next line taps, just short of the
    // two seconds. A second later the next text has come by itself.
    EXPECT_EQ(stage.wait(0.9).text("text"), "First");
    stage.wait(0.9).tap("introCard").wait(1);
    // Joining both labels also proves that the title is blank by now.
    EXPECT_EQ(stage.text("title") + stage.text("text"), "Second");
    EXPECT_EQ(ends, 0) << "the tap came too early";
    // Two taps at once and a third during the fading must still call `onEnd` a single time.
    stage.tap("introCard").tap("introCard").wait(0.4).tap("introCard").wait(1);
    EXPECT_EQ(ends, 1);
    EXPECT_FALSE(stage.isOpen<NewBieInter>());
}

TEST(Opening, ANewPlayerCreatesALeaderBeforeAnyBaseDataAndNeverAgain) {
    // Declared outside the block so that it outlives the first stage. The second stage opens the
    // same folder and thus starts on a device that has been used.
    TempFolder device;
    {
        NewcomerStage stage({.stage = {.writable = device.path()}});
        toTheChoice(stage);
        // The exact list shows that nothing else was asked for before the choice, base data
        // included.
        EXPECT_THAT(stage.requests(),
                    ElementsAre(Req::KREQOpenId, Req::KREQLOGIN, Req::KREQCONFIGLIST, Req::MainGetName));
        EXPECT_FALSE(stage.shows("logonLayer") || stage.shows("loadBar"));
        EXPECT_EQ(stage.audio().music, "sound/main.mp3");
        // The space and the emoji are dropped from what is typed, which leaves "小乔_".
        typeName(stage.click("tab2"), "小 乔_😀");
        playOpening(stage);

        expectAtTheFirstStep(stage);
        EXPECT_EQ(stage.user().name_, "小乔_");
        EXPECT_EQ(the<LeaderData>().getLeaderInfo().leader_id_, "2_leader");
        EXPECT_THAT(stage.savedAccount().state<Army>().heroes, IsEmpty());
    }
    NewcomerStage stage({.stage = {.seed = 2, .writable = device.path()}});
    playOpening(stage);
    // The leader is found at the login, so the second start has no name to ask for.
    EXPECT_THAT(stage.requests(), Not(Contains(Req::MainGetName)));
    EXPECT_EQ(stage.user().name_, "小乔_");
}

TEST(Opening, BothLeadersShareOnePlaceInTheirListsOfNames) {
    NewcomerStage stage;
    stage.server().serve(Req::MainGetName, [](Call& call) {
        call.result(Json::parse(R"({"male": ["A", "B b", "C"], "female": ["X", "Y"]})"));
    });
    toTheChoice(stage);
    EXPECT_EQ(voicesHeard(stage), 1u) << "with the lists, not for the first selection";
    std::string proposed = stage.text("nameTextField");
    // Each press moves the shared place on by one, and a place past the end of the current list
    // becomes 0. After the second A at place 0, tab2 gives Y at 1, tab1 gives C at 2, and tab2
    // finds no place 3 among two names and gives X. "B b" loses its space on the way.
    for (const char* button : {"nameBtnNode", "nameBtnNode", "nameBtnNode", "tab2", "tab1", "tab2"})
        proposed += " " + stage.click(button).text("nameTextField");
    EXPECT_EQ(proposed, "A Bb C A Y C X");
    // One voice came with the lists and one with each of the three changes of tab; the name button
    // is silent.
    EXPECT_EQ(voicesHeard(stage), 4u);
    EXPECT_TRUE(stage.shows("cPlayer2") && !stage.shows("cPlayer1"));
}

TEST(Opening, EitherButtonAsksAgainForListsThatWereRefused) {
    NewcomerStage stage;
    stage.server().serve(Req::MainGetName, [](Call& call) { call.result(Json::object()); });
    // The first refusal meets the request that comes with the choice, the second the one sent by
    // sureBtnNode. The request of nameBtnNode gets through and receives an object without lists.
    stage.fail(Req::MainGetName, Fault::refuse(11), 2);
    toTheChoice(stage);
    EXPECT_FALSE(stage.click("sureBtnNode").shows("nameTextField"));
    EXPECT_EQ(stage.click("nameBtnNode").text("nameTextField"), "str") << "the fallback of an empty list";
}

TEST(Opening, ABlankOrTakenNameLeavesTheChoiceOpen) {
    NewcomerStage stage;
    // Puts another player into the server's world, whose name the test then tries to take.
    stage.server().withWorld([](World& world) {
        Account other = world.accounts.draft("other", "12", world.content, 0);
        other.property.username = "Taken";
        other.property.leader = "1_leader";
        world.accounts.keep(other);
    });
    toTheChoice(stage);
    // Empties the log, so that the check below can show that a blank name is turned down without
    // asking the server.
    stage.requests();
    typeName(stage, "   ");
    EXPECT_TRUE(stage.click("sureBtnNode").toasted(getLanText("nameWrong")));
    EXPECT_THAT(stage.requests(), IsEmpty());

    typeName(stage, "Cao|Cao");
    EXPECT_TRUE(stage.click("sureBtnNode").toasted("A name has no spaces or bars."));
    typeName(stage, "Taken");
    EXPECT_TRUE(stage.click("sureBtnNode").toasted("That name is taken."));
    EXPECT_EQ(stage.text("nameTextField"), "Taken");
    // A new proposal replaces the taken name first. The answer then takes two seconds, and the
    // taps at 0, 0.3 and 0.6 seconds all fall into that wait, so one request is all that may go
    // out.
    stage.click("nameBtnNode").fail(Req::MainGetName, Fault::late(2));
    stage.requests();
    stage.tap("sureBtnNode").wait(0.3).tap("nameBtnNode").wait(0.3).tap("sureBtnNode");
    playOpening(stage);
    EXPECT_THAT(stage.requests(), Contains(Req::MainGetName).Times(1)) << "also with another name meanwhile";
    expectAtTheFirstStep(stage);
}

TEST(Opening, ALeaderWhoseReplyWasLostIsFoundByTheNextTry) {
    NewcomerStage stage;
    toTheChoice(stage);
    // With a lost reply the server has done its work and the game doesn't know. The next try must
    // therefore accept the leader that exists instead of failing on it.
    stage.fail(Req::MainGetName, Fault::lostReply(), 3);
    stage.click("sureBtnNode").click("netClose");
    playOpening(stage);
    expectAtTheFirstStep(stage);
}

TEST(Opening, ARefusalInTheChainBringsTheTitleBack) {
    NewcomerStage stage;
    toTheChoice(stage);
    // This request follows the creation, so the leader is already saved when the refusal comes,
    // and `playOpening` has to go on from the title with him.
    stage.fail(Req::DungeonInfo, Fault::refuse(11));
    EXPECT_TRUE(stage.click("sureBtnNode").mayPress("enterBtn"));
    EXPECT_FALSE(stage.isOpen<CreatePlayerLayer>());
    playOpening(stage);
    expectAtTheFirstStep(stage);
}

TEST(Opening, GoesOnOverABadLine) {
    for (const uint64_t seed : {1, 2, 3, 4}) {
        SCOPED_TRACE(seed);
        NewcomerStage stage;
        // The seed fixes which requests fail, so a failing run can be repeated.
        stage.server().failShare(0.15, seed,
                                 {Fault::refuse(5), Fault::refuse(7), Fault::refuse(11), Fault::refuse(20),
                                  Fault::late(2), Fault::lostRequest(), Fault::lostReply(), Fault::httpStatus(502)});
        // The creation gets extra trouble: odd seeds refuse it, even ones lose the reply, as many
        // times as the seed says. Seed 3 means three refusals, seed 4 four lost replies.
        stage.fail(Req::MainGetName, seed % 2 ? Fault::refuse(20) : Fault::lostReply(), int(seed));
        playOpening(stage);
        expectAtTheFirstStep(stage);
    }
}

TEST(Opening, WildTapsNeverBarTheWay) {
    NewcomerStage stage;
    Random dice(1);
    playOpeningUntil(stage, [&] { return stage.shows("introCard"); });
    // Stops early when the taps themselves have finished the login. Otherwise `playOpening` takes
    // over from wherever they have led.
    for (int taps = 0; taps < 600 && !the<Session>().HASLOGIN; ++taps) {
        stage.tap(Point{dice.real(0, designSize.width), dice.real(0, designSize.height)});
        stage.frame(dice.real(0, 0.25));
    }
    playOpening(stage);
    expectAtTheFirstStep(stage);
}

TEST(Opening, SomeChannelsHostsHearOfTheNewRole) {
    for (const auto& [edition, calls] : {std::pair("android_aster", 1u), {"android_elm", 0u}}) {
        NewcomerStage stage;
        toTheChoice(stage);
        // The system and the edition are set before the leader is created, because his creation is
        // what the host is told of.
        stage.host().target = TargetSystem::android;
        the<MyApp>().MYPlatform = edition;
        playOpening(stage);
        // A count of 0 builds an empty list, so the second edition must make no such call at all.
        EXPECT_EQ(stage.host().argumentsOf("CreatRole"), std::vector(calls, Json::array({"12"}))) << edition;
    }
}

TEST(Opening, LooksWholeInWindowsOfEveryShape) {
    const std::pair<std::string, Size> shapes[]{{"design", designSize}, {"tall", {1024, 768}}, {"flat", {1280, 640}}};
    for (const auto& [shape, window] : shapes) {
        NewcomerStage stage({.stage = {.window = window}});
        const auto look = [&, &shape = shape](const std::string& station) {
            // Pictures are taken on demand, while the check for blemishes runs each time.
            if (std::getenv("SHOTS_DIR")) stage.shot(shape + "-" + station);
            EXPECT_THAT(stage.blemishes(), IsEmpty()) << station << " in " << shape;
        };
        playOpeningUntil(stage, [&] { return stage.shows("introCard"); });
        look("intro1");
        // Long enough for the card to change to its second text.
        stage.wait(2.3);
        look("intro2");
        playOpeningUntil(stage, [&] { return stage.shows("storyPanel"); });
        look("talk");
        toTheChoice(stage);
        look("create1");
        stage.click("tab2");
        look("create2");
    }
}
