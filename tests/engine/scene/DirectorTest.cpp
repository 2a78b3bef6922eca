/*
 * Checks the Director's stack of scenes: when a change takes effect, which scene it concerns, and
 * whose time runs meanwhile. A SceneProbe notes its name with "+" on entering and "-" on leaving,
 * and happened() turns one frame and returns the notes. Requests such as push, pop and replace are
 * merely queued, so a test has to turn a frame before it can see their result.
 */
#include <gmock/gmock.h>

#include <thread>

#include "engine/scene/Director.h"
#include "engine/scene/Probe.h"
#include "stage/Stage.h"

namespace {

struct Scenes : testing::Test {
    Diary diary;
    Stage stage;
    Director& director = the<Director>();
    SceneProbe& city = director.replace<SceneProbe>(diary, "city");

    // Uses up the notes of the city's own entry, so that tests begin with an empty diary.
    Scenes() { happened(); }
    std::string happened() {
        stage.frame();
        return diary.take();
    }
};

}  // namespace

TEST_F(Scenes, ChangesWaitForTheFramesEndAndKeepTheirOrder) {
    SceneProbe& map = director.push<SceneProbe>(diary, "map");
    // Asked for while the queue is being worked off, this goes behind the push of "fight" and so
    // replaces that scene, not the map.
    map.entered = [&] { director.replace<SceneProbe>(diary, "result"); };
    director.push<SceneProbe>(diary, "fight");
    EXPECT_EQ(&director.running(), &city);
    EXPECT_EQ(happened(), "city- map+ map- fight+ fight- result+");
    director.popToRoot();
    EXPECT_EQ(happened(), "result- city+");
}

TEST_F(Scenes, PopTakesOnlyTheSceneThatItNamesAndOnlyFromTheTop) {
    // The last remaining scene cannot be popped.
    director.pop(city);
    EXPECT_EQ(happened(), "");
    Scene& map = director.push<SceneProbe>(diary, "map");
    Scene& fight = director.push<SceneProbe>(diary, "fight");
    happened();
    // Ignored, as the fight lies above the map. The second pop of the fight is ignored too,
    // because the first has already taken it away.
    director.pop(map);
    director.pop(fight);
    director.pop(fight);
    EXPECT_EQ(happened(), "fight- map+");
}

TEST_F(Scenes, ACoveredScenesTimeStandsStillWhileTheBackgroundRuns) {
    city.after(0.5, [&] { diary.note("timer"); });
    director.background().after(0.5, [&] { diary.note("poll"); });
    Scene& fight = director.push<Scene>();
    stage.wait(2);
    EXPECT_EQ(diary.take(), "city- poll");
    fight.after(0, [&] { fight.remove(); });
    EXPECT_EQ(happened(), "city+");
    // The city's timer still needs its full half second, as none of the 2 seconds under the fight
    // counted for it.
    stage.wait(0.5);
    EXPECT_EQ(diary.take(), "timer");
}

TEST_F(Scenes, OneThatRemovesItselfAsItEntersUncoversTheOneBeneathAtOnce) {
    SceneProbe& map = director.push<SceneProbe>(diary, "map");
    map.entered = [&] { map.remove(); };
    EXPECT_EQ(happened(), "city- map+ map- city+");
}

TEST_F(Scenes, StartingOverDestroysAllBeforeTheFirstSceneIsMade) {
    struct Destroyed : Node {
        Diary& diary;
        explicit Destroyed(Diary& d) : diary(d) {}
        ~Destroyed() override { diary.note("destroyed"); }
    };
    city.add<Destroyed>(diary);
    // Leaving the fight asks for yet another scene in the middle of starting over; that request is
    // dropped, like the push still waiting below.
    director.push<SceneProbe>(diary, "fight").exited = [&] { director.push<SceneProbe>(diary, "dropped"); };
    happened();
    director.background().every(0.1, [&] { diary.note("old poll"); });

    director.push<SceneProbe>(diary, "dropped");
    director.startOver([&] {
        diary.note("first");
        // Made inside the callback, this timer belongs to the new start and survives, whereas "old
        // poll" ends with the old scenes.
        director.background().after(0.1, [&] { diary.note("new poll"); });
        return make<SceneProbe>(diary, "logon");
    });
    stage.wait(0.5);
    EXPECT_EQ(diary.take(), "fight- destroyed first logon+ new poll");
    EXPECT_EQ(director.sceneCount(), 1u);
}

TEST_F(Scenes, PostedTasksRunBeforeTimersAndAFailingHookDoesNotStopTheLoop) {
    director.onError = [](const std::string&) { throw std::runtime_error("the hook fails too"); };
    city.after(0, [&] { diary.note("timer"); });
    // An int is no std::exception, and the hook that hears of it throws as well; the frame has to
    // get past both.
    director.post([] { throw 7; });
    // Joining the thread ensures that the task is queued before the frame begins.
    std::thread([&] { director.post([&] { diary.note("posted"); }); }).join();
    EXPECT_EQ(happened(), "posted timer");
    EXPECT_THAT(stage.log(), testing::HasSubstr("the hook fails too"));
}

TEST_F(Scenes, WhatAnEventStartsIsNotPlayedForTheTimeBeforeIt) {
    director.frame(0.2);
    director.beginFrame();
    // Started after beginFrame(), the timer is not charged with the 0.2 seconds of the next frame,
    // which passed before the event. It is therefore due one frame later.
    city.after(0.2, [&] { diary.note("long press"); });
    director.frame(0.2);
    EXPECT_EQ(diary.take(), "");
    director.frame(0.2);
    EXPECT_EQ(diary.take(), "long press");
}

TEST_F(Scenes, ContentStaysCentredAlsoInScenesThatWereCovered) {
    Scene& fight = director.push<Scene>();
    happened();
    director.setVisibleSize({1334, 1000.5});
    // Centring a content height of 750 leaves (1000.5 - 750) / 2 below it. The covered city has to
    // show the same value once it returns.
    EXPECT_EQ(fight.content().pos.y, 125.25);
    director.pop(fight);
    happened();
    EXPECT_EQ(city.content().pos.y, 125.25);
}
