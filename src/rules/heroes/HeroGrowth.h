#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>
#include <string_view>

#include "engine/base/Json.h"
#include "rules/Levels.h"

// The prices and limits of raising a hero.
namespace HeroGrowth {

struct ExpItem {
    std::string_view id;
    int buyLevel;   // the player's, from which it is sold
    int64_t price;  // in diamonds
};
inline constexpr ExpItem expItems[] = {
    {"23_item", 1, 1}, {"1_item", 20, 3}, {"2_item", 30, 6}, {"24_item", 40, 12}, {"3_item", 50, 24}};
const ExpItem* expItem(std::string_view id);  // null for any other

// A hero's experience bar. It is full while the hero has gathered more than its level holds.
struct ExpBar {
    int64_t now_lv_exp = 0;  // -1 at the curve's top
    int64_t next_lv_gap = 0;

    static ExpBar of(const LevelCurve&, int level, int64_t exp);
};

// The items that bring a hero to that level. One at least: a hero that has gathered enough already still needs one to
// take its levels.
int64_t itemsUpTo(const LevelCurve&, int level, int64_t exp, int64_t expOfAnItem);

constexpr int skillUnlockStage(int slot) {
    return slot == 1 ? 4 : slot == 2 ? 2 : 1;
}
inline constexpr int64_t skillPointsOfAPurchase = 20;
inline constexpr int talentStars[] = {3, 5, 8, 10};  // that unlock the four talents

// The materials of a stage or star: counts by stuff id, where "message" means the hero's own tokens.
using Materials = std::map<std::string, int64_t, std::less<>>;
std::string stuffIdOf(std::string_view costKey, std::string_view cid);

// What is missing of all but gold, by stuff id, and what diamonds it costs to fill that up.
Materials shortfall(const Materials& cost, std::string_view cid, const std::function<int64_t(std::string_view)>& owned);
int64_t fillUpPrice(const Materials& shortfall);
int fillUpBound(const Json& fillTable, int playerLevel);  // only heroes below this stage are offered it

}  // namespace HeroGrowth
