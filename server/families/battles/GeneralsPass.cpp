// The generals' pass: fifteen lords of the area hold it, wounds last on both sides, and each leaves a box behind. The
// client tells who has won, and what is left of both teams.

#include "server/families/battles/GeneralsPass.h"

#include <algorithm>
#include <cmath>

#include "rules/Calendar.h"
#include "server/Events.h"
#include "server/Purchases.h"
#include "server/Routes.h"
#include "server/families/battles/ArenaTeams.h"
#include "server/families/battles/Battles.h"
#include "server/families/battles/Campaign.h"
#include "server/people/People.h"

namespace {

using General = PassCourse::General;

constexpr char mode[] = "kill_general";
constexpr int guideNumber = 35;
constexpr size_t largestTeam = 5, mostCrystals = 5;

// Neither checks the feature nor draws generals. Handlers that need a general go through enter or
// tellsOfNewCourse first.
PassCourse& mine(Call& call) {
    return call.account.state<PassCourse>();
}

Json rules(const Call& call) {
    return call.own("generals");
}

// ---- The generals

// As many as there are barriers, from well below the player to above him. They follow from the course's number, so
// that asking again brings the same.
std::vector<const Account*> lordsFor(Call& call, const PassCourse& course) {
    struct Lord {
        int64_t power;
        const Account* account;
    };
    std::vector<Lord> lords;
    for (const Resident& one : People::ofArea(call)) {
        if (one.uid == call.account.uid) continue;
        const Account& account = People::of(call, one);
        const Strength strength = People::strengthOf(call, account);
        // A lord's side counts his leader and four heroes, the player's below five heroes, since
        // requireFit keeps leaders out of the player's team.
        lords.push_back({strength.leader + strength.ofHeroes(largestTeam - 1), &account});
    }
    // Each chosen lord leaves the list, so with fewer lords than barriers it would run empty in
    // the loop below.
    require(lords.size() >= GeneralsPass::barriers, "Nobody holds the pass.");

    Random dice(std::hash<std::string>()(call.account.uid) + uint64_t(course.number));
    const double own = double(People::strengthOf(call, call.account).ofHeroes(largestTeam));
    const double weakest = rules(call).need("power")[0].needReal(), strongest = rules(call).need("power")[1].needReal();
    std::vector<Lord> chosen;
    for (int barrier = 0; barrier < GeneralsPass::barriers; ++barrier) {
        constexpr ptrdiff_t oneOf = 3;
        // Even steps from weakest to strongest, in percent of the player's own strength. With
        // fifteen barriers and a range of 60 to 130, the middle one (barrier 7) aims at 60 + 70 *
        // 7 / 14 = 95 percent.
        const double share = weakest + (strongest - weakest) * barrier / (GeneralsPass::barriers - 1);
        const auto distance = [&](const Lord& lord) { return std::abs(double(lord.power) - own * share / 100); };
        const auto end = lords.begin() + std::min(oneOf, std::ssize(lords));
        // Brings the three lords nearest to the wanted strength to the front, and the dice take
        // one of them. Towards the end fewer than three may be left, which the min above allows
        // for.
        std::ranges::partial_sort(lords, end, {}, distance);
        const auto taken = lords.begin() + dice.between(0, end - lords.begin() - 1);
        chosen.push_back(*taken);
        lords.erase(taken);
    }
    // Picking among three can put a stronger lord before a weaker one. Sorting makes sure that the
    // generals don't get weaker from barrier to barrier.
    std::ranges::stable_sort(chosen, {}, &Lord::power);
    std::vector<const Account*> accounts;
    for (const Lord& lord : chosen) accounts.push_back(lord.account);
    return accounts;
}

General portrayed(Call& call, const Account& lord) {
    Defence defence(lord, call.content(), Arena::single);
    // The leader comes first, then the heroes' portraits. This list does more than show the team:
    // after a lost battle, end goes through it to know whose health to note.
    std::vector<Json> cards{{{"cid_", lord.property.leader}, {"lv_", lord.property.lv}}};
    std::ranges::copy(defence.portraits().items(), std::back_inserter(cards));
    return {
        lord.uid,
        People::headOf(call, lord).with({{"total_strength", defence.power()}, {"pvp_defend_deck", Json::array(cards)}}),
        defence.withCompanions(defence.battleRecords())};
}

void man(Call& call, PassCourse& course) {
    int barrier = 0;
    for (const Account* lord : lordsFor(call, course)) course.generals[numberId(++barrier)] = portrayed(call, *lord);
}

// Null when no general stands there, as after the last victory, when barrier() gives allBeaten.
// tell relies on this to send an empty enemy_info.
const General* generalAt(const PassCourse& course, int barrier) {
    return course.generals.find(numberId(barrier));
}

// The sender's course, with its generals.
PassCourse& enter(Call& call) {
    requireFeature(call.account, guideNumber, call.content());
    PassCourse& course = mine(call);
    // Drawn on the player's first visit after the morning's renewal, not by the renewal itself.
    // The strengths that count are therefore those of the visit, and players who stay away cost
    // nothing.
    if (course.generals.empty()) man(call, course);
    return course;
}

// ---- Boxes

void add(Json& sum, const Json& award, int64_t factor = 1) {
    for (const auto& [stuffId, count] : award.members())
        sum = sum.with(stuffId, sum[stuffId].toInt() + count.toInt() * factor);
}

Json boxOf(const Call& call, int barrier, int64_t factor) {
    Json box = Json::object();
    add(box, rules(call).need("boxes")[size_t(barrier - 1)], factor);
    return box;
}

// With what only its opening tells.
Json contentOf(const Call& call, int barrier, int64_t factor, int64_t vip) {
    Json box = boxOf(call, barrier, factor);
    // The bonus comes after the factor and before the secret, so gold from the secret isn't raised
    // by it. With 1000 gold, factor 2 and a bonus of 10 percent, 2000 * 110 / 100 = 2200.
    box = box.with("gold", box["gold"].toInt() * (100 + GeneralsPass::goldBonus(vip)) / 100);
    // Drawn anew at each call, so contentOf is for boxes that are handed out at once. What is
    // merely shown comes from boxOf.
    add(box, call.world.random.pick(rules(call).need("secrets").items()), factor);
    return box;
}

void mailBox(Call& call, const Account& to, int barrier, int64_t factor, const std::string& cause) {
    const Json letter = rules(call).need("mail");
    call.mail(to.uid, {.cause = cause,
                       .title = letter.need("title").needText(),
                       .from = letter.need("from").needText(),
                       .text = letter.need("text").needText(),
                       .award = contentOf(call, barrier, factor, to.vipLv)});
}

void mailWaitingBox(Call& call, const Account& to, const PassCourse& course) {
    // One letter is enough: start refuses to fight while a box waits, so beaten is at most one
    // ahead of opened, and the waiting box has the number beaten.
    if (course.hasBox()) mailBox(call, to, course.beaten, course.factor, mode);
}

// ---- What the client is told

// Up to the last of the three barriers among which the next one is.
Json boxesOf(const Call& call, const PassCourse& course) {
    enum { notEarned, earned, taken };
    const int64_t now = Events::factorOf(call, mode);
    std::vector<Json::Member> boxes;
    // With all fifteen beaten, the next would be the sixteenth, whose group ends beyond the last
    // barrier. The min holds it back.
    const int last = std::min(GeneralsPass::lastOfGroup(course.beaten + 1), GeneralsPass::barriers);
    for (int barrier = 1; barrier <= last; ++barrier) {
        // The order of the tests matters, as an opened box also lies within beaten. A waiting box
        // is shown with the factor of its own battle, the others with the one that holds now.
        const int state = barrier <= course.opened ? taken : barrier <= course.beaten ? earned : notEarned;
        boxes.push_back({std::to_string(barrier),
                         {{"can_get", state},
                          {"award_show", Json::array({boxOf(call, barrier, state == earned ? course.factor : now)})}}});
    }
    return Json::object(boxes);
}

void tell(Call& call) {
    PassCourse& course = mine(call);
    const General* next = generalAt(course, course.barrier());
    // The exchange clears isNew while reading it. The player is told of a new course once, and his
    // next request is carried out as usual.
    call.reply("kill_general", {{"deck", course.deck},
                                {"box", boxesOf(call, course)},
                                {"barrier", course.barrier()},
                                {"farthest", course.farthest},
                                {"enemy_info", next ? next->info : Json()},
                                {"battle_card", toJson(course.own)},
                                {"enemy_card", toJson(course.theirs)},
                                {"reset", course.resets},
                                {"refresh_5am", std::exchange(course.isNew, false) ? Json(true) : Json()}});
}

// For whatever the player wants of a course that is over: he is shown the new one instead.
bool tellsOfNewCourse(Call& call) {
    // When this returns true, the answer is already given and the handler must stop, or it would
    // spend or fight on a course that the player hasn't seen. The call of enter also draws the new
    // generals that tell needs.
    if (!enter(call).isNew) return false;
    tell(call);
    return true;
}

void show(Call& call) {
    enter(call);
    tell(call);
}

// ---- Battles

// Names the barrier also when the course is over by the battle's end.
std::string roomOf(const PassCourse& course) {
    // Barrier 5 of course 12 is "12_5". As renew raises the number, end can tell by this name that
    // a battle belongs to a former course.
    return std::to_string(course.number) + "_" + std::to_string(course.barrier());
}

void requireFit(const Call& call, const PassCourse& course, const Json& deck) {
    bool anyone = false;
    for (const auto& [slot, unit] : deck.members()) {
        const std::string cid = unit.toText();
        if (cid.empty()) continue;
        anyone = true;
        require(cid != Fighters::leader, "You can't lead them on the pass.");
        require(std::as_const(call.account).state<Army>().heroes.at(cid).lv >= GeneralsPass::lowestHeroLv,
                "Heroes of level 20 and above may fight here.");
        const auto health = course.own.find(cid);
        require(health == course.own.end() || health->second > 0, "A fallen hero can't fight.");
    }
    require(anyone, "Put at least one hero into the team.");
}

void start(Call& call) {
    if (tellsOfNewCourse(call)) return;
    PassCourse& course = mine(call);
    // Together with the generals drawn by enter, this makes sure that generalAt finds someone
    // below, where its result is used without a test.
    require(course.beaten < GeneralsPass::barriers, "You have beaten them all.");
    require(call.fields["barrier_id"].toInt() == course.barrier(), "Another general is next.");
    require(!course.hasBox(), "Open the box that you have earned first.");
    const Json deck = deckNamedBy(call, "card_deck", largestTeam);
    requireFit(call, course, deck);
    course.deck = deck;
    // The gold boxes on offer lapse as soon as the next battle begins.
    course.goldBoxes = 0;

    // Deck and factor are kept with the battle, and end takes them from there. An award that is
    // doubled when the fight starts stays so, even if the event is over by its end.
    const RunningBattle& running = replaceBattle(
        call, {.mode = mode, .room = roomOf(course), .deck = deck, .factor = Events::factorOf(call, mode)});
    // The starting anger grows with each general beaten: with 10 in the rules and four beaten it
    // is 40.
    call.result({{"dungeon_id", running.id},
                 {"steps", {{"pvp_fight_info", generalAt(course, course.barrier())->team}}},
                 {"my_deck", toJson(course.own)},
                 {"enemy_deck", toJson(course.theirs)},
                 {"energy_data", toJson(course.crystals)},
                 {"base_anger", rules(call).need("anger").needInt() * course.beaten},
                 {"crystal_type", 1}});
    tell(call);
}

// The living are told, and whoever of the team isn't among them has fallen.
void note(PassCourse::Health& health, const std::string& unit, const Json& living) {
    const double left = living[unit].toReal();
    // The fallen are kept with 0 and not erased, because a unit without an entry counts as unhurt.
    // A unit that the client leaves out reads as 0 and so falls, and nobody gets above full
    // health.
    health[unit] = left > 0 ? std::min(left, 1.0) : 0;
}

std::vector<int64_t> crystalsFrom(const Json& written) {
    std::vector<int64_t> crystals;
    for (const Json& colour : written.items())
        if (crystals.size() < mostCrystals) crystals.push_back(colour.toInt());
    return crystals;
}

void passBarrier(Call& call, PassCourse& course, int64_t factor) {
    // Health is kept by card id, and the next general may use the same heroes. Without this they
    // would begin with the wounds of the beaten ones.
    course.theirs.clear();
    // A client that sends no crystals leaves the earlier ones as they were.
    if (const Json crystals = call.fields["energy_data"]; crystals.exists()) course.crystals = crystalsFrom(crystals);
    course.factor = factor;
    // beaten is raised first and then compared: with both at 4, both become 5, while a farthest of
    // 9 stays.
    course.farthest = std::max(course.farthest, ++course.beaten);
    call.deed("general_beaten");
    if (course.beaten == GeneralsPass::barriers)
        call.announce({call.account.property.username + "|yellow", " has beaten all fifteen generals of the pass!"});
}

void end(Call& call) {
    const bool won = call.count("res", 0, 1) == 1;
    const RunningBattle battle = endBattle(call, mode);
    // Not mine: a renewal during the battle has left the course without generals, and tell would
    // have nobody to show.
    PassCourse& course = enter(call);
    if (battle.room != roomOf(course)) {  // the pass was renewed meanwhile
        // In "12_5" the barrier is what follows the underscore. A victory on the former course
        // still brings its box, by mail, and counts towards farthest, but the new course keeps its
        // own beaten and health.
        const int barrier = std::stoi(battle.room.substr(battle.room.find('_') + 1));
        if (won) {
            mailBox(call, call.account, barrier, battle.factor, mode);
            course.farthest = std::max(course.farthest, barrier);
            call.deed("general_beaten");
        }
        return tell(call);
    }
    // Goes by the deck that the battle began with, so a hero missing from the client's list is
    // noted as fallen and can't slip through unhurt.
    for (const auto& [slot, unit] : battle.deck.members())
        if (const std::string cid = unit.toText(); !cid.empty()) note(course.own, cid, call.fields["my_deck"]);
    if (won) {
        passBarrier(call, course, battle.factor);
    } else {
        // After a defeat barrier() still names the general who was fought. His team keeps its
        // wounds for the next try.
        for (const Json& card : generalAt(course, course.barrier())->info["pvp_defend_deck"].items())
            note(course.theirs, card["cid_"].toText(), call.fields["enemy_deck"]);
    }
    tell(call);
}

// ---- What is taken without a fight

void openBox(Call& call) {
    if (tellsOfNewCourse(call)) return;
    PassCourse& course = mine(call);
    const int64_t box = call.count("box_id", 1, GeneralsPass::barriers);
    require(box > course.opened, "You have opened that box.");
    require(box <= course.beaten, "Beat the general before it first.");
    call.award(contentOf(call, int(box), course.factor, call.account.vipLv));
    course.opened = int(box);
    course.goldBoxes = 1;
    tell(call);
}

void openGoldBoxes(Call& call, int64_t count) {
    // Doesn't ask for tellsOfNewCourse, since renew carries goldBoxes over and an offer from the
    // former course can still be bought.
    PassCourse& course = enter(call);
    require(course.goldBoxes >= count && count > 0, "There is no gold box.");
    call.pay("coin", GeneralsPass::goldBoxPrice * count);
    course.goldBoxes = 0;
    Json found = Json::object();
    for (int64_t box = 0; box < count; ++box)
        add(found, call.world.random.pick(rules(call).need("gold_boxes").items()));
    call.award(found);
}

void reset(Call& call) {
    if (tellsOfNewCourse(call)) return;
    PassCourse& course = mine(call);
    const PurchaseKind kind = PurchaseKind::of("reset_general_kill");
    const Quote quote = pricesOf(call).next(kind, 0);
    require(course.resets < GeneralsPass::resetsAllowed(quote.limit), "The pass can't be reset again today.");
    call.pay("coin", GeneralsPass::resetPrice(course.resets, quote.price));
    // Must come before renew, which wipes opened, beaten and factor, and with them the knowledge
    // that a box was waiting.
    mailWaitingBox(call, call.account, course);
    // renew sets resets to 0, which is right for the morning but not for a reset that was paid
    // for. So the count is kept aside and put back, and the limit and the price go on from it.
    const int64_t resets = course.resets + 1;
    course.renew();
    course.resets = resets;
    man(call, course);
    tell(call);
}

void sweep(Call& call) {
    if (tellsOfNewCourse(call)) return;
    PassCourse& course = mine(call);
    require(GeneralsPass::maySweep(call.account.property.lv, call.account.vipLv), "You can't sweep the pass yet.");
    require(course.beaten < course.farthest, "No general that you have beaten before stands in your way.");
    const int64_t now = Events::factorOf(call, mode);
    Json found = Json::object();
    // Starts after the last opened box, so one that still waits is included, with its own factor.
    // With opened 3, beaten 4 and farthest 9 it gives boxes 4 to 9, five generals for the deed and
    // six gold boxes. These counts are taken before beaten and opened are moved.
    for (int box = course.opened + 1; box <= course.farthest; ++box)
        add(found, contentOf(call, box, box <= course.beaten ? course.factor : now, call.account.vipLv));
    call.award(found);
    call.deed("general_beaten", course.farthest - course.beaten);
    course.goldBoxes = course.farthest - course.opened;
    course.beaten = course.opened = course.farthest;
    // The wounds belonged to the general who has just been passed over.
    course.theirs.clear();
    tell(call);
    call.reply("kill_general", call.data["kill_general"].with("gold_box", course.goldBoxes));
}

// ---- The morning

void renewAll(Call& call) {
    std::vector<std::string> onTheWay;
    // Without generals the player hasn't come since the last renewal. He has nothing to lose, and
    // his course stays as it is.
    for (const Account* player : call.playersOfArea())
        if (!player->state<PassCourse>().generals.empty()) onTheWay.push_back(player->uid);
    for (const std::string& uid : onTheWay) {
        Account& player = call.player(uid);
        PassCourse& course = player.state<PassCourse>();
        mailWaitingBox(call, player, course);
        course.renew();
        // After renew, which would set it back to false.
        course.isNew = true;
    }
}

bool isWorthAVisit(const Account& account, const Content&) {
    const PassCourse& course = account.state<PassCourse>();
    return hasFeature(account, guideNumber) && (course.hasBox() || course.beaten == 0);
}

}  // namespace

