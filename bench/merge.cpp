// What it costs to hand a veteran's reply to the stores and to ask them for all their red tips.

#include <benchmark/benchmark.h>

#include "BenchEngine.h"
#include "app/Data/Dict/DICT.h"
#include "app/Data/Gear/EquipData.h"
#include "app/Data/Gear/WeaponBabyData.h"
#include "app/Data/Heroes/CardData.h"
#include "app/Data/Items/ItemData.h"
#include "app/LoadFile.h"
#include "app/MyApp.h"
#include "app/Network/Replies.h"
#include "app/Session.h"
#include "server/Routes.h"
#include "server/families/heroes/Army.h"

namespace {

// The game's own tables, and the server's full account grown to `scale` times 60 heroes, 500 weapons and 2,000 items.
class Veteran {
public:
    explicit Veteran(int scale) {
        stretchTable("cardconfig", "_card", 60 * scale);
        stretchTable("itemconfig", "_item", 2000 * scale);
        Account account = Accounts(programFolder() / "unused").draft("bench", "1", content_, 0);
        Area area;
        makeFull(account, content_, area);
        for (const auto& [cid, row] : content_.table("cardconfig").members()) account.give({{cid, 1}}, content_);
        const std::vector<Json::Member> kinds = content_.table("weaponconfig").members();
        for (size_t i = 0; std::ssize(account.state<Army>().weapons) < 500 * scale; ++i)
            account.state<Army>().addGear({.kind = kinds[i % kinds.size()].key, .lv = int(i % 50 + 1)}, content_);

        reply = {{"property", {{"leader", "1_leader"}, {"lv", 100}, {"gold", 1'000'000}, {"skill_point", 20}}}};
        const Routes& routes = allRoutes();
        for (const auto block : {"cards", "weapon", "armor", "treasure", "item", "card_patch", "weapon_patch"})
            reply = reply.with(block, routes.blocks.at(block)(account, content_));
        reply = Json::parse(reply.dump());
    }

    void logIn() const {
        the<MyApp>().newSession();
        LoadFile::requireDataLoad(the<Session>());
        for (const auto& [name, digest] : content_.checkList().members())
            the<ConfigFunc>().setConfig(name, content_.table(name));
        bindTables();
        the<Session>().HASLOGIN = true;
    }

    Json reply;

private:
    // Adds copies of its rows under new ids.
    void stretchTable(const std::string& name, const std::string& typeWord, int count) {
        std::vector<Json::Member> rows = content_.table(name).members();
        for (size_t i = 0; std::ssize(rows) < count; ++i)
            rows.push_back({std::to_string(10'000 + i) + typeWord, rows[i].value});
        content_.replaceTable(name, Json::object(rows).dump());
    }

    Content content_{programFolder() / "res"};
};

int countRedTips() {
    const CardData& heroes = the<CardData>();
    int tips = heroes.checkRedTip() + the<ItemData>().getRedTip() + the<ItemData>().checkGemRedTip();
    for (const auto& [id, hero] : heroes.getAllUserCards())
        tips += heroes.checkRedTipStageById(id) + heroes.checkRedTipStarById(id) + heroes.checkRedTipSkillById(id) +
                heroes.checkRedTipWeaponRefineById(id) + heroes.getArmorRedTip(id) + the<EquipData>().getRedTip(id) +
                the<EquipData>().getRedStrenTip(id, hero.lv_) + the<WeaponBabyData>().getRedTip(id, hero.stage_);
    return tips;
}

// At scale 1 it is to take less than 5 ms, and no more than in step with the scale. The first reply of a login also
// builds every object from its row. The larger scales outgrow the processor's caches, so judge the growth by counted
// instructions: valgrind --tool=callgrind --dump-before='Replies::setUserData*'.
void merge(benchmark::State& state, bool isFirstReply) {
    BenchEngine engine;
    Services game;
    game.add<MyApp>(AppSettings{});
    const Veteran veteran(int(state.range()));
    veteran.logIn();
    the<Replies>().setUserData(veteran.reply);
    for (auto _ : state) {
        if (isFirstReply) {
            state.PauseTiming();
            veteran.logIn();
            state.ResumeTiming();
        }
        the<Replies>().setUserData(veteran.reply);
        state.counters["tips"] = countRedTips();
    }
    state.counters["heroes"] = double(the<CardData>().getAllUserCards().size());
    state.counters["weapons"] = double(the<EquipData>().getAllUserEquips().size());
    state.counters["items"] = double(the<ItemData>().getAllUserItems().size());
}
BENCHMARK_CAPTURE(merge, laterReply, false)->RangeMultiplier(2)->Range(1, 8)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(merge, firstReply, true)->RangeMultiplier(2)->Range(1, 8)->Unit(benchmark::kMillisecond);

}  // namespace

BENCHMARK_MAIN();
