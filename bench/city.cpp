// What standing in the city, and looking at heroes or into the bag, costs a veteran. It plays on the tests' stage, with
// the local server and its poll.

#include <gtest/gtest.h>
#include <malloc.h>

#include <chrono>
#include <ctime>
#include <thread>

#include "app/Common/Figures/ComHeroArmature.h"
#include "app/Common/Lists/ComPageView.h"
#include "app/Data/Activities/ActivityData.h"
#include "app/Data/Guild/LoongData.h"
#include "app/Data/Items/ItemData.h"
#include "app/Data/Social/WebSocketProxy.h"
#include "app/Network/Replies.h"
#include "app/Network/ServerClock.h"
#include "app/Openers/Expedition.h"
#include "app/Openers/GuildHall.h"
#include "app/scenes/Activity/Running.h"
#include "app/scenes/City/CityStage.h"
#include "app/scenes/GeneralsPass/PassRoad.h"
#include "app/scenes/UI/MainCity/Activity/ActivityLayer.h"
#include "app/scenes/UI/MainCity/City/CityFeatures.h"
#include "app/scenes/UI/MainCity/Pack/PackLayer.h"
#include "engine/base/Format.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Renderer.h"
#include "server/Logic.h"
#include "server/families/battles/GeneralsPass.h"

namespace {

// Of this thread's own time, on average.
double millisecondsOf(int times, const std::function<void()>& work) {
    const auto now = [] {
        timespec time{};
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
    };
    const double start = now();
    for (int i = 0; i < times; ++i) work();
    return (now() - start) / times;
}

void timeFrames(TestStage& stage, int frames = 600) {
    const double play = millisecondsOf(frames, [&] { stage.engine().step(Stage::frameTime); });
    double draw = 0;
    const int drawn = frames / 3;
    for (int frame = 0; frame < drawn; ++frame) {
        draw += millisecondsOf(1, [&] { *stage.engine().draw(); }) / drawn;
        stage.frame().shot();  // has the picture painted, off the clock
    }
    std::printf("frame: %.3f ms to play, %.3f ms to draw\n", play, draw);
}

size_t kilobytesInUse() {
    const auto heap = mallinfo2();
    return (heap.uordblks + heap.hblkhd) / 1024;
}

}  // namespace

// A frame is to take 1 ms at most, the refresh of every second 0.3 ms.
TEST(StandingInTheCity, Time) {
    CityStage stage;
    stage.wait(30).shot();  // until all birds are in the air
    timeFrames(stage);
    std::printf("refresh: %.3f ms\n", millisecondsOf(600, [&] { stage.city().update(); }));
    std::printf("all red tips: %.3f ms\n", millisecondsOf(100, [&] { stage.city().setRedTip(); }));
}

