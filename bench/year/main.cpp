// A year of one area: two players come now and then, a third never comes back. Tells by week what requests and records
// cost, and what grew without end, got slower, or was lost or doubled among the mails. A request costs the more, the
// more its sender owns: so each player is compared with himself, and the newcomer with one who begins as he did.
//     build/release/year [DAYS] [restarts]
// Where the disk is slow, TMPDIR=/dev/shm spares the waiting for it.

#include <algorithm>
#include <cstdio>
#include <ctime>

#include "LetterWatch.h"
#include "rules/Calendar.h"
#include "stage/TempFolder.h"

namespace {

// The game day on which the run begins. day() subtracts it again, so that the schedule and the
// report count from 0.
constexpr int64_t firstDay = 20'000;

// Takes the second number in statm, the resident pages, and counts 4 KB for each. Answers 0 when
// the file can't be opened or read.
int64_t residentKilobytes() {
    long pages = 0, resident = 0;
    if (FILE* file = std::fopen("/proc/self/statm", "r")) {
        if (std::fscanf(file, "%ld %ld", &pages, &resident) != 2) resident = 0;
        std::fclose(file);
    }
    return resident * 4;
}

// Durations in milliseconds, though add() takes seconds. The median reorders the list, and of an
// even count it takes the upper middle one: 1, 2, 3, 4 gives 3.
struct Times {
    std::vector<double> all;
    void add(double seconds) { all.push_back(seconds * 1000); }
    double median() {
        if (all.empty()) return 0;
        std::ranges::nth_element(all, all.begin() + std::ssize(all) / 2);
        return all[all.size() / 2];
    }
    double worst() const { return all.empty() ? 0 : *std::ranges::max_element(all); }
};

class Year {
public:
    Year(int days, bool restarts) : days_(days), restarts_(restarts) {
        // Called for each request that life_ sends. The first of a visit goes to firsts_ alone,
        // with the days away, so that long absences don't blur the times by request. Refused ones
        // are counted but not timed.
        life_.answered = [this](const std::string& uid, Request request, const Json& fields, bool refused,
                                double took) {
            watch_.look(uid, request, fields, refused);
            auto& [agreed, all] = counts_[request];
            agreed += !refused;
            ++all;
            if (std::exchange(first_, false))
                firsts_.push_back({day(), away_, took * 1000});
            else if (!refused)
                noteTime(uid, request, took);
        };
    }

    void live() {
        const TestAccount newcomer = account().room("10_1").lv(60).vip(3).coin(3000);
        const std::string ann = life_.enrol("Ann", account().full()), bob = life_.enrol("Bob", newcomer),
                          cid = life_.enrol("Cid", account().full());
        std::vector<std::string> players{ann, bob, cid};
        // Whoever is missing in these maps starts from 0. For Cid and Dan the countdown of the
        // stay is thus over after their first day, and a new one is drawn then.
        std::map<std::string, int> comesOn{{ann, 0}, {bob, 0}, {cid, 0}}, lastCame,
            staysFor{{ann, 5}, {bob, bobsFirstStay}};
        Random dice(7);
        for (int day = 0; day < days_; ++day) {
            // Dan has the same start as Bob and exactly as many days left as Bob's first stay, so
            // their times can be compared.
            if (day == days_ - bobsFirstStay) {
                const std::string dan = life_.enrol("Dan", newcomer);
                players.push_back(dan);
                lastCame[dan] = day;
            }
            for (const std::string& uid : players) {
                // In the last fortnight all but Cid come daily, whatever was drawn for them, so
                // that there are late times to compare.
                const bool isEnd = day >= days_ - fortnight && uid != cid;
                if ((uid == cid && day > 3) || (!isEnd && day < comesOn[uid])) continue;
                const int64_t hour = dice.between(8, 20);
                away_ = day - lastCame[uid];
                for (int visit = 0, visits = 1 + dice.chance(0.3); visit < visits; ++visit) {
                    first_ = true;
                    // The clock must not go back between players: if one came at 20 and the next
                    // draws 9, he comes a minute after the present moment instead.
                    life_.now =
                        std::max(life_.now + 60, Calendar::startOf(firstDay + day) + (hour + visit) * Calendar::hour);
                    if (restarts_ && dice.chance(0.2)) life_.restart();
                    // Before each visit and outside the timed requests, since noteTime() divides
                    // by the pace found here.
                    takePace();
                    life_.visit(uid);
                    watch_.expect(uid);
                    away_ = 0;
                }
                lastCame[uid] = day;
                // Counts the days of a stay. When it is over, the next gap and the length of the
                // next stay are drawn: a gap of 2 leaves out one day, and 61 is a long absence.
                if (--staysFor[uid] > 0) continue;
                staysFor[uid] = int(dice.between(2, 7));
                comesOn[uid] = day + dice.pick(std::vector{2, 2, 3, 7, 8, 61});
            }
            if (day % 7 == 6) weigh();
        }
    }

