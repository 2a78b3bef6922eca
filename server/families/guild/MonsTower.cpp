// The guild's monster tower: a floor of four guards whom all members wound together.

#include "server/families/guild/MonsTower.h"

#include <algorithm>
#include <cmath>

#include "rules/Calendar.h"
#include "server/Purchases.h"
#include "server/WorkedOut.h"
#include "server/families/battles/Battles.h"
#include "server/families/guild/GuildLife.h"
#include "server/families/guild/TowerBoxes.h"
#include "server/people/People.h"

namespace {

// Written into the running battle by start and compared by end, so that a fight of another kind
// can't be reported as one in the tower.
constexpr char mode[] = "tower";
constexpr int worthTelling = 5;  // the lowest floor of which the world hears

Json rules(const Call& call) {
    return call.own("tower");
}

// Floors and rooms are both counted from 1 in the name: floor 3 with index 0 is "tower3_1". The
// content tables are looked up by it, and end reads the floor back out of it, so the form can't
// change in one place alone.
std::string roomId(int floor, size_t index) {
    return "tower" + std::to_string(floor) + "_" + std::to_string(index + 1);
}

// A room's life is the hp of one monster, the one at "pos_5" in the row of its first wave,
// "tower3_1_1" for the room "tower3_1". Others in that wave don't count towards it.
int64_t lifeOf(const Json& waves, const Json& monsters, std::string_view wow) {
    return monsters[waves[std::string(wow) + "_1"]["pos_5"].toText()].need("hp").needInt();
}

// Works from the name alone, whichever floor the guild is on now; end needs that for a fight that
// began on a floor the guild has since left.
int64_t lifeOf(const Content& content, std::string_view wow) {
    return lifeOf(content.table("dungeonstepmonsterconfig"), content.table("dungeonmonsterconfig"), wow);
}

// What is asked for each fight of each member.
struct TowerFloors {
    struct Floor {
        double lv = 0;  // that its guards are made for
        std::array<std::string, TowerRules::rooms> rooms;
        std::array<int64_t, TowerRules::rooms> lives;  // of their guards
    };

    TowerFloors(const Json& rules, const Json& waves, const Json& monsters) {
        guildLv = rules.need("guild_lv").needInt();
        for (size_t which = 0; which < hours.size(); ++which) hours[which] = rules.need("open_hours")[which].needInt();
        for (const Json& row : rules.need("floors").items()) {
            // The row is added before its rooms are named, so floors.size() is already this
            // floor's number, 1 for the first. The reference holds until the next row is added.
            Floor& floor = floors.emplace_back(Floor{.lv = row["lv"].toReal()});
            for (size_t room = 0; room < TowerRules::rooms; ++room) {
                floor.rooms[room] = roomId(int(floors.size()), room);
                floor.lives[room] = lifeOf(waves, monsters, floor.rooms[room]);
            }
        }
    }
    // Takes floor numbers from 1 and throws for 0 or one past the top. Callers get their floor
    // from towerOf, which brings it into that range first.
    const Floor& at(int floor) const { return floors.at(size_t(floor - 1)); }

