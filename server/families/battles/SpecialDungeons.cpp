/*
 * Decides which special dungeons a player may enter today and adds the progress in them to a
 * reply. The table's rows drive two passes: the first asks isOpenToday about each world, which may
 * record its opening day, and the second pairs each world with its saved course. The courses live
 * in the account's state, which the features that play the dungeons change too; midnight sets
 * today's tries back to 0.
 */
#include "server/families/battles/SpecialDungeons.h"

#include "rules/Calendar.h"
#include "server/Routes.h"
#include "server/families/battles/Campaign.h"

bool isOpenToday(Call& call, const Json& world) {
    if (call.account.property.lv < world["need_lv"].toInt()) return false;
    if (!hasFeature(call.account, int(world["feature"].toInt()))) return false;
    const std::vector<Json> days = world["days"].items();
    if (days.empty()) return true;
    // The first day on which level and feature suffice is kept as the opening day, and on that day
    // the weekday does not matter. A row without days has returned by now and records nothing.
    int64_t& opened = call.account.state<SpecialDungeons>().worlds[world["word_id"].toText()].opened;
    const int64_t today = Calendar::dayOf(call.now);
    if (opened == 0) opened = today;
    return opened == today || std::ranges::count(days, Json(Calendar::dateOf(call.now).wday)) > 0;
}

// The god palaces have rows too, and a record of their own.
static std::vector<Json::Member> worldsOf(const Call& call) {
    std::vector<Json::Member> worlds = call.table("sepcialdungeonworldconfig").members();
    std::erase_if(worlds, [](const Json::Member& world) { return !world.value["word_id"].exists(); });
    return worlds;
}

void tellSpecialDungeons(Call& call) {
    std::vector<Json> open;
    for (const auto& [world, row] : worldsOf(call))
        if (isOpenToday(call, row)) open.push_back(world);
    const auto& courses = std::as_const(call.account).state<SpecialDungeons>().worlds;
    std::vector<Json::Member> worlds;
    for (const auto& [world, row] : worldsOf(call)) {
        // A world without a course is told with default values, and looking it up adds nothing to
        // the save.
        const auto course = courses.find(world);
        worlds.push_back({world, toJson(course == courses.end() ? SpecialDungeons::Course() : course->second)});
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
