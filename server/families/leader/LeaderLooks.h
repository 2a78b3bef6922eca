#pragma once

#include "server/Call.h"

// What using a fashion does. `row` is its row of the item table.
void wearFashion(Call&, const std::string& id, const Json& row);

// By how many percent a worn city fashion raises what the expedition yields.
int64_t expeditionPercent(const Account&, const Content&);
