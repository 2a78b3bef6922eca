#include "server/ServerLogic.h"
#include "server/families/map/Fights.h"
#include "server/families/player/Mailbox.h"
#include "server/people/People.h"

using namespace testing;

namespace {

class ServerRealm : public ServerLogic {
protected:
    ServerRealm() { world.content.replaceOwn("people", world.content.own("people").with("count", 240)); }

    Call look() { return Call{world, now, {}, saved()}; }

    // A veteran with a city in that kingdom. His uid.
    std::string settle(const std::string& name, int kingdom) {
        const std::string uid = enrol(name, account().full().stuff("coin", 10'000));
        ask(Req::SlgChooseCategory, {{"category", kingdom}});
        return uid;
    }
    Json map(const Json& cells = Json::array({})) {
        return ask(Req::SlgBlockInfo, {{"target_pos", cells}})["map_info"];
    }
    std::string home() { return ask(Req::SlgSlgInfo)["property"]["city_pos"].toText(); }
    Json city() { return map()[home()]; }
    int64_t held(const char* stuff) { return ask(Req::SlgSlgInfo)["property"]["city_resource"][stuff].toInt(); }

    // The nearest place of a kind that `fits`.
    template <class F>
    MapPlace nearest(F fits) {
        Call call = look();
        const MapCell from = MapCell::at(home());
        MapPlace best;
        int least = INT_MAX;
        for (int x = from.x - 59; x <= from.x + 59; ++x)
            for (int y = from.y - 59; y <= from.y + 59; ++y) {
                const int distance = std::abs(x - from.x) + std::abs(y - from.y);
                if (distance == 0 || distance >= std::min(least, 60)) continue;
                if (const MapPlace place = placeAt(call, {x, y}); fits(call, place)) least = distance, best = place;
            }
        return best;
    }
    MapPlace freeOre(int lv) {
        return nearest([&](Call& call, const MapPlace& place) {
            return place.isOre() && place.lv == lv && !holderOf(call, place);
        });
    }

    std::vector<std::string> letters() {
        ask(Req::SlgSlgInfo);
        std::vector<std::string> titles;
        for (const Letter& letter : saved().state<Mailbox>().letters) titles.push_back(letter.title);
        return titles;
    }

    const Json best = toJson(std::vector<std::string>{"1_card", "2_card", "8_card", "9_card", "13_card"});
    const Json second = toJson(std::vector<std::string>{"14_card", "20_card", "27_card"});
};

}  // namespace

TEST_F(ServerRealm, Explore) {
    settle("Ann", 1);
    std::printf("%s\n", home().c_str());
    std::printf("%s\n", city().dump().c_str());
    const MapPlace ore = freeOre(5);
    std::printf("ore %s %s\n", ore.cell.key().c_str(), ore.kind.c_str());
    const Json reply = ask(Req::SlgAttack, {{"target", ore.cell.key()}, {"deck", best}});
    std::printf("%s\n", reply["map_info"].dump().c_str());
    for (int h = 0; h < 12; ++h) {
        now += 3600;
        const Json info = city();
        std::printf("%d: troops %s wood %ld stone %ld iron %ld herb %ld\n", h, info["my_troop"].dump().c_str(),
                    long(held("wood")), long(held("stone")), long(held("iron")), long(held("herb")));
    }
    now += 30 * 86400;
    const auto t0 = std::chrono::steady_clock::now();
    ask(Req::SlgSlgInfo);
    std::printf("month: %.1f ms\n",
                std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - t0).count());
    for (const auto& l : saved().state<Mailbox>().letters)
        std::printf("%s: %s\n", Calendar::write("%m-%d %H:%M", l.sent).c_str(), l.text.c_str());
    std::printf("%s\n", city().dump().c_str());
}
