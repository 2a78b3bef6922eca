#pragma once

#include <cstdint>

class Ui;

// Shows the time that an event has left, and nothing below 0, in a layout that holds the part
// "CSB/Common/DaysLeft.csb": whole days in large digits, then hours, minutes and seconds.
void showDaysLeft(const Ui&, int64_t seconds);
