// The campaign: its battles, sweeps, resets and star chests, and the features that its first wins open.

#include "server/families/battles/Campaign.h"

#include "server/Events.h"
#include "server/Purchases.h"
#include "server/Routes.h"
#include "server/families/battles/Battles.h"

namespace {

constexpr char mode[] = "campaign";
constexpr int allStars = 3;
// An elite win counts as two normal ones for experience and gold.
constexpr int64_t mostSweeps = 5, eliteFactor = 2;
constexpr int sweepLevel = 15;
// These are row numbers of "guidehelpconfig", which `hasFeature` compares with the player's next
// guide step.
constexpr int eliteGuide = 19, ticketGuide = 22;
constexpr char chestsOpenAfter[] = "1_6";

// Room "1_6" is on floor "1". An id without an underscore comes back whole.
std::string floorOf(const std::string& roomId) {
    return roomId.substr(0, roomId.find('_'));
}

// A row of "roomsconfig". The table lists the rooms in their order.
struct Place {
    enum Kind { normal = 1, elite, lastElite };

    // This must stay the first member: `id` and `kind` are initialized from it, in the order of
    // declaration.
    Json row;
    std::string id = row["room_id"].toText();
    Kind kind = Kind(row["dungeon_type"].toInt(normal));

    static Place named(const Call& call) { return {call.rowNamedBy("room_id", call.table("roomsconfig"))}; }
    std::string fightsKey() const { return "room_fights_" + id; }
    std::string resetsKey() const { return "room_resets_" + id; }
    int64_t fightsLeft(const Account& account) const {
        // Normal rooms have no daily limit, and the huge number lets callers compare and take
        // minimums without a special case. Elsewhere a "fight_cnt" of 3 with 2 fights counted
        // today leaves 1.
        return kind == normal ? INT32_MAX : row["fight_cnt"].toInt() - amountIn(account.today, fightsKey());
    }
};

bool isOpen(const Place& place, const Account& account, const Content& content) {
    const Campaign& campaign = account.state<Campaign>();
    // An elite room looks at one room only, the one that its row names, and wants all three stars
    // there.
    if (place.kind == Place::elite) return campaign.starsOf(place.row["need_room"].toText()) >= allStars;
    std::string previous;
    // One walk serves both remaining kinds. For a normal room it stops at the room itself and
    // keeps the normal room listed last before it. For a last elite room it goes through the whole
    // table, and every other elite room of that floor must have three stars.
    for (const auto& [id, row] : content.table("roomsconfig").members()) {
        const bool isNormal = Place{row}.kind == Place::normal;
        if (place.kind == Place::normal) {
            if (id == place.id) break;
            if (isNormal) previous = id;
        } else if (!isNormal && id != place.id && floorOf(id) == floorOf(place.id) && campaign.starsOf(id) < allStars) {
            return false;
        }
    }
    // The first normal room has no previous one and asks for the level alone; the later ones also
    // want at least one star in the room before.
    return place.kind != Place::normal || (account.property.lv >= place.row["need_lv"].toInt() &&
                                           (previous.empty() || campaign.starsOf(previous) > 0));
}

// The chest for 15 stars on floor "2" is "2_15". `openChest` stores these keys and `tellProgress`
// looks them up, so both must build them here.
std::string chestKey(const std::string& floor, const Json& chest) {
    return floor + "_" + chest["star"].toText();
}

void tellProgress(Call& call) {
    const Campaign& campaign = std::as_const(call.account).state<Campaign>();
    std::vector<Json::Member> records, floors;
    for (const auto& [id, result] : campaign.rooms) {
        // Only the id is given, which is all that the two keys need. The row is empty, so `kind`
        // and `fightsLeft` mean nothing for this one.
        const Place place{.id = id};
        records.push_back({id,
                           {{"star", result.star},
                            {"has_enter", result.has_enter},
                            {"today_times", amountIn(call.account.today, place.fightsKey())},
                            {"today_reset_times", amountIn(call.account.today, place.resetsKey())}}});
    }
    for (const auto& [floor, listed] : call.own("campaign")["chests"].members()) {
        // Each floor's list comes from the content, and "has_got" is added by looking for the
        // chest's key among the opened ones.
        std::vector<Json> chests;
        for (const Json& chest : listed.items())
            chests.push_back(chest.with("has_got", campaign.openedChests.contains(chestKey(floor, chest))));
        floors.push_back({floor, Json::array(chests)});
    }
    call.reply(
        "dungeon",
        {{"dungeon_info", Json::object(records)}, {"card_deck", campaign.deck}, {"world_award", Json::object(floors)}});
}

int64_t factorOf(const Call& call, const Place& place) {
    // Elite and last elite rooms share one event.
    return Events::factorOf(call, place.kind == Place::normal ? "normal_dungeon" : "elite_dungeon");
}

Json rollDrops(Call& call, const Place& place, int64_t times) {
    const int64_t factor = factorOf(call, place);
    Amounts drops;
    // Each stuff is rolled for by itself, once for each fight. A chance of 30 is met by a roll of
    // 30 or less, and a hit adds the event's factor: two hits in five sweeps at factor 2 make 4.
    for (const auto& [stuffId, chance] : call.own("campaign")["rooms"][place.id]["drops"].members())
        for (int64_t roll = 0; roll < times; ++roll)
            if (call.world.random.between(1, 100) <= chance.toInt()) drops[stuffId] += factor;
    return toJson(drops);
}

void countFights(Call& call, const Place& place, int64_t times) {
    require(place.fightsLeft(call.account) >= times, "No fights are left there today.");
    // Normal fights aren't counted, so "today_times" stays 0 for their rooms.
    if (place.kind != Place::normal) call.account.today[place.fightsKey()] += times;
}

struct Gains {
    int64_t leader_exp = 0, card_exp = 0, gold = 0;
    Amounts extra;
    RECORD(leader_exp, card_exp, gold, extra)