// A line that joins a full list is to take 1 ms.
TEST(Chatting, ALineMore) {
    CityStage stage;
    stage.tap("showBtn").wait(1);
    const auto hear = [&](int first, int count) {
        std::vector<Json> lines;
        for (int i = first; i < first + count; ++i)
            lines.push_back({{"id", i + 1'000'000},
                             {"listener", "world"},
                             {"uid", std::to_string(900'001 + i % 200)},
                             {"name", "Song Wei"},
                             {"lv", 42},
                             {"say", "Who guards the north gate tonight? " + std::to_string(i)},
                             {"avatar_info", {{"avatar", i % 2 ? "1_leader" : "2_leader"}, {"frame", "normal"}}}});
        the<WebSocketProxy>().distribute({{"type", "chat"}, {"content", Json::array(lines)}});
    };
    hear(0, 119);
    stage.wait(1).shot();
    int next = 119;
    double whenFull = 0, sum = 0;
    constexpr int times = 100, trimmed = 20;  // each twentieth finds the list full: its oldest lines leave
    for (int i = 0; i < times; ++i) {
        const double one = millisecondsOf(1, [&] {
            hear(next++, 1);
            stage.engine().step(Stage::frameTime);
        });
        sum += one;
        if (i % trimmed == 1) whenFull += one / (times / trimmed);
        stage.shot();
    }
    std::printf("a line more: %.3f ms, when the oldest leave %.3f ms\n", sum / times, whenFull);
    std::printf("frame: %.3f ms\n", millisecondsOf(600, [&] { stage.engine().step(Stage::frameTime); }));
}

// With twenty caravans on it, a frame is to take 1 ms at most.
TEST(TheNightRoad, Time) {
    TestStage stage;
    std::vector<Json::Member> caravans;
    for (int i = 1; i <= 20; ++i)
        caravans.push_back({"u" + std::to_string(i), Json{{"name", "Lord " + std::to_string(i)},
                                                          {"leader_id", i % 2 ? "1_leader" : "2_leader"},
                                                          {"end_stamp", the<ServerClock>().getTimeStamp() + i * 110},
                                                          {"chest", "1003_box"},
                                                          {"chest_cnt", 5}}});
    const Json road{{"night_strike_info", {{"opponents", Json::object(caravans)}, {"period", 40}}}};
    stage.merge(road.dump(), Req::NightStrikeInfo);
    openNightStrike(stage.scene(), {});
    stage.settle().shot();
    timeFrames(stage);
}

// While the lucky wheel runs, a frame is to take 1 ms at most.
TEST(TheLuckyWheel, Time) {
    CityStage stage{account().full().with(running("lucky_wheel"))};
    stage.open<ActivityLayer>("lucky_wheel");
    stage.wait(0.5).tap("btnOne").wait(0.5).shot();
    timeFrames(stage, 150);
}

// With an enemy on each of its 27 places a frame is to take 1 ms at most.
TEST(TheDragonPulse, Time) {
    CityStage stage{account().full()};
    std::vector<Json> enemies;
    for (int pos = 1; pos <= 27; ++pos)
        enemies.push_back({{"pos", pos}, {"loong_monster", formatText("%d_monster", pos % 14 + 1)}, {"state", 1}});
    the<LoongData>().setLoongInfo({{"loong_system", {{"loong", {{"current_monster", Json::array(enemies)}}}}}});
    the<Director>().push(FromHall::dragonPulse({}));
    stage.wait(5).shot();
    timeFrames(stage);
}

// With a dozen players walking about, a frame is to take 1 ms at most.
TEST(TheGodPalace, Time) {
    CityStage stage{account().full()};
    stage.city().checkJumpWithType("goToGodWeaponPalace");
    stage.settle().wait(5).shot();
    ASSERT_EQ(stage.all<ComHeroArmature>().size(), 12u);
    timeFrames(stage);
}

// With eight members walking about, a frame is to take 1 ms at most.
TEST(TheGuildHall, Time) {
    CityStage stage{account().full()};
    stage.tap("guild").settle().wait(5).shot();
    ASSERT_EQ(stage.all<ComHeroArmature>().size(), 8u);
    timeFrames(stage);
}

// With all its barriers, flags and boxes in sight, a frame is to take 1 ms at most while the map scrolls.
TEST(TheGeneralsPass, Time) {
    TestStage stage{account().full().with([](Account& player) {
        PassCourse& course = player.state<PassCourse>();
        course.beaten = course.opened = GeneralsPass::barriers;
    })};
    PassRoad::enter(stage);
    stage.wait(5).shot();
    Node& land = *stage.get("barrier1").parent();
    land.run(forever(seq(moveTo(2, {0, 0}), moveTo(2, {-666, 0}))));
    timeFrames(stage);
}

// With a full view under the finger, a frame is to take 1 ms at most, and so is merging what a block's reply tells.
TEST(TheWorldMap, Time) {
    CityStage stage;
    RequestTarget lord;
    lord.send(Req::SlgChooseCategory, {{"category", 2}});
    stage.settle();
    the<Director>().push(FromCity::worldMap(FromCity::MapStart::anywhere));
    stage.wait(2).settle().wait(3).shot();
    const Json asked = stage.lastSent(Req::SlgBlockInfo);

    const std::string home = stage.text("showx");
    constexpr int frames = 600;
    Point finger{900, 300};
    stage.press(finger);
    double draw = 0;
    const double drag = millisecondsOf(frames, [&, frame = 0]() mutable {
        finger = finger + (++frame / 60 % 2 ? Point{-7, -3} : Point{7, 3});
        the<Input>().fingerMoved(finger);
        stage.engine().step(Stage::frameTime);
    });
    for (int frame = 0; frame < frames / 3; ++frame) {
        the<Input>().fingerMoved(finger - Point{float(frame * 3), 0});
        stage.engine().step(Stage::frameTime);
        draw += millisecondsOf(1, [&] { *stage.engine().draw(); }) / (frames / 3);
        stage.frame().shot();
    }
    EXPECT_NE(stage.text("showx"), home) << "the map stands still";
    stage.release();
    std::printf("drag: %.3f ms to play, %.3f ms to draw\n", drag, draw);

    Json reply;
    stage.server().withWorld([&](World& world) {
        const Account player = *world.accounts.find("tester", "1");
        const Json identity{{"open_id", "tester"}, {"area_id", "1"}, {"uid", player.uid}};
        const Incoming in{Req::SlgBlockInfo,
                          std::string(Requests::methodOf(Req::SlgBlockInfo)),
                          "",
                          identity.with(asked),
                          1'000'000,
                          true};
        reply = answerRequest(world, allRoutes(), in, player.caughtUpTo)["data"];
    });
    std::printf("merge: %.3f ms for %zu cells\n",
                millisecondsOf(100, [&] { the<Replies>().succeed(Req::SlgBlockInfo, reply); }),
                reply["map_info"].size());
}

// No frame of the first hour is to take more than 30 ms, though no picture has been read before: of the drawing
// thread's own time, and by the clock on the wall, which also counts what others do on a busy machine.
TEST(TheFirstHour, LongestFrameOnColdPictures) {
    CityStage stage{account().full()};
    the<Pictures>().lazy = false;
    stage.shot();
    the<Renderer>().warmUp();  // as the start scene does
    stage.shot();
    const char* strips = std::getenv("SHOTS_DIR");  // for a look at what comes later than its screen
    const auto time = [&](const char* what, const std::function<void()>& tap) {
        using Clock = std::chrono::steady_clock;
        the<Pictures>().dropAll();
        double own = 0, onTheWall = 0;
        std::vector<Image> painted;
        for (int frame = 0; frame < 60; ++frame) {
            const auto start = Clock::now();
            own = std::max(own, millisecondsOf(1, [&] {
                               if (frame == 0) tap();
                               stage.engine().step(Stage::frameTime);
                               *stage.engine().draw();
                           }));
            onTheWall = std::max(onTheWall, std::chrono::duration<double, std::milli>(Clock::now() - start).count());
            painted.push_back(the<Renderer>().readFrame());  // off the clock
            std::this_thread::sleep_until(start + std::chrono::microseconds(16'667));
        }
        for (size_t frame = 0; strips && frame < painted.size(); ++frame)
            *painted[frame].savePng(Path(strips) / formatText("%s-%02d.png", what, int(frame)));
        std::printf("%s: %.1f ms, on the wall %.1f ms\n", what, own, onTheWall);
    };
    for (const char* way : {"goToBar", "goToHero", "goToLeader", "goToBarrack", "goToSmithy", "goToShop", "goToPvp"}) {
        time(way, [&] { stage.city().checkJumpWithType(way); });
        if (way == std::string("goToHero")) {
            time("hero", [&] { stage.get<Control>("1_card").triggerTouch(); });
            time("next hero", [&] { stage.all<ComPageView>().at(0)->setPosRightOrLeft(false); });
        }
        for (CLayerBase* screen : stage.all<CLayerBase>()) screen->remove();
        stage.settle();
    }
    time("campaign", [&] { stage.city().checkJumpWithType("goToDungeon"); });
}

// With every hero and 500 weapons, no frame is to take more than 16 ms once the pictures are loaded.
TEST(LookingAtHeroes, LongestFrame) {
    CityStage stage{account().full().given("7_weapon", 400)};
    const auto longestOf = [&](const std::function<void()>& tap) {
        double longest = 0;
        for (int frame = 0; frame < 40; ++frame) {
            longest = std::max(longest, millisecondsOf(1, [&] {
                                   if (frame == 0) tap();
                                   stage.engine().step(Stage::frameTime);
                                   *stage.engine().draw();
                               }));
            stage.shot();
        }
        return longest;
    };
    for (const char* round : {"first", "again"}) {
        const double list = longestOf([&] { stage.city().checkJumpWithType("goToHero"); });
        const double hero = longestOf([&] { stage.get<Control>("1_card").triggerTouch(); });
        const double swipe = longestOf([&] { stage.all<ComPageView>().at(0)->setPosRightOrLeft(false); });
        std::printf("%s: list %.1f ms, hero %.1f ms, swipe %.1f ms\n", round, list, hero, swipe);
        stage.city().heroList->remove();
    }
}

// With 2,000 different items it is to open within 16 ms once its pictures are loaded.
TEST(TheBag, Opening) {
    std::vector<Json::Member> rows, counts;
    for (int i = 1; i <= 2000; ++i) {
        const std::string id = std::to_string(i) + "_item";
        rows.push_back({id, Json{{"item_id", id}, {"name", "Thing " + id}, {"quality", i <= 44 ? 5 : 1}}});
        counts.push_back({id, i});
    }
    TestStage stage;
    stage.setTable("itemconfig", Json::object(rows).dump());
    stage.merge(Json::object().with("item", Json::object(counts)).dump());
    for (const char* round : {"first", "again"}) {
        const double opening = millisecondsOf(1, [&] {
            open<PackLayer>(stage.scene());
            stage.engine().step(Stage::frameTime);
            *stage.engine().draw();
        });
        std::printf("%s: %.1f ms for %zu items\n", round, opening, the<ItemData>().getBoxItem().size());
        stage.settle().shot();
        stage.all<PackLayer>().at(0)->remove();
    }
}

// With thirty entries and more it is to open within 16 ms once its pictures are loaded, and their list to merge in 1
// ms.
TEST(TheEventHub, Opening) {
    TestStage stage{account().with([](Account& player, const Content& content) {
        for (const auto& [id, rules] : content.own("activities").members()) running(id)(player, content);
    })};
    const auto open = [&] {
        ::open<ActivityLayer>(stage.scene(), "charge");
        stage.engine().step(Stage::frameTime);
        *stage.engine().draw();
    };
    for (const char* round : {"first", "again"}) {
        const double opening = millisecondsOf(1, open);
        double longest = 0;
        for (int frame = 0; frame < 40; ++frame) {
            longest = std::max(longest, millisecondsOf(1, [&] {
                                   stage.engine().step(Stage::frameTime);
                                   *stage.engine().draw();
                               }));
            stage.shot();
        }
        std::printf("%s: %.1f ms, longest later frame %.1f ms, for %zu entries\n", round, opening, longest,
                    the<ActivityData>().getAllActivityInfo().size());
        stage.all<ActivityLayer>().at(0)->remove();
    }
    Json reply;
    stage.server().withWorld([&](World& world) {
        const Account player = *world.accounts.find("tester", "1");
        const Json identity{{"open_id", "tester"}, {"area_id", "1"}, {"uid", player.uid}};
        const Incoming in{Req::ActiveGetActiveInfo, "active.get_active_info", "", identity, 1'000'000, true};
        reply = answerRequest(world, allRoutes(), in, player.caughtUpTo)["data"];
    });
    const Json list{{"active", reply["active"]}, {"active_type", reply["active_type"]}};
    std::printf("merge: %.3f ms\n", millisecondsOf(100, [&] { the<Replies>().setUserData(list); }));
}

// It is to stay where it is.
TEST(StandingInTheCity, MemoryOverAnHour) {
    CityStage stage;
    for (int minute = 0; minute <= 70; ++minute) {
        for (int frame = 0; frame < 60 * 4; ++frame) stage.frame(0.25);
        stage.shot();
        stage.takeSent();
        if (minute > 0 && minute % 10 == 0) std::printf("minute %d: %zu kB\n", minute, kilobytesInUse());
    }
}
