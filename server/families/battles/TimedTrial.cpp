// The timed trial: for some days each week, a featured hero's shards.

#include "rules/battles/DailyTrials.h"
#include "server/Events.h"
#include "server/Routes.h"
#include "server/families/battles/Battles.h"
#include "server/families/battles/SpecialDungeons.h"

namespace {

constexpr char mode[] = "time";

SpecialDungeons::Course& courseOf(Account& account) {
    return account.state<SpecialDungeons>().worlds[mode];
}

std::string cycleOf(const std::string& room) {
    // Takes the one character after "time_", here "2", so a cycle's name must be a single digit.
    return room.substr(5, 1);  // "time_2_5"
}

// A room of the cycle that runs, with a try left for it.
Json openRoomNamedBy(Call& call) {
    const Json event = Events::running(call, "time");
    require(event.exists(), "The trial is over. Another begins soon.");
    const std::string id = call.text("room_id"), cycle = event["now_cycle"].toText("1");
    const Json room = call.rowNamedBy("room_id", call.table("sepcialroomsconfig"));
    // The underscore after the cycle matters: without it cycle 1 would also accept a room such as
    // "time_12_3".
    require(id.starts_with("time_" + cycle + "_"), "That trial is over. Look again.");
    require(call.account.property.lv >= room["need_lv"].toInt(), "Your level is too low for that difficulty.");
    // The tries are counted for the whole trial, not for each room, and starts and sweeps draw on
    // the same count. Midnight clears it along with the other special dungeons.
    require(courseOf(call.account).today_times < call.table("timedungeonconfig").need(cycle)["max_times"].needInt(),
            "No tries are left there today.");
    return room;
}

void start(Call& call) {
    const Json room = openRoomNamedBy(call), deck = deckNamedBy(call);
    const auto units = deck.members();
    require(std::ranges::none_of(units, [](const auto& slot) { return slot.value == "leader"; }),
            "Your heroes fight there without you.");
    require(std::ranges::any_of(units, [](const auto& slot) { return !slot.value.toText().empty(); }),
            "Choose at least one hero.");
    // Stamina and the try are spent before the fight, and end gives neither back.
    call.pay("stamina", room["stamina"].needInt());
    SpecialDungeons::Course& course = courseOf(call.account);
    // Kept for sweep, which has no deck of its own in the request and reckons the stamina bonus
    // with this one.
    course.deck = deck;
    ++course.today_times;
    startBattle(call,
                {.mode = mode, .room = call.text("room_id"), .deck = deck, .factor = Events::factorOf(call, mode)});
}

// Shared by end and sweep. Each amount of the room's award is multiplied by the factor, so 3
// shards at factor 2 become 6. The stars are only told, they do not change the award.
void reward(Call& call, const std::string& room, const Json& deck, int64_t stars, int64_t factor) {
    Amounts won;
    for (const auto& [stuffId, count] : call.own("special_dungeons").need(room)["award"].members())
        won[stuffId] = count.needInt() * factor;
    call.account.give(toJson(won), call.content());
    call.result(
        {{"extra", toJson(won)}, {"vip_extra", 1}, {"star", stars}, {"stamina_bonus", rewardForStamina(call, deck)}});
    call.deed("timed_trial");
}

// It counts although its cycle may have ended meanwhile.
void end(Call& call) {
    const int64_t stars = call.count("star", 1, DailyTrials::allStars);
    // The battle carries the deck and the factor from its start, so the reward does not depend on
    // the event still running.
    const RunningBattle battle = endBattle(call, mode);
    // A room not won before gets an entry of 0 here, which is how a first win is known. The
    // announcement must therefore come before best is raised, and it is made once for each hardest
    // room.
    int64_t& best = courseOf(call.account).has_play[battle.room];
    if (best == 0 && battle.room.ends_with(std::to_string(DailyTrials::difficulties)))
        call.announce({call.account.property.username + "|yellow", " has stood the hardest trial of ",
                       call.table("timedungeonconfig").need(cycleOf(battle.room))["desc"].toText() + "|green", "!"});
    // A weaker win must not lower the best, because sweep asks for full stars in it.
    best = std::max(best, stars);
    reward(call, battle.room, battle.deck, stars, battle.factor);
}

void sweep(Call& call) {
    const Json room = openRoomNamedBy(call);
    const std::string id = call.text("room_id");
    SpecialDungeons::Course& course = courseOf(call.account);
    require(amountIn(course.has_play, id) == DailyTrials::allStars, "Win three stars there first.");
    call.pay("stamina", room["stamina"].needInt());
    ++course.today_times;
    // The deck is that of the last start, which may have been in another room. The factor is the
    // present one, as no battle has stored any.
    reward(call, id, course.deck, DailyTrials::allStars, Events::factorOf(call, mode));
}

}  // namespace

void addTimedTrial(Routes& routes) {
    routes.on(Req::TimeDungeonStart, start);
    routes.on(Req::TimeDungeonEnd, end);
    routes.on(Req::DungeonTimeClear, sweep);
    for (const Request request : {Req::TimeDungeonStart, Req::TimeDungeonEnd, Req::DungeonTimeClear})
        routes.on(request, tellSpecialDungeons);
}
