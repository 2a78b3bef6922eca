// What a frame costs before it is drawn.

#include <benchmark/benchmark.h>

#include "BenchEngine.h"
#include "engine/base/Files.h"
#include "engine/figure/Figure.h"
#include "engine/text/Label.h"
#include "engine/widgets/TableView.h"

namespace {

// 10,000 are to take less than 2 ms.
void nodesWithOneActionEach(benchmark::State& state) {
    BenchEngine engine;
    for (int i = 0; i < state.range(); ++i) {
        const double seconds = 0.5 + i % 10 * 0.1;
        engine.root().add<Node>().run(
            forever(seq(moveBy(seconds, {40, 0}, ease::sineInOut), moveBy(seconds, {-40, 0}, ease::sineInOut))));
    }
    for (auto _ : state) engine.step(BenchEngine::frameTime);
}
BENCHMARK(nodesWithOneActionEach)->Arg(10'000)->Unit(benchmark::kMillisecond);

// A minute of figures that nobody looks at. Their bones are not to matter.
void figuresForAMinute(benchmark::State& state) {
    BenchEngine engine;
    the<Files>().addSearchPath(programFolder().parent_path() / "res");
    for (int i = 0; i < state.range(); ++i) {
        auto& figure = engine.root().add<Figure>("Img/Fight/armature/Hero/13/13.ExportJson");
        if (!figure.hasAnimation("move")) return state.SkipWithError("build the resources first");
        figure.play("move");
    }
    for (auto _ : state)
        for (int frame = 0; frame < 3600; ++frame) engine.step(BenchEngine::frameTime);
}
BENCHMARK(figuresForAMinute)->Arg(20)->Unit(benchmark::kMillisecond);

// A new row comes into view with each frame. The number of rows is not to matter.
void scrollingTable(benchmark::State& state) {
    BenchEngine engine;
    auto& table = engine.root().add<TableView>(Size{600, 600}, 40);
    table.rowCount = [&] { return state.range(); };
    table.onFill = [](TableCell& cell, int row) { cell.reuse<Label>().setText("Row " + std::to_string(row)); };
    table.reload();
    int row = 0;
    for (auto _ : state) {
        table.scrollToRow(row++ % table.rows());
        engine.step(BenchEngine::frameTime);
    }
}
BENCHMARK(scrollingTable)->Arg(100)->Arg(10'000)->Unit(benchmark::kMicrosecond);

}  // namespace

BENCHMARK_MAIN();
