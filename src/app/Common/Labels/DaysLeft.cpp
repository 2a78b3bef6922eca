/*
 * Splits the seconds into whole days and a rest below one day: 90061 gives 1 day and 1 hour, 1
 * minute, 1 second.
 */
#include "app/Common/Labels/DaysLeft.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Rules/GameTime.h"

void showDaysLeft(const Ui& ui, int64_t seconds) {
    seconds = std::max<int64_t>(seconds, 0);
    ui.text("leftDay", seconds / Calendar::day);
    ui.text("leftTime", ComFunc::getHourMinSec(seconds % Calendar::day).text());
}