    static Gains ofFirstWin(const Place& place) {
        // A first win pays what the room's row says, whatever the player's level, the kind of room
        // or the day's event.
        return {place.row["first_leader_exp"].toInt(), place.row["first_card_exp"].toInt(),
                place.row["first_gold"].toInt()};
    }
    // Double awards are gold and loot, never experience.
    static Gains ofWins(const Call& call, const Place& place, int64_t times, int64_t awardFactor) {
        const Json offer = call.table("normaldungeonoffer")[std::to_string(call.account.property.lv)];
        // Five sweeps of an elite room make 5 x 2 = 10 times the experience of the level's row.
        // With an award factor of 2 the gold is 20 times the row's.
        const int64_t factor = times * (place.kind == Place::normal ? 1 : eliteFactor);
        return {offer["leader_exp"].toInt() * factor, offer["card_exp"].toInt() * factor,
                offer["gold"].toInt() * factor * awardFactor};
    }
    void add(const Json& stuff) {
        // Counts add up, so a stuff that is both a drop and a first award is given once, as the
        // sum.
        for (const auto& [stuffId, count] : stuff.members()) extra[stuffId] += count.toInt();
    }
};

// `gains` then says what they have become.
void handOut(Call& call, const Place& place, Gains& gains, const Json& deck, int64_t wins) {
    call.account.give({{"gold", gains.gold}}, call.content());
    const Json given = call.account.give(toJson(gains.extra), call.content());
    // It is emptied first, so that nothing asked for stays listed beside what was really given.
    gains.extra.clear();
    fromJson(given, gains.extra);
    gainBattleExp(call, deck, gains.leader_exp, gains.card_exp);
    call.deed(place.kind == Place::normal ? "campaign_win" : "elite_win", wins);
}

// A loser may soon try again.
int64_t staminaBackFrom(const Call& call, const Place& place) {
    // The cast cuts off the fraction: 5 stamina at a rate of 0.5 gives back 2.
    return int64_t(place.row["stamina"].toReal() * call.own("player")["stamina_back_after_defeat"].toReal());
}

void start(Call& call) {
    const Place place = Place::named(call);
    require(isOpen(place, call.account, call.content()), "That battle isn't open yet.");
    // The fight is counted at the start, so one that is lost or left has used up a daily fight as
    // well. Only stamina comes back.
    countFights(call, place, 1);
    call.pay("stamina", place.row["stamina"].needInt());
    Campaign& campaign = call.account.state<Campaign>();
    takeSharedDeck(call);
    // This makes the record if there is none, so a room that was entered but never won is told
    // with 0 stars.
    Campaign::Result& result = campaign.rooms[place.id];
    // This turns true only when a room that already has a star is started again; during the first
    // attempts it stays false.
    result.has_enter = result.star > 0;
    // Drops are rolled now because the monsters show them. `end` gives these same drops and
    // doesn't roll again.
    startBattle(call, {.mode = mode,
                       .room = place.id,
                       .deck = campaign.deck,
                       .drops = rollDrops(call, place, 1),
                       .factor = factorOf(call, place),
                       .staminaBack = staminaBackFrom(call, place)});
}

void noteFirstWin(Call& call, const Place& place) {
    call.deed("campaign_room");
    // A step of 0 means that every feature is open, so the guide is worked out again only while
    // one is pending. It reads the stars, which `end` has stored by now.
    if (call.account.property.next_guide_step > 0) startGuide(call.account, call.content());
    if (place.kind == Place::lastElite)
        call.announce({call.account.property.username + "|yellow", " has won the boss battle ",
                       place.row["name"].toText() + "|green", "!"});
}

void end(Call& call) {
    const int stars = int(call.count("star", 0, allStars));
    // The battle is closed before anything is given, so the same end can't be paid twice. What is
    // returned is a value of its own, still readable after the reset.
    const RunningBattle battle = endBattle(call, mode);
    // No stars means a defeat: the player gets his share of stamina back, and neither the stars
    // nor the awards are touched.
    if (stars == 0) return void(call.account.amountOf("stamina") += battle.staminaBack);
    // The room is the one stored at the start, not one named by this request.
    const Place place{call.table("roomsconfig").need(battle.room)};
    int& best = call.account.state<Campaign>().rooms[place.id].star;
    // The best result never falls: after 2 stars, a win with 1 leaves 2.
    const int before = std::exchange(best, std::max(best, stars));
    // Only new stars count for the deed: going from 1 to 3 adds 2.
    if (stars > before) call.deed("campaign_star", stars - before);

    const bool first = before == 0;
    // A later win uses the factor kept in the battle, so an event that starts or stops during the
    // fight changes nothing.
    Gains gains = first ? Gains::ofFirstWin(place) : Gains::ofWins(call, place, 1, battle.factor);
    gains.add(battle.drops);
    if (first) {
        gains.add(call.own("campaign")["rooms"][place.id]["first"]);
        noteFirstWin(call, place);
    }
    handOut(call, place, gains, battle.deck, 1);
    call.result(toJson(gains).with("current_room_id", place.id).with("is_first", first));
}

void requireSweep(const Call& call, const Place& place, bool withStamina) {
    const int stars = call.account.state<Campaign>().starsOf(place.id);
    // Sweeping with stamina wants all three stars, with tickets a single one.
    require(stars >= (withStamina ? allStars : 1), "You need more stars there to sweep it.");
    // Elite rooms take stamina only and wait for a guide feature. Normal rooms wait for a level
    // when stamina pays, and for another guide feature when tickets do.
    if (place.kind != Place::normal) {
        require(withStamina, "Tickets don't sweep elite battles.");
        requireFeature(call.account, eliteGuide, call.content());
    } else if (withStamina) {
        require(call.account.property.lv >= sweepLevel, "Sweeping opens at level 15.");
    } else {
        requireFeature(call.account, ticketGuide, call.content());
    }
}

// As many of those asked for as the player can pay and has fights left.
void sweep(Call& call) {
    const Place place = Place::named(call);
    const bool withStamina = call.fields["user_stamina"].toBool();
    requireSweep(call, place, withStamina);
    const std::string currency = withStamina ? "stamina" : "ticket";
    const int64_t price = place.row["clear_cost"][currency].needInt();
    // A price of 0 would divide by zero; such a sweep is held back only by the other limits.
    const int64_t affordable = price > 0 ? call.account.countOf(currency) / price : mostSweeps;
    // Five asked for, 17 stamina at a price of 5 and two fights left give min(5, 3, 2) = 2. The
    // result is at least 1, so that a player with no fights or money is refused by the two calls
    // below and doesn't sweep zero times.
    const int64_t times = std::max<int64_t>(
        1, std::min({call.count("times", 1, mostSweeps), affordable, place.fightsLeft(call.account)}));
    countFights(call, place, times);
    call.pay(currency, price * times);

    const int64_t factor = factorOf(call, place);
    Gains gains = Gains::ofWins(call, place, times, factor);
    gains.add(rollDrops(call, place, times));
    // No deck is sent with a sweep: the one saved last by `takeSharedDeck` earns the experience.
    handOut(call, place, gains, call.account.state<Campaign>().deck, times);
    std::vector<Json> bonus;
    if (factor > 1) bonus.push_back("Today's awards: gold and loot x" + std::to_string(factor));
    call.result(toJson(gains).with("times", times).with("beishu_show", Json::array(bonus)));
}

void resetRoom(Call& call) {
    const Place place = Place::named(call);
    // Normal rooms always have fights left, so they can't be reset.
    require(place.fightsLeft(call.account) <= 0, "You still have fights left there.");
    buyDaily(call, PurchaseKind::of("resetDungeon"), 1, place.resetsKey());
    // Without its count the room has its full number of fights again. The count of resets has a
    // key of its own and stays.
    call.account.today.erase(place.fightsKey());
}

void openChest(Call& call) {
    Campaign& campaign = call.account.state<Campaign>();
    const std::string floor = call.text("world_id");
    const int64_t asked = call.count("star", 1, INT32_MAX);
    const std::vector<Json> chests = call.rowNamedBy("world_id", call.own("campaign")["chests"]).items();
    const auto chest = std::ranges::find(chests, asked, [](const Json& one) { return one["star"].toInt(); });
    require(chest != chests.end(), "There is no such chest.");
    int64_t stars = 0;
    // All rooms of the floor add to the sum, elite ones included.
    for (const auto& [id, result] : campaign.rooms) stars += floorOf(id) == floor ? result.star : 0;
    require(campaign.starsOf(chestsOpenAfter) > 0 && stars >= asked, "You need more stars for that chest.");
    // The insertion both checks and records. It is the last condition, so a refused request never
    // marks a chest as opened.
    require(campaign.openedChests.insert(chestKey(floor, *chest)).second, "You have opened that chest.");
    call.award((*chest)["award"]);
}

// Has won all but the last rooms, and the first elite rooms of each floor that he has left behind.
void fill(Account& account, const Content& content) {
    Campaign& campaign = account.state<Campaign>();
    // The floor of the table's last row is the one left unwon.
    const std::vector<Json::Member> rooms = content.table("roomsconfig").members();
    for (const auto& [id, row] : rooms)
        if (floorOf(id) != floorOf(rooms.back().key) && Place{row}.kind != Place::lastElite)
            campaign.rooms[id] = {.star = allStars, .has_enter = true};
    // With no step pending, `hasFeature` opens every feature to a player who has a leader.
    account.property.next_guide_step = 0;
}

}  // namespace

