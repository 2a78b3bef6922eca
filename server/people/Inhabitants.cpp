#include "server/people/Inhabitants.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Random.h"
#include "server/Content.h"
#include "server/people/Career.h"

namespace {

// Real uids have a digit more.
constexpr int64_t firstUid = 900'001;
constexpr size_t uidLength = 6;

uint64_t seedOf(std::string_view text) {
    uint64_t seed = 0;
    for (const char letter : text) seed = seed * 1'000'003 + uint8_t(letter);
    return seed;
}

std::vector<Resident> residentsOf(std::string_view areaId, const Content& content) {
    const Json rules = content.own("people");
    const int64_t count = rules.need("count").needInt(), lowest = rules.need("lowest_lv").needInt();
    const double span = double(content.table("mainconfig")["max_leader_lv"].toInt() - lowest);
    Random dice(seedOf(areaId));
    std::set<std::string> names;
    std::vector<Resident> residents;
    for (int64_t i = 0; i < count; ++i) {
        const std::string uid = std::to_string(firstUid + i), leader = dice.chance(0.6) ? "1_leader" : "2_leader";
        const auto anyOf = [&](const Json& list) { return list[size_t(dice.between(1, std::ssize(list)) - 1)]; };
        std::string name = anyOf(rules.need("family")).needText();
        name += anyOf(rules.need(leader)).needText();
        if (!names.insert(name).second) name += std::to_string(i);
        const double height = std::pow(double(count - i) / double(count), rules.need("skew").needReal());
        residents.push_back({uid, name, leader, int(lowest + std::lround(span * height))});
    }
    return residents;
}

double zealOf(int64_t number, const Json& rules, Random& dice) {
    const Json idlers = rules.need("idlers");
    const bool isIdle = (number + 1) % std::max<int64_t>(idlers.need("one_in").needInt(), 1) == 0;
    const Json percents = (isIdle ? idlers : rules).need("zeal");
    return dice.real(percents[0].needReal(), percents[1].needReal()) / 100;
}

}  // namespace

bool Inhabitants::isTheirs(std::string_view uid) {
    return uid.size() == uidLength;
}

Inhabitants::Town& Inhabitants::town(std::string_view areaId, const Content& content) {
    if (const auto known = towns_.find(areaId); known != towns_.end()) return known->second;
    return towns_[std::string(areaId)] = {residentsOf(areaId, content), {}};
}

const std::vector<Resident>& Inhabitants::of(std::string_view areaId, const Content& content) {
    return town(areaId, content).residents;
}

const Account* Inhabitants::find(std::string_view areaId, std::string_view uid, const Content& content) {
    if (!isTheirs(uid)) return nullptr;
    auto& [residents, accounts] = town(areaId, content);
    if (const auto known = accounts.find(uid); known != accounts.end()) return &known->second;
    const auto resident = std::ranges::find(residents, uid, &Resident::uid);
    if (resident == residents.end()) return nullptr;

    Account account;
    account.uid = uid;
    account.areaId = areaId;
    account.property.username = resident->name;
    account.property.leader = resident->leader;
    account.property.lv = resident->lv;
    Random dice(seedOf(account.areaId + '/' + account.uid));
    const double zeal = zealOf(resident - residents.begin(), content.own("people"), dice);
    makeUpCareer(account, content, zeal, dice);
    return &accounts.emplace(uid, std::move(account)).first->second;
}
