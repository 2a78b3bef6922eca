#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <tuple>
#include <vector>

#include "engine/base/Json.h"

// What is known of someone without looking at the account.
struct Resident {
    std::string uid, name, leader;
    int lv = 1;
    // Of the made-up ones only.
    uint64_t seed = 0;
    double zeal = 0;  // up to 1
};

// Something that made-up players do now and then.
struct Habit {
    std::string_view name;  // with the area's seed, it settles who does it when
    double aDay = 1;        // how often one who plays that day does it, on average
    int lowestLv = 1;
};

// One time that somebody did it.
struct Doing {
    int64_t at = 0;
    std::string uid;
    uint64_t seed = 0;  // for whatever else about it is by chance

    bool operator==(const Doing&) const = default;
};

// When the made-up players of an area play, and what they do then. All of it follows from their seeds and the clock, so
// that it is the same however often and in whatever pieces somebody asks.
class DailyLife {
public:
    // One visit to the game, without its end.
    struct Stay {
        int64_t from = 0, to = 0;
    };

    explicit DailyLife(const Json& rules);

    // Of the one that began last by then, so `to` may lie ahead. None for one who hasn't come for weeks.
    Stay lastStay(const Resident&, int64_t now) const;
    bool isOnline(const Resident& resident, int64_t now) const { return now < lastStay(resident, now).to; }
    // The first moment from then on at which he plays.
    int64_t nextOnline(const Resident&, int64_t from) const;
    // What he is busy with, one of the words in people.json; empty for one who isn't there.
    std::string pastimeOf(const Resident&, int64_t now) const;
    // All times after `since`, up to `until`, the earliest first. After a long silence only the latest days count.
    std::vector<Doing> doings(const std::vector<Resident>&, const Habit&, int64_t since, int64_t until) const;

private:
    struct Pastime {
        std::string name;
        int lowestLv = 1;
    };

    std::vector<Stay> staysOn(const Resident&, int64_t day) const;  // by their start
    // In the visits that begin on that day, the earliest first.
    std::vector<Doing> doingsOn(const std::vector<Resident>&, const Habit&, int64_t day) const;

    std::vector<int64_t> hours_;  // for each, the sum of the weights up to it
    std::vector<Pastime> pastimes_;
    double visits_ = 0, shortest_ = 0, longest_ = 0;
    int64_t rememberedDays_ = 0;

    // Whole days that were asked about, often for one hour after the other.
    using Question = std::tuple<const Resident*, std::string, double, int, int64_t>;
    mutable std::map<Question, std::vector<Doing>> known_;
};