    int64_t guildLv;
    std::array<int64_t, 2> hours;  // of its opening and closing
    std::vector<Floor> floors;
};

const TowerFloors& floorsIn(const Content& content) {
    return workedOut<TowerFloors>(content.own("tower"), content.table("dungeonstepmonsterconfig"),
                                  content.table("dungeonmonsterconfig"));
}

// The place of a room in a floor's list, if it is one of that floor's.
std::optional<size_t> indexOf(const Content& content, int floor, std::string_view wow) {
    const auto& rooms = floorsIn(content).at(floor).rooms;
    const auto room = std::ranges::find(rooms, wow);
    return room == rooms.end() ? std::nullopt : std::optional(size_t(room - rooms.begin()));
}

// The list of wounds is empty on a fresh or cleared floor, until woundGuard sizes it; a room that
// isn't in it is unhurt.
int64_t woundsOf(const MonsTower& tower, size_t room) {
    return room < tower.wounds.size() ? tower.wounds[room] : 0;
}

double progressOf(const TowerFloors::Floor& floor, const MonsTower& tower, size_t room) {
    return double(woundsOf(tower, room)) / double(floor.lives[room]);
}

double progressOf(const Content& content, const MonsTower& tower, size_t room) {
    return progressOf(floorsIn(content).at(tower.floor), tower, room);
}

// The mean of the rooms, each weighing the same however much life its guard has: two fallen and
// two unhurt make 0.5.
double totalProgress(const Content& content, const MonsTower& tower) {
    const TowerFloors::Floor& floor = floorsIn(content).at(tower.floor);
    double total = 0;
    for (size_t room = 0; room < TowerRules::rooms; ++room) total += progressOf(floor, tower, room);
    return total / double(TowerRules::rooms);
}

bool isCleared(const Content& content, const MonsTower& tower) {
    // Wounds are capped at a guard's life, so no room can make up for another and the mean reaches
    // 1 when the last one falls. A fallen room is a number divided by itself, exactly 1, so
    // rounding can't keep the sum below.
    return totalProgress(content, tower) >= 1;
}

int64_t opensAt(const Call& call, size_t which) {
    return Calendar::startOf(Calendar::dayOf(call.now), int(floorsIn(call.content()).hours[which]));
}

// The opening moment belongs to the open hours, the closing one doesn't. A fight begun in time may
// be reported later, as end doesn't ask for the hour.
bool isOpenNow(const Call& call) {
    return call.now >= opensAt(call, 0) && call.now < opensAt(call, 1);
}

// ---- What the reply tells

Json roomsOf(const Call& call, const MonsTower& tower) {
    // The rules list floors from index 0, so floor 1 is the first row. Titles and effects come
    // from there, progress from the tower, and the deck from what the player last sent into the
    // room with that number.
    const Json all = rules(call), floor = all.need("floors")[size_t(tower.floor - 1)];
    std::vector<Json> rooms;
    for (size_t i = 0; i < TowerRules::rooms; ++i) {
        const Json room = floor.need("rooms")[i];
        const std::string effect = room["effect"].toText();
        rooms.push_back({{"wow", roomId(tower.floor, i)},
                         {"title", room["title"]},
                         {"limit", i == 0 ? all["officers_only"] : Json("")},
                         {"effect", {{"id", effect}, {"desc", all.need("effects")[effect]}}},
                         {"progress", progressOf(call.content(), tower, i)},
                         {"category", room["category"]},
                         {"category_up", all["category_up"]},
                         {"deck", call.account.state<TowerChallenges>().decks[std::to_string(i + 1)]}});
    }
    return Json::array(rooms);
}

void tellTower(Call& call) {
    Guild* guild = guildOf(call, call.account.uid);
    // Ends quietly, as this also follows requests that tell of the whole guild, where having no
    // guild or one too low for the tower is no mistake.
    if (!guild || !isTowerOpenFor(call, *guild)) return;
    const MonsTower& tower = towerOf(call, *guild);
    const TowerChallenges& own = call.account.state<TowerChallenges>();
    call.reply("mons_tower_info", {{"left_cnt", own.left},
                                   {"next_cnt_time", own.lastStep + towerPeriodOf(call.content())},
                                   {"recover_period", rules(call)["recover_hours"]},
                                   {"start_time", opensAt(call, 0)},
                                   {"end_time", opensAt(call, 1)},
                                   {"box_info", boxesOf(own)},
                                   {"tower_info",
                                    {{"floor", tower.floor},
                                     {"total_progress", totalProgress(call.content(), tower)},
                                     {"tomorrow_floor", tower.tomorrow},
                                     {"max_floor", tower.highest},
                                     {"monster_info", roomsOf(call, tower)}}}});
}

// ---- Fights

void start(Call& call) {
    Guild& guild = climbingGuild(call);
    const MonsTower& tower = towerOf(call, guild);
    const std::string wow = call.text("wow");
    const std::optional<size_t> room = indexOf(call.content(), tower.floor, wow);
    // Another floor or a fallen room can come about while the player is choosing, so these two are
    // told as being too late, before the checks that refuse the request. Nothing has been spent by
    // then.
    if (!room) return sayTooLate(call, "The guild has gone on to another floor.");
    if (progressOf(call.content(), tower, *room) >= 1) return sayTooLate(call, "That room has fallen already.");
    require(isOpenNow(call), "The tower is closed at night.");
    // Lower numbers are higher posts, so anything below ordinary is an officer. Index 0 is the
    // officers' room.
    require(*room > 0 || guild.find(call.account.uid)->post < GuildPosts::ordinary, "That room is the officers'.");

    const bool heroesOnly =
        rules(call).need("floors")[size_t(tower.floor - 1)]["rooms"][*room]["effect"] == TowerRules::heroesOnly;
    const Json deck = deckNamedBy(call);
    int64_t heroes = 0;
    // The whole deck is checked before a challenge is taken, so a refused deck costs nothing.
    // Empty slots are allowed as long as one is filled.
    for (const auto& [slot, unit] : deck.members()) {
        require(!heroesOnly || unit != "leader", "Your leader must wait outside.");
        heroes += !unit.toText().empty();
    }
    require(heroes > 0, "Choose at least one hero.");

    TowerChallenges& own = call.account.state<TowerChallenges>();
    require(own.left > 0, "You have no challenges left.");
    // Free challenges go first: with 5 left, 2 of them bought, a fight leaves 4 and still 2
    // bought; with 2 left, both bought, it leaves 1 and 1. Midnight adds what remains of the
    // bought ones to the new day's.
    own.bought = std::min(own.bought, --own.left);
    own.decks = own.decks.with(std::to_string(*room + 1), deck);
    startBattle(call, {.mode = mode, .room = wow, .deck = deck});
    Json steps = call.data["api_return"]["steps"];
    // startBattle has put its reply into the call; its first step is replaced by one that carries
    // the life the guard has left, so the fight goes on from the wounds of all members. The result
    // then goes out in place of that reply.
    const int64_t hp = lifeOf(call.content(), wow) - woundsOf(tower, *room);
    call.result(call.data["api_return"]
                    .with("steps", Json::array({steps[0].with("boss_hp", hp)}))
                    .with("last_time", rules(call)["fight_seconds"]));
}

void end(Call& call) {
    RunningBattle& running = call.account.state<RunningBattle>();
    require(running.mode == mode && running.room == call.text("wow"), "That battle is over.", ReturnCode::toast);
    // Empties the running battle except for its id and keeps the room's name. A second report of
    // the same fight then fails the check above and can't wound or pay twice.
    const std::string wow = std::exchange(running, {.id = running.id}).room;
    call.deed("guild_tower");

    // Skips the five letters of "tower" and reads up to the underscore: "tower12_3" gives 12. This
    // is the floor that was fought on, which may differ from the guild's present one.
    const int floor = int(Json(wow.substr(5, wow.find('_') - 5)).toInt());
    const int64_t dmg = call.count("dmg", 0, int64_t{1} << 50);
    Guild* guild = guildOf(call, call.account.uid);
    if (!guild || !mayJoinGuildEvents(call, call.account.uid)) {
        sayTooLate(call, "You no longer belong to that guild.");
    } else {
        // Only the message depends on this: woundGuard looks for the room itself and does nothing
        // when it isn't on the present floor.
        if (!indexOf(call.content(), towerOf(call, *guild).floor, wow))
            sayTooLate(call, "The guild has gone on to another floor.");
        woundGuard(call, *guild, call.account.uid, wow, dmg);
    }

    // What he has fought for is his, whoever came first, and though he was expelled meanwhile.
    const double share = std::min(double(dmg) / double(lifeOf(call.content(), wow)), TowerRules::mostOfAFight);
    if (share <= 0) return;
    // A fight at the cap earns the full award, a weaker one in proportion, but not below
    // least_award. If the cap were 0.2 and the least 0.25, a share of 0.1 would earn half and one
    // of 0.01 a quarter.
    const double part = std::max(share / TowerRules::mostOfAFight, rules(call)["least_award"].toReal());
    std::vector<Json::Member> award;
    for (const auto& [stuff, count] : rules(call).need("fight_award").members())
        award.push_back({stuff, std::llround(double(count.toInt()) * part)});
    call.award(Json::object(award));
    earnBox(call, floor, share);
}

void buyChallenge(Call& call) {
    // Called for its checks: without a guild that may climb, the request has to end before
    // anything is paid.
    climbingGuild(call);
    buyDaily(call, PurchaseKind::of("monsTower"));
    TowerChallenges& own = call.account.state<TowerChallenges>();
    ++own.left;
    ++own.bought;
}

// ---- Rankings

void tellFighters(Call& call) {
    // Damage is kept by uid and outlives membership, so those who have left are passed over here,
    // as are those without a name. Equal damage keeps the order of the uids' map.
    Guild& guild = climbingGuild(call);
    std::vector<std::pair<std::string, MonsTower::Fighter>> fighters;
    for (const auto& [uid, fighter] : towerOf(call, guild).fighters)
        if (guild.find(uid) && !People::nameOf(call, uid).empty()) fighters.emplace_back(uid, fighter);
    std::ranges::stable_sort(fighters, std::greater{}, [](const auto& one) { return one.second.dmg; });
    std::vector<Json> rows;
    for (const auto& [uid, fighter] : fighters)
        rows.push_back({{"uid", uid},
                        {"name", People::nameOf(call, uid)},
                        {"attack_cnt", fighter.attacks},
                        {"total_dmg", fighter.dmg}});
    call.reply("mon_tower_top", Json::array(rows));
}

void tellGuilds(Call& call) {
    const std::string own = climbingGuild(call).guid;
    std::vector<std::pair<const Guild*, const MonsTower*>> guilds;
    for (const auto& [guid, guild] : guildsOf(call))
        if (isTowerOpenFor(call, guild)) guilds.emplace_back(&guild, &towerOf(call, guild));
    // Today's score counts first, and the best earlier one settles ties.
    std::ranges::stable_sort(guilds, std::greater{},
                             [](const auto& one) { return std::pair(one.second->score, one.second->best); });
    std::vector<Json> rows;
    Json rank, score;
    for (const auto& [guild, tower] : guilds) {
        rows.push_back(
            {{"name", guild->name}, {"score", tower->score}, {"best_score", std::max(tower->score, tower->best)}});
        if (guild->guid != own) continue;
        // Taken right after the guild's own row was added, so the number of rows is its place,
        // counted from 1. Its level was checked at the top, so the guild is in the list.
        rank = rows.size();
        score = tower->score;
    }
    call.reply("all_mon_tower_top",
               {{"guilds", Json::array(rows)}, {"my_guild_rank", rank}, {"my_guild_score", score}});
}

// ---- What made-up members do

// Whether a real member who came lately can still fight today. Each midnight brings him new challenges.
bool awaitsAnyone(const Call& call, const Guild& guild) {
    // Passes over made-up members, those without an account and those not seen for more than two
    // days. One player who can fight is enough.
    for (const auto& [uid, member] : guild.members) {
        const Account* player = People::isMadeUp(uid) ? nullptr : People::find(call, uid);
        if (!player || People::lastSeen(call, uid) + 2 * Calendar::day < call.now) continue;
        const auto& own = player->state<TowerChallenges>();
        // A challenge that is due but not yet credited counts too: once a full period has gone by
        // since lastStep, the player finds one when he returns.
        if (own.left > 0 || own.lastStep + towerPeriodOf(call.content()) <= call.now) return true;
    }
    return false;
}

// The room that made-up members leave standing until the evening for those who come home late: of the ones that
// everybody may enter, the one that stands best.
std::optional<size_t> roomKeptIn(Call& call, Guild& guild) {
    constexpr double worthIt = 0.8;  // of its guard
    const MonsTower& tower = towerOf(call, guild);
    const TowerFloors::Floor& floor = floorsIn(call.content()).at(tower.floor);
    // Begins with room 1, since room 0 belongs to the officers and can't be kept for everybody. Of
    // equally wounded rooms the first stays chosen.
    size_t best = 1;
    for (size_t room = 2; room < TowerRules::rooms; ++room)
        if (progressOf(floor, tower, room) < progressOf(floor, tower, best)) best = room;
    // The room is held once its guard has lost more than a fifth; until then made-up members may
    // still wound it. As the least wounded room is the one tested, the others are worn down at
    // least as far by then. The walk through the members comes last, when the cheaper tests have
    // passed.
    const bool isKept = Calendar::dateOf(call.now).hour < towersKeepRoomsUntil &&
                        progressOf(floor, tower, best) > 1 - worthIt && awaitsAnyone(call, guild);
    return isKept ? std::optional(best) : std::nullopt;
}

// Who is as strong as the floor's guards are made for takes a tenth. False when no other room stands for him, or he is
// gone.
bool fightAsMadeUp(Call& call, Guild& guild, const std::string& uid, Random& dice, std::optional<size_t> kept = {}) {
    const Resident* fighter = call.world.inhabitants.resident(call.account.areaId, uid, call.content());
    if (!fighter) return false;
    const MonsTower& tower = towerOf(call, guild);
    const TowerFloors::Floor& floor = floorsIn(call.content()).at(tower.floor);
    // Room 0 is left out and comes in below for officers alone, who then have no other choice
    // until it falls. Without a kept room the comparison holds for all rooms.
    std::vector<size_t> standing;
    for (size_t room = 1; room < TowerRules::rooms; ++room)
        if (room != kept && progressOf(floor, tower, room) < 1) standing.push_back(room);
    // Officers take theirs first: nobody else can.
    if (guild.find(uid)->post < GuildPosts::ordinary && progressOf(floor, tower, 0) < 1) standing = {0};
    if (standing.empty()) return false;
    const size_t room = dice.pick(standing);
    // At the floor's own level the share lies between 0.08 and 0.12. At half that level it would
    // be 0.02 to 0.03 and is raised to 0.03; at twice the level, 0.32 to 0.48 is cut to 0.2.
    const double share = std::clamp(0.1 * std::pow(fighter->lv / floor.lv, 2) * (0.8 + 0.4 * dice.real()), 0.03, 0.2);
    woundGuard(call, guild, uid, floor.rooms[room], std::llround(share * double(floor.lives[room])));
    return true;
}

void fightAsHabit(Call& call, const Doing& doing) {
    Guild* guild = guildOf(call, doing.uid);
    if (!guild || !isTowerOpenFor(call, *guild) || !isOpenNow(call)) return;
    Random dice(doing.seed);
    // The kept room is worked out before the fight, because it also tells why a fight failed:
    // where a room was being kept, the fight is noted in heldBack and made up for by
    // fightWhatWasHeldBackInTowers.
    const std::optional<size_t> kept = roomKeptIn(call, *guild);
    if (!fightAsMadeUp(call, *guild, doing.uid, dice, kept) && kept) ++towerOf(call, *guild).heldBack[doing.uid];
}

int floorsOf(const Call& call) {
    return int(floorsIn(call.content()).floors.size());
}

}  // namespace