    void report() {
        std::printf("\nRecords, in bytes after week 1, 2, 4, 8, 13, 26, 39 and the last\n");
        for (const auto& [name, sizes] : sizes_) {
            if (std::ranges::max(sizes) < 1000) continue;
            std::printf("%-34s", name.c_str());
            // Week 1 is at index 0. A week that the run didn't reach is printed as 0.
            for (const size_t week : {1, 2, 4, 8, 13, 26, 39})
                std::printf("%9ld", week <= sizes.size() ? sizes[week - 1] : 0);
            std::printf("%9ld%s\n", sizes.back(), grows(sizes) ? "  GROWS" : "");
        }
        std::printf("\nRequests, in ms: median and worst of the first two weeks, and of the last two\n");
        for (const auto& [request, count] : counts_)
            for (const char* who : {"veteran", "newcomer"}) {
                auto& [early, late] = times_[{request, who}];
                // noteTime() makes an entry even when it adds no time to it, as for Cid's requests
                // in the first days.
                if (early.all.empty() && late.all.empty()) continue;
                std::printf("%-34s%-10s%8.2f%8.2f%8.2f%8.2f  %zu and %zu%s\n",
                            std::string(Requests::methodOf(request)).c_str(), who, early.median(), early.worst(),
                            late.median(), late.worst(), early.all.size(), late.all.size(),
                            isSlower(early, late) ? "  SLOWER" : "");
            }
        std::printf("\nNever agreed to:");
        for (const auto& [request, count] : counts_)
            if (count.first == 0) std::printf(" %s", std::string(Requests::methodOf(request)).c_str());
        std::printf("\n\nThe first request of a visit, in ms, by the days away\n");
        for (const auto& [day, away, took] : firsts_)
            if (away > 5) std::printf("day %ld: %ld away, %.0f\n", day, away, took);
        watch_.report();
    }

private:
    static constexpr int fortnight = 14, bobsFirstStay = 3;

    // Follows the clock of life_, not the loop in live(), so it stands still while nobody comes.
    int64_t day() const { return Calendar::dayOf(life_.now) - firstDay; }
    int64_t week() const { return day() / 7; }

    // Others may slow the machine down for a while: a piece of work that is always the same tells by how much.
    void takePace() {
        const std::string text = life_.world->content.table("cardconfig").dump();
        Times times;
        for (int i = 0; i < 5; ++i) {
            const std::clock_t begun = std::clock();
            if (Json::parse(text).dump() != text) throw std::logic_error("a table changes when it is read");
            times.add(double(std::clock() - begun) / CLOCKS_PER_SEC);
        }
        pace_ = times.median();
        if (usualPace_ == 0) usualPace_ = pace_;
    }

