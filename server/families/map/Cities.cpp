// A player's own city: its kingdom, wall, stores, decks and wounded heroes, its moves and its peace.

#include "server/families/map/Cities.h"

#include <algorithm>
#include <cmath>

#include "rules/Calendar.h"
#include "rules/map/MapItems.h"
#include "server/Purchases.h"
#include "server/families/battles/Campaign.h"
#include "server/families/map/Fights.h"
#include "server/families/map/MapClock.h"
#include "server/people/Fighters.h"
#include "server/people/People.h"

namespace {

constexpr int mapGuide = 38;
constexpr int kingdoms = 4;
// The first name has two uses: buyDaily counts the purchase under it, and marchSlotsOf reads that
// count from Account::today. Both must keep the same spelling, or a bought slot gives nothing.
constexpr char boughtSlots[] = "buy_slg_max_event", boughtAttacks[] = "buy_slg_attack_cnt";
constexpr size_t mostCellsAsked = 1000;
constexpr int64_t hourSeconds = Calendar::hour;

Json rules(const Call& call) {
    return call.own("map");
}

// Null for a player who hasn't settled yet, so the functions below that take an Account must check
// it before they read the wall or the decks.
const Realm::City* cityIn(const Area& area, const Account& account) {
    return area.state<Realm>().cities.find(account.uid);
}

Json storesOf(const Account& account) {
    std::vector<Json::Member> stores;
    for (const std::string_view kind : MapRules::resources)
        stores.push_back({std::string(kind), account.countOf(kind)});
    return Json::object(stores);
}

// The stored hit points are those of the moment `hitAt`, so they are never shown as they stand but
// first mended by the time since. wallOf does the same where a Call is at hand, and the two must
// agree.
int64_t wallAt(const Realm::City& city, const Content& content, int64_t now) {
    return MapRules::mendedWall(MapSettings::of(content.table("slgcommonconfig")), city.hp, city.ruined,
                                now - city.hitAt);
}

// ---- Settling

bool isFree(Call& call, MapCell cell) {
    return placeAt(call, cell).kind.empty();
}

// `sites` finds a lord by cell and `city.at` finds the cell of a lord, so both change together.
// The old cell is noted and freed before `city.at` is overwritten, since nothing else here
// remembers it. A newcomer's `at` is empty and has nothing to free.
void settleAt(Call& call, Realm::City& city, MapCell cell) {
    Realm& realm = realmOf(call);
    if (!city.at.empty()) {
        noteChange(call, city.at);
        realm.sites.erase(city.at);
    }
    city.at = cell.key();
    realm.sites[city.at] = call.account.uid;
    noteChange(call, city.at);
}

// More where fewer players have settled, and in one kingdom by luck.
std::array<int64_t, kingdoms> offers(Call& call) {
    std::array<int64_t, kingdoms> settlers{}, offered{};
    // Made-up lords get records in the same map once they have been beaten, and they must not
    // count as settlers. A kingdom of 0 would give an index below the array.
    for (const auto& [uid, city] : realmOf(call).cities)
        if (!People::isMadeUp(uid) && city.kingdom > 0) ++settlers[size_t(city.kingdom - 1)];
    const Json gift = rules(call).need("settlers_gift");
    const int64_t most = std::ranges::max(settlers);
    // Drawn from the area's seed with a fixed cell and purpose, so the lucky kingdom is the same
    // for all players of an area and at each request.
    const auto lucky = size_t(Land(call).dice({0, 0}, 0).between(0, kingdoms - 1));
    // Each settler fewer than in the fullest kingdom adds a step, up to three, and luck adds one
    // more. With 5, 3, 5 and 0 settlers and luck for the second kingdom, the steps are 0, 3, 0 and
    // 3.
    for (size_t i = 0; i < kingdoms; ++i)
        offered[i] = gift.need("base").needInt() +
                     gift.need("step").needInt() * (std::min<int64_t>(most - settlers[i], 3) + (i == lucky));
    return offered;
}

// Tells the offers under the keys "1" to "4". They are not kept: choose works them out again, so
// the gift can differ if others have settled in between.
void recommend(Call& call) {
    requireFeature(call.account, mapGuide, call.content());
    std::vector<Json::Member> gifts;
    for (const int64_t gift : offers(call)) gifts.push_back({std::to_string(gifts.size() + 1), gift});
    call.reply("reccomend", {{"init_res", Json::object(gifts)}});
}

void choose(Call& call) {
    requireFeature(call.account, mapGuide, call.content());
    require(!realmOf(call).cities.contains(call.account.uid), "You have chosen your kingdom already.");
    const int64_t kingdom = call.count("category", 1, kingdoms);
    // Must be read before settle, which adds this player to the settlers. With 2, 2, 2 and 1
    // settlers, the fourth kingdom offers one step more for being behind, and that step would be
    // gone once he counts there.
    const int64_t gift = offers(call)[size_t(kingdom - 1)];
    settle(call, int(kingdom));
    for (const std::string_view kind : MapRules::resources) call.account.amountOf(kind) += gift;
    call.deed("map_settled");
}

// Keys that name no cell on the map are dropped without a refusal, and so is whatever comes after
// the first thousand good ones. This bounds the work that one request can cause.
void lookAround(Call& call) {
    std::vector<MapCell> cells;
    for (const Json& key : call.fields["target_pos"].items())
        if (const MapCell cell = MapCell::at(key.toText()); cell.isOnMap() && cells.size() < mostCellsAsked)
            cells.push_back(cell);
    tellMap(call, cells);
}

// ---- Moves and peace

void requireAllHome(Call& call) {
    require(heroesOut(realmOf(call), call.account.uid).empty(), "Your city can't move while heroes are away.");
}

// Those who came to help have nothing to defend there any more.
void sendHelpersHome(Call& call, const std::string& cell) {
    // Troops that are on their way back already are left alone. The caller passes the cell that
    // the city has left, because by then the city's record names the new one.
    Realm& realm = realmOf(call);
    for (const auto& [id, troop] : realm.troops)
        if (troop.helps && troop.target == cell && troop.phase() != Realm::returning) turnBack(call, id);
}

// An empty target asks for a random place among the newcomers' sites of the player's own kingdom,
// and a named target for that very cell. The two have separate prices: the first goes by a waiting
// time, the second by a count of moves.
void move(Call& call) {
    Realm::City& city = ownCity(call);
    requireAllHome(call);
    // A copy, since settleAt overwrites `city.at` and the helpers at the old cell are looked for
    // afterwards.
    const std::string from = city.at;
    if (call.fields["target"].toText().empty()) {
        const bool isFreeNow = city.freeMoveAt < call.now;
        if (!isFreeNow) call.pay(MapItems::randomMove, 1);
        std::vector<MapCell> sites;
        for (int i = 0; i < Land::newcomersSites; ++i)
            if (const MapCell site = Land::newcomersSite(city.kingdom, i); isFree(call, site)) sites.push_back(site);
        require(!sites.empty(), "There is no free place left in your kingdom.");
        // Only a free move starts the wait anew. A move that was paid for leaves the time of the
        // next free one as it was.
        if (isFreeNow) city.freeMoveAt = call.now + rules(call).need("free_move_days").needInt() * Calendar::day;
        settleAt(call, city, call.world.random.pick(sites));
    } else {
        const MapCell target = cellNamedBy(call, "target");
        const RealmPlace place = placeAt(call, target);
        require(MapRules::mayMoveTo(target, place.lord, place.kingdom, city.kingdom) && !place.isCity(),
                "Your city can't stand there.");
        // The first move to a chosen cell is free and each later one costs an item. Random moves
        // don't raise this count.
        if (city.moves > 0) call.pay(MapItems::chosenMove, 1);
        ++city.moves;
        settleAt(call, city, target);
    }
    sendHelpersHome(call, from);
    tellMap(call);
}

void makePeace(Call& call) {
    Realm::City& city = ownCity(call);
    require(!isShielded(city, call.now), "Your city is at peace already.");
    // Asks the same question as endsPeace does for a march, but of troops that are under way
    // already. Otherwise a player could send an attack first and then shield himself behind it.
    const auto requireNoAttackOn = [&](const std::string& target) {
        require(!endsPeace(call, placeAt(call, MapCell::at(target))),
                "You can't ask for peace while your troops attack.");
    };
    for (const auto& [id, troop] : realmOf(call).troops)
        if (troop.lord == call.account.uid && !troop.helps && troop.phase() == Realm::marching)
            requireNoAttackOn(troop.target);
    // A rally counts for each member, not just its leader, and in every phase except the way back,
    // so one that hasn't set out yet stands in the way too.
    for (const auto& [id, rally] : realmOf(call).rallies)
        if (rally.members.contains(call.account.uid) && rally.phase() != Realm::returning)
            requireNoAttackOn(rally.target);
    // The first peace that a player asks for is free. The shield that settle gives to newcomers is
    // not counted here, so it doesn't use up the free one.
    if (city.shields > 0) call.pay(MapItems::peace, 1);
    ++city.shields;
    city.shieldEnd = call.now + rules(call).need("shield_hours").needInt() * hourSeconds;
    tellMap(call);
}

// ---- The wall

Json wallRow(const Call& call, int lv) {
    // There is no row past the highest level, and callers take a row that doesn't exist as the end
    // of raising.
    return call.table("wallconfig")[std::to_string(lv)];
}

// The new level holds at once, and `wallUpEnd` only delays the next raise. canRaiseWall repeats
// these conditions for the red point, so a change to one belongs in the other as well.
void raiseWall(Call& call) {
    Realm::City& city = ownCity(call);
    const Json next = wallRow(call, city.wall + 1);
    require(next.exists(), "Your wall can't be raised any further.");
    require(wallOf(call, city) == MapRules::wholeWall, "Mend your wall first.");
    require(city.wallUpEnd <= call.now, "Your masons are still at work.");
    require(call.account.property.lv >= next["wall_limit"].toInt(),
            "You need level " + next["wall_limit"].toText() + " for that.");
    call.payAll(next.need("wall_resource"));
    ++city.wall;
    // Reckoned after the level has gone up, so the wait follows the new level: a raise from 4 to 5
    // takes five times the minutes set for each level.
    city.wallUpEnd = call.now + rules(call).need("wall_minutes_each_lv").needInt() * Calendar::minute * city.wall;
    call.deed("map_wall");
    tellMap(call);
}

void hurryMasons(Call& call) {
    Realm::City& city = ownCity(call);
    const int64_t minutes = MapRules::startedMinutes(city.wallUpEnd - call.now);
    call.pay("coin", minutes * mapSettings(call).instant_end_wall_up_cd_cost);
    // The smaller of the two, so that an end which has passed already is not moved forward to now.
    city.wallUpEnd = std::min(city.wallUpEnd, call.now);
    tellMap(call);
}

void mendWall(Call& call) {
    Realm::City& city = ownCity(call);
    require(wallOf(call, city) < MapRules::wholeWall, "Your wall is whole.");
    call.pay("coin", mapSettings(call).fill_wall_hp_cost);
    city.hp = MapRules::wholeWall;
    // Cleared along with the hit points, since mendedWall takes both into account and hitWall
    // carries the mark on from one hit to the next.
    city.ruined = false;
    tellMap(call);
}

// Gives the same amount of each of the four resources, once a day and only behind a whole wall.
// canCollect shows the red point under the same two conditions.
void collect(Call& call) {
    Realm::City& city = ownCity(call);
    require(mayCollect(city, call.now), "You have collected today's resources.");
    require(wallOf(call, city) == MapRules::wholeWall, "Mend your wall first.");
    city.collectedOn = Calendar::dayOf(call.now);
    const Json amount = wallRow(call, city.wall).need("wall_day_produce");
    call.award({{"wood", amount}, {"stone", amount}, {"iron", amount}, {"herb", amount}});
    call.deed("map_collect");
    tellMap(call);
}

// ---- Decks and wounds

void setDecks(Call& call) {
    // The new decks are built aside and replace the old ones only at the end, so a refusal halfway
    // leaves the city's defence as it was.
    Realm::City& city = ownCity(call);
    const auto& heroes = std::as_const(call.account).state<Army>().heroes;
    std::map<std::string, std::vector<std::string>, std::less<>> decks;
    std::set<std::string> placed;
    for (int number = 1; number <= MapRules::defenceDecks; ++number) {
        std::vector<std::string>& deck = decks[std::to_string(number)];
        deck = deckOf(call.fields["decks"][std::to_string(number)]);
        for (const std::string& cid : deck) {
            require(cid.empty() || heroes.contains(cid), "You don't have that hero.");
            // `placed` spans all decks of the request, so a hero named in deck 1 and again in deck
            // 3 is refused, as is one named twice in the same deck. Empty seats may repeat.
            require(cid.empty() || placed.insert(cid).second, "A hero defends in one deck only.");
        }
        // Short decks are filled up with empty seats. The comparison below needs this, because the
        // stored decks have their full size too, and a shorter list would count as a change.
        deck.resize(MapRules::deckSize);
        // A deck that the VIP level hasn't opened is let through if it is the same as the stored
        // one, so a request may name all decks even when only the open ones change.
        require(number <= MapRules::openDefenceDecks(call.account.vipLv) || deck == city.decks[std::to_string(number)],
                "You need a higher VIP level for another deck.");
    }
    city.decks = std::move(decks);
    tellMap(call);
}

// With too few herbs all of them are spent, and each hero gets his share.
void heal(Call& call) {
    Realm::City& city = ownCity(call);
    const std::map<std::string, int64_t> health = healthOfHeroes(call, call.account.uid);
    const std::set<std::string> out = heroesOut(realmOf(call), call.account.uid);
    Fighters fighters(call.account, call.content());
    std::map<std::string, int64_t> wounded;
    double need = 0;
    for (const std::string& cid : deckOf(call.fields["deck"])) {
        if (cid.empty() || !health.contains(cid)) continue;
        const int64_t hp = health.at(cid);
        // The order matters: emplace comes last, so a hero who is away or unhurt never enters
        // `wounded`. It also fails for a hero named twice, whose herbs are thus counted once.
        if (out.contains(cid) || hp == MapRules::wholeHero || !wounded.emplace(cid, hp).second) continue;
        need += MapRules::herbsOf(double(fighters.powerOf(cid)), double(hp) / double(MapRules::wholeHero));
    }
    require(!wounded.empty(), "Nobody at home needs herbs.");
    // The small deduction keeps rounding errors of the sum from costing a herb: 30.0000000001
    // becomes 30 and not 31, while 30.2 still becomes 31.
    const int64_t held = call.account.countOf("herb"), price = int64_t(std::ceil(need - 1e-9));
    require(held > 0, "You have no herbs.");
    // The part of the missing health that the herbs can restore. With a need of 40 and 10 herbs it
    // is 0.25, so a hero who lacks 400 points gets 100 back.
    const double share = held >= price ? 1 : double(held) / need;
    call.pay("herb", std::min(held, price));
    for (const auto& [cid, hp] : wounded)
        city.wounds[cid] = {hp + std::llround(double(MapRules::wholeHero - hp) * share), call.now};
    // A hero without an entry counts as whole, so entries that have reached full health are
    // dropped.
    std::erase_if(city.wounds, [](const auto& one) { return one.second.hp >= MapRules::wholeHero; });
    tellMap(call);
}

// ---- Purchases

void buySlot(Call& call) {
    ownCity(call);
    buyDaily(call, PurchaseKind::ofFields(boughtSlots, "buy_slg_event_coin"), call.count("cnt", 1, 1));
    tellMap(call);
}

// Needs the feature but no city, unlike buySlot. Each pack holds an amount of every resource that
// depends on the player's level, and the packs are paid for before anything is awarded.
void buyResources(Call& call) {
    requireFeature(call.account, mapGuide, call.content());
    const int64_t packs = call.count("cnt", 1, 99);
    buyDaily(call, PurchaseKind::ofFields("buy_slg_res_cnt", "buy_slg_res_coin"), packs);
    const int64_t amount = MapRules::resourcesBought(call.account.property.lv) * packs;
    call.award({{"wood", amount}, {"stone", amount}, {"iron", amount}, {"herb", amount}});
}

// ---- The city's part of every reply

Json propertyOf(const Account& account, const Content& content, const Area& area) {
    // Without a Call there is no `now`, so the time up to which the account has been caught up
    // stands in for it. A player without a city gets no wall members at all, only an empty place
    // and his stores.
    const Realm::City* city = cityIn(area, account);
    if (!city) return {{"city_pos", ""}, {"city_resource", storesOf(account)}};
    return {{"city_pos", city->at},
            {"city_resource", storesOf(account)},
            {"wall_hp", wallAt(*city, content, account.caughtUpTo)},
            {"wall_up_cd", std::max<int64_t>(city->wallUpEnd - account.caughtUpTo, 0)}};
}

// The poll tells it too, while the player is in his city.
void tellPoll(Call& call) {
    const Area& area = std::as_const(call.area());
    if (!cityIn(area, call.account)) return;
    call.reply("property", propertyOf(call.account, call.content(), area));
}

// Checks what raiseWall would refuse, and beyond that whether the stores cover the whole price,
// since the red point should not call a player who can't pay.
bool canRaiseWall(const Account& account, const Content& content, const Area& area) {
    const Realm::City* city = cityIn(area, account);
    if (!city || city->wallUpEnd > account.caughtUpTo) return false;
    const Json next = content.table("wallconfig")[std::to_string(city->wall + 1)];
    if (!next.exists() || account.property.lv < next["wall_limit"].toInt()) return false;
    for (const auto& [kind, amount] : next["wall_resource"].members())
        if (account.countOf(kind) < amount.toInt()) return false;
    return wallAt(*city, content, account.caughtUpTo) == MapRules::wholeWall;
}

bool canCollect(const Account& account, const Content& content, const Area& area) {
    const Realm::City* city = cityIn(area, account);
    return city && mayCollect(*city, account.caughtUpTo) &&
           wallAt(*city, content, account.caughtUpTo) == MapRules::wholeWall;
}

// Goes by the cell that is marched on, so troops still heading for a place the city has left don't
// count. Helpers on their way are no threat, and a rally becomes one only when it marches.
bool isUnderAttack(const Account& account, const Content&, const Area& area) {
    const Realm& realm = area.state<Realm>();
    const Realm::City* city = cityIn(area, account);
    if (!city) return false;
    for (const auto& [id, troop] : realm.troops)
        if (troop.target == city->at && !troop.helps && troop.phase() == Realm::marching) return true;
    for (const auto& [id, rally] : realm.rallies)
        if (rally.target == city->at && rally.phase() == Realm::marching) return true;
    return false;
}

// Looks only at heroes who stand in a defence deck, and reckons in what rest has mended since the
// wound was noted. A stored wound that has healed by itself therefore shows no red point.
bool canHeal(const Account& account, const Content&, const Area& area) {
    const Realm::City* city = cityIn(area, account);
    if (!city || account.countOf("herb") == 0) return false;
    const std::set<std::string> out = heroesOut(area.state<Realm>(), account.uid);  // herbs don't reach them
    for (const auto& [number, deck] : city->decks)
        for (const std::string& cid : deck)
            if (const auto wound = city->wounds.find(cid); wound != city->wounds.end() && !out.contains(cid))
                if (MapRules::restedHero(wound->second.hp, account.caughtUpTo - wound->second.since) <
                    MapRules::wholeHero)
                    return true;
    return false;
}

}  // namespace

