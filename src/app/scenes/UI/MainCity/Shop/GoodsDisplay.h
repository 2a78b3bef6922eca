#pragma once

#include "app/Common/Screens/Ui.h"
#include "app/Data/Shops/ShopModule.h"

class ColorLabel;

// What the shop's cells and dialogs show and say alike.
namespace GoodsDisplay {

void showIcon(const Ui&, std::string_view holder, const ShopModule&);
std::string shardProgress(const ShopModule&);                              // "12/80"; empty for what is no shard
Shown diamondsFor(const ShopModule&, int64_t count);                       // of that price, whatever else it holds
void addPrice(ColorLabel&, const ShopModule&, int64_t count, float size);  // of the next `count`, in both currencies

// The top-up prompt for diamonds, a toast for any other currency.
void tellShortage(Mortal& host, std::string_view currency, Callback<> afterTopUp);
// No more today: the VIP prompt where the limit grows with the level, else a toast.
void tellLimit(Mortal& host, const ShopModule&, Callback<> afterTopUp);
int64_t purchasesLeft(const ShopModule&);  // today, at the player's VIP level

}  // namespace GoodsDisplay
