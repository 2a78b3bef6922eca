// What a battle costs, without and with its drawing.

#include <GLES2/gl2.h>
#include <benchmark/benchmark.h>

#include <ctime>

#include "BenchArena.h"
#include "engine/device/Window.h"
#include "engine/draw/Renderer.h"

namespace {

constexpr int framesOfAMinute = 3600;

// Heroes with all their skills and talents, who all reach a foe, and whom a minute doesn't kill.
BattlePlan planOf(int perSide) {
    BattlePlan plan{.waves = {{}}};
    const auto hero = [](int number, int slot, SoldierGroupType side) {
        return Fighter{.cell = FightData::cellOf(slot, side),
                       .id = std::to_string(number) + "_card",
                       .hp = 1e5,
                       .range = 1 + number % 3,
                       .more = {{"critical_hit", 40}, {"hit_right", 95}, {"stage", 4}, {"star", 10}}};
    };
    for (int slot = 1; slot <= perSide; ++slot) {
        plan.army.push_back(hero(slot, slot, SoldierGroupType::Army));
        plan.waves[0].enemies.push_back(hero(10 + slot, slot, SoldierGroupType::Enemy));
    }
    return plan;
}

double threadMilliseconds() {
    timespec now{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return double(now.tv_sec) * 1e3 + double(now.tv_nsec) / 1e6;
}

// With nine a side it is to take at most 30 ms, and the cost is to grow in step with the units.
void aMinuteOfFighting(benchmark::State& state) {
    BenchArena arena;
    for (auto _ : state) {
        state.PauseTiming();
        arena.startBattle(planOf(int(state.range())));
        state.ResumeTiming();
        for (int frame = 0; frame < framesOfAMinute; ++frame) arena.step(BenchArena::frameTime);
    }
}
BENCHMARK(aMinuteOfFighting)->DenseRange(3, 9, 3)->Iterations(20)->Unit(benchmark::kMillisecond);

// A window's swap waits for the frame; a hidden one's doesn't, and a software driver would queue up dozens.
void show() {
    the<Window>().present();
    glFinish();
}

// What each frame of twenty seconds takes, in an engine that has shown nothing yet. Empty with nothing to draw on.
std::vector<double> timeFrames(Renderer::Stats& most) {
    BenchArena arena;
    if (!arena.draw()) return {};
    arena.startBattle(planOf(9), [&] {
        *arena.draw();
        show();
    });
    std::vector<double> times(framesOfAMinute / 3);
    for (double& time : times) {
        const double before = threadMilliseconds();
        arena.step(BenchArena::frameTime);
        *arena.draw();
        time = threadMilliseconds() - before;
        if (const auto stats = the<Renderer>().stats(); stats.quads > most.quads) most = stats;
        show();
    }
    return times;
}

// The busiest frame is to take at most 2 ms of this thread. A busy host adds milliseconds to any frame, even in CPU
// time; so the same battle is played anew in each iteration, and a frame counts with the least that it took.
void drawnFrames(benchmark::State& state) {
    std::vector<double> least;
    double slowest = 0;
    Renderer::Stats most;
    for (auto _ : state) {
        const std::vector<double> times = timeFrames(most);
        if (times.empty()) return state.SkipWithError("there is nothing to draw on");
        if (least.empty()) least = times;
        std::ranges::transform(least, times, least.begin(), std::ranges::min);
        slowest = std::max(slowest, std::ranges::max(times));
    }
    state.counters["busiest_frame"] = double(std::ranges::max_element(least) - least.begin());
    std::ranges::sort(least);
    state.counters["median_ms"] = least[least.size() / 2];
    state.counters["p99_ms"] = least[least.size() * 99 / 100];
    state.counters["busiest_ms"] = least.back();
    state.counters["slowest_seen_ms"] = slowest;
    state.counters["quads"] = double(most.quads);
    state.counters["calls"] = double(most.drawCalls);
}
BENCHMARK(drawnFrames)->Iterations(3)->Unit(benchmark::kMillisecond);

}  // namespace

BENCHMARK_MAIN();