// Takes the largest count among the levels reached, so the order of the rows doesn't matter. With
// rows of 1 slot from level 1, 2 from level 10 and 3 from level 20, a player of level 15 has 2,
// plus those bought today.
int64_t marchSlotsOf(const Call& call) {
    int64_t slots = 0;
    for (const auto& [lv, count] : rules(call).need("march_slots").members())
        if (call.account.property.lv >= Json(lv).toInt()) slots = std::max(slots, count.toInt());
    return slots + amountIn(call.account.today, boughtSlots);
}

void takeMarchSlot(Call& call) {
    // Troops sent to help others take up no slot, and rallies are kept apart from troops and
    // aren't counted here.
    const auto isOwn = [&](const auto& one) { return one.second.lord == call.account.uid && !one.second.helps; };
    require(std::ranges::count_if(realmOf(call).troops, isOwn) < marchSlotsOf(call), "All your troops are out.");
    call.deed("map_march");
}

// The day's own attacks go first. With a limit of 10, the tenth raises the count to 10, and the
// eleventh is bought and leaves it there, as purchases are counted under a name of their own.
void useAttack(Call& call) {
    int64_t& used = call.account.today[attacksToday];
    if (used < mapSettings(call).max_attack_cnt)
        ++used;
    else
        buyDaily(call, PurchaseKind::ofFields(boughtAttacks, "buy_slg_attack_coin"));
}

