#pragma once

#include "app/Common/Screens/Ui.h"
#include "app/Data/Temple/TempleModule.h"

// What the temple's screens share.
namespace TempleViews {

std::string picture(std::string_view file);  // of the temple's folder
// The store's records, by ids that came from the store or its tables.
const TempleModule& god(std::string_view godId);
TempleItemModule item(std::string_view itemId);
std::vector<std::string> ownedGods();  // in no order

struct SkillTexts {
    std::string name, effect, range;
};
SkillTexts skillTexts(const Json& row, int level, int star);
// The first fills "skillIconNode" and "skillName", the second also "skillDesc" and "skillRangeEffect".
void showSkillName(const Ui&, const TempleModule&);
void showSkill(const Ui&, const TempleModule&, int level);

void showBonus(const Ui&, const MainStats&);  // in "hpNum", "attackNum", "physicalNum" and "magicNum"
void showStars(const Ui&, std::string_view prefix, int lit);
// The god's place in the deck that is being edited; hidden when it has none. Answers whether it has.
bool showDeckPlace(const Ui&, std::string_view sprite, std::string_view godId);
void showHead(const Ui&, const TempleModule&);  // in a "GodHead" layout

enum class SlotState { filled, placeable, composable, lacking };
inline constexpr size_t maxSlots = 6;
SlotState slotState(const TempleModule&, size_t slot);

void closeTemple();  // the city's, when the player leaves for another feature

}  // namespace TempleViews
