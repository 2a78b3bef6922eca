/*
 * Fills each area with made-up players and turns them into full accounts when somebody needs one.
 * A town is built at the first question about its area and kept; it holds the numbered residents
 * and their daily life, and gathers far lords as they are asked for. resident finds the short
 * description, make grows an account from it, and strengthOf adds the strength. Since all of it is
 * drawn from the area's id and the uid, what forgetFarLords drops can be made again.
 */
#include "server/people/Inhabitants.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "engine/base/Random.h"
#include "server/Content.h"
#include "server/people/Career.h"

namespace {

// Real uids have a digit more.
constexpr int64_t firstUid = 900'001;
constexpr size_t uidLength = 6;
// Counted in made accounts, over all areas together.
constexpr size_t mostFarLords = 1000;

uint64_t seedOf(std::string_view text) {
    uint64_t seed = 0;
    for (const char letter : text) seed = seed * 1'000'003 + uint8_t(letter);
    return seed;
}

double zealOf(int64_t number, const Json& rules, Random& dice) {
    const Json idlers = rules.need("idlers");
    // With `one_in` at 5, the numbers 4, 9, 14 and so on are idle. The lower bound of 1 prevents a
    // division by zero.
    const bool isIdle = (number + 1) % std::max<int64_t>(idlers.need("one_in").needInt(), 1) == 0;
    const Json percents = (isIdle ? idlers : rules).need("zeal");
    return dice.real(percents[0].needReal(), percents[1].needReal()) / 100;
}

std::string nameOf(const std::string& leader, const Json& rules, Random& dice) {
    const auto anyOf = [&](const Json& list) { return list[size_t(dice.between(1, std::ssize(list)) - 1)]; };
    std::string name = anyOf(rules.need("family")).needText();
    return name += anyOf(rules.need(leader)).needText();
}

// One run of dice settles leaders and names for the whole area, so an added or moved draw changes
// everybody who comes after. Zeal comes from each one's own seed instead.
std::vector<Resident> residentsOf(std::string_view areaId, const Content& content) {
    const Json rules = content.own("people");
    const int64_t count = rules.need("count").needInt(), lowest = rules.need("lowest_lv").needInt();
    const double span = double(content.table("mainconfig")["max_leader_lv"].toInt() - lowest);
    Random dice(seedOf(areaId));
    std::set<std::string> names;
    std::vector<Resident> residents;
    for (int64_t i = 0; i < count; ++i) {
        const std::string uid = std::to_string(firstUid + i), leader = dice.chance(0.6) ? "1_leader" : "2_leader";
        std::string name = nameOf(leader, rules, dice);
        // A name that was drawn before gets the resident's number behind it.
        if (!names.insert(name).second) name += std::to_string(i);
        // Levels fall from the first to the last. With 4 residents, a skew of 2 and levels from 10
        // to 110, the heights 1, 0.5625, 0.25 and 0.0625 give levels 110, 66, 35 and 16.
        const double height = std::pow(double(count - i) / double(count), rules.need("skew").needReal());
        const uint64_t seed = seedOf(std::string(areaId) + '/' + uid);
        Random ownDice(seed);
        residents.push_back(
            {uid, name, leader, int(lowest + std::lround(span * height)), seed, zealOf(i, rules, ownDice)});
    }
    return residents;
}

// Needs no neighbours: everything comes from the seed of this one uid, so far lords can be made
// singly and in any order.
Resident farLord(std::string_view areaId, const std::string& uid, const Content& content) {
    const Json rules = content.own("people"), levels = rules.need("far_lords");
    const uint64_t seed = seedOf(std::string(areaId) + '/' + uid);
    Random dice(seed);
    const double zeal = zealOf(dice.between(0, 1000), rules, dice);
    const int64_t lowest = levels.need("lowest_lv").needInt();
    const double span = double(content.table("mainconfig")["max_leader_lv"].toInt() - lowest);
    // With a skew of 2, a draw of 0.5 lands a quarter of the way up.
    const int lv = int(lowest + std::lround(span * std::pow(dice.real(), levels.need("skew").needReal())));
    const std::string leader = dice.chance(0.6) ? "1_leader" : "2_leader";
    return {uid, nameOf(leader, rules, dice), leader, lv, seed, zeal};
}

}  // namespace

