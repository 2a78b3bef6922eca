#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/Json.h"

// What client and server both know of the bag's items.
namespace Bag {

inline constexpr char singleDrawOrder[] = "96_item", tenDrawOrder[] = "97_item";
inline constexpr int mostOrdersAtOnce = 10;
Json drawBy(std::string_view order, int count);  // the request's data. A grand order is one for ten draws
inline constexpr char rebirthPill[] = "100_item", phoenixPill[] = "101_item";

// What the leader's bags for loose equipment and for spare god weapons each hold.
inline constexpr int64_t EqGodPackNum = 200;

// So many stage items make one of the next grade.
inline constexpr char stageItemType[] = "card_stage_up";
inline constexpr int stageItemsForOne = 5;
std::string nextGradeId(std::string_view itemId);  // it may name no stage item

// So many hero tokens of one qualification are composed into a prize.
inline constexpr int tokensForOne = 3;
constexpr bool canBeComposed(int64_t qualification) {
    return qualification >= 10 && qualification <= 13;
}

}  // namespace Bag
