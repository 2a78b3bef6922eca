// The night strike: lords send caravans through the night, and rob those of others. The client tells who has won.

#include "server/families/battles/NightStrike.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Format.h"
#include "rules/Calendar.h"
#include "server/Events.h"
#include "server/Routes.h"
#include "server/families/battles/ArenaTeams.h"
#include "server/families/battles/Battles.h"
#include "server/families/battles/Campaign.h"
#include "server/families/battles/Caravans.h"
#include "server/families/guild/Guilds.h"
#include "server/families/leader/LeaderLooks.h"
#include "server/families/social/Friends.h"
#include "server/people/People.h"

namespace {

// Keeps caravans in the area's `Caravans`, and each player's chest, offers and records in his
// `NightStrike`. `sendCaravan` settles the guard, the end and the raids of made-up lords in
// advance; `fallDue` later plays those raids and pays what arrives. A player who robs goes from
// `showCaravan` to `offerHelpers`, `startRobbery` and `endRobbery`, with the caravan's id held in
// his running battle. Each attack, whoever makes it and however it ends, is settled by
// `attackEnds`.
constexpr char mode[] = "night_strike";
constexpr char escortsToday[] = "night_escorts", robberiesToday[] = "night_robberies";
constexpr size_t eventsKept = 30;
constexpr size_t cardsShown = 4;
constexpr int levelsAbove = 10;  // by which helpers who are no friends may exceed the player

NightStrike& mine(Call& call) {
    return call.account.state<NightStrike>();
}

std::map<std::string, Escort>& keptCaravans(Call& call) {
    // This is the area's own map, so changes made through it last. What `caravansOnRoad` gives is
    // held as a copy by its callers and has to be written back.
    return call.area().state<Caravans>().of;
}

void requireLevel(const Call& call) {
    require(call.account.property.lv >= NightStrikeRules::lowestLv,
            "The night caravans open at level " + std::to_string(NightStrikeRules::lowestLv) + ".");
}

bool isOnRoad(const Escort& caravan, const Call& call) {
    // A caravan is off the road from the very second of its end, though it may stay in the map
    // until the battles for it are over.
    return caravan.end > call.now;
}

// ---- What others are shown

void tell(Call& call) {
    const Json rules = call.own("night_strike");
    std::vector<Json::Member> caravans;
    for (const auto& [id, caravan] : caravansOnRoad(call)) {
        const Account* owner = People::find(call, caravan.owner);
        if (!owner) continue;
        const Json look = People::lookOf(*owner, call.content());
        // The client gets caravans by their owner's uid, not by their own id, which is why
        // `showCaravan` searches by owner and only then tells the id.
        caravans.push_back({caravan.owner,
                            {{"name", look["name"]},
                             {"leader_id", look["leader_id"]},
                             {"leader_fashion", look["leader_fashion"]},
                             {"shaper", look["shaper"]},
                             {"end_stamp", caravan.end},
                             {"chest", caravan.chest},
                             {"chest_cnt", caravan.chestsLeft()}}});
    }
    const auto left = [&](const char* limit, const char* count) {
        // Never below zero: if the limit is 3 and 4 are used, the client is told 0.
        return std::max<int64_t>(rules.need(limit).needInt() - amountIn(call.account.today, count), 0);
    };
    call.reply("night_strike_info", {{"opponents", Json::object(caravans)},
                                     {"period", rules.need("minutes")},
                                     {"left_escort_cnt", left("escorts", escortsToday)},
                                     {"full_escort_cnt", rules.need("escorts")},
                                     {"left_strike_cnt", left("robberies", robberiesToday)},
                                     {"full_strike_cnt", rules.need("robberies")}});
}

Json playerRecord(Call& call, std::string_view uid) {
    const Account* player = People::find(call, uid);
    // An unknown lord gives an empty object, so that one missing account doesn't spoil the whole
    // list.
    if (!player) return Json::object();
    const Guild* guild = guildOf(call, uid);
    const Json post = guild ? Json(guild->find(uid)->post) : Json();
    return People::headOf(call, *player)
        .with({{"position", post}, {"cards", People::cardsOf(call, *player, cardsShown)}});
}

// ---- What comes of an attack

void note(Call& call, const std::string& uid, const NightStrike::Event& event) {
    // Made-up lords keep no records, so callers may pass any uid.
    if (!People::isReal(call, uid)) return;
    NightStrike& theirs = call.player(uid).state<NightStrike>();
    theirs.events.insert(theirs.events.begin(), event);
    // The newest goes in front, so cutting the end drops the oldest. The minimum keeps `resize`
    // from padding a short list with blank events.
    theirs.events.resize(std::min(theirs.events.size(), eventsKept));
    // A robber knows of his own attack, so that is no news to him. An arrival has an empty
    // `att_uid` and thus counts as news. Earlier unread news stays.
    theirs.hasNews |= uid != event.att_uid;
}

void attackEnds(Call& call, Escort& caravan, const std::string& robber, bool won) {
    // This comes before any return, because the loop in `fallDue` runs until no battle is left.
    // For a made-up robber, who has no entry there, it does nothing.
    caravan.battles.erase(robber);
    caravan.robbed += won;
    const Account *attacker = People::find(call, robber), *owner = People::find(call, caravan.owner);
    if (!attacker || !owner) return;
    // The owner's record shows the plain factor. The robber's bonus is put in further down, after
    // the owner's copy has been stored.
    NightStrike::Event event{.time = call.now,
                             .award = {{caravan.chest, caravan.factor}},
                             .att_uid = robber,
                             .att_name = attacker->property.username,
                             .def_uid = caravan.owner,
                             .def_name = owner->property.username,
                             .ret = won};
    const std::string name = event.att_name;
    note(call, caravan.owner, event);
    if (won) {
        const Json letter = call.own("night_strike").need("robbed_mail");
        call.mail(caravan.owner, {.cause = "robbed " + caravanId(caravan) + " " + robber,
                                  .title = letter.need("title").needText(),
                                  .from = letter.need("from").needText(),
                                  .text = formatText(letter.need("text").needText(), name, caravan.factor)});
    }
    // A made-up robber needs neither record nor reward; the owner has his record and letter by
    // now.
    if (People::isMadeUp(robber)) return;
    if (won) event.award[caravan.chest] = withCityFashion(call, *attacker, caravan.factor);
    note(call, robber, event);
    // What follows rewards the player who makes the call, so a real robber may only win in his own
    // call. `endRobbery` sees to that: `leaveBattle` and `fallDue` settle battles of real players
    // as lost.
    if (!won) return;
    call.award(toJson(event.award));
    call.deed("night_robbery");
    // Grades count from one, so the grade equals the ladder's length just for the best chest, and
    // only that one is announced.
    if (NightStrikeRules::gradeOf(caravan.chest) == std::ssize(NightStrikeRules::ladder))
        call.announce({name + "|yellow", " has robbed ", event.def_name + "|yellow", " of a ",
                       call.table("itemconfig")[caravan.chest]["name"].toText() + "|yellow", "!"});
}

// Leaving a battle sends nothing. Whoever looks at the road again has left his.
void leaveBattle(Call& call) {
    // An unfinished robbery counts as lost, which also frees the robber's place at the caravan.
    // Battles of other modes are left alone.
    RunningBattle& running = call.account.state<RunningBattle>();
    if (running.mode != mode) return;
    const auto caravan = keptCaravans(call).find(running.room);
    // The caravan may have been paid and removed in the meantime. Then there is nothing to settle,
    // and only the running battle is cleared.
    if (caravan != keptCaravans(call).end()) attackEnds(call, caravan->second, call.account.uid, false);
    running = {.id = running.id};
}

// A caravan without a guard has an empty uid here and gets no strength from him.
int64_t powerOf(const Call& call, const std::string& uid) {
    const Account* player = uid.empty() ? nullptr : People::find(call, uid);
    return player ? Defence(*player, call.content(), Arena::single).power() : 0;
}

// A made-up lord comes with an accomplice of his own strength.
void raid(Call& call, Escort& caravan, const Escort::Raid& raid) {
    // A raid that comes when no further chest can be lost is dropped without a record.
    if (!caravan.canLoseAnother(call.now) || raid.at >= caravan.end) return;
    // Strength is doubled for the accomplice, then cubed, so that small leads weigh heavily. With
    // 100 for each lord, a guarded caravan meets 200 against 200 and falls half the time; without
    // a guard it is 200 against 100, or 8 chances in 9.
    const double attack = std::pow(2 * double(powerOf(call, raid.uid)), 3);
    const double defence = std::pow(double(powerOf(call, caravan.owner) + powerOf(call, caravan.guard)), 3);
    // The lower bound of 1 avoids dividing by zero when nobody has any power. The dice come from
    // the seed stored at sending, while the powers are those of the moment when the raid is
    // played.
    attackEnds(call, caravan, raid.uid, Random(uint64_t(raid.seed)).chance(attack / std::max(attack + defence, 1.0)));
}

// ---- What falls due

void arrive(Call& call, const Escort& caravan) {
    const Account* owner = People::isMadeUp(caravan.owner) ? nullptr : People::find(call, caravan.owner);
    if (!owner) return;
    // The bonus is reckoned on the chests that are left after all robberies, so arrival must come
    // after the last battle.
    const int64_t chests = withCityFashion(call, *owner, caravan.chestsLeft());
    // No attacker is named, which marks the event as an arrival.
    note(call, caravan.owner, {.time = call.now, .award = {{caravan.chest, chests}}});
    // Added to what already waits, since several caravans may arrive before he looks at his
    // records.
    call.player(caravan.owner).state<NightStrike>().arrived[caravan.chest] += chests;
}

// A caravan waits for the battles that are fought for its chests.
int64_t isPaidAt(const Escort& caravan) {
    // If the caravan ends at 1000 and a robber may fight until 1060, it is paid at 1060. Paying at
    // 1000 would hand out a chest that he may still win.
    int64_t moment = caravan.end;
    for (const auto& [robber, until] : caravan.battles) moment = std::max(moment, until);
    return moment;
}

std::optional<int64_t> nextDue(const Area& area, int64_t) {
    std::optional<int64_t> next;
    // Only the first raid of each caravan is looked at, so `raids` has to stay in order of time.
    // Without any caravan the result is empty and nothing is due.
    for (const auto& [id, caravan] : area.state<Caravans>().of) {
        const int64_t due =
            caravan.raids.empty() ? isPaidAt(caravan) : std::min(caravan.raids.front().at, isPaidAt(caravan));
        next = std::min(next.value_or(due), due);
    }
    return next;
}

void fallDue(Call& call) {
    auto& caravans = keptCaravans(call);
    for (auto at = caravans.begin(); at != caravans.end();) {
        Escort& caravan = at->second;
        while (!caravan.raids.empty() && caravan.raids.front().at <= call.now) {
            // Copied, because the entry is erased before the raid is played.
            const Escort::Raid first = caravan.raids.front();
            caravan.raids.erase(caravan.raids.begin());
            raid(call, caravan, first);
        }
        // Asked after the raids are played, and kept in a variable because ending the battles
        // below changes what `isPaidAt` would answer. When it is true, the time of every battle
        // has run out.
        const bool isPaid = isPaidAt(caravan) <= call.now;
        if (isPaid) {
            // The robber's uid is copied into a new string, since `attackEnds` erases the very
            // entry that holds it and goes on using the name.
            while (!caravan.battles.empty())  // left for another one, without a word
                attackEnds(call, caravan, std::string(caravan.battles.begin()->first), false);
            arrive(call, caravan);
        }
        // Erasing gives the next caravan, so the loop never steps from an entry that is gone.
        at = isPaid ? caravans.erase(at) : std::next(at);
    }
}

// What nobody has fetched from his records by midnight.
void mailArrived(Call& call) {
    const Json letter = call.own("night_strike").need("arrived_mail");
    std::vector<std::string> waiting;
    // The uids are gathered first, so that no state is emptied while the players are being walked
    // through.
    for (const Account* player : call.playersOfArea())
        if (!player->state<NightStrike>().arrived.empty()) waiting.push_back(player->uid);
    // The exchange empties `arrived` as the letter is written, so the same chests can't be fetched
    // from the records as well.
    for (const std::string& uid : waiting)
        call.mail(uid, {.cause = "arrived caravans",
                        .title = letter.need("title").needText(),
                        .from = letter.need("from").needText(),
                        .text = letter.need("text").needText(),
                        .award = toJson(std::exchange(call.player(uid).state<NightStrike>().arrived, {}))});
}

// ---- Sending a caravan

void lookAtRoad(Call& call) {
    requireLevel(call);
    // Before the answer is built, so that the road is shown with the outcome of the abandoned
    // battle.
    leaveBattle(call);
    tell(call);
}

void prepareChest(Call& call) {
    requireLevel(call);
    const Json rules = call.own("night_strike");
    const std::string_view best = NightStrikeRules::ladder.back();
    const std::string wish = call.fields["refresh"].toText();
    NightStrike& strike = mine(call);
    // He is preparing a caravan of his own now, so `offerHelpers` must no longer leave out the
    // owner and guard of one that he looked at earlier.
    strike.lookedAt.clear();
    // Checked before any payment, so nobody pays to replace the best chest.
    if (!wish.empty()) require(strike.chest != best, "There is no better chest.");
    if (wish == "gold") {
        call.pay("gold", rules.need("refresh_gold").needInt());
        strike.chest = drawChest(call, call.world.random, strike.chest);
    } else if (wish == "supreme") {
        call.pay("coin", rules.need("supreme_coin").needInt());
        strike.chest = best;
    } else {
        // Without a wish he only looks. A chest is drawn just if he has none, so looking again
        // doesn't change it.
        require(wish.empty(), "There is no such chest.");
        if (strike.chest.empty()) strike.chest = drawChest(call, call.world.random);
    }
    call.reply("escort_chest_info", {{"chest", strike.chest},
                                     {"refresh_gold", rules.need("refresh_gold")},
                                     {"supreme_coin", rules.need("supreme_coin")},
                                     {"guard", Json::object()}});
}

// Friends first, then the guild. They are the same all day, so that asking again doesn't help.
void offerHelpers(Call& call) {
    requireLevel(call);
    const auto road = caravansOnRoad(call);
    // If he looks at no caravan, or it has arrived, nothing is found and nobody counts as being on
    // the other side.
    const auto target = road.find(mine(call).lookedAt);
    const auto mayHelp = [&](const std::string& uid, int lv) {
        const bool isForeign = target == road.end() || (uid != target->second.owner && uid != target->second.guard);
        return lv >= NightStrikeRules::lowestLv && uid != call.account.uid && isForeign;
    };
    // One generator serves both shuffles below, so their order matters: each takes up where the
    // one before stopped.
    Random dice(std::hash<std::string>()(call.account.uid) + uint64_t(call.account.day));
    std::vector<std::string> comrades;
    if (const Guild* guild = guildOf(call, call.account.uid))
        for (const auto& [uid, member] : guild->members) comrades.push_back(uid);
    dice.shuffle(comrades);
    // Friends keep the order of their list; only the guild is shuffled. Somebody who is both is
    // taken once, as a friend.
    std::vector<std::string> allies = std::as_const(call.account).state<Friends>().uids, helpers;
    std::ranges::copy(comrades, std::back_inserter(allies));
    for (const std::string& uid : allies)
        if (const Account* ally = People::find(call, uid);
            ally && mayHelp(uid, ally->property.lv) && std::ranges::count(helpers, uid) == 0)
            helpers.push_back(uid);
    std::vector<Resident> others = People::ofArea(call);
    dice.shuffle(others);
    const size_t most = size_t(call.own("night_strike").need("helpers").needInt());
    // The limits of level and number hold for strangers only. A player of level 40 is offered
    // strangers up to level 50, but friends and comrades of any level from the lowest allowed.
    for (const Resident& other : others)
        if (helpers.size() < most && other.lv <= call.account.property.lv + levelsAbove &&
            mayHelp(other.uid, other.lv) && std::ranges::count(helpers, other.uid) == 0)
            helpers.push_back(other.uid);
    // Friends and comrades were added without counting, so the surplus is cut here, the guild's
    // end first.
    helpers.resize(std::min(helpers.size(), most));

    std::vector<Json> records;
    for (const std::string& uid : helpers) records.push_back(playerRecord(call, uid));
    // Each offer replaces the one before, and `helperNamedBy` accepts only names from the latest.
    // The records are built first because the list is moved away.
    mine(call).offered = std::move(helpers);
    call.reply("escort_candidates", {{"candidates", Json::array(records)}});
}

std::string helperNamedBy(Call& call, std::string_view field) {
    const std::string uid = call.fields[field].toText();
    // An empty name means that he goes without help. The list doesn't tell whether it was made for
    // a guard or an accomplice, so `startRobbery` checks the sides again.
    require(uid.empty() || std::ranges::count(mine(call).offered, uid) > 0, "That lord doesn't offer his help.");
    return uid;
}

// Who will fall upon it on the way is settled by now: made-up lords do as the clock says.
std::vector<Escort::Raid> raidsOn(const Call& call, const Escort& caravan) {
    const Json rules = call.own("night_strike");
    const Habit habit{
        .name = "night_raid", .aDay = rules.need("robberies").needReal(), .lowestLv = NightStrikeRules::lowestLv};
    std::vector<Escort::Raid> raids;
    // The span ends one second before arrival, so every raid finds the caravan still on its way.
    for (const Doing& doing : People::doings(call, habit, caravan.sent, caravan.end - 1))
        if (Random(doing.seed + uint64_t(caravan.sent)).chance(rules.need("raided").needReal()) &&
            doing.uid != caravan.guard)
            raids.push_back({doing.at, doing.uid, int64_t(doing.seed)});
    return raids;
}

void sendCaravan(Call& call) {
    requireLevel(call);
    // Only a caravan on the road stands in the way. One that is past its end and merely waits for
    // battles doesn't.
    for (const auto& [id, caravan] : keptCaravans(call))
        require(caravan.owner != call.account.uid || !isOnRoad(caravan, call), "Your caravan is still on its way.");
    const Json rules = call.own("night_strike");
    const std::string guard = helperNamedBy(call, "guard");
    NightStrike& strike = mine(call);
    require(!strike.chest.empty(), "Choose a chest first.");
    // Counted after the other checks, so that a refused request costs no escort.
    call.useDaily(escortsToday, rules.need("escorts").needInt());

    // The chest goes along with this caravan and the next one is drawn at once. The factor is
    // fixed here too, so an event that ends on the way changes nothing.
    Escort caravan{.owner = call.account.uid,
                   .guard = guard,
                   .chest = std::exchange(strike.chest, drawChest(call, call.world.random)),
                   .sent = call.now,
                   .end = call.now + rules.need("minutes").needInt() * Calendar::minute,
                   .factor = Events::factorOf(call, mode)};
    // Needs the guard, the start and the end, so it can only follow once those are set.
    caravan.raids = raidsOn(call, caravan);
    std::string id = caravanId(caravan);
    while (keptCaravans(call).contains(id)) id += "+";  // one that was brought home in the same second
    keptCaravans(call).emplace(id, std::move(caravan));
    call.deed("night_escort");
    tell(call);
}

void bringHome(Call& call) {
    auto& caravans = keptCaravans(call);
    const auto own = std::ranges::find_if(caravans, [&](const auto& entry) {
        return entry.second.owner == call.account.uid && isOnRoad(entry.second, call);
    });
    require(own != caravans.end(), "Your caravan has arrived.");
    // Paid before the end is moved, since the price depends on the time that was left.
    call.pay("coin", NightStrikeRules::priceOfArrival(own->second.end - call.now));
    own->second.end = call.now;
    // The raids planned for the rest of the way are dropped with it.
    own->second.raids.clear();
    // Pays the caravan at once, unless somebody still fights for it; then it waits for that
    // battle. It may erase the caravan, so `own` must not be used afterwards.
    fallDue(call);
    tell(call);
}

// ---- Robbing one

void showCaravan(Call& call) {
    requireLevel(call);
    leaveBattle(call);
    const std::string owner = call.text("target");
    const auto road = caravansOnRoad(call);
    const auto found = std::ranges::find_if(road, [&](const auto& entry) { return entry.second.owner == owner; });
    require(found != road.end(), "That caravan has arrived.");
    const Escort& caravan = found->second;
    // Remembered for `offerHelpers`, which leaves out this caravan's owner and guard as
    // accomplices.
    mine(call).lookedAt = found->first;
    call.reply("escort_info", {{"escort_id", found->first},
                               {"chest", caravan.chest},
                               {"attacked", caravan.robbers.contains(call.account.uid)},
                               {"target_info", playerRecord(call, owner)},
                               {"guard_info", playerRecord(call, caravan.guard)},
                               {"accomplice_info", Json::object()}});
}

// They fight as they defend the single arena.
Json fightInfo(Call& call, const std::string& uid) {
    const Account* player = uid.empty() ? nullptr : People::find(call, uid);
    // No guard or accomplice, or one who isn't found, gives an empty answer.
    if (!player) return {};
    Defence defence(*player, call.content(), Arena::single);
    std::vector<Json::Member> units;
    // Fetched once and added to each unit, since all of them share the same companions.
    const Json companions = defence.withCompanions(Json::object())["beauty"];
    for (const auto& [place, record] : defence.battleRecords().members())
        units.push_back({place, record.with("beauty", companions)});
    return {{"pvp_fight_info", Json::object(units).with("name", player->property.username)}};
}

void startRobbery(Call& call) {
    requireLevel(call);
    // Has to come before the road is copied: otherwise writing the copy back would undo what the
    // abandoned battle changed at the same caravan.
    leaveBattle(call);
    const std::string id = call.text("target"), &me = call.account.uid;
    const std::string accomplice = helperNamedBy(call, "accomplice");
    auto road = caravansOnRoad(call);
    const auto found = road.find(id);
    require(found != road.end(), "That caravan has arrived.");
    Escort& caravan = found->second;
    require(caravan.owner != me, "That caravan is your own.");
    require(caravan.guard != me, "You guard that caravan.");
    require(!caravan.robbers.contains(me), "You have attacked that caravan already.");
    // This refusal is about chests already lost, while the next one may pass once other robbers
    // have finished.
    require(!NightStrikeRules::isSafe(caravan.chestsLeft()), "That caravan has lost enough.");
    require(caravan.canLoseAnother(call.now), "Other robbers are at that caravan. Try it again later.");
    require(accomplice.empty() || (accomplice != caravan.owner && accomplice != caravan.guard),
            "That lord is on the other side.");
    if (call.fields["card_deck"].exists()) takeSharedDeck(call);
    const Json rules = call.own("night_strike");
    // The last step that can refuse comes before the caravan is touched, so no robbery is entered
    // without a try being counted.
    call.useDaily(robberiesToday, rules.need("robberies").needInt());

    // `robbers` keeps him for good, so he can't attack twice even if he loses. His entry in
    // `battles` lasts only until the battle is settled.
    caravan.robbers.insert(me);
    caravan.battles[me] = call.now + rules.need("battle_minutes").needInt() * Calendar::minute;
    // `caravan` belongs to the local copy of the road, so it is written back under its id.
    keptCaravans(call).insert_or_assign(id, caravan);
    // The room holds the caravan's id, by which `endRobbery` and `leaveBattle` find it again.
    replaceBattle(call, {.mode = mode, .room = id});
    call.reply("strike_fight_info", {{"opp_info", fightInfo(call, caravan.owner)},
                                     {"opp_guard_info", fightInfo(call, caravan.guard)},
                                     {"accomplice_info", fightInfo(call, accomplice)}});
    tell(call);
}

// Who fought for too long finds the caravan gone, or its last chests lost to others.
void endRobbery(Call& call) {
    const bool won = call.count("ret", 0, 1) == 1;
    RunningBattle& running = call.account.state<RunningBattle>();
    require(running.mode == mode, "That battle is over.", ReturnCode::toast);
    // Looked up before the running battle is cleared, as that wipes the room. Clearing it also
    // means that a second report of the same battle is refused.
    const auto found = keptCaravans(call).find(running.room);
    running = {.id = running.id};
    if (found == keptCaravans(call).end()) return;
    Escort& caravan = found->second;
    // A win within his time counts. After it, the win counts only if the caravan can still lose a
    // chest. This must be read before `attackEnds` removes his entry.
    const bool isInTime = amountIn(caravan.battles, call.account.uid) > call.now || caravan.canLoseAnother(call.now);
    attackEnds(call, caravan, call.account.uid, won && isInTime);
    // The caravan may have waited for this battle alone, and is then paid right away.
    fallDue(call);
}

// ---- Records

void showEvents(Call& call) {
    requireLevel(call);
    leaveBattle(call);
    NightStrike& strike = mine(call);
    strike.hasNews = false;
    // Emptied before the chests are given, so neither a second look nor the midnight letter gives
    // them again.
    if (const Amounts arrived = std::exchange(strike.arrived, {}); !arrived.empty()) call.award(toJson(arrived));
    std::vector<Json> records;
    for (const NightStrike::Event& event : mine(call).events) {
        Json record = toJson(event);
        // An arrival names neither robber nor owner; those empty texts are replaced before the
        // record goes out.
        for (const char* key : {"att_uid", "att_name", "def_uid", "def_name"})
            if (record[key] == "") record = record.with(key, {});
        records.push_back(record);
    }
    call.reply("strike_records", {{"records", Json::array(records)}});
}

void fill(Account& account, const Content&) {
    // The third chest of the ladder, as places count from zero.
    account.state<NightStrike>().chest = NightStrikeRules::ladder[2];
}

}  // namespace

