// The battles and sweeps of the daily trials, and of the expedition's last stand, "who", and monster lair, "mon".

#include "rules/battles/DailyTrials.h"
#include "server/Events.h"
#include "server/Routes.h"
#include "server/families/battles/Battles.h"
#include "server/families/battles/SpecialDungeons.h"
#include "server/families/leader/LeaderLooks.h"

namespace {

using Course = SpecialDungeons::Course;

// Ties `end` to the battle that `start` began. The room, deck and factor are stored with the
// running battle, and `end` takes the room from there instead of asking the client, so the reward
// belongs to the battle whose conditions were checked and whose try was counted. The two sweeps
// make the same checks but fight no battle.
constexpr char mode[] = "special";

// A row of "sepcialroomsconfig", and that of its world.
struct Room {
    // The part before the first underscore names the world. In the lair the level and difficulty
    // follow, as in "mon_40_2".
    std::string id;
    Json row, world;
    // Read from `world`, so it has to be declared after it.
    std::string kind = world["word_id"].toText();

    static Room of(const Call& call, const std::string& id) {
        const Json row = call.table("sepcialroomsconfig")[id];
        require(row.exists(), "There is no such battle.");
        return {id, row, call.table("sepcialdungeonworldconfig").need(id.substr(0, id.find('_')))};
    }
    bool isDaily() const { return std::ranges::count(DailyTrials::kinds, kind) > 0; }
    // Creates an empty course on the first visit. The reference leads into the account's state, so
    // changes to it are kept.
    Course& courseOf(Account& account) const { return account.state<SpecialDungeons>().worlds[kind]; }
    // Several rooms may share their waves, and what they yield.
    std::string waves() const { return row["waves"].toText(id); }
    Json yields(const Call& call) const { return call.own("special_dungeons").need(waves()); }
};

int64_t triesLeft(const Room& room, const Course& course) {
    // Tries are counted when a battle starts, so a lost or abandoned one has used its try as well.
    return room.world["max_times"].toInt() - course.today_times;
}

void requireTry(Call& call, const Room& room) {
    require(isOpenToday(call, room.world), "That battle is closed today.");
    const Course& course = room.courseOf(call.account);
    require(triesLeft(room, course) > 0, "No tries are left there today.");
    // Only a battle that was won sets this time, so there is no rest after a lost one, nor after a
    // sweep.
    require(!room.isDaily() || call.now >= course.last_win_times + DailyTrials::restAfterWin,
            "Your army is still resting.");
}

void requireDifficulty(Call& call, const Room& room) {
    const int64_t needed = room.row["need_lv"].toInt();
    const Course& course = room.courseOf(call.account);
    if (room.kind == "who") {
        // For the last stand `need_lv` is compared with the most waves ever beaten, not with the
        // player's level.
        require(course.max_cross_step >= needed, "Beat more waves in the first difficulty.");
        return;
    }
    require(call.account.property.lv >= needed, "Your level is too low for that difficulty.");
    if (room.kind != "mon") return;
    // Must match exactly: after a level-up, the rooms of the old level are refused.
    require(call.account.property.lv == needed, "The monsters have grown with you. Look again.");
    // Relies on the difficulty being a single digit at the end. For "mon_40_2" it is 2, and
    // "mon_40_1" must have been won before.
    const int difficulty = room.id.back() - '0';
    const std::string before = room.id.substr(0, room.id.size() - 1) + std::to_string(difficulty - 1);
    require(difficulty == 1 || course.has_play.contains(before), "Win the difficulty before it first.");
}

void requireTrialTeam(const Call& call, const Room& room, const Json& deck) {
    bool anyone = false;
    for (const auto& [slot, member] : deck.members()) {
        const std::string unit = member.toText();
        // Empty places are passed over, but a team of nothing else is refused below.
        if (unit.empty()) continue;
        require(unit != "leader", "Your heroes fight there without you.");
        require(DailyTrials::admits(room.kind, int(call.table("cardconfig")[unit]["sex"].toInt())),
                "That hero may not fight there.");
        anyone = true;
    }
    require(anyone, "Choose at least one hero.");
}

// The first one of a daily trial, to which its guide leads, takes no stamina.
void start(Call& call) {
    const Room room = Room::of(call, call.text("room_id"));
    requireTry(call, room);
    requireDifficulty(call, room);
    const Json deck = deckNamedBy(call);
    if (room.isDaily()) requireTrialTeam(call, room, deck);
    Course& course = room.courseOf(call.account);
    // An empty stored deck marks the first start, so this has to be asked before the new deck is
    // stored.
    if (room.isDaily() && !course.deck.empty()) call.pay("stamina", room.row["stamina"].needInt());
    course.deck = deck;
    ++course.today_times;
    // Fixed at the start, so the reward follows the event that ran then, even if it is over when
    // the battle ends.
    const int64_t factor = Events::factorOf(call, room.kind);
    startBattle(call, {.mode = mode, .room = room.id, .deck = deck, .factor = factor}, room.waves());
}

// Gives it with the VIP level's bonus, which the client adds to what it is told.
Json rewardTrial(Call& call, const Json& award, int64_t times) {
    const int64_t percent = call.table("vipconfig")[std::to_string(call.account.vipLv)]["trial_extra"].toInt();
    Amounts told, given;
    for (const auto& [stuffId, count] : award.members()) {
        // `told` lacks the bonus and `given` includes it. With 20 percent the client gets a
        // `vip_extra` of 1.2 to apply itself; telling it `given` would show the bonus twice.
        told[stuffId] = count.toInt() * times;
        given[stuffId] = DailyTrials::withBonus(told[stuffId], int(percent));
    }
    call.account.give(toJson(given), call.content());
    return {{"extra", toJson(told)}, {"vip_extra", 1 + double(percent) / 100}};
}

// With what a worn city fashion adds.
void rewardExpedition(Call& call, const Json& award, int64_t times) {
    Amounts won;
    // Unlike in a trial, the client is told just what is given, bonus included.
    for (const auto& [stuffId, count] : award.members())
        won[stuffId] = withCityFashion(call, call.account, count.toInt() * times);
    call.account.give(toJson(won), call.content());
    call.result({{"extra", toJson(won)}});
}

void endTrial(Call& call, const Room& room, const RunningBattle& battle, int64_t stars) {
    Course& course = room.courseOf(call.account);
    // A new entry starts at 0, which means never won. That has to be tested before the stars are
    // stored, so that only the first win of the hardest trial is announced.
    int64_t& best = course.has_play[room.id];
    if (best == 0 && room.id.ends_with(std::to_string(DailyTrials::difficulties)))
        call.announce({call.account.property.username + "|yellow", " has won the hardest trial of ",
                       room.world["name"].toText() + "|green", "!"});
    // A poorer win later doesn't lower the stars, on which `sweepTrial` depends.
    best = std::max(best, stars);
    course.last_win_times = call.now;
    const Json award = rewardTrial(call, room.yields(call)["award"], battle.factor);
    call.result(award.with("star", stars).with("stamina_bonus", rewardForStamina(call, battle.deck)));
    call.deed("daily_trial");
}

// It is settled wherever it stands: one of each thing for so many groups that were beaten.
void endStand(Call& call, const Room& room, const RunningBattle& battle) {
    const Json field = call.table("dungeonstepmonsterconfig")[room.id + "_1"];
    // The first group isn't among the reinforcements, hence the one more. With 4 of them there are
    // 5 groups, and a report of 9 counts as 5.
    const int64_t groups = int64_t(field["succor"].size()) + 1;
    const int64_t beaten = std::min(call.count("cross_step", 0, INT32_MAX), groups);
    Course& course = room.courseOf(call.account);
    // The best of all days, which opens the later difficulties.
    course.max_cross_step = std::max(course.max_cross_step, beaten);
    noteLastStand(call, beaten);
    Amounts won;
    // Whole groups only: 12 beaten at one for every 5 give 2. Things that come to none are left
    // out.
    for (const auto& [stuffId, every] : room.yields(call)["every"].members())
        if (const int64_t count = beaten / every.needInt(); count > 0) won[stuffId] = count;
    rewardExpedition(call, toJson(won), battle.factor);
}

// Of earlier levels nothing is kept: those monsters are gone.
void noteLairWin(Call& call, const Room& room) {
    Amounts& won = room.courseOf(call.account).has_play;
    // Keeps the underscore: "mon_40_2" gives "mon_40_". Without it, wins at level 40 would pass
    // for those of level 4.
    const std::string level = room.id.substr(0, room.id.rfind('_') + 1);
    std::erase_if(won, [&](const auto& entry) { return !entry.first.starts_with(level); });
    won[room.id] = 1;
}

void end(Call& call) {
    const int64_t stars = call.count("star", 1, DailyTrials::allStars);
    const RunningBattle battle = endBattle(call, mode);
    // The battle is closed before anything is given, so one battle is rewarded once.
    const Room room = Room::of(call, battle.room);
    if (room.isDaily()) return endTrial(call, room, battle, stars);
    if (room.kind == "who") return endStand(call, room, battle);
    noteLairWin(call, room);
    rewardExpedition(call, room.yields(call)["award"], battle.factor);
}

// The hardest that is won with all stars, as often as tries are left and can be paid.
void sweepTrial(Call& call) {
    const std::string kind = call.text("dungeon_type");
    require(std::ranges::count(DailyTrials::kinds, kind) > 0, "That isn't swept.");
    const auto roomAt = [&](int difficulty) { return Room::of(call, kind + "_" + std::to_string(difficulty)); };
    // All difficulties of a trial share their world and course, so the first can stand for them in
    // the checks of tries and rest.
    requireTry(call, roomAt(1));
    Course& course = roomAt(1).courseOf(call.account);
    int difficulty = DailyTrials::difficulties;
    // Sees `difficulty` by reference, so each step of the loop below asks about the next easier
    // one. Zero means that none is mastered.
    const auto mastered = [&] {
        const Room room = roomAt(difficulty);
        return room.row["need_lv"].toInt() <= call.account.property.lv &&
               amountIn(course.has_play, room.id) == DailyTrials::allStars;
    };
    while (difficulty > 0 && !mastered()) --difficulty;
    require(difficulty > 0, "Win three stars there first.");

    const Room room = roomAt(difficulty);
    const int64_t price = call.table("mainconfig")["special_clear_coin"].needInt();
    // At a price of 10, 25 coins pay for 2 sweeps, even if 3 tries are left. A price of zero
    // leaves only the tries as a limit and avoids dividing by it.
    const int64_t affordable = price > 0 ? call.account.countOf("coin") / price : triesLeft(room, course);
    // At least one, so that a player with too few coins is asked for the price of one instead of
    // sweeping nothing.
    const int64_t times = std::max<int64_t>(1, std::min(triesLeft(room, course), affordable));
    call.pay("coin", price * times);
    course.today_times += times;
    const Json won = rewardTrial(call, room.yields(call)["award"], times * Events::factorOf(call, kind));
    call.result(won.with("star", DailyTrials::allStars));
    // Counts the sweeps alone, without the event's factor.
    call.deed("daily_trial", times);
}

void sweepLair(Call& call) {
    const Room room = Room::of(call, call.text("room_id"));
    require(room.kind == "mon", "That isn't swept.");
    requireTry(call, room);
    requireDifficulty(call, room);
    Course& course = room.courseOf(call.account);
    // `requireDifficulty` has made sure that the room is of his present level, so an old win can't
    // serve here.
    require(course.has_play.contains(room.id), "Win it once at your level first.");
    ++course.today_times;
    rewardExpedition(call, room.yields(call)["award"], Events::factorOf(call, room.kind));
}

}  // namespace

void addSpecialBattles(Routes& routes) {
    routes.on(Req::DungeonSpecialStart, start);
    routes.on(Req::DungeonSpecialEnd, end);
    routes.on(Req::DungeonSpecialClear, sweepTrial);
    routes.on(Req::DungeonClearExpeditionMon, sweepLair);
    // Each of these requests gets this second handler besides its own.
    for (const Request request :
         {Req::DungeonSpecialStart, Req::DungeonSpecialEnd, Req::DungeonSpecialClear, Req::DungeonClearExpeditionMon})
        routes.on(request, tellSpecialDungeons);
    routes.redPoints["who"] = [](const Account& account, const Content& content) {
        const auto& worlds = account.state<SpecialDungeons>().worlds;
        const auto course = worlds.find("who");
        // No course yet means that he has never been there, so tries are left. `find` is used
        // because the account is constant and a lookup must not create a course.
        return course == worlds.end() ||
               course->second.today_times < content.table("sepcialdungeonworldconfig")["who"]["max_times"].toInt();
    };
}
