// The god palace: nine courts, each with six guards and a box of god weapons behind them. A court that has been passed
// is swept from then on.

#include "server/families/battles/GodPalace.h"

#include "rules/battles/GodPalace.h"
#include "rules/leader/GodWeapons.h"
#include "server/Events.h"
#include "server/Routes.h"
#include "server/families/battles/Battles.h"
#include "server/families/battles/Campaign.h"
#include "server/families/leader/Leader.h"
#include "server/people/People.h"

namespace {

constexpr char mode[] = "palace", doubleAward[] = "god_weapon";
constexpr int guideNumber = 30;
constexpr int64_t freeGuards = GodPalace::guards;  // a day
constexpr char guardsToday[] = "palace_guards";
constexpr size_t walkers = 12, bestKnown = 8;
constexpr int lowestWalker = 20, worthTelling = 5;  // a level, and a god weapon's quality

// A row of content/server/palace.json.
struct Court {
    std::string id;
    Json row;

    static Court of(const Call& call, const std::string& id) {
        const Json row = call.own("palace")[id];
        require(row.exists(), "There is no such court.");
        return {id, row};
    }
    // The part before the underscore names the palace: court "3_1" lies in "god3", which is also
    // its key in the client's table.
    std::string palace() const { return "god" + id.substr(0, id.find('_')); }
    int64_t stamina() const { return row["s_stamina"].toInt(); }
    int64_t coin() const { return row["multiple_coin"][0].toInt(); }
    bool isOpenFor(const Account& account, const Content& content) const {
        const int64_t needed = content.table("sepcialdungeonworldconfig").need(palace())["need_lv"].toInt();
        // Palace and court may each ask for a level, and the higher one counts. One that isn't
        // given reads as 0.
        return account.property.lv >= std::max(needed, row["need_lv"].toInt());
    }
};

Court courtNamedBy(const Call& call) {
    requireFeature(call.account, guideNumber, call.content());
    Court court = Court::of(call, call.text("room_id"));
    require(court.isOpenFor(call.account, call.content()), "Your level is too low for that court.");
    return court;
}

bool hasFreeGuards(const Account& account) {
    // start counts a fight when it begins, so a lost one uses up a free guard too.
    return amountIn(account.today, guardsToday) < freeGuards;
}

// ---- What the palace yields

Json multiplied(const Json& stuff, int64_t factor) {
    Amounts all;
    for (const auto& [stuffId, count] : stuff.members()) all[stuffId] = count.toInt() * factor;
    return toJson(all);
}

// The first one of a court, behind guards who were fought, always holds a god weapon; later ones do by chance. What
// pays double holds twice as much.
enum class Box { first, swept };
Json openedBox(Call& call, const Court& court, Box box, int64_t factor) {
    Json stuff = multiplied(court.row["box"], factor);
    // One roll for each unit of the factor, not one roll with a doubled yield. At factor 2 and a
    // chance of 30, a swept box holds none, one or two weapons, and a first box holds two. The
    // same weapon drawn twice is counted up.
    for (int64_t roll = 0; roll < factor; ++roll)
        if (box == Box::first || call.world.random.between(1, 100) <= court.row["chance"].toInt()) {
            const std::string weapon = call.world.random.pick(court.row.need("weapons").items()).toText();
            stuff = stuff.with(weapon, stuff[weapon].toInt() + 1);
        }
    return stuff;
}

void tellOfWeapons(Call& call, const Json& stuff) {
    // Stuff that isn't a god weapon has no row in this table. Its quality reads as 0, so it isn't
    // announced.
    for (const auto& [stuffId, count] : stuff.members())
        if (const Json weapon = call.table("lgweaponconfig")[stuffId]; weapon["quality"].toInt() >= worthTelling)
            call.announce({call.account.property.username + "|yellow", " has found ",
                           weapon["name"].toText() + "|yellow", " in the god palace!"});
}

// To a player who has gone on, or slept, without opening it.
void mailBox(Call& call, const std::string& uid, const PalaceCourts& palace) {
    // Reads the court and the factor from the palace, so callers must send the letter before they
    // close the court.
    const std::string& court = palace.earned;
    call.mail(uid, {.cause = "palace box " + court,
                    .title = "A box from the god palace",
                    .from = "The god palace",
                    .text = "You left a box behind that you had fought for. Here is what it held.",
                    .award = openedBox(call, Court::of(call, court), Box::first, palace.factor)});
}

// ---- Who is there

Json walkerOf(Call& call, const Account& account) {
    const Json head = People::headOf(call, account);
    return head.with({{"username", head["name"]}, {"lw_weapon", {{"lgw_id", head["lg_id"]}}}});
}

// The player first, then others; those who play just now before the rest.
Json walkersFor(Call& call) {
    std::vector<Resident> all = People::ofArea(call);
    std::erase_if(all, [&](const Resident& one) { return one.lv < lowestWalker || one.uid == call.account.uid; });
    // Shuffled first and then split by who is online. The split is stable, so both groups keep
    // their random order and the player sees different company each time. He takes one of the
    // twelve places himself.
    call.world.random.shuffle(all);
    std::ranges::stable_partition(all, [&](const Resident& one) { return People::isOnline(call, one.uid); });
    std::vector<Json> there{walkerOf(call, call.account)};
    for (size_t i = 0; i < all.size() && there.size() < walkers; ++i)
        there.push_back(walkerOf(call, People::of(call, all[i])));
    return Json::array(there);
}

// The best god weapon that a leader of that kind carries, with its owner; nothing while there is none.
Json bestWeaponOf(Call& call, bool isFirstLeader) {
    std::vector<Resident> all = People::ofArea(call);
    // Whoever isn't led by "1_leader" counts as the other kind, so the two calls from tellAll
    // divide the whole area between them.
    std::erase_if(all, [&](const Resident& one) { return (one.leader == "1_leader") != isFirstLeader; });
    std::ranges::stable_sort(all, std::greater(), &Resident::lv);
    const Account* owner = nullptr;
    std::pair<int64_t, int64_t> best;
    // Only the eight lords of the highest level are looked at. One without a weapon in use takes
    // up a place among them too, so a better weapon further down isn't found.
    for (size_t i = 0; i < std::min(all.size(), bestKnown); ++i) {
        const Account& account = People::of(call, all[i]);
        const Leader& leader = account.state<Leader>();
        const auto weapon = leader.godWeapons.find(leader.lgw_deck);
        if (weapon == leader.godWeapons.end()) continue;
        const int64_t quality = call.table("lgweaponconfig")[weapon->second.lgw_id]["quality"].toInt();
        // Pairs compare by quality first and by level second: (5, 1) beats (4, 30). On a tie the
        // earlier owner stays, who has at least the same level himself.
        if (const std::pair worth(quality, int64_t(weapon->second.lv)); worth > best) {
            best = worth;
            owner = &account;
        }
    }
    // tellAll leaves out a kind of leader for which nothing comes back.
    if (!owner) return {};
    const Json weapons = allRoutes().blocks.at("god_weapons")(*owner, call.content());
    // The block lists all of the owner's god weapons as the client knows them. The one in use is
    // taken from it and gets the owner's data added.
    return weapons["god_weapons"][owner->state<Leader>().lgw_deck].with(
        {{"username", owner->property.username},
         {"leader", owner->property.leader},
         {"lv", owner->property.lv},
         {"uid", owner->uid},
         {"shaper", owner->property.shaper},
         {"avatar_info", toJson(owner->property.avatar_info)}});
}

// ---- The requests

void tellProgress(Call& call) {
    // "left" is a yes or no in the form of 1 or 0, not the number of free guards that remain.
    const PalaceCourts& palace = std::as_const(call.account).state<PalaceCourts>();
    call.reply("god_weapon_dungeon_info",
               toJson(palace.beaten)
                   .with({{"has_pass", toJson(palace.passed)}, {"left", hasFreeGuards(call.account) ? 1 : 0}}));
}

void tellAll(Call& call) {
    std::vector<Json::Member> courts;
    for (const auto& [id, row] : call.own("palace").members()) {
        // Picks the fields one by one, so that what the box holds, its weapons and their chance
        // aren't sent along.
        Json told{{"room_id", id}};
        for (const char* field : {"name", "need_lv", "s_stamina", "multiple_coin", "cid_list", "drop_show"})
            told = told.with(field, row[field]);
        courts.push_back({id, told.with("moster_drop", row["guard"])});
    }
    call.reply("god_weapon_rooms_config", Json::object(courts));
    std::vector<Json> weapons;
    for (const bool isFirstLeader : {true, false})
        if (const Json best = bestWeaponOf(call, isFirstLeader); best.exists()) weapons.push_back(best);
    call.reply("best_god_weapon", Json::array(weapons));
    call.reply("player", walkersFor(call));
}

void start(Call& call) {
    const Court court = courtNamedBy(call);
    PalaceCourts& palace = call.account.state<PalaceCourts>();
    require(!palace.passed.contains(court.id), "You have passed that court.");
    const int64_t step = call.count("step", 1, GodPalace::guards);
    call.count("multiply", 1, 1);
    // Guards are fought in order: with 1, 2 and 3 beaten, only step 4 is accepted. While the box
    // of a finished court waits, step 7 would be due, which lies outside the range, so the court
    // can't be fought again before that box is settled.
    require(step == std::ssize(palace.beaten[court.id]) + 1, "That guard's turn hasn't come.");
    const Json deck = takeSharedDeck(call);
    // Asked before the counter goes up: with six free guards the first six fights of a day cost no
    // stamina, and the seventh finds the counter at 6 and pays. Coins are due in free fights as
    // well.
    if (!hasFreeGuards(call.account)) call.pay("StarStamina", GodPalace::shareOf(court.stamina()));
    call.pay("coin", GodPalace::shareOf(court.coin()));
    ++call.account.today[guardsToday];

    // Fight 4 of court "3_1" is "3_1_4". This name is all that end has to find the court and the
    // guard again.
    const std::string guard = court.id + "_" + std::to_string(step);
    startBattle(call,
                {.mode = mode,
                 .room = guard,
                 .deck = deck,
                 .drops = {{GodWeapons::iron, court.row["guard"][GodWeapons::iron]}},
                 .canRevive = true,
                 .factor = Events::factorOf(call, doubleAward)},
                "palace" + guard);
}

void end(Call& call) {
    const bool won = call.count("result", 0, 1) == 1;
    const RunningBattle battle = endBattle(call, mode);
    call.deed("god_palace");
    // A defeat leaves beaten as it was, so the same guard is next.
    if (!won) return;
    call.deed("palace_win");
    // The last underscore, since the court's id has one of its own: "3_1_4" splits into "3_1" and
    // "4".
    const size_t cut = battle.room.rfind('_');
    const Court court = Court::of(call, battle.room.substr(0, cut));
    call.award(multiplied(court.row["guard"], battle.factor));
    PalaceCourts& palace = call.account.state<PalaceCourts>();
    // A set, so the same guard can't count twice towards the six.
    palace.beaten[court.id].insert(battle.room.substr(cut + 1));
    if (palace.beaten[court.id].size() < GodPalace::guards) return;
    if (!palace.passed.contains(court.id)) call.deed("palace_court");
    // There is room for one waiting box. If that of another court is still unopened, its content
    // goes out by mail and that court is closed, before the new one takes its place.
    if (!palace.earned.empty()) {
        mailBox(call, call.account.uid, palace);
        palace.close(palace.earned);
    }
    palace.earned = court.id;
    // That of the last guard's battle. It decides what the box holds, however late it is opened.
    palace.factor = battle.factor;
}

void openBox(Call& call) {
    PalaceCourts& palace = call.account.state<PalaceCourts>();
    // The box may have been mailed at midnight while the client still shows it, so this is a
    // message and not a refusal.
    if (palace.earned.empty()) return call.reply("msgEx", "What was in it has come by mail.");
    // Drawn before the court is closed, while earned and factor still describe this box.
    const Json stuff = openedBox(call, Court::of(call, palace.earned), Box::first, palace.factor);
    palace.close(palace.earned);
    call.award(stuff);
    tellOfWeapons(call, stuff);
}

// It yields what the guards and the box do, for the star stamina alone.
void sweep(Call& call) {
    const Court court = courtNamedBy(call);
    require(call.account.state<PalaceCourts>().passed.contains(court.id), "Pass that court first.");
    call.pay("StarStamina", court.stamina());
    const int64_t factor = Events::factorOf(call, doubleAward);
    // A swept box holds its weapons by chance, unlike the one that was fought for.
    Json stuff = openedBox(call, court, Box::swept, factor);
    // All six guards at once: 20 pieces each at factor 2 make 20 * 12 = 240. They are added to the
    // box's count, since both may hold the same stuff and setting the value alone would lose the
    // box's share.
    for (const auto& [stuffId, count] : multiplied(court.row["guard"], factor * GodPalace::guards).members())
        stuff = stuff.with(stuffId, stuff[stuffId].toInt() + count.toInt());
    call.award(stuff);
    tellOfWeapons(call, stuff);
    call.deed("god_palace");
    call.deed("palace_win", GodPalace::guards);
}

// Boxes that nobody has opened by midnight.
void clearTheCourts(Call& call) {
    // Settles waiting boxes alone. Guards beaten in a court that isn't finished stay beaten
    // overnight.
    for (const Account* player : call.playersOfArea()) {
        const std::string earned = player->state<PalaceCourts>().earned;
        if (earned.empty()) continue;
        mailBox(call, player->uid, player->state<PalaceCourts>());
        call.player(player->uid).state<PalaceCourts>().close(earned);
    }
}

}  // namespace

