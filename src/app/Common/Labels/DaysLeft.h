#pragma once

#include <cstdint>

class Ui;

// Shows the time that an event has left, never less than 0: whole days in "leftDay", and hours, minutes and seconds in
// "leftTime". The part "CSB/Common/DaysLeft.csb" has both.
void showDaysLeft(const Ui&, int64_t seconds);
