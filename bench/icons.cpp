// What lists of item icons cost, before they are drawn.

#include <benchmark/benchmark.h>

#include "BenchEngine.h"
#include "app/Common/Awards/AwardListNode.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Rules/Awards.h"
#include "app/LoadFile.h"
#include "app/MyApp.h"
#include "app/Session.h"
#include "engine/widgets/TableView.h"
#include "server/Content.h"

namespace {

// The game with its own tables, and a bag that goes round all items, weapons and heroes.
struct Bag : BenchEngine {
    explicit Bag(size_t count) {
        game.add<MyApp>(AppSettings{});
        the<MyApp>().newSession();
        LoadFile::requireDataLoad(the<Session>());
        const Content content(programFolder() / "res");
        for (const auto& [name, digest] : content.checkList().members())
            the<ConfigFunc>().setConfig(name, content.table(name));
        bindTables();

        while (things.size() < count)
            for (const char* table : {"itemconfig", "weaponconfig", "cardconfig"})
                for (const auto& [id, row] : content.table(table).members())
                    things.push_back(ComFunc::getAwardInfo({id, std::ssize(things) * 37}));
        things.resize(count);
    }

    Services game;
    std::vector<StuffInfo> things;
};

// With name and count. It is to take less than 0.2 ms.
void refillRowOfFive(benchmark::State& state) {
    Bag bag(2000);
    const std::vector<ComStuffHead*> row = ComFunc::showItem(bag.root(), std::vector<StuffInfo>(5), 10);
    for (const StuffInfo& thing : bag.things) row[0]->updateUI(thing);  // each picture is read once
    for (ComStuffHead* icon : row) icon->showName().showNum();
    size_t next = 0;
    for (auto _ : state) {
        for (ComStuffHead* icon : row) icon->updateUI(bag.things[next++ % bag.things.size()]);
        bag.step(BenchEngine::frameTime);
    }
}
BENCHMARK(refillRowOfFive)->Unit(benchmark::kMicrosecond);

// A new icon comes into view with each frame. The length of the list is not to matter.
void scrollAwards(benchmark::State& state) {
    Bag bag(size_t(state.range()));
    TableView& view = bag.root().add<AwardListNode>(bag.things, AwardListNode::Params{.width = 1200}).view();
    for (int row = 0; row < view.rows(); ++row) view.scrollToRow(row);
    int row = 0;
    for (auto _ : state) {
        view.scrollToRow(row++ % view.rows());
        bag.step(BenchEngine::frameTime);
    }
}
BENCHMARK(scrollAwards)->Arg(280)->Arg(2000)->Unit(benchmark::kMicrosecond);

}  // namespace

BENCHMARK_MAIN();