void addGodPalace(Routes& routes) {
    routes.on(Req::GodPalceInfo, tellAll);
    routes.on(Req::GodPalceFightStart, start);
    routes.on(Req::GodPalceFightEnd, end);
    routes.on(Req::GodPalceOpenBox, openBox);
    routes.on(Req::GodPalceDungeonClear, sweep);
    // Apart from NewDayInfo these have a handler of their own above. tellProgress adds the state
    // of the courts to their answers.
    for (const Request request :
         {Req::GodPalceInfo, Req::GodPalceFightEnd, Req::GodPalceOpenBox, Req::GodPalceDungeonClear, Req::NewDayInfo})
        routes.on(request, tellProgress);
    routes.areaDailyAt(0, clearTheCourts);

    // A box waits, or fights are free in a court that he hasn't passed.
    routes.redPoints["gweps"] = [](const Account& account, const Content& content) {
        const PalaceCourts& palace = account.state<PalaceCourts>();
        // A waiting box is reason enough, whatever the level or the free guards.
        if (!palace.earned.empty()) return true;
        if (!hasFreeGuards(account)) return false;
        return std::ranges::any_of(content.own("palace").members(), [&](const Json::Member& court) {
            const Court next{court.key, court.value};
            // Free means without coins too, as start asks for those even while free guards are
            // left.
            return !palace.passed.contains(next.id) && next.coin() == 0 && next.isOpenFor(account, content);
        });
    };
    // He stands before the fourth guard of the last palace.
    routes.whenFull([](Account& account, const Content& content) {
        PalaceCourts& palace = account.state<PalaceCourts>();
        // Courts whose id starts with 3 stay open, all others count as passed and can be swept.
        for (const auto& [id, row] : content.own("palace").members())
            if (!id.starts_with("3")) palace.passed.insert(id);
        // With three guards noted as beaten, start accepts step 4 next.
        palace.beaten["3_1"] = {"1", "2", "3"};
        account.deed("palace_court", std::ssize(palace.passed));
    });
}