bool isTowerOpenFor(const Call& call, const Guild& guild) {
    return guild.lv >= floorsIn(call.content()).guildLv;
}

Guild& climbingGuild(Call& call) {
    Guild& guild = ownGuildForEvents(call);
    require(isTowerOpenFor(call, guild), "The monster tower opens to guilds of a higher level.");
    return guild;
}

int64_t towerPeriodOf(const Content& content) {
    return content.own("tower").need("recover_hours").needInt() * Calendar::hour;
}

// Guilds that stood before the area's first day have climbed already.
MonsTower& towerOf(Call& call, Guild& guild) {
    MonsTower& tower = guild.state<MonsTower>();
    if (tower.floor > floorsOf(call)) {  // an older content had it
        tower.floor = floorsOf(call);
        tower.wounds.clear();
    }
    // Tomorrow's floor is lowered in the same way, on each call, so that turnTower can't lead the
    // guild past the top.
    tower.tomorrow = std::min(tower.tomorrow, floorsOf(call));
    if (tower.floor > 0) return tower;
    // Floor 0 means that the tower has not been set up. With guild_lv at 5, a made-up guild of
    // level 7 starts on floor 3 with 2 as its highest; one led by a real player starts on floor 1
    // with 0.
    const int above = guild.lv - int(rules(call).need("guild_lv").needInt());
    tower.floor = tower.tomorrow = isLedByMadeUp(guild) ? std::clamp(above + 1, 1, floorsOf(call)) : 1;
    tower.highest = tower.floor - 1;
    return tower;
}

