/*
 * Maps the name of a resource or item to its small picture. Items get a path built from their id,
 * and the rest are looked up in a fixed table.
 */
#include "app/Data/Rules/ResIcons.h"

#include <utility>

std::string ComFunc::getResSmallIcon(std::string_view name) {
    // The word may stand anywhere in the name: "12_item" gives "IMGUI/Stuff/small/12_item.png". No
    // check is made that the picture exists.
    if (name.find("item") != name.npos) return "IMGUI/Stuff/small/" + std::string(name) + ".png";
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
        {"soul", "IMGUI/Stuff/small/soul.png"},
        {"wood", "IMGUI/SLGRes/icontree.png"},
        {"stone", "IMGUI/SLGRes/iconstone.png"},
        {"iron", "IMGUI/SLGRes/iconks.png"},
        {"herb", "IMGUI/SLGRes/iconyao.png"},
    };
    // Names must match exactly, with the same capitals, as in "StarStamina".
    for (const auto& [known, picture] : icons)
        if (known == name) return std::string(picture);
    return {};
}
