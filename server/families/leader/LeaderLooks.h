#pragma once

#include "server/Call.h"

// What using a fashion does. `row` is its row of the item table.
void wearFashion(Call&, const std::string& id, const Json& row);

// So many things that the expedition yields to that player, with what a worn city fashion adds. Of a few things its
// percents are a chance of one more.
int64_t withCityFashion(const Call&, const Account&, int64_t count);
