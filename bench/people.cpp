// What the made-up players of an area cost the server: a ranking's first opening, which makes all their accounts, and
// later ones; a list of fifty friends, first and later; the guilds, also after a silent month; the events that they
// take part in; and to ask who did what in a week.

#include <benchmark/benchmark.h>

#include "engine/base/Files.h"
#include "rules/Calendar.h"
#include "server/Logic.h"
#include "server/Routes.h"
#include "server/families/social/Friends.h"

namespace {

// An area with one real player.
struct Realm {
    Realm() {
        Account player = world.accounts.draft("bench", "1", world.content, now);
        player.property.username = "Bench";
        player.property.leader = "1_leader";
        player.property.next_guide_step = 100;
        const std::vector<Resident>& residents = world.inhabitants.of("1", world.content);
        for (size_t i = 0; i < Friends::most; ++i) player.state<Friends>().uids.push_back(residents[i * 4].uid);
        world.accounts.keep(player);
        uid = player.uid;
    }
    ~Realm() { std::filesystem::remove_all(saves); }

    void ask(Request request, const Json& fields = {}) {
        const Json identity{{"open_id", "bench"}, {"area_id", "1"}, {"uid", uid}};
        const Incoming in{request, std::string(Requests::methodOf(request)), "", identity.with(fields), ++retry, true};
        if (answerRequest(world, allRoutes(), in, now)["rc"] != 0) throw std::runtime_error("refused");
    }

    static const Content& content() {
        static const Content tables{programFolder() / "res"};
        return tables;
    }

    const Path saves = std::filesystem::temp_directory_path() / ("bench-people-" + std::to_string(uint64_t(this)));
    int64_t now = Calendar::startOf(20'000) + 20 * Calendar::hour;
    World world{content(), Accounts(saves), Random(1), ""};
    std::string uid;
    int64_t retry = 0;
};

void openFirst(benchmark::State& state, Request request, const Json& fields) {
    std::optional<Realm> realm;
    for (auto _ : state) {
        state.PauseTiming();
        realm.emplace().ask(Req::MainTotalTops);
        state.ResumeTiming();
        realm->ask(request, fields);
    }
}
void openAgain(benchmark::State& state, Request request, const Json& fields) {
    Realm realm;
    realm.ask(request, fields);
    for (auto _ : state) realm.ask(request, fields);
}
const Json strongest{{"top_type", "total_strength"}};
BENCHMARK_CAPTURE(openFirst, ranking, Req::MainSingleTop, strongest)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(openAgain, ranking, Req::MainSingleTop, strongest)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(openFirst, worship, Req::WorshipWorshipInfo, {})->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(openAgain, worship, Req::WorshipWorshipInfo, {})->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(openFirst, fiftyFriends, Req::FriendGetFriendList, {})->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(openAgain, fiftyFriends, Req::FriendGetFriendList, {})->Unit(benchmark::kMillisecond);

// The first request after a silent month, in which the guilds' members have lived on.
void guildsAfterAMonth(benchmark::State& state) {
    std::optional<Realm> realm;
    for (auto _ : state) {
        state.PauseTiming();
        realm.emplace().ask(Req::GuildSearchGuild, {{"page", 1}});
        realm->now += 30 * Calendar::day;
        state.ResumeTiming();
        realm->ask(Req::GuildSearchGuild, {{"page", 1}});
    }
}
BENCHMARK(guildsAfterAMonth)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(openAgain, guilds, Req::GuildSearchGuild, {{"page", 1}})->Unit(benchmark::kMillisecond);

// The events of chance that the whole area shares, at the end of four weeks.
void lateInTheEvents(benchmark::State& state, Request request, const Json& fields) {
    Realm realm;
    Json calendar = Json::object();
    for (const char* event : {"lucky_wheel", "lucky_wheel_sale", "lucky_grid", "smash_egg", "flash_sale"})
        calendar = calendar.with(event, {{"days", 28}, {"every", 28}});
    realm.world.content.replaceOwn("events", calendar);
    realm.now = Calendar::startOf(28 * 715) - Calendar::hour;
    realm.ask(Req::ActiveGetActiveInfo);
    for (auto _ : state) realm.ask(request, fields);
}
BENCHMARK_CAPTURE(lateInTheEvents, look, Req::ActiveGetActiveInfo, {})->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(lateInTheEvents, ranking, Req::ActiveLuckyWheelRank, {})->Unit(benchmark::kMillisecond);

// The lottery at the end of its week: for the first who looks the others buy all their shares.
void openLottery(Realm& realm) {
    realm.world.content.replaceOwn("events", {{"lottery", {{"days", 7}, {"every", 7}}}});
    realm.now = Calendar::startOf(7 * 2858) - Calendar::hour;
    realm.ask(Req::MainTotalTops);
}
void lotteryFirst(benchmark::State& state) {
    std::optional<Realm> realm;
    for (auto _ : state) {
        state.PauseTiming();
        openLottery(realm.emplace());
        state.ResumeTiming();
        realm->ask(Req::Active_LotteryInfo);
    }
}
BENCHMARK(lotteryFirst)->Unit(benchmark::kMillisecond);
void lotteryAgain(benchmark::State& state) {
    Realm realm;
    openLottery(realm);
    for (auto _ : state) realm.ask(Req::Active_LotteryInfo);
}
BENCHMARK(lotteryAgain)->Unit(benchmark::kMillisecond);

// A request of the event hub is to take 5 ms, and the first after a silent month 50.
void eventsAfterAMonth(benchmark::State& state) {
    std::optional<Realm> realm;
    for (auto _ : state) {
        state.PauseTiming();
        realm.emplace().ask(Req::ActiveGetActiveInfo);
        realm->now += 30 * Calendar::day;
        state.ResumeTiming();
        realm->ask(Req::ActiveGetActiveInfo);
    }
}
BENCHMARK(eventsAfterAMonth)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(openAgain, events, Req::ActiveGetActiveInfo, {})->Unit(benchmark::kMillisecond);

void doingsOfAWeek(benchmark::State& state) {
    Inhabitants inhabitants;
    const DailyLife& life = inhabitants.lifeIn("1", Realm::content());
    const std::vector<Resident>& residents = inhabitants.of("1", Realm::content());
    for (auto _ : state)
        benchmark::DoNotOptimize(life.doings(residents, {.name = "talk", .aDay = 3}, 1'000'000, 1'600'000));
}
BENCHMARK(doingsOfAWeek)->Unit(benchmark::kMillisecond);

}  // namespace

BENCHMARK_MAIN();
