// The guild's monster tower: a floor of four guards whom all members wound together, boxes for who fights, and spoils
// that the master hands out.

#include "server/families/guild/MonsTower.h"

#include <algorithm>
#include <cmath>

#include "rules/Calendar.h"
#include "rules/guild/TowerRules.h"
#include "server/Purchases.h"
#include "server/WorkedOut.h"
#include "server/families/battles/Battles.h"
#include "server/families/guild/GuildLife.h"
#include "server/people/People.h"

namespace {

constexpr char mode[] = "tower";
constexpr int worthTelling = 5;  // the lowest floor of which the world hears

// What a player keeps to himself, whatever his guild.
struct TowerChallenges {
    SAVED_AS("tower")

    struct Box {
        std::string box_id;     // none: the place is empty
        int64_t open_time = 0;  // 0: it waits to be unlocked
        RECORD(box_id, open_time)
    };

    int64_t left = 0, lastStep = 0;
    int64_t freeBoxAt = 0;
    std::vector<Box> boxes = std::vector<Box>(TowerRules::boxSlots);
    Json decks = Json::object();  // by the room's number

    RECORD(left, lastStep, freeBoxAt, boxes, decks)
};

Json rules(const Call& call) {
    return call.own("tower");
}

std::string roomId(int floor, size_t index) {
    return "tower" + std::to_string(floor) + "_" + std::to_string(index + 1);
}

int64_t lifeOf(const Json& waves, const Json& monsters, std::string_view wow) {
    return monsters[waves[std::string(wow) + "_1"]["pos_5"].toText()].need("hp").needInt();
}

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
            Floor& floor = floors.emplace_back(Floor{.lv = row["lv"].toReal()});
            for (size_t room = 0; room < TowerRules::rooms; ++room) {
                floor.rooms[room] = roomId(int(floors.size()), room);
                floor.lives[room] = lifeOf(waves, monsters, floor.rooms[room]);
            }
        }
    }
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

int64_t woundsOf(const MonsTower& tower, size_t room) {
    return room < tower.wounds.size() ? tower.wounds[room] : 0;
}

double progressOf(const TowerFloors::Floor& floor, const MonsTower& tower, size_t room) {
    return double(woundsOf(tower, room)) / double(floor.lives[room]);
}

double progressOf(const Content& content, const MonsTower& tower, size_t room) {
    return progressOf(floorsIn(content).at(tower.floor), tower, room);
}

double totalProgress(const Content& content, const MonsTower& tower) {
    const TowerFloors::Floor& floor = floorsIn(content).at(tower.floor);
    double total = 0;
    for (size_t room = 0; room < TowerRules::rooms; ++room) total += progressOf(floor, tower, room);
    return total / double(TowerRules::rooms);
}

bool isCleared(const Content& content, const MonsTower& tower) {
    return totalProgress(content, tower) >= 1;
}

int64_t periodOf(const Call& call) {
    return rules(call).need("recover_hours").needInt() * Calendar::hour;
}

int64_t opensAt(const Call& call, size_t which) {
    return Calendar::startOf(Calendar::dayOf(call.now), int(floorsIn(call.content()).hours[which]));
}

bool isOpenNow(const Call& call) {
    return call.now >= opensAt(call, 0) && call.now < opensAt(call, 1);
}

bool isOpenFor(const Call& call, const Guild& guild) {
    return guild.lv >= floorsIn(call.content()).guildLv;
}

Guild& climbingGuild(Call& call) {
    Guild& guild = ownGuildForEvents(call);
    require(isOpenFor(call, guild), "The monster tower opens to guilds of a higher level.");
    return guild;
}

void dropOut(MonsTower& tower, std::string_view uid) {
    for (auto& [item, queue] : tower.queues) std::erase(queue, uid);
    std::erase_if(tower.queues, [](const auto& one) { return one.second.empty(); });
}

// What he is the first to wait for; nothing when there is no such thing.
std::string awaitedBy(const MonsTower& tower, std::string_view uid) {
    for (const auto& [item, queue] : tower.queues)
        if (!queue.empty() && queue.front() == uid) return std::string(item);
    return "";
}

void forgetLeavers(Call& call, Guild& guild) {
    MonsTower& tower = towerOf(call, guild);
    for (const auto& [item, queue] : std::map(tower.queues))
        for (const std::string& uid : queue)
            if (!guild.find(uid)) dropOut(tower, uid);
}

