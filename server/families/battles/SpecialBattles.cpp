// The battles and sweeps of the daily trials.

#include "rules/battles/DailyTrials.h"
#include "server/Events.h"
#include "server/Routes.h"
#include "server/families/battles/Battles.h"
#include "server/families/battles/SpecialDungeons.h"

namespace {

using Course = SpecialDungeons::Course;

constexpr char mode[] = "special";

// A row of "sepcialroomsconfig", and that of its world.
struct Room {
    std::string id;
    Json row, world;

    static Room of(const Call& call, const std::string& id) {
        const Json row = call.table("sepcialroomsconfig")[id];
        require(row.exists(), "There is no such battle.");
        return {id, row, call.table("sepcialdungeonworldconfig").need(id.substr(0, id.find('_')))};
    }
    Course& courseOf(Account& account) const {
        return account.state<SpecialDungeons>().worlds[world["word_id"].toText()];
    }
    Json yields(const Call& call) const { return call.own("special_dungeons").need(id); }
};

int64_t triesLeft(const Json& world, const Course& course) {
    return world["max_times"].toInt() - course.today_times;
}

void requireTry(Call& call, const Json& world) {
    require(isOpenToday(call, world), "That trial is closed today.");
    const Course& course = call.account.state<SpecialDungeons>().worlds[world["word_id"].toText()];
    require(triesLeft(world, course) > 0, "No tries are left there today.");
    require(call.now >= course.last_win_times + DailyTrials::restAfterWin, "Your army is still resting.");
}

void requireTeam(const Call& call, const std::string& world, const Json& deck) {
    bool anyone = false;
    for (const auto& [slot, member] : deck.members()) {
        const std::string unit = member.toText();
        if (unit.empty()) continue;
        require(unit != "leader", "Your heroes fight there without you.");
        require(DailyTrials::admits(world, int(call.table("cardconfig")[unit]["sex"].toInt())),
                "That hero may not fight there.");
        anyone = true;
    }
    require(anyone, "Choose at least one hero.");
}

// The first one of a kind, to which its guide leads, takes no stamina.
void start(Call& call) {
    const Room room = Room::of(call, call.text("room_id"));
    requireTry(call, room.world);
    require(call.account.property.lv >= room.row["need_lv"].toInt(), "Your level is too low for that difficulty.");
    const Json deck = deckNamedBy(call);
    requireTeam(call, room.world["word_id"].toText(), deck);
    Course& course = room.courseOf(call.account);
    if (!course.deck.empty()) call.pay("stamina", room.row["stamina"].needInt());
    course.deck = deck;
    ++course.today_times;
    const int64_t factor = Events::factorOf(call, room.world["word_id"].toText());
    startBattle(call, {.mode = mode, .room = room.id, .deck = deck, .factor = factor});
}

// Gives it with the VIP level's bonus, which the client adds to what it is told.
Json reward(Call& call, const Json& award, int64_t times) {
    const int64_t percent = call.table("vipconfig")[std::to_string(call.account.vipLv)]["trial_extra"].toInt();
    Amounts told, given;
    for (const auto& [stuffId, count] : award.members()) {
        told[stuffId] = count.toInt() * times;
        given[stuffId] = DailyTrials::withBonus(told[stuffId], int(percent));
    }
    call.account.give(toJson(given), call.content());
    return {{"extra", toJson(told)}, {"vip_extra", 1 + double(percent) / 100}};
}

// As a battle of the campaign does.
Json rewardStamina(Call& call, const Json& deck) {
    const Json offer = call.table("normaldungeonoffer")[std::to_string(call.account.property.lv)];
    call.account.give({{"gold", offer["gold"]}}, call.content());
    gainBattleExp(call, deck, offer["leader_exp"].toInt(), offer["card_exp"].toInt());
    return offer;
}

void end(Call& call) {
    const int64_t stars = call.count("star", 1, DailyTrials::allStars);
    const RunningBattle battle = endBattle(call, mode);
    const Room room = Room::of(call, battle.room);
    Course& course = room.courseOf(call.account);
    int64_t& best = course.has_play[room.id];
    if (best == 0 && room.id.ends_with(std::to_string(DailyTrials::difficulties)))
        call.announce({call.account.property.username + "|yellow", " has won the hardest trial of ",
                       room.world["name"].toText() + "|green", "!"});
    best = std::max(best, stars);
    course.last_win_times = call.now;
    const Json award = reward(call, room.yields(call)["award"], battle.factor);
    call.result(award.with("star", stars).with("stamina_bonus", rewardStamina(call, battle.deck)));
    call.deed("daily_trial");
}

// The hardest that is won with all stars, as often as tries are left and can be paid.
void sweep(Call& call) {
    const Json world = call.rowNamedBy("dungeon_type", call.table("sepcialdungeonworldconfig"));
    const std::string kind = world["word_id"].toText();
    require(std::ranges::count(DailyTrials::kinds, kind) > 0, "That dungeon isn't swept.");
    requireTry(call, world);
    Course& course = call.account.state<SpecialDungeons>().worlds[kind];
    int difficulty = DailyTrials::difficulties;
    const auto mastered = [&] {
        const std::string id = kind + "_" + std::to_string(difficulty);
        return Room::of(call, id).row["need_lv"].toInt() <= call.account.property.lv &&
               amountIn(course.has_play, id) == DailyTrials::allStars;
    };
    while (difficulty > 0 && !mastered()) --difficulty;
    require(difficulty > 0, "Win three stars there first.");

    const int64_t price = call.table("mainconfig")["special_clear_coin"].needInt();
    const int64_t affordable = price > 0 ? call.account.countOf("coin") / price : triesLeft(world, course);
    const int64_t times = std::max<int64_t>(1, std::min(triesLeft(world, course), affordable));
    call.pay("coin", price * times);
    course.today_times += times;
    const Room room = Room::of(call, kind + "_" + std::to_string(difficulty));
    const Json won = reward(call, room.yields(call)["award"], times * Events::factorOf(call, kind));
    call.result(won.with("star", DailyTrials::allStars));
    call.deed("daily_trial", times);
}

}  // namespace

void addSpecialBattles(Routes& routes) {
    routes.on(Req::DungeonSpecialStart, start);
    routes.on(Req::DungeonSpecialEnd, end);
    routes.on(Req::DungeonSpecialClear, sweep);
    for (const Request request : {Req::DungeonSpecialStart, Req::DungeonSpecialEnd, Req::DungeonSpecialClear})
        routes.on(request, tellSpecialDungeons);
}