// ---- The deeds

double woundGuard(Call& call, Guild& guild, const std::string& uid, std::string_view wow, int64_t dmg) {
    MonsTower& tower = towerOf(call, guild);
    const std::optional<size_t> room = indexOf(call.content(), tower.floor, wow);
    // Leaves before the attack is counted: a blow at a floor that the guild has left changes
    // nothing in the tower.
    if (!room) return 0;
    const int64_t life = floorsIn(call.content()).at(tower.floor).lives[*room];
    // Clearing a floor empties this list, and growing it again fills it with zeros. It has to come
    // before the reference below, which a later resize could leave dangling.
    tower.wounds.resize(TowerRules::rooms);
    int64_t& wounds = tower.wounds[*room];
    // The smallest of three: what was dealt, the most that one fight may take, and what is left.
    // With 1000 life and 950 wounds, a blow of 100 counts as 50 if the cap allows it.
    dmg = std::min({dmg, int64_t(double(life) * TowerRules::mostOfAFight), life - wounds});
    MonsTower::Fighter& fighter = tower.fighters[uid];
    // Counts as an attack even when the guard was already down and nothing is added to the damage.
    ++fighter.attacks;
    if (dmg <= 0) return 0;
    fighter.dmg += dmg;
    wounds += dmg;
    const double share = double(dmg) / double(life);
    // Takes the difference of two rounded thousandths, so that a room is worth 1000 times its
    // floor however the blows fall. With 3000 life on floor 2, three blows of 1000 give 333, 333
    // and 334 thousandths, together 2000 points.
    tower.score += tower.floor * (wounds * 1000 / life - (wounds - dmg) * 1000 / life);
    // Past this line the room has just fallen. That happens once while its wounds stand, since a
    // later blow is cut to 0 and returns above; the log, exp and spoils below rely on it.
    if (wounds < life) return share;

    const Json all = rules(call), floor = all.need("floors")[size_t(tower.floor - 1)];
    guild.write(call.now, floor["rooms"][*room]["title"].toText() + " has fallen, on floor " +
                              std::to_string(tower.floor) + " of the monster tower.");
    gainGuildExp(call, guild, all["fallen_room_exp"].toInt() * tower.floor);
    const std::vector<Json::Member> spoils = floor.need("spoils").members();
    // Rooms go round the list of spoils: with three kinds, rooms 0 to 2 take one each and room 3
    // takes the first again. The list must not be empty, as its size divides.
    const auto& [item, count] = spoils[*room % spoils.size()];
    tower.spoils[item] += count.toInt();
    if (isCleared(call.content(), tower)) {
        // Tests the highest floor before it is raised below, so a floor that is cleared again
        // isn't announced.
        if (tower.floor > tower.highest && tower.floor >= worthTelling)
            call.announce({guild.name + "|yellow",
                           " has cleared floor " + std::to_string(tower.floor) + " of the monster tower!"});
        tower.highest = std::max(tower.highest, tower.floor);
        // Moves on by itself only if tomorrow's floor is still this one; another floor chosen by
        // the master stays. At the top it remains the top floor.
        if (tower.tomorrow == tower.floor) tower.tomorrow = std::min(tower.floor + 1, floorsOf(call));
    }
    return share;
}

