/*
 * Offers two ways to pick the cell the map should show: typing its numbers, or tapping a picture
 * of the realm. Both store the pick in `answer_` and close, and `tellOpener` hands it to the
 * opener's callback. The picture draws the square map as a rhombus, so the helpers convert between
 * cells and points along its two slanted edges.
 */
#include "app/scenes/UI/SLG/SLGUI/SLGSearchNode.h"

#include <cmath>

#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Toolkit.h"
#include "app/Data/WorldMap/SLGData.h"
#include "app/scenes/UI/SLG/MapFeatures.h"
#include "engine/widgets/TextField.h"

namespace {

constexpr Point leftCorner{135, 376};
// `across` and `up` form a direction of length 1, so `side` is the true length of an edge in
// picture units.
constexpr float side = 615, across = 0.8660254f, up = 0.5f;
constexpr float margin = 30;  // beyond the edges, where a tap does nothing

int fitted(const std::string& text) {
    return std::clamp(MapCell::at(text).x, 1, MapRules::size);
}

// How far along the picture's two edges a point lies.
Point alongEdges(Point point) {
    // A point u along one edge and v along the other has p = u + v and q = v - u, so half the
    // difference gives u and half the sum gives v. The picture's centre has p = 615 and q = 0,
    // hence 307.5 on both.
    const float p = (point.x - leftCorner.x) / across, q = (point.y - leftCorner.y) / up;
    return {(p - q) / 2, (p + q) / 2};
}

}  // namespace

CLayerBase* FromMap::search(Node& screen, MapCell shown, Callback<MapCell> chosen) {
    return &open<SLGSearchNode>(screen, shown, std::move(chosen));
}

CLayerBase* FromMap::overview(Node& screen, MapCell shown, Callback<MapCell> chosen) {
    return &open<SLGWorldMap>(screen, shown, std::move(chosen));
}

void SLGSearchNode::initUI() {
    loadDialog("CSB/SLG/SLGSearchNode.csb");
    const std::pair<const char*, int> fields[]{{"fieldX", shown_.x}, {"fieldY", shown_.y}};
    for (const auto& [node, number] : fields) {
        auto& field = ui_.get<TextField>(node);
        field.setText(std::to_string(number));
        // The field is corrected as soon as editing ends, so the player sees the number that will
        // be used.
        field.onEnded = [&field] { field.setText(std::to_string(fitted(field.text()))); };
    }
    ui_.button("midBtnNode", {anniu(2), getLanText("T_sureEX")}, [this] { confirm(); });
}

void SLGSearchNode::confirm() {
    std::string numbers[2];
    for (int i = 0; i < 2; ++i) {
        numbers[i] = ui_.get<TextField>(i == 0 ? "fieldX" : "fieldY").text();
        std::erase(numbers[i], ' ');
        // Emptiness needs its own test, because an empty text holds no wrong character and would
        // pass the next one. Signs and letters are refused there, while numbers out of range are
        // merely fitted.
        if (numbers[i].empty()) return showToast(getLanText("GWPTip6"));
        if (numbers[i].find_first_not_of("0123456789") != std::string::npos) return showToast(getLanText("GWPTip4"));
    }
    answer_ = {fitted(numbers[0]), fitted(numbers[1])};
    deleteMe();
}

Point SLGWorldMap::getPosWithSPos(MapCell cell) {
    const float u = side * float(cell.x) / MapRules::size, v = side * float(cell.y) / MapRules::size;
    // Both coordinates at `MapRules::size` give u = v = 615, the right-hand corner at about (1200,
    // 376).
    return leftCorner + Point{(u + v) * across, (v - u) * up};
}

MapCell SLGWorldMap::getSPosWithPos(Point point) {
    const Point edges = alongEdges(point);
    // Rounding up lets a cell own the stretch that ends at its own number: 4.2 steps along is cell
    // 5. Exactly on the starting edge this yields 0, which is no cell.
    return {int(std::ceil(edges.x * MapRules::size / side)), int(std::ceil(edges.y * MapRules::size / side))};
}

void SLGWorldMap::initUI() {
    loadCsbFile("CSB/SLG/SLGWorldMap.csb");
    ComFunc::shrinkInFlatWindow(ui_.root());
    const Json kingdoms = Language::getLanTable("SLGFiveTop8");
    for (size_t i = 0; i < kingdoms.size(); ++i) ui_.text("name" + std::to_string(i + 1), kingdoms[i]);
    ui_.get("home").pos = getPosWithSPos(the<SLGData>().getMySPos());
    ui_.get("home").run(forever(seq(scaleTo(0.4, 1.1f), scaleTo(0.2, 0.9f))));
    ui_.get("here").pos = getPosWithSPos(shown_);
    ui_.get("here").run(forever(seq(scaleTo(0.4, 0.7f), scaleTo(0.2, 0.9f))));
    ui_.button("closeNode", {.picture = "IMGUI/BattleField/Mission/back.png"}, [this] { dismiss(); });
    leavesBy(ui_.get("closeNode"));
}

bool SLGWorldMap::touchBegan(const Touch& touch) {
    const Point edges = alongEdges(ui_.root().fromWorld(touch.point));
    const auto isWithin = [&](float beyond) {
        return edges.x >= -beyond && edges.y >= -beyond && edges.x <= side + beyond && edges.y <= side + beyond;
    };
    // A tap on the picture picks a cell and closes, one in the margin around it does nothing, and
    // one farther out closes without a pick. The clamp catches the 0 that the starting edges give.
    if (isWithin(0)) {
        const MapCell cell = getSPosWithPos(ui_.root().fromWorld(touch.point));
        answer_ = {std::clamp(cell.x, 1, MapRules::size), std::clamp(cell.y, 1, MapRules::size)};
    }
    if (isWithin(0) || !isWithin(margin)) deleteMe();
    return CLayerBase::touchBegan(touch);
}