// Whatever isn't named here falls back to its default, so a new field that should outlast a course
// must be added to the list. The new value is complete before it replaces the old one, which is
// why it may read from it.
void PassCourse::renew() {
    *this = {.number = number + 1, .goldBoxes = goldBoxes, .farthest = farthest, .deck = deck};
}

void addGeneralsPass(Routes& routes) {
    routes.on(Req::DungeonKillGeneralInfo, show);
    routes.on(Req::DungeonKillGeneralStart, start);
    routes.on(Req::DungeonKillGeneralEnd, end);
    routes.on(Req::DungeonOpenKillGeneralBox, openBox);
    routes.on(Req::OpenKillGeneralGoldBox, [](Call& call) { openGoldBoxes(call, 1); });
    // With nothing on offer the count is 0, which openGoldBoxes turns down.
    routes.on(Req::OpenBatchGeneralGoldBox, [](Call& call) { openGoldBoxes(call, mine(call).goldBoxes); });
    routes.on(Req::DungeonResetKillGeneral, reset);
    routes.on(Req::DungeonClearKillGeneral, sweep);
    routes.areaDailyAt(GeneralsPass::renewedAt, renewAll);
    // A course begins with nothing beaten, so such an account has nine generals to sweep, if its
    // level or VIP level allows it.
    routes.whenFull([](Account& account, const Content&) { account.state<PassCourse>().farthest = 9; });
    routes.redPoints["kill_general"] = isWorthAVisit;
}
