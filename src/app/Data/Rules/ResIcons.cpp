#include "app/Data/Rules/ResIcons.h"

#include <utility>

std::string_view ComFunc::getResSmallIcon(std::string_view name) {
    static constexpr std::pair<std::string_view, std::string_view> icons[]{
        {"gold", "IMGUI/Common/gold.png"},
        {"food", "IMGUI/Common/food.png"},
        {"coin", "IMGUI/Common/diamond.png"},
        {"pvpToken", "IMGUI/MainCityRes/PvpRes/pvpTokenSmall.png"},
        {"featsToken", "IMGUI/MainCityRes/PvpRes/Warlords/featsTokenSmall.png"},
        {"chaosToken", "IMGUI/MainCityRes/PvpRes/Fuzion/exploitsSmall.png"},
        {"statima", "IMGUI/MainCityRes/City/stamine.png"},
        {"ticket", "IMGUI/BattleField/Mission/Saodang/ticket.png"},
        {"generalToken", "IMGUI/MainCityRes/KillGeneralRes/KGTokenSmall.png"},
        {"guildToken", "IMGUI/MainCityRes/LaborUnionRes/unShopM.png"},
        {"StarStamina", "IMGUI/MainCityRes/StarFaceRes/staminaImg.png"},
    };
    for (const auto& [known, picture] : icons)
        if (known == name) return picture;
    return {};
}
