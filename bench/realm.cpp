// What the world map costs the server, with a hundred troops out: a full view and the map's own refresh, beside any
// other request, and the first request after a silent month.

#include "server/families/map/Realm.h"

#include <benchmark/benchmark.h>

#include "engine/base/Files.h"
#include "rules/Calendar.h"
#include "server/Logic.h"

namespace {

constexpr int troops = 100;

// A veteran with a city and a guild, in an area with some thousand lords.
struct Reign {
    // With false the player logs in but founds no city: no troops are set out and view stays
    // empty.
    explicit Reign(bool settles = true) {
        Account player = world.accounts.draft("bench", "1", world.content, now);
        player.property.username = "Bench";
        player.property.leader = "1_leader";
        player.property.newbie_step = Property::pastTheTutorial;
        player.property.next_guide_step = 0;
        Area area = world.accounts.area("1");
        makeFull(player, world.content, area);
        world.accounts.keep({&player}, {&area});
        uid = player.uid;
        ask(Req::KREQLOGIN);
        if (!settles) return;
        ask(Req::SlgChooseCategory, {{"category", 1}});

        // cityOf is dereferenced unchecked, so the category must have been chosen before this
        // point.
        Call call{world, now, {}, world.accounts.byUid().at(uid)};
        const MapCell home = *cityOf(call, uid);
        Realm& realm = realmOf(call);
        // The targets fill a square of ten by ten with the city in its corner: troop 37 heads for
        // home.x + 7, home.y + 3. The marches take 1000 days, so even the month that afterAMonth
        // skips doesn't bring them to their end.
        for (int i = 0; i < troops; ++i) {
            const MapCell there{home.x + i % 10, home.y + i / 10};
            realm.troops[realm.newId()] = {.lord = std::to_string(Inhabitants::firstFarLord + i),
                                           .from = home.key(),
                                           .target = there.key(),
                                           .start = now,
                                           .end = now + 1000 * Calendar::day,
                                           .team = {{"1_card", {5000}}, {"2_card", {5000}}}};
        }
        world.accounts.keep(call.area());
        std::vector<Json> cells;
        // Nine columns by eight rows: 72 cells around the city.
        for (int x = -4; x <= 4; ++x)
            for (int y = -4; y <= 3; ++y) cells.push_back(MapCell{home.x + x, home.y + y}.key());
        view = {{"target_pos", Json::array(cells)}};
    }
    ~Reign() { std::filesystem::remove_all(saves); }

    void ask(Request request, const Json& fields = {}) {
        const Json identity{{"open_id", "bench"}, {"area_id", "1"}, {"uid", uid}};
        const Incoming in{request, std::string(Requests::methodOf(request)), "", identity.with(fields), ++retry, true};
        const Json reply = answerRequest(world, allRoutes(), in, now);
        // A refusal would be timed as if it were the real work, so it ends the run instead.
        if (reply["rc"] != 0) throw std::runtime_error("refused: " + reply["data"]["msg"].toText());
    }

    static const Content& content() {
        static const Content tables{programFolder() / "res"};
        return tables;
    }

    // Must stand before world, which opens its accounts here: members are initialised in this
    // order. The address in the name keeps apart reigns that live at the same time.
    const Path saves = std::filesystem::temp_directory_path() / ("bench-realm-" + std::to_string(uint64_t(this)));
    // A fixed moment and, below, a fixed seed, so that runs can be compared.
    int64_t now = Calendar::startOf(20'000) + 20 * Calendar::hour;
    World world{content(), Accounts(saves), Random(1), ""};
    std::string uid;
    Json view;
    int64_t retry = 0;
};

void anyOther(benchmark::State& state) {
    Reign reign;
    for (auto _ : state) reign.ask(Req::MailGetMails);
}
void refresh(benchmark::State& state) {
    Reign reign;
    for (auto _ : state) reign.ask(Req::SlgSlgInfo);
}
void fullView(benchmark::State& state) {
    Reign reign;
    for (auto _ : state) reign.ask(Req::SlgBlockInfo, reign.view);
}
void afterAMonth(benchmark::State& state, bool hasCity) {
    std::optional<Reign> reign;
    // Only the first request after the gap is to be measured, so each round needs a new reign.
    // Building it, and removing the one before with its folder, stays outside the timing.
    for (auto _ : state) {
        state.PauseTiming();
        reign.emplace(hasCity);
        reign->now += 30 * Calendar::day;
        state.ResumeTiming();
        reign->ask(Req::MailGetMails);
    }
}
BENCHMARK(anyOther)->Unit(benchmark::kMillisecond);
BENCHMARK(refresh)->Unit(benchmark::kMillisecond);
BENCHMARK(fullView)->Unit(benchmark::kMillisecond);
// The library chooses its rounds by measured time, which leaves out the long preparation; a fixed
// five keeps the whole run short.
BENCHMARK_CAPTURE(afterAMonth, withACity, true)->Unit(benchmark::kMillisecond)->Iterations(5);
BENCHMARK_CAPTURE(afterAMonth, without, false)->Unit(benchmark::kMillisecond)->Iterations(5);

}  // namespace

BENCHMARK_MAIN();
