#pragma once

#include "rules/trade/Prices.h"
#include "server/Call.h"

// The limits and prices of the sender's VIP level: the ones that the client shows.
PriceList pricesOf(const Call&);

// Counts `times` daily purchases and takes their diamonds, or refuses. Answers how many there were before, today.
//     buyDaily(call, PurchaseKind::of("gold"), call.count("num", 1, 99));
// `countedAs` is for a kind that has several counts, as the resets of each room have.
int64_t buyDaily(Call&, const PurchaseKind&, int64_t times = 1, std::string_view countedAs = {});

// For what was possible when the sender last looked: he reads why nothing came of it, and is told how things stand.
void sayTooLate(Call&, std::string_view why);
