#include "server/families/battles/SpecialDungeons.h"

#include "server/Routes.h"

void tellSpecialDungeons(Call& call) {
    const auto& courses = std::as_const(call.account).state<SpecialDungeons>().worlds;
    std::vector<Json::Member> worlds;
    std::vector<Json> open;
    for (const auto& [world, row] : call.table("sepcialdungeonworldconfig").members()) {
        const auto course = courses.find(world);
        worlds.push_back({world, toJson(course == courses.end() ? SpecialDungeons::Course() : course->second)});
        if (call.account.property.lv >= row["need_lv"].toInt()) open.push_back(world);
    }
    call.reply("special_dungeon", Json::object(worlds).with("can_join", Json::array(open)));
}

void addSpecialDungeons(Routes& routes) {
    for (const Request request : {Req::DungeonInfo, Req::NewDayInfo, Req::BuyResetRoom, Req::DungeonSpecialDungeonInfo})
        routes.on(request, tellSpecialDungeons);
    routes.atMidnight([](const TimePassed& passed) {
        for (auto& [world, course] : passed.account.state<SpecialDungeons>().worlds) course.today_times = 0;
    });
}