void chooseFloor(Call& call, Guild& guild, const std::string& uid, int floor) {
    require(guild.find(uid)->post == GuildPosts::master, "Only the Guild Master chooses the floor.");
    MonsTower& tower = towerOf(call, guild);
    // One floor above the highest cleared is the limit: after clearing 4, floor 5 may be chosen
    // but not 6. The lower bound of 1 is seen to where the request is read.
    require(floor <= std::min(tower.highest + 1, floorsOf(call)), "The guild must first clear the floors below.");
    tower.tomorrow = floor;
}

// A floor that still stands goes on when it is chosen again.
void turnTower(Call& call, Guild& guild) {
    MonsTower& tower = towerOf(call, guild);
    // Has to come before the floor is changed, since it compares the old one with the new. The
    // wounds stay in one case: the same floor again, not yet cleared.
    if (tower.floor != tower.tomorrow || isCleared(call.content(), tower)) tower.wounds.clear();
    tower.floor = tower.tomorrow;
    // Closes the day's score: it goes into the best if it is higher, and the new day starts at 0.
    tower.best = std::max(tower.best, std::exchange(tower.score, 0));
    tower.fighters.clear();
}

// So that no guild stands still: nobody waits any longer.
void fightWhatWasHeldBackInTowers(Call& call) {
    for (const auto& [guid, guild] : guildsOf(call)) {
        if (std::as_const(guild).state<MonsTower>().heldBack.empty()) continue;
        // The list is taken out and emptied before the first fight, so a fight is not made up for
        // twice. The loop runs over that taken copy, not over the tower's own map.
        for (const auto& [uid, fights] : std::exchange(towerOf(call, guild).heldBack, {})) {
            // The uid goes into the seed along with the time, as all of these fights happen at the
            // same moment and would otherwise draw alike.
            Random dice(uint64_t(call.now) ^ std::hash<std::string>()(uid));
            // No kept room is passed on, so the one held until now may be fought for. Membership
            // is asked before each fight because fightAsMadeUp reads the member's post without
            // checking for null.
            for (int64_t i = 0; i < fights && guild.find(uid); ++i) fightAsMadeUp(call, guild, uid, dice);
        }
    }
}

