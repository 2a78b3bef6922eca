// What a battle costs, without and with its drawing.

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

// The busiest frame is to take at most 2 ms of this thread.
void drawnFrames(benchmark::State& state) {
    BenchArena arena;
    if (!arena.draw()) return state.SkipWithError("there is nothing to draw on");
    arena.startBattle(planOf(9), [&] {
        *arena.draw();
        the<Window>().present();
    });
    std::vector<double> times;
    Renderer::Stats most;
    for (auto _ : state) {
        const double before = threadMilliseconds();
        arena.step(BenchArena::frameTime);
        *arena.draw();
        times.push_back(threadMilliseconds() - before);
        if (const auto stats = the<Renderer>().stats(); stats.quads > most.quads) most = stats;
        the<Window>().present();
    }
    std::ranges::sort(times);
    state.counters["median_ms"] = times[times.size() / 2];
    state.counters["p99_ms"] = times[times.size() * 99 / 100];
    state.counters["busiest_ms"] = times.back();
    state.counters["quads"] = double(most.quads);
    state.counters["calls"] = double(most.drawCalls);
}
BENCHMARK(drawnFrames)->Iterations(framesOfAMinute / 3)->Unit(benchmark::kMillisecond);

}  // namespace

BENCHMARK_MAIN();
