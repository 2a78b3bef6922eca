#pragma once

#include "server/Call.h"

// What using a fashion does. `row` is its row of the item table.
void wearFashion(Call&, const std::string& id, const Json& row);