// Where only the officers' room has outlived the day, they finish it overnight: else the floor would have no room for
// ordinary members in the morning.
void finishOfficersRoom(Call& call, Guild& guild) {
    const MonsTower& tower = towerOf(call, guild);
    // Not needed when the guild changes floors: turnTower then clears all wounds anyway.
    if (tower.tomorrow != tower.floor) return;
    for (size_t room = 1; room < TowerRules::rooms; ++room)
        if (progressOf(call.content(), tower, room) < 1) return;
    Random dice(uint64_t(call.now));
    // With the other rooms fallen, an officer finds nothing but room 0. Each fight wounds it, and
    // the inner loop ends when it has fallen or when he is no longer a resident. Further officers
    // then stop at once.
    for (const auto& [uid, member] : guild.members)
        if (member.post < GuildPosts::ordinary && People::isMadeUp(uid))
            while (fightAsMadeUp(call, guild, uid, dice)) {
            }
}

void turnTowers(Call& call) {
    for (const auto& [guid, guild] : guildsOf(call)) {
        // Must run before turnTower: it can clear the floor, which moves tomorrow's floor up and
        // so decides where the guild stands next.
        if (isTowerOpenFor(call, guild)) finishOfficersRoom(call, guild);
        turnTower(call, guild);
    }
}

