/*
 * Fills a map cell from the server's record and picks the pictures for cells and offices.
 */
#include "app/Data/WorldMap/MapPlace.h"

#include <algorithm>

#include "app/Data/Module/Fields.h"
#include "engine/base/Format.h"

// Doesn't set `cell`, which the record lacks here: the caller gives it from the key. `record` is
// replaced as a whole, not merged.
void MapPlace::update(const Json& told) {
    take(building_type, told["building_type"]);
    take(lv, told["lv"]);
    take(lord, told["lord"]);
    take(lord_name, told["lord_name"]);
    take(lord_lv, told["lord_lv"]);
    take(category, told["category"]);
    take(user_guild, told["user_guild"]);
    take(occupied_by, told["occupied_by"]);
    take(city_fashion, told["city_fashion"]);
    take(wall_hp, told["wall_hp"]);
    take(war_avoid_end, told["war_avoid_end"]);
    record = told;
}

// `id` matters only for a monster, as the name of its head picture, and for a city, as its
// fashion. An unknown kind gets the `opp0` picture.
std::string MapPictures::getOrePic(std::string_view kind, std::string_view id) {
    const auto isOneOf = [&](std::initializer_list<std::string_view> ids) { return std::ranges::count(ids, id) > 0; };
    if (kind == "wood") return "IMGUI/SLGRes/ktree.png";
    if (kind == "stone") return "IMGUI/SLGRes/kstone.png";
    if (kind == "iron") return "IMGUI/SLGRes/kkshi.png";
    if (kind == "herb") return "IMGUI/SLGRes/kyao.png";
    if (kind == "mon") return formatText("IMGUI/Card/Head/%s.png", id);
    if (kind != "city") return "IMGUI/Common/opp0.png";
    if (isOneOf({"1_fashion", "15_fashion"})) return "IMGUI/SLGRes/candyCity.png";
    if (isOneOf({"2_fashion", "16_fashion"})) return "IMGUI/SLGRes/eqCity.png";
    return "IMGUI/SLGRes/city.png";
}

std::string MapPictures::getPosPic(int lv) {
    if (lv < firstBadge || lv > 30) return "IMGUI/Common/opp0.png";
    // Five badges to a group: level 6 gives "1-1.png", level 10 "1-5.png" and level 30 "5-5.png".
    return formatText("IMGUI/SLGRes/PosRes/%d-%d.png", (lv - 1) / 5, (lv - 1) % 5 + 1);
}