int Campaign::starsOf(std::string_view roomId) const {
    // A room without a record counts as 0 stars, and asking about it adds none.
    const auto found = rooms.find(roomId);
    return found == rooms.end() ? 0 : found->second.star;
}

const Json& takeSharedDeck(Call& call) {
    // The deck is checked before it is stored. Later sweeps and the told progress read it from
    // here.
    return call.account.state<Campaign>().deck = deckNamedBy(call);
}

void startGuide(Account& account, const Content& content) {
    Property& property = account.property;
    // A feature is closed while its room has no star, or while a newbie hasn't reached its step.
    const auto isClosed = [&](const Json::Member& feature) {
        return account.state<Campaign>().starsOf(feature.value["room_id"].toText()) == 0 ||
               (property.newbie && property.newbie_step < feature.value["newbie_step"].toInt());
    };
    const std::vector<Json::Member> features = content.table("guidehelpconfig").members();
    const auto next = std::ranges::find_if(features, isClosed);
    // The first closed feature becomes the next step, and 0 says that none is closed. `hasFeature`
    // compares numbers only, so it relies on the table's keys rising in their order.
    property.next_guide_step = next == features.end() ? 0 : int(Json(next->key).toInt());
}

bool hasFeature(const Account& account, int guideNumber) {
    const int step = account.property.next_guide_step;
    // At step 19, feature 18 is open and 19 isn't yet.
    return account.hasLeader() && (step <= 0 || guideNumber < step);
}

