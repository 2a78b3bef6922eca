/*
 * Shows the lines handed over as a numbered, coloured list, and the tip for an empty one.
 * Subclasses can swap the lines with showLines() and add to each cell in fillMore(). The cross and
 * a touch outside both end in touchedOutside().
 */
#include "app/scenes/UI/MainCity/LaborUnion/ColorRanking.h"

#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Toolkit.h"

Color ColorRanking::colorOf(int64_t place) {
    // Places 1, 2 and 3 take the colours 5, 4 and 3; the others take 1.
    return StageColor[place >= 1 && place <= 3 ? 6 - place : 1];
}

void ColorRanking::initUI() {
    loadCsbFile(layout_);
    closeOnTouchOutside(ui_.get("Image_1"));
    addCloseButton(ui_.get("closeBtnNode")).onClick = [this] {
        MusicDirector::playUIClose();
        touchedOutside();
    };
    showIfEmpty();
    list_ = &ui_.grid("tableNode", {ui_.get("tableNode").size.width, 40}, lineLayout_, lines_,
                      [this](const Ui& cell, const Line& line, int index) {
                          // The index counts from 0, places from 1.
                          const Color color = colorOf(index + 1);
                          cell.text("place", std::to_string(index + 1) + ".", color);
                          for (size_t column = 0; column < line.size(); ++column)
                              cell.text("text" + std::to_string(column + 1), line[column], color);
                          fillMore(cell, index);
                      });
}

void ColorRanking::showLines(std::vector<Line> lines) {
    lines_ = std::move(lines);
    showIfEmpty();
    list_->reload();
}

void ColorRanking::showIfEmpty() {
    ComFunc::shwNoTip(ui_.get("Image_1"), ui_.get("Image_1").size.center(), lines_.size());
}

void ColorRanking::touchedOutside() {
    // A second touch during the slide is ignored, or it would start another slide and another
    // deleteMe().
    if (std::exchange(leaves_, true)) return;
    contentNode().run(seq(moveBy(0.3, {designSize.width, 0}), call([this] { deleteMe(); })));
}