bool Inhabitants::isTheirs(std::string_view uid) {
    return uid.size() == uidLength;
}

bool Inhabitants::livesOnTheMapOnly(std::string_view uid) {
    int64_t number = 0;
    // A uid of another length leaves the number at 0.
    if (isTheirs(uid)) std::from_chars(uid.data(), uid.data() + uid.size(), number);
    return number >= firstFarLord && number < endOfFarLords;
}

Inhabitants::Town& Inhabitants::town(std::string_view areaId, const Content& content) {
    if (const auto known = towns_.find(areaId); known != towns_.end()) return known->second;
    const DailyLife life(content.own("people").need("days"));
    return towns_.emplace(areaId, Town{residentsOf(areaId, content), life, {}, {}, {}}).first->second;
}

const std::vector<Resident>& Inhabitants::of(std::string_view areaId, const Content& content) {
    return town(areaId, content).residents;
}

const DailyLife& Inhabitants::lifeIn(std::string_view areaId, const Content& content) {
    return town(areaId, content).life;
}

// Looks among the numbered residents first, then among the far lords, who are made on demand. The
// pointer to a far lord holds until forgetFarLords.
const Resident* Inhabitants::resident(std::string_view areaId, std::string_view uid, const Content& content) {
    if (!isTheirs(uid)) return nullptr;
    const std::vector<Resident>& residents = of(areaId, content);
    // They are numbered in their order.
    const auto found = std::ranges::lower_bound(residents, uid, std::less<>(), &Resident::uid);
    if (found != residents.end() && found->uid == uid) return &*found;
    if (!livesOnTheMapOnly(uid)) return nullptr;
    auto& farLords = town(areaId, content).farLords;
    const auto known = farLords.find(uid);
    if (known != farLords.end()) return &known->second;
    return &farLords.emplace(uid, farLord(areaId, std::string(uid), content)).first->second;
}

Inhabitants::Made* Inhabitants::make(std::string_view areaId, std::string_view uid, const Content& content) {
    const Resident* resident = this->resident(areaId, uid, content);
    if (!resident) return nullptr;
    // Far lords' accounts are kept apart, so that they can be dropped without touching those of
    // the residents.
    auto& made = livesOnTheMapOnly(uid) ? town(areaId, content).madeFar : town(areaId, content).made;
    if (const auto known = made.find(uid); known != made.end()) return &known->second;

    Account account;
    account.uid = uid;
    account.areaId = areaId;
    account.property.username = resident->name;
    account.property.leader = resident->leader;
    account.property.lv = resident->lv;
    Random dice(resident->seed);
    dice.real();  // has settled the zeal
    makeUpCareer(account, content, resident->zeal, dice);
    return &made.emplace(uid, Made{std::move(account), {}}).first->second;
}

const Account* Inhabitants::find(std::string_view areaId, std::string_view uid, const Content& content) {
    const Made* made = make(areaId, uid, content);
    return made ? &made->account : nullptr;
}

const Strength* Inhabitants::strengthOf(std::string_view areaId, std::string_view uid, const Content& content) {
    Made* made = make(areaId, uid, content);
    if (!made) return nullptr;
    // Worked out at the first request and then kept with the account.
    if (!made->strength) made->strength = Strength::of(made->account, content);
    return &*made->strength;
}

// Drops them in all areas at once when 1000 or more accounts have been made. Pointers to far
// lords, their accounts and strengths end here, so none may be held across this call.
void Inhabitants::forgetFarLords() {
    size_t count = 0;
    for (const auto& [areaId, town] : towns_) count += town.madeFar.size();
    if (count < mostFarLords) return;
    for (auto& [areaId, town] : towns_) {
        town.madeFar.clear();
        town.farLords.clear();
    }
}