// ---- What the reply tells

Json boxesOf(const TowerChallenges& own) {
    std::vector<Json> slots;
    for (const auto& [id, opens] : own.boxes)
        slots.push_back(id.empty() ? Json::object() : Json{{"box_id", id}, {"open_time", opens}});
    return {{"free", {{"open_time", own.freeBoxAt}}}, {"normal", Json::array(slots)}};
}

Json roomsOf(const Call& call, const MonsTower& tower) {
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
    if (!guild || !isOpenFor(call, *guild)) return;
    const MonsTower& tower = towerOf(call, *guild);
    const TowerChallenges& own = call.account.state<TowerChallenges>();
    call.reply("mons_tower_info", {{"left_cnt", own.left},
                                   {"next_cnt_time", own.lastStep + periodOf(call)},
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

void tellSpoils(Call& call) {
    Guild& guild = climbingGuild(call);
    forgetLeavers(call, guild);
    const MonsTower& tower = towerOf(call, guild);
    std::vector<Json::Member> spoils, queues;
    Json own = "", place = 0;
    for (const auto& [item, count] : tower.spoils) spoils.push_back({item, count});
    for (const auto& [item, queue] : tower.queues) {
        std::vector<Json> heads;
        for (const std::string& uid : queue) {
            heads.push_back(People::headOf(call, People::named(call, uid)));
            if (uid != call.account.uid) continue;
            own = item;
            place = heads.size();
        }
        queues.push_back({item, Json::array(heads)});
    }
    call.reply("spoil_info", {{"mon_spoil", Json::object(spoils)},
                              {"application", Json::object(queues)},
                              {"my_application", own},
                              {"my_application_pos", place}});
}

// ---- Fights

void start(Call& call) {
    Guild& guild = climbingGuild(call);
    const MonsTower& tower = towerOf(call, guild);
    const std::string wow = call.text("wow");
    const std::optional<size_t> room = indexOf(call.content(), tower.floor, wow);
    if (!room) return sayTooLate(call, "The guild has gone on to another floor.");
    if (progressOf(call.content(), tower, *room) >= 1) return sayTooLate(call, "That room has fallen already.");
    require(isOpenNow(call), "The tower is closed at night.");
    require(*room > 0 || guild.find(call.account.uid)->post < GuildPosts::ordinary, "That room is the officers'.");

    const bool heroesOnly =
        rules(call).need("floors")[size_t(tower.floor - 1)]["rooms"][*room]["effect"] == TowerRules::heroesOnly;
    const Json deck = deckNamedBy(call);
    int64_t heroes = 0;
    for (const auto& [slot, unit] : deck.members()) {
        require(!heroesOnly || unit != "leader", "Your leader must wait outside.");
        heroes += !unit.toText().empty();
    }
    require(heroes > 0, "Choose at least one hero.");

    TowerChallenges& own = call.account.state<TowerChallenges>();
    require(own.left > 0, "You have no challenges left.");
    --own.left;
    own.decks = own.decks.with(std::to_string(*room + 1), deck);
    startBattle(call, {.mode = mode, .room = wow, .deck = deck});
    Json steps = call.data["api_return"]["steps"];
    const int64_t hp = lifeOf(call.content(), wow) - woundsOf(tower, *room);
    call.result(call.data["api_return"]
                    .with("steps", Json::array({steps[0].with("boss_hp", hp)}))
                    .with("last_time", rules(call)["fight_seconds"]));
}

std::string boxFor(const Call& call, int floor, double share) {
    const std::vector<Json> from = rules(call).need("boxes_from").items();
    size_t size = 0;
    while (size + 1 < from.size() && share >= from[size + 1].toReal()) ++size;
    return std::to_string(size_t(floor - 1) * from.size() + size + 1);
}

void end(Call& call) {
    RunningBattle& running = call.account.state<RunningBattle>();
    require(running.mode == mode && running.room == call.text("wow"), "That battle is over.", ReturnCode::toast);
    const std::string wow = std::exchange(running, {.id = running.id}).room;
    call.deed("guild_tower");

    const int floor = int(Json(wow.substr(5, wow.find('_') - 5)).toInt());
    const int64_t dmg = call.count("dmg", 0, int64_t{1} << 50);
    Guild* guild = guildOf(call, call.account.uid);
    if (!guild || !mayJoinGuildEvents(call, call.account.uid)) {
        sayTooLate(call, "You no longer belong to that guild.");
    } else {
        if (!indexOf(call.content(), towerOf(call, *guild).floor, wow))
            sayTooLate(call, "The guild has gone on to another floor.");
        woundGuard(call, *guild, call.account.uid, wow, dmg);
    }

    // What he has fought for is his, whoever came first, and though he was expelled meanwhile.
    const double share = std::min(double(dmg) / double(lifeOf(call.content(), wow)), TowerRules::mostOfAFight);
    if (share <= 0) return;
    const double part = std::max(share / TowerRules::mostOfAFight, rules(call)["least_award"].toReal());
    std::vector<Json::Member> award;
    for (const auto& [stuff, count] : rules(call).need("fight_award").members())
        award.push_back({stuff, std::llround(double(count.toInt()) * part)});
    call.award(Json::object(award));
    TowerChallenges& own = call.account.state<TowerChallenges>();
    const auto slot = std::ranges::find(own.boxes, "", &TowerChallenges::Box::box_id);
    if (slot == own.boxes.end()) return;
    *slot = {boxFor(call, floor, share)};
    call.reply("new_chest", slot->box_id);
}

void buyChallenge(Call& call) {
    climbingGuild(call);
    buyDaily(call, PurchaseKind::of("monsTower"));
    ++call.account.state<TowerChallenges>().left;
}

// ---- Boxes

TowerChallenges::Box& boxNamedBy(Call& call) {
    TowerChallenges::Box& box =
        call.account.state<TowerChallenges>().boxes[size_t(call.count("idx", 1, TowerRules::boxSlots) - 1)];
    require(!box.box_id.empty(), "There is no box.");
    return box;
}

int64_t unlockTimeOf(const Call& call, const TowerChallenges::Box& box) {
    return call.table("wowboxconfig")[box.box_id]["unlock_hour"].toInt(1) * Calendar::hour;
}

void unlockBox(Call& call) {
    TowerChallenges::Box& box = boxNamedBy(call);
    require(box.open_time == 0, "That box is being opened already.");
    for (const TowerChallenges::Box& other : call.account.state<TowerChallenges>().boxes)
        require(other.open_time <= call.now, "Another box is being opened.");
    box.open_time = call.now + unlockTimeOf(call, box);
}

Json drawn(Call& call, std::vector<Json> choices, size_t count, int floor) {
    Json award = Json::object();
    for (; count > 0 && !choices.empty(); --count) {
        const auto choice = choices.begin() + call.world.random.between(0, std::ssize(choices) - 1);
        for (const auto& [stuff, number] : choice->members())
            award = award.with(stuff, number.toInt() * (stuff == "gold" ? floor : 1));
        choices.erase(choice);
    }
    return award;
}

void openBox(Call& call) {
    TowerChallenges& own = call.account.state<TowerChallenges>();
    if (call.text("box_type") == "free") {
        require(call.now >= own.freeBoxAt, "The free box isn't there yet.");
        own.freeBoxAt = call.now + periodOf(call);
        return call.award(drawn(call, rules(call).need("free_box").items(), 2, 1));
    }
    TowerChallenges::Box& box = boxNamedBy(call);
    const int64_t left = box.open_time == 0 ? unlockTimeOf(call, box) : std::max<int64_t>(box.open_time - call.now, 0);
    // It may be ready by now, though it wasn't when the player agreed to pay.
    require(left == 0 || call.count("speed_up", 0, 1) == 1, "That box isn't ready yet.");
    if (left > 0) call.pay("coin", TowerRules::priceOf(left));
    const Json row = call.table("wowboxconfig")[std::exchange(box, {}).box_id];
    const std::vector<Json> sizes = rules(call).need("boxes").items();
    const size_t size = size_t(row["num"].toInt(2) - 2) % sizes.size();
    call.award(drawn(call, sizes[size].items(), size_t(row["num"].toInt(2)), int(row["floor"].toInt(1))));
}

// ---- Rankings

void tellFighters(Call& call) {
    Guild& guild = climbingGuild(call);
    std::vector<std::pair<std::string, MonsTower::Fighter>> fighters;
    for (const auto& [uid, fighter] : towerOf(call, guild).fighters)
        if (guild.find(uid)) fighters.emplace_back(uid, fighter);
    std::ranges::stable_sort(fighters, std::greater{}, [](const auto& one) { return one.second.dmg; });
    std::vector<Json> rows;
    for (const auto& [uid, fighter] : fighters)
        rows.push_back({{"uid", uid},
                        {"name", People::named(call, uid).property.username},
                        {"attack_cnt", fighter.attacks},
                        {"total_dmg", fighter.dmg}});
    call.reply("mon_tower_top", Json::array(rows));
}

void tellGuilds(Call& call) {
    const std::string own = climbingGuild(call).guid;
    std::vector<std::pair<const Guild*, const MonsTower*>> guilds;
    for (const auto& [guid, guild] : guildsOf(call))
        if (isOpenFor(call, guild)) guilds.emplace_back(&guild, &towerOf(call, guild));
    std::ranges::stable_sort(guilds, std::greater{},
                             [](const auto& one) { return std::pair(one.second->score, one.second->best); });
    std::vector<Json> rows;
    Json rank, score;
    for (const auto& [guild, tower] : guilds) {
        rows.push_back(
            {{"name", guild->name}, {"score", tower->score}, {"best_score", std::max(tower->score, tower->best)}});
        if (guild->guid != own) continue;
        rank = rows.size();
        score = tower->score;
    }
    call.reply("all_mon_tower_top",
               {{"guilds", Json::array(rows)}, {"my_guild_rank", rank}, {"my_guild_score", score}});
}

// ---- Spoils, which others may have had since the sender looked

void askForSpoil(Call& call) {
    Guild& guild = climbingGuild(call);
    const std::string item = call.text("item");
    if (!towerOf(call, guild).spoils.contains(item)) return sayTooLate(call, "The guild has none of that any more.");
    applyForSpoil(call, guild, call.account.uid, item);
}

void answerForSpoil(Call& call, SpoilAnswer answer) {
    Guild& guild = climbingGuild(call);
    const std::string applicant = call.text("target");
    forgetLeavers(call, guild);
    if (awaitedBy(towerOf(call, guild), applicant).empty()) return sayTooLate(call, "He no longer asks for it.");
    answerApplicant(call, guild, call.account.uid, answer, applicant);
}

// ---- What made-up members do

// Who is as strong as the floor's guards are made for takes a tenth.
void fightAsMadeUp(Call& call, const Doing& doing) {
    Guild* guild = guildOf(call, doing.uid);
    if (!guild || !isOpenFor(call, *guild) || !isOpenNow(call)) return;
    MonsTower& tower = towerOf(call, *guild);
    const TowerFloors::Floor& floor = floorsIn(call.content()).at(tower.floor);
    Random dice(doing.seed);
    std::vector<size_t> standing;
    for (size_t room = guild->find(doing.uid)->post < GuildPosts::ordinary ? 0 : 1; room < TowerRules::rooms; ++room)
        if (progressOf(floor, tower, room) < 1) standing.push_back(room);
    if (standing.empty()) return;
    const size_t room = dice.pick(standing);
    const double lv = call.world.inhabitants.resident(call.account.areaId, doing.uid, call.content())->lv;
    const double share = std::clamp(0.1 * std::pow(lv / floor.lv, 2) * (0.8 + 0.4 * dice.real()), 0.03, 0.2);
    woundGuard(call, *guild, doing.uid, floor.rooms[room], std::llround(share * double(floor.lives[room])));
}

void shareAsMadeUp(Call& call, const Doing& doing) {
    Guild* guild = guildOf(call, doing.uid);
    if (!guild || !isOpenFor(call, *guild)) return;
    MonsTower& tower = towerOf(call, *guild);
    if (guild->find(doing.uid)->post == GuildPosts::master) {
        for (const auto& [item, queue] : std::map(tower.queues))
            for (const std::string& uid : queue)
                if (amountIn(tower.spoils, item) > 0)
                    answerApplicant(call, *guild, doing.uid, SpoilAnswer::accepted, uid);
    } else if (!tower.spoils.empty()) {
        Random dice(doing.seed);
        const auto wish = std::next(tower.spoils.begin(), dice.between(0, std::ssize(tower.spoils) - 1));
        if (wish->second > 0) applyForSpoil(call, *guild, doing.uid, std::string(wish->first));
    }
}

int floorsOf(const Call& call) {
    return int(floorsIn(call.content()).floors.size());
}

}  // namespace

// Guilds that stood before the area's first day have climbed already.
MonsTower& towerOf(Call& call, Guild& guild) {
    MonsTower& tower = guild.state<MonsTower>();
    if (tower.floor > 0) return tower;
    const int above = guild.lv - int(rules(call).need("guild_lv").needInt());
    tower.floor = tower.tomorrow = isLedByMadeUp(guild) ? std::clamp(above + 1, 1, floorsOf(call)) : 1;
    tower.highest = tower.floor - 1;
    return tower;
}

// ---- The deeds

double woundGuard(Call& call, Guild& guild, const std::string& uid, std::string_view wow, int64_t dmg) {
    MonsTower& tower = towerOf(call, guild);
    const std::optional<size_t> room = indexOf(call.content(), tower.floor, wow);
    if (!room) return 0;
    const int64_t life = floorsIn(call.content()).at(tower.floor).lives[*room];
    tower.wounds.resize(TowerRules::rooms);
    int64_t& wounds = tower.wounds[*room];
    dmg = std::min({dmg, int64_t(double(life) * TowerRules::mostOfAFight), life - wounds});
    MonsTower::Fighter& fighter = tower.fighters[uid];
    ++fighter.attacks;
    if (dmg <= 0) return 0;
    fighter.dmg += dmg;
    wounds += dmg;
    const double share = double(dmg) / double(life);
    tower.score += tower.floor * (wounds * 1000 / life - (wounds - dmg) * 1000 / life);
    if (wounds < life) return share;

    const Json all = rules(call), floor = all.need("floors")[size_t(tower.floor - 1)];
    guild.write(call.now, floor["rooms"][*room]["title"].toText() + " has fallen, on floor " +
                              std::to_string(tower.floor) + " of the monster tower.");
    gainGuildExp(call, guild, all["fallen_room_exp"].toInt() * tower.floor);
    const std::vector<Json::Member> spoils = floor.need("spoils").members();
    const auto& [item, count] = spoils[*room % spoils.size()];
    tower.spoils[item] += count.toInt();
    if (isCleared(call.content(), tower)) {
        if (tower.floor > tower.highest && tower.floor >= worthTelling)
            call.announce({guild.name + "|yellow",
                           " has cleared floor " + std::to_string(tower.floor) + " of the monster tower!"});
        tower.highest = std::max(tower.highest, tower.floor);
        if (tower.tomorrow == tower.floor) tower.tomorrow = std::min(tower.floor + 1, floorsOf(call));
    }
    return share;
}

void chooseFloor(Call& call, Guild& guild, const std::string& uid, int floor) {
    require(guild.find(uid)->post == GuildPosts::master, "Only the guild's master chooses the floor.");
    MonsTower& tower = towerOf(call, guild);
    require(floor <= std::min(tower.highest + 1, floorsOf(call)), "The guild must first clear the floors below.");
    tower.tomorrow = floor;
}

void applyForSpoil(Call& call, Guild& guild, const std::string& uid, const std::string& item) {
    MonsTower& tower = towerOf(call, guild);
    require(tower.spoils.contains(item), "The guild has none of that.");
    if (const auto queue = tower.queues.find(item);
        queue != tower.queues.end() && std::ranges::count(queue->second, uid) > 0)
        return;
    dropOut(tower, uid);
    tower.queues[item].push_back(uid);
}

void withdrawFromSpoils(Call& call, Guild& guild, const std::string& uid) {
    dropOut(towerOf(call, guild), uid);
}

void answerApplicant(Call& call, Guild& guild, const std::string& uid, SpoilAnswer answer,
                     const std::string& applicant) {
    require(guild.find(uid)->post == GuildPosts::master, "Only the guild's master hands out the spoils.");
    forgetLeavers(call, guild);
    MonsTower& tower = towerOf(call, guild);
    const std::string item = awaitedBy(tower, applicant);
    require(!item.empty(), "He no longer asks for it.");
    if (answer == SpoilAnswer::accepted) {
        const auto spoil = tower.spoils.find(item);
        require(spoil != tower.spoils.end() && spoil->second > 0, "None of it is left.");
        if (--spoil->second == 0) tower.spoils.erase(spoil);
        call.mail(applicant, {.cause = "tower_spoil",
                              .title = "Spoils of the tower",
                              .from = guild.name,
                              .text = "The guild's master has given you your share of the monster tower.",
                              .award = {{item, 1}}});
    }
    dropOut(tower, applicant);
}

// A floor that still stands goes on when it is chosen again.
void turnTower(Call& call, Guild& guild) {
    MonsTower& tower = towerOf(call, guild);
    if (tower.floor != tower.tomorrow || isCleared(call.content(), tower)) tower.wounds.clear();
    tower.floor = tower.tomorrow;
    tower.best = std::max(tower.best, std::exchange(tower.score, 0));
    tower.fighters.clear();
}

void turnTowers(Call& call) {
    for (const auto& [guid, guild] : guildsOf(call)) turnTower(call, guild);
}

void addMonsTower(Routes& routes) {
    routes.on(Req::GuildMonsTowerInfo, [](Call& call) { climbingGuild(call); });
    routes.on(Req::GuildMonsStart, start);
    routes.on(Req::GuildMonsEnd, end);
    routes.on(Req::GuildBuyMonTowerCnt, buyChallenge);
    routes.on(Req::GuildUnlockMonBox, unlockBox);
    routes.on(Req::GuildOpenMonBox, openBox);
    routes.on(Req::GuildSetTommorrowFloor, [](Call& call) {
        chooseFloor(call, climbingGuild(call), call.account.uid, int(call.count("floor", 1, floorsOf(call))));
    });
    for (const Request request :
         {Req::GuildMonsTowerInfo, Req::GuildMonsStart, Req::GuildMonsEnd, Req::GuildBuyMonTowerCnt,
          Req::GuildUnlockMonBox, Req::GuildOpenMonBox, Req::GuildSetTommorrowFloor})
        routes.on(request, tellTower);
    for (const Request request : tellsWholeGuild) routes.on(request, tellTower);

    routes.on(Req::GuildSpoilApply, askForSpoil);
    routes.on(Req::GuildSpoilCancel,
              [](Call& call) { withdrawFromSpoils(call, climbingGuild(call), call.account.uid); });
    for (const auto& [request, answer] :
         {std::pair{Req::GuildSpoilAccept, SpoilAnswer::accepted}, {Req::GuildSpoilReject, SpoilAnswer::rejected}})
        routes.on(request, [answer](Call& call) { answerForSpoil(call, answer); });
    for (const Request request : {Req::GuildSpoilInfo, Req::GuildSpoilApply, Req::GuildSpoilCancel,
                                  Req::GuildSpoilAccept, Req::GuildSpoilReject})
        routes.on(request, tellSpoils);
    routes.on(Req::GuildMonTowerTop, tellFighters);
    routes.on(Req::GuildAllMon_TowerTop, tellGuilds);

    routes.guildHabit({.name = "guild_tower", .aDay = 3, .lowestLv = 15}, fightAsMadeUp);
    routes.guildHabit({.name = "guild_spoils", .aDay = 0.7, .lowestLv = 15}, shareAsMadeUp);
    routes.whenFull([](Account& account, const Content&) {
        auto& boxes = account.state<TowerChallenges>().boxes;
        boxes[0].box_id = "13";
        boxes[1].box_id = "15";
    });
    routes.whenGuildIsFull([](Call& call, Guild& guild) {
        MonsTower& tower = towerOf(call, guild);
        tower.floor = tower.tomorrow = 5;
        tower.highest = 4;
        tower.spoils = {{"3_item", 4}, {"40_item", 2}, {"505_gem", 1}};
    });

    routes.asTimePasses([](const TimePassed& passed) {
        TowerChallenges& own = passed.account.state<TowerChallenges>();
        const int64_t period = passed.content.own("tower").need("recover_hours").needInt() * Calendar::hour;
        Regrowth{.period = period}.catchUp(own.left, own.lastStep, passed.now);
    });
    routes.atMidnight([](const TimePassed& passed) {
        TowerChallenges& own = passed.account.state<TowerChallenges>();
        own.left = passed.content.own("tower").need("challenges").needInt();
        own.lastStep = Calendar::startOf(Calendar::dayOf(passed.now));
    });
}