    void noteTime(const std::string& uid, Request request, double seconds) {
        // With a usual pace of 2 ms and 4 ms now, a request that took 10 ms is noted as 5.
        seconds *= usualPace_ / pace_;
        const std::string name = life_.saved(uid).property.username;
        auto& [early, late] = times_[{request, name == "Ann" ? "veteran" : "newcomer"}];
        // Ann is compared with herself. Among newcomers Bob supplies the early times and Dan the
        // late ones: Bob's late times are left out because he owns more by then.
        if (day() < fortnight && name != "Cid") early.add(seconds);
        if (day() >= days_ - fortnight && name != "Bob") late.add(seconds);
    }
    static bool isSlower(Times& early, Times& late) {
        constexpr size_t enough = 4;
        constexpr double unnoticed = 0.4;
        // Both sides need four times at least. The fixed part keeps tiny requests from being
        // reported for noise: from 2 ms the limit is 3.0 ms, from 0.1 ms it is 0.53.
        return std::min(early.all.size(), late.all.size()) >= enough &&
               late.median() > early.median() * 1.3 + unnoticed;
    }

    static bool grows(const std::vector<int64_t>& sizes) {
        if (sizes.size() < 16) return false;
        const auto half = sizes.begin() + std::ssize(sizes) / 2;
        // Sets the largest size of the second quarter against the smallest of the last one, so
        // that mere ups and downs don't count. In 52 weeks these are indexes 13 to 25 and 39 to
        // 51; after 1000 bytes, all of the last must be above 1050.
        const int64_t before = *std::max_element(sizes.begin() + std::ssize(sizes) / 4, half);
        return *std::min_element(half + std::ssize(sizes) / 4, sizes.end()) > before + before / 20;
    }

    void weigh() {
        const auto add = [&](const std::string& name, int64_t size) {
            std::vector<int64_t>& sizes = sizes_[name];
            // The index is the week of the clock. A name first seen in week 10 gets zeros before
            // it, and if the clock still stands in a week already weighed, that entry is replaced.
            sizes.resize(size_t(week()), sizes.empty() ? 0 : sizes.back());  // nobody came in the weeks between
            sizes.push_back(size);
        };
        const auto note = [&](const std::string& owner, const Json& saved) {
            for (const auto& [key, value] : saved.members()) add(owner + " " + key, std::ssize(value.dump()));
        };
        for (const auto& [uid, player] : life_.world->accounts.byUid())
            note(player.property.username, Accounts::saved(player));
        const Json area = Accounts::saved(life_.area());
        note("area", area);
        // Strings the texts of one key together over all guilds, so that the report has a row for
        // each key and not for each guild.
        Json guilds = Json::object();  // all of them together
        for (const auto& [guid, guild] : area["guilds"]["of"].members())
            for (const auto& [key, value] : guild.members())
                guilds = guilds.with(key, guilds[key].toText() + value.dump());
        note("guilds'", guilds);
        add("memory in KB", residentKilobytes());
    }

    const int days_;
    const bool restarts_;
    // The order of these three matters: life_ needs the folder and watch_ needs life_ when they
    // are built, and they are destroyed in reverse, so the folder goes last.
    TempFolder saves_;
    LongLife life_{saves_.path(), Calendar::startOf(firstDay) + 8 * Calendar::hour};
    LetterWatch watch_{life_};
    struct First {
        int64_t day, away;
        double took;
    };
    double pace_ = 0, usualPace_ = 0;
    bool first_ = false;
    int64_t away_ = 0;
    std::vector<First> firsts_;
    std::map<std::pair<Request, std::string>, std::pair<Times, Times>> times_;  // early and late
    std::map<Request, std::pair<int, int>> counts_;
    std::map<std::string, std::vector<int64_t>> sizes_;
};

}  // namespace

int main(int count, char** words) {
    const std::vector<std::string> wishes(words + 1, words + count);
    Year year(wishes.empty() ? 365 : std::atoi(wishes[0].c_str()), std::ranges::count(wishes, "restarts") > 0);
    year.live();
    year.report();
}
