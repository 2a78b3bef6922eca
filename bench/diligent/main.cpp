// The course of a diligent player from an empty device on, day by day: `diligent [SEED [ROOM DAYS]]`.
// He plays at eight and at each of the three meals. The program fails unless he has won that room within so many days:
// by default 10_1 within ten. With BATTLES=1 in the environment it tells of every battle.

#include <gtest/gtest.h>

#include <cstdio>

#include "Diligent.h"
#include "app/Data/Campaign/DungeonData.h"
#include "app/Data/Heroes/CardModule.h"
#include "app/Data/Leader/LeaderData.h"
#include "app/Data/WorldMap/SLGData.h"

namespace {

constexpr int hours[]{8, 12, 18, 21};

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
    const std::string goal = count > 2 ? arguments[2] : "10_1";
    const int days = count > 3 ? std::stoi(arguments[3]) : 10;
    const auto hasArrived = [&] { return the<DungeonData>().starsOfRoom(goal) > 0; };
    Diligent player(count > 1 ? std::stoull(arguments[1]) : 1, std::getenv("BATTLES") != nullptr);
    std::printf(
        "Seconds are the median and the longest of first wins; heroes have level/stage/stars.\n"
        "day    level room   power minutes wins losses in a room sweeps other w/l seconds  lacks\n");
    player.learnTheGame();
    player.play(goal);
    printLine("start", player);
    for (int day = 1; day <= days && !hasArrived(); ++day) {
        for (const int hour : hours) {
            if (hasArrived() || (day == 1 && hour <= 12)) continue;
            player.comeBackAt(day, hour);
            player.play(goal);
        }
        printLine(std::to_string(day), player);
    }
    return hasArrived() && !testing::Test::HasFailure() ? 0 : 1;
} catch (const std::exception& error) {
    std::printf("He is stuck: %s\n", error.what());
    return 1;
}