void requireFeature(const Account& account, int guideNumber, const Content& content) {
    require(hasFeature(account, guideNumber),
            content.table("guidehelpconfig")[std::to_string(guideNumber)]["desc"].toText());
}

void standAtRoom(Account& account, const Content& content, std::string_view roomId) {
    const int level = int(content.own("campaign")["rooms"].need(roomId)["lv"].toInt());
    // The level is only ever raised, so an account that is already further keeps its own.
    account.property.lv = std::max(account.property.lv, level);
    for (const auto& [id, row] : content.table("roomsconfig").members()) {
        // The rooms before this one are won and this one isn't, which makes it the next to fight.
        if (id == roomId) break;
        if (Place{row}.kind == Place::normal) account.state<Campaign>().rooms[id] = {allStars, true};
    }
    // This comes last because it reads the stars set above.
    startGuide(account, content);
}

void addCampaign(Routes& routes) {
    routes.on(Req::DungeonStart, start);
    routes.on(Req::DungeonEnd, end);
    routes.on(Req::DungeonClear, sweep);
    routes.on(Req::BuyResetRoom, resetRoom);
    routes.on(Req::DungeonGetWorldAward, openChest);
    // The progress is told on the same requests as the handlers above, so that the reply shows the
    // stars, counts and chests they have changed. The first two requests have no other handler
    // here.
    for (const Request request : {Req::DungeonInfo, Req::NewDayInfo, Req::BuyResetRoom, Req::DungeonStart,
                                  Req::DungeonEnd, Req::DungeonClear, Req::DungeonGetWorldAward})
        routes.on(request, tellProgress);
    routes.whenFull(fill);
}
