#include "server/ServerLogic.h"
#include "server/families/map/Fights.h"
#include "server/people/People.h"

using namespace testing;

namespace {

class ServerRealm : public ServerLogic {
protected:
    ServerRealm() { world.content.replaceOwn("people", world.content.own("people").with("count", 240)); }

    Call look() { return Call{world, now, {}, saved()}; }
};

}  // namespace

TEST_F(ServerRealm, Measure) {
    enrol("Ann", account().full());
    Call call = look();
    std::map<int, std::vector<int64_t>> by;
    for (const Resident& r : People::ofArea(call)) {
        if (r.lv < 38 || r.uid == sender) continue;
        const Strength s = People::strengthOf(call, People::named(call, r.uid));
        int64_t sum = 0;
        for (size_t i = 0; i < std::min<size_t>(5, s.heroes.size()); ++i) sum += s.heroes[i].power;
        by[r.lv].push_back(sum);
        if (r.lv % 6 == 0) std::printf("%d zeal %.2f: %ld\n", r.lv, r.zeal, long(sum));
    }
    const Strength s = People::strengthOf(call, call.account);
    std::printf("full: ");
    for (size_t i = 0; i < 6; ++i) std::printf("%ld ", long(s.heroes[i].power));
    const Land land(call);
    std::map<std::string, int> kinds;
    std::map<int, int> cats;
    const auto t0 = std::chrono::steady_clock::now();
    for (int x = 1; x <= 500; ++x)
        for (int y = 1; y <= 500; ++y) ++kinds[land.at({x, y}).kind], ++cats[land.kingdomOf({x, y})];
    std::printf("\n%.1f ms\n", std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - t0).count());
    for (auto& [k, n] : kinds) std::printf("%s: %d\n", k.c_str(), n);
    for (auto& [k, n] : cats) std::printf("kingdom %d: %d\n", k, n);
    int bad = 0;
    for (int x = 1; x <= 500; ++x)
        for (int y = 1; y <= 500; ++y)
            if (const auto c = land.at({x, y}); !c.lord.empty() && land.cityOf(c.lord) != MapCell{x, y}) ++bad;
    std::printf("bad %d\n", bad);
}
