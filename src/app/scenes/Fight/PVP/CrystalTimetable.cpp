/*
 * Answers from the tick alone which crystal is due and how near the next threshold is. Both
 * questions start from the number of thresholds reached, which picks the batch and its starting
 * time. Nothing is remembered between calls, so a caller that skips a tick misses the crystal due
 * on it.
 */
#include "app/scenes/Fight/PVP/CrystalTimetable.h"

#include <algorithm>
#include <vector>

namespace {

// As the thresholds ascend, the count is also the index of the next one. In the early table tick
// 139 gives 0 and tick 140, at 7 seconds, gives 1.
size_t thresholdsReached(const CrystalTimetable& table, int tick) {
    return size_t(std::ranges::count_if(
        table.thresholds, [tick](int second) { return second * CrystalTimetable::ticksInASecond <= tick; }));
}

std::vector<enumCrystalType> batchOf(size_t number, enumCrystalType drawn) {
    using enum enumCrystalType;
    switch (number) {
    case 1: return {drawn};
    case 2: return {blue, yellow};
    case 3: return {blue, red};
    case 4: return {yellow, red};
    default: return {blue, yellow, red};
    }
}

}  // namespace

const CrystalTimetable CrystalTimetable::early{{7, 17, 32, 47, 62, 77, 92, 107, 122}, 3};
const CrystalTimetable CrystalTimetable::late{{10, 20, 38, 53, 68, 83, 98, 113, 127}, 2};

std::optional<enumCrystalType> CrystalTimetable::crystalAt(int tick, enumCrystalType drawn) const {
    const size_t reached = thresholdsReached(*this, tick);
    if (reached == 0 || reached == thresholds.size()) return {};
    // Early table, tick 400: the threshold at 17 seconds is tick 340, so 60 ticks have passed.
    // With a step of 60 this is position 1 of batch 2, yellow. Tick 460 gives position 2, past the
    // end of that batch, so nothing comes.
    const int since = tick - thresholds[reached - 1] * ticksInASecond, step = gap * ticksInASecond;
    if (since % step != 0) return {};
    const auto batch = batchOf(reached, drawn);
    const auto position = size_t(since / step);
    return position < batch.size() ? std::optional(batch[position]) : std::nullopt;
}

std::optional<double> CrystalTimetable::progressAt(int tick) const {
    const size_t reached = thresholdsReached(*this, tick);
    // This exit also keeps thresholds[reached] below from reading past the array.
    if (reached == thresholds.size()) return {};
    const int start = reached == 0 ? 0 : thresholds[reached - 1];
    return (double(tick) / ticksInASecond - start) / (thresholds[reached] - start);
}
