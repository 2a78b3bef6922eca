/*
 * Shortens large numbers, names the rooms of the god palace from two tables, and recognises the
 * tags of text-only activities.
 */
#include "app/Data/Rules/DisplayTexts.h"

#include "app/Data/Campaign/GodPlaceData.h"
#include "app/Data/Dict/DICT.h"
#include "app/Language/Language.h"
#include "engine/base/Services.h"

std::string ComFunc::setWan(int64_t number) {
    static constexpr std::pair<int64_t, std::string_view> units[]{
        {1'000'000'000, "YComFunc3"}, {1'000'000, "YComFunc1"}, {1000, "YComFunc2"}};
    // Goes from the largest unit down, so the first that fits is the right one.
    for (const auto& [unit, text] : units) {
        // Whole division drops the rest: 1999 / 100 is 19 tenths, shown as 1.9 and not 2.
        const int64_t tenths = number / (unit / 10);
        if (number >= unit) return Language::getLanText(text, double(tenths) / 10);
    }
    return std::to_string(number);
}

ComFunc::GodRoomName ComFunc::getGodNmaeById(std::string_view dungeonId, std::string_view roomId) {
    // Cuts off "god", so "god2" and room "5" give the key "2_5". The `min` keeps `substr` from
    // throwing on a shorter id.
    const std::string palace(dungeonId.substr(std::min(dungeonId.size(), std::string_view("god").size())));
    const PalaceRoom* room = the<GodPlaceData>().room(palace + "_" + std::string(roomId));
    if (!room) return {};
    GodRoomName name{.dungeonName = the<DICT>().sepcialDungeonWorldConfig[dungeonId]["name"].toText("???"),
                     .roomName = room->name.empty() ? "???" : room->name,
                     .needLv = room->need_lv};
    name.title = formatText("%s【%s】Lv.%d", name.dungeonName, name.roomName, name.needLv);
    return name;
}

bool ComFunc::getIsPureText(std::string_view activityTag) {
    // Matches "pure_text_1" to "pure_text_10" exactly; "pure_text_11" is not one of them.
    for (int i = 1; i <= 10; ++i)
        if (activityTag == formatText("pure_text_%d", i)) return true;
    return false;
}