// Compares days and not hours, so a collection late in the evening doesn't delay the next day's.
bool mayCollect(const Realm::City& city, int64_t now) {
    return city.collectedOn < Calendar::dayOf(now);
}

bool isShielded(const Realm::City& city, int64_t now) {
    return city.shieldEnd > now;
}

// Who holds the place is looked up for ore only; for other kinds of place the rule is told that
// nobody does.
bool endsPeace(Call& call, const RealmPlace& target) {
    return MapRules::endsPeace(target.kind, target.isOre() && holderOf(call, target));
}

// Only ever shortens a shield: an end that has passed keeps its time.
void endPeace(Realm::City& city, int64_t now) {
    city.shieldEnd = std::min(city.shieldEnd, now);
}

// Takes the lowest free site, and since sites are numbered in rings around the capital, a kingdom
// fills from its middle outwards. Whether the player has a city already is for the caller to
// check.
void settle(Call& call, int kingdom) {
    int number = 0;
    while (number < Land::newcomersSites && !isFree(call, Land::newcomersSite(kingdom, number))) ++number;
    // Must come before the next line, which creates the city's record. A refusal after it would
    // leave a player who has a city without a place.
    require(number < Land::newcomersSites, "That kingdom is full.");
    Realm::City& city = realmOf(call).cities[call.account.uid];
    city.kingdom = kingdom;
    city.shieldEnd = call.now + rules(call).need("newcomers_shield_hours").needInt() * hourSeconds;
    const Strength strength = People::strengthOf(call, call.account);
    std::vector<std::string>& deck = city.decks["1"];
    for (const Strength::Hero& hero : strength.heroes)
        if (std::ssize(deck) < MapRules::deckSize) deck.push_back(hero.cid);
    // Creates the decks that don't exist yet and fills all of them up with empty seats, the form
    // in which setDecks compares them.
    for (int i = 1; i <= MapRules::defenceDecks; ++i) city.decks[std::to_string(i)].resize(MapRules::deckSize);
    settleAt(call, city, Land::newcomersSite(kingdom, number));
    planEvents(call, call.account.uid);
}

