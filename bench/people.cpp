// What an area's made-up players cost: to draw all accounts with their powers, and to ask who did what in a week.

#include <benchmark/benchmark.h>

#include "engine/base/Files.h"
#include "server/Content.h"
#include "server/people/Inhabitants.h"

namespace {

const Content& content() {
    static const Content content{programFolder() / "res"};
    return content;
}

void allPowers(benchmark::State& state) {
    for (auto _ : state) {
        Inhabitants inhabitants;
        for (const Resident& resident : inhabitants.of("1", content()))
            benchmark::DoNotOptimize(inhabitants.strengthOf("1", resident.uid, content()));
    }
}
BENCHMARK(allPowers)->Unit(benchmark::kMillisecond);

void doingsOfAWeek(benchmark::State& state) {
    Inhabitants inhabitants;
    const DailyLife& life = inhabitants.lifeIn("1", content());
    const std::vector<Resident>& residents = inhabitants.of("1", content());
    for (auto _ : state)
        benchmark::DoNotOptimize(life.doings(residents, {.name = "talk", .aDay = 3}, 1'000'000, 1'600'000));
}
BENCHMARK(doingsOfAWeek)->Unit(benchmark::kMillisecond);

}  // namespace

BENCHMARK_MAIN();
