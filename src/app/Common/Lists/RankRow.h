#pragma once

#include <cstdint>
#include <string_view>

class Ui;

// The pictures of a ranking's first places; the fourth ground is everybody else's.
struct RankArt {
    std::string_view medal = "IMGUI/MainCityRes/RecordAndOrderRes/%dst.png";
    std::string_view ground = "IMGUI/MainCityRes/RecordAndOrderRes/oCellBg%d.png";
};

// Marks a row with its place in a ranking, counted from 1: "medal" for the first three, the number in "place" for the
// others, and nothing below 1. A row's layout begins with the part "CSB/Common/RankRow.csb"; one that has no "ground"
// keeps its own.
void showRank(const Ui& row, int64_t place, const RankArt& = {});