void addMonsTower(Routes& routes) {
    routes.on(Req::GuildMonsTowerInfo, [](Call& call) { climbingGuild(call); });
    routes.on(Req::GuildMonsStart, start);
    routes.on(Req::GuildMonsEnd, end);
    routes.on(Req::GuildBuyMonTowerCnt, buyChallenge);
    routes.on(Req::GuildSetTommorrowFloor, [](Call& call) {
        chooseFloor(call, climbingGuild(call), call.account.uid, int(call.count("floor", 1, floorsOf(call))));
    });
    // Adds the state of the tower to these requests as well. It is registered after the deeds
    // above, so that the reply shows what they have changed.
    for (const Request request :
         {Req::GuildMonsTowerInfo, Req::GuildMonsStart, Req::GuildMonsEnd, Req::GuildBuyMonTowerCnt,
          Req::GuildUnlockMonBox, Req::GuildOpenMonBox, Req::GuildSetTommorrowFloor})
        routes.on(request, tellTower);
    for (const Request request : tellsWholeGuild) routes.on(request, tellTower);

    routes.on(Req::GuildMonTowerTop, tellFighters);
    routes.on(Req::GuildAllMon_TowerTop, tellGuilds);

    routes.guildHabit({.name = "guild_tower", .aDay = 3, .lowestLv = 15}, fightAsHabit);
    routes.whenGuildIsFull([](Call& call, Guild& guild) {
        MonsTower& tower = towerOf(call, guild);
        // Floor and highest are set together, so that floor 5 counts as reached but not yet
        // cleared, as towerOf does when it sets up a tower.
        tower.floor = tower.tomorrow = 5;
        tower.highest = 4;
    });

    routes.asTimePasses([](const TimePassed& passed) {
        TowerChallenges& own = passed.account.state<TowerChallenges>();
        Regrowth{.period = towerPeriodOf(passed.content)}.catchUp(own.left, own.lastStep, passed.now);
    });
    routes.atMidnight([](const TimePassed& passed) {
        TowerChallenges& own = passed.account.state<TowerChallenges>();
        // Unused free challenges lapse and bought ones are carried over: with 3 a day and 1 bought
        // one left, the player starts with 4.
        own.left = passed.content.own("tower").need("challenges").needInt() + own.bought;
        // Regrowth counts from the start of the day again, so hours from before midnight don't
        // bring an extra challenge.
        own.lastStep = Calendar::startOf(Calendar::dayOf(passed.now));
    });
}
