#include "app/Data/Rules/DisplayTexts.h"

#include "app/Data/Dict/DICT.h"
#include "app/Language/Language.h"
#include "engine/base/Services.h"

std::string ComFunc::setWan(int64_t number) {
    static constexpr std::pair<int64_t, std::string_view> units[]{
        {1'000'000'000, "YComFunc3"}, {1'000'000, "YComFunc1"}, {1000, "YComFunc2"}};
    for (const auto& [unit, text] : units) {
        const int64_t tenths = number / (unit / 10);
        if (number >= unit) return Language::getLanText(text, double(tenths) / 10);
    }
    return std::to_string(number);
}

ComFunc::GodRoomName ComFunc::getGodNmaeById(std::string_view dungeonId, std::string_view roomId, const Json& rooms) {
    const Json room = rooms[formatText("%s_%s", dungeonId, roomId)];
    if (!room.exists()) return {};
    GodRoomName name{.dungeonName = the<DICT>().sepcialDungeonWorldConfig[dungeonId]["name"].toText("???"),
                     .roomName = room["name"].toText("???"),
                     .needLv = room["need_lv"].toInt(999)};
    name.title = formatText("%s【%s】Lv.%d", name.dungeonName, name.roomName, name.needLv);
    return name;
}

bool ComFunc::getIsPureText(std::string_view activityTag) {
    for (int i = 1; i <= 10; ++i)
        if (activityTag == formatText("pure_text_%d", i)) return true;
    return false;
}