// Ties the requests to the functions above. The red points and property members are also asked for
// outside a request, which is why those functions take an account, content and area instead of a
// Call.
void addCities(Routes& routes) {
    routes.on(Req::SlgReccomendCategory, recommend);
    routes.on(Req::SlgChooseCategory, choose);
    routes.on(Req::SlgBlockInfo, lookAround);
    routes.on(Req::SlgSlgInfo, lookAround);
    routes.on(Req::SlgMigrate, move);
    routes.on(Req::SlgWarAvoid, makePeace);
    routes.on(Req::SlgWallLvUp, raiseWall);
    routes.on(Req::SlgCancelWallUpCd, hurryMasons);
    routes.on(Req::SlgRestoreWallHp, mendWall);
    routes.on(Req::SlgcollectResources, collect);
    routes.on(Req::SlgSetDefendDecks, setDecks);
    routes.on(Req::RestoreDeckHp, heal);
    routes.on(Req::SlgBuyMaxEvent, buySlot);
    routes.on(Req::SlgBuyResources, buyResources);
    routes.on(Req::MainNoticeWorld, tellPoll);
    routes.whenFull([](Account& account, const Content&) {
        for (const std::string_view kind : MapRules::resources) account.amountOf(kind) += 50'000;
    });
    for (const char* member : {"city_pos", "city_resource", "wall_hp", "wall_up_cd"})
        routes.property[member] = [member](const Account& account, const Content& content, const Area& area) {
            return propertyOf(account, content, area)[member];
        };
    routes.redPoints["slg_can_upgrade_wall"] = canRaiseWall;
    routes.redPoints["slg_can_collect"] = canCollect;
    routes.redPoints["slg_under_attack"] = isUnderAttack;
    routes.redPoints["slg_restore_hp"] = canHeal;
}
