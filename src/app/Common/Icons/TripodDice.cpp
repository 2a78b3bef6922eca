/*
 * Lays six die sprites along a row node and finds them again by their names, die1 to die6.
 * createTHead and createTEx differ only in picture ending and spacing and share those names, so
 * calling both on one row restyles the same dice.
 */
#include "app/Common/Icons/TripodDice.h"

#include "engine/base/Format.h"
#include "engine/draw/Sprite.h"

namespace {

Node& showDice(Node& row, const std::vector<int>& faces, std::string_view ending, int step) {
    for (int i = 0; i < 6; ++i) {
        const std::string name = formatText("die%d", i + 1);
        auto* die = dynamic_cast<Sprite*>(row.childByName(name));
        if (!die) die = &row.add<Sprite>();
        // Faces {4, 2} show as 4, 2, 1, 1, 1, 1.
        const int face = faces.empty() ? i + 1 : i < std::ssize(faces) ? faces[i] : 1;
        die->name = name;
        die->pos = {i * step, 0};
        die->setPicture(formatText("IMGUI/MainCityRes/LaborUnionRes/TripodRes/%d%s.png", face, ending));
    }
    return row;
}

}  // namespace

Node& ComFunc::createTHead(Node& row, const std::vector<int>& faces) {
    return showDice(row, faces, "", 110);
}

Node& ComFunc::createTEx(Node& row, const std::vector<int>& faces) {
    return showDice(row, faces, "Ex", 45);
}