void addNightStrike(Routes& routes) {
    routes.on(Req::NightStrikeInfo, lookAtRoad);
    routes.on(Req::RefreshEscortChest, prepareChest);
    routes.on(Req::GetEscortCandidates, offerHelpers);
    routes.on(Req::StartEscort, sendCaravan);
    routes.on(Req::ForceEndEscort, bringHome);
    routes.on(Req::EscortInfo, showCaravan);
    routes.on(Req::StrikeStart, startRobbery);
    routes.on(Req::StrikeEnd, endRobbery);
    routes.on(Req::ViewRecords, showEvents);
    // `nextDue` names the moment and `fallDue` does the work. `bringHome` and `endRobbery` also
    // call it directly, to settle without waiting.
    routes.areaWhenDue(nextDue, fallDue);
    routes.areaDailyAt(0, mailArrived);
    routes.whenFull(fill);

    routes.redPoints["night_strike_msg"] = [](const Account& account, const Content&) {
        return account.state<NightStrike>().hasNews;
    };
    routes.redPoints["night_strike_cnt"] = [](const Account& account, const Content& content, const Area& area) {
        const int64_t limit = content.own("night_strike").need("escorts").needInt();
        // Shown while he could send one: he has the level, escorts are left, and no caravan of his
        // is kept, not even one that only waits for its battles.
        return account.property.lv >= NightStrikeRules::lowestLv && amountIn(account.today, escortsToday) < limit &&
               std::ranges::none_of(area.state<Caravans>().of,
                                    [&](const auto& entry) { return entry.second.owner == account.uid; });
    };
}
