// The course of a diligent player from an empty device on, day by day: `diligent [SEED [MINUTES [DAYS]]]`. He plays at
// eight and at each of the three meals, for fourteen days. With MINUTES he has only so much time a day, comes once, in
// the evening, and reads what the tutorial tells him. In the end stands what each feature has brought. The program
// fails when the diligent one wins room 10_1 before the fifth day or after the tenth, and when the other one stands at
// a room for three days. With BATTLES=1 in the environment it tells of every battle.

#include <gtest/gtest.h>

#include <cstdio>

#include "Diligent.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Heroes/CardModule.h"
#include "app/Data/Leader/LeaderData.h"
#include "app/Data/WorldMap/SLGData.h"

namespace {

constexpr char goal[] = "10_1";
constexpr int earliest = 5, latest = 10, longestStand = 3;

void printLine(const std::string& when, Diligent& player) {
    Diligent::Diary diary = player.takeDiary();
    std::vector<double>& seconds = diary.battleSeconds;
    std::ranges::sort(seconds);
    if (seconds.empty()) seconds = {0};
    std::printf("%-6s %5d %-5s %6ld %7.0f %4d %6d %9d %6d %5d/%-4d %3.0f/%-4.0f", when.c_str(), player.user().lv_,
                the<DungeonData>().getMaxRoomId().c_str(), the<LeaderData>().getBestTeamPower(),
                diary.secondsPlayed / 60, diary.wins, diary.losses, diary.mostLossesInARoom, diary.sweeps,
                diary.otherWins, diary.otherLosses, seconds[seconds.size() / 2], seconds.back());
    std::printf("%s\n         %ld gold, %ld diamonds;", player.whatHeLacks().c_str(), player.user().gold_,
                player.user().coin_);
    for (const CardModule* hero : Diligent::strongest(4))
        std::printf(" %s %d/%d/%d", hero->name_.c_str(), hero->lv_, hero->stage_, hero->star_);
    std::printf("\n");
    if (const SLGData& map = the<SLGData>(); map.getMySPos().isOnMap()) {
        std::printf("         map: offices");
        for (const CardModule* hero : Diligent::strongest(4)) std::printf(" %d", hero->office_system_.lv);
        for (const std::string_view kind : MapRules::resources)
            std::printf(", %ld %s", map.getMySGRes(kind), std::string(kind).c_str());
        std::printf("\n");
    }
    for (const auto& [mode, challenge] : diary.challenges) {
        if (challenge.wins + challenge.losses == 0) continue;
        std::printf("         %s: %d won, %d lost;", mode.c_str(), challenge.wins, challenge.losses);
        for (const auto& [prize, count] : challenge.yields) std::printf(" %+ld %s", count, prize.c_str());
        std::printf("\n");
    }
    std::fflush(stdout);
}

}  // namespace

int main(int count, char** arguments) try {
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    setenv("TMPDIR", "/dev/shm", 0);  // the server saves after each request
    const auto argument = [&](int index, int otherwise) {
        return count > index ? std::stoi(arguments[index]) : otherwise;
    };
    const bool isBusy = count > 2 && argument(2, 0) > 0;
    Diligent::Habits habits{.reads = isBusy, .tellsEachBattle = std::getenv("BATTLES") != nullptr};
    if (isBusy) habits.minutesADay = argument(2, 0);
    Diligent player(uint64_t(argument(1, 1)), habits);
    std::printf(
        "Seconds are the median and the longest of first wins; heroes have level/stage/stars.\n"
        "day    level room   power minutes wins losses in a room sweeps other w/l seconds  lacks\n");
    player.learnTheGame();
    if (isBusy) {
        const Diligent::FirstSitting sitting = player.sitForAnHour();
        std::printf("His first sitting: %.0f minutes, %d rooms after the tutorial, %d defeats, %ld stamina left.\n",
                    sitting.minutes, sitting.wins, sitting.defeats, player.user().stamina_);
    } else {
        player.play();
    }
    printLine("start", player);
    int arrival = 0, lastProgress = 1;
    for (int day = 1; day <= argument(3, 14); ++day) {
        const std::string room = the<DungeonData>().getMaxRoomId();
        for (const int hour : isBusy ? std::vector{21} : std::vector{8, 12, 18, 21}) {
            if (day == 1 && hour <= 12) continue;
            player.comeBackAt(day, hour);
            player.play();
        }
        printLine(std::to_string(day), player);
        if (arrival == 0 && the<DungeonData>().starsOfRoom(goal) > 0) arrival = day;
        const std::string furthest = the<DungeonData>().getMaxRoomId();
        const bool hasWonAll = the<DungeonData>().getNextRoom(furthest).empty();
        if (hasWonAll || room != furthest) lastProgress = day;
        if (day - lastProgress >= longestStand) {
            std::printf("He stands at a wall.\n");
            if (isBusy) return 1;
        }
    }
    std::printf("On the last day stand:\n%s", Diligent::whatLiesAhead().c_str());
    player.ledger().printIncome();
    player.ledger().printLeftovers();
    std::printf("%s was won on day %d (0: never).\n", goal, arrival);
    return testing::Test::HasFailure() || (!isBusy && (arrival < earliest || arrival > latest)) ? 1 : 0;
} catch (const std::exception& error) {
    std::printf("He is stuck: %s\n", error.what());
    return 1;
}
