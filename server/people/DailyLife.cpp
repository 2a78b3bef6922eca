/*
 * Works out when made-up players visit the game and what they do there, by chance that repeats:
 * dice are seeded from a resident's seed, a topic and a day or slice of time, so the same question
 * gets the same answer. staysOn draws the visits that begin on a day, and the other methods build
 * on it, searching days back or ahead for presence or scattering a habit's doings over the visits.
 * Finished days of doings are kept in known_.
 */
#include "server/people/DailyLife.h"

#include <algorithm>

#include "engine/base/Random.h"
#include "rules/Calendar.h"

namespace {

constexpr int64_t sliceOfPastime = 12 * Calendar::minute;
constexpr int64_t longestAbsence = 30;  // days that are searched for a visit
constexpr size_t mostKnown = 500;

// Uid and seed break ties of time, so doings of the same moment keep one order however the days
// were joined.
constexpr auto inOrder = [](const Doing& doing) { return std::tie(doing.at, doing.uid, doing.seed); };

uint64_t seedOf(const Resident& resident, std::string_view about, int64_t number) {
    uint64_t seed = resident.seed + uint64_t(number) * 0x2545f4914f6cdd1d;
    for (const char letter : about) seed = seed * 1'000'003 + uint8_t(letter);
    return seed;
}

// A whole number that is `mean` on average.
int64_t around(double mean, Random& dice) {
    // A mean of 2.3 gives 2, and in three cases out of ten 3.
    return int64_t(mean) + dice.chance(mean - double(int64_t(mean)));
}

}  // namespace

DailyLife::DailyLife(const Json& rules)
    : visits_(rules.need("visits").needReal()),
      shortest_(rules.need("minutes")[0].needReal()),
      longest_(rules.need("minutes")[1].needReal()),
      rememberedDays_(rules.need("remembered_days").needInt()) {
    int64_t sum = 0;
    for (const Json& weight : rules.need("hours").items()) hours_.push_back(sum += weight.needInt());
    for (const auto& [name, lowestLv] : rules.need("pastimes").members())
        pastimes_.push_back({name, int(lowestLv.needInt())});
}

std::vector<DailyLife::Stay> DailyLife::staysOn(const Resident& resident, int64_t day) const {
    Random dice(seedOf(resident, "stays", day));
    // Zeal counts twice: at 0.5 someone comes a quarter as often as at 1.
    std::vector<Stay> stays(size_t(around(visits_ * resident.zeal * resident.zeal, dice)));
    for (Stay& stay : stays) {
        // hours_ holds running sums. Weights of 1, 3 and 2 make 1, 4 and 6, so a draw of 0 finds
        // hour 0, 1 to 3 find hour 1, and 4 or 5 find hour 2.
        const auto hour = std::ranges::upper_bound(hours_, dice.between(0, hours_.back() - 1)) - hours_.begin();
        stay.from = Calendar::startOf(day) + hour * Calendar::hour + dice.between(0, Calendar::hour - 1);
        stay.to = stay.from + int64_t(dice.real(shortest_, longest_) * double(Calendar::minute));
    }
    std::ranges::sort(stays, {}, &Stay::from);
    return stays;
}

// Goes back day by day until a visit turns up and, among those begun by `now`, takes the one that
// ends last. Without any, both ends stay 0 and isOnline is false.
DailyLife::Stay DailyLife::lastStay(const Resident& resident, int64_t now) const {
    Stay last;
    const int64_t today = Calendar::dayOf(now);
    // The latest of yesterday may outlast the first of today.
    for (int64_t day = today; day > today - longestAbsence && (last.from == 0 || day == today - 1); --day)
        for (const Stay& stay : staysOn(resident, day))
            if (stay.from <= now && stay.to > last.to) last = stay;
    return last;
}

int64_t DailyLife::nextOnline(const Resident& resident, int64_t from) const {
    if (isOnline(resident, from)) return from;
    // Visits are sorted and begin within their day, so the first match is the earliest.
    for (int64_t day = Calendar::dayOf(from); day < Calendar::dayOf(from) + longestAbsence; ++day)
        for (const Stay& stay : staysOn(resident, day))
            if (stay.from >= from) return stay.from;
    return from + longestAbsence * Calendar::day;
}

std::string DailyLife::pastimeOf(const Resident& resident, int64_t now) const {
    if (!isOnline(resident, now)) return {};
    std::vector<std::string> open;
    for (const Pastime& pastime : pastimes_)
        if (resident.lv >= pastime.lowestLv) open.push_back(pastime.name);
    // The seed changes with the slice of 12 minutes, so within one he keeps to the same pastime.
    return open.empty() ? std::string() : Random(seedOf(resident, "pastime", now / sliceOfPastime)).pick(open);
}

std::vector<Doing> DailyLife::doingsOn(const std::vector<Resident>& residents, const Habit& habit, int64_t day) const {
    std::vector<Doing> doings;
    for (const Resident& resident : residents) {
        if (resident.lv < habit.lowestLv) continue;
        // Each resident has dice of his own, so one who is skipped shifts nobody else's chances.
        Random dice(seedOf(resident, habit.name, day));
        int64_t left = around(habit.aDay, dice);
        const std::vector<Stay> stays = left > 0 ? staysOn(resident, day) : std::vector<Stay>();
        for (; left > 0 && !stays.empty(); --left) {
            const Stay stay = dice.pick(stays);
            const int64_t at = dice.between(stay.from, stay.to - 1);
            const auto seed = uint64_t(dice.between(0, INT64_MAX));
            doings.push_back({at, resident.uid, seed});
        }
    }
    // Doings are too large to be moved again and again.
    std::vector<const Doing*> sorted;
    for (const Doing& doing : doings) sorted.push_back(&doing);
    std::ranges::sort(sorted, {}, [](const Doing* doing) { return inOrder(*doing); });
    std::vector<Doing> ordered;
    ordered.reserve(doings.size());
    for (const Doing* doing : sorted) ordered.push_back(*doing);
    return ordered;
}

std::vector<Doing> DailyLife::doings(const std::vector<Resident>& residents, const Habit& habit, int64_t since,
                                     int64_t until) const {
    since = std::max(since, until - rememberedDays_ * Calendar::day);
    std::vector<Doing> doings;
    // A visit may last past midnight.
    for (int64_t day = Calendar::dayOf(since) - 1; day <= Calendar::dayOf(until); ++day) {
        // Emptied before the lookup, as clearing later would leave `known` dangling while it is
        // read.
        if (known_.size() > mostKnown) known_.clear();
        // An area's residents stay where they lie for as long as its daily life is known.
        const auto [known, isNew] =
            known_.try_emplace({residents.data(), std::string(habit.name), habit.aDay, habit.lowestLv, day});
        if (isNew) known->second = doingsOn(residents, habit, day);
        // Leaves out `since` but takes in `until`, so spans that follow on one another neither
        // repeat nor lose a doing.
        const auto from = std::ranges::upper_bound(known->second, since, {}, &Doing::at);
        doings.insert(doings.end(), from, std::ranges::upper_bound(from, known->second.end(), until, {}, &Doing::at));
    }
    // Doings of a visit that ran past midnight fall among those of the next day, so the joined
    // days need sorting again.
    std::ranges::sort(doings, {}, inOrder);
    return doings;
}
