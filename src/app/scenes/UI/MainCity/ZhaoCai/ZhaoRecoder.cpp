/*
 * Draws the latest wins as a table whose rows read `wins_` when they are filled, so `updateUI`
 * replaces the wins first and then reloads.
 */
#include "app/scenes/UI/MainCity/ZhaoCai/ZhaoRecoder.h"

#include "app/Common/Toolkit.h"
#include "app/Data/Events/ZhaoCaiData.h"

void ZhaoRecoder::init() {
    constexpr float rowHeight = 25, fontSize = 22;
    list_ = &add<TableView>(view_, rowHeight);
    // The node's origin is the middle of the view, hence the shift by half its size.
    list_->pos = -view_.center();
    list_->rowCount = [this] { return wins_.size(); };
    list_->onFill = [this](TableCell& cell, int row) {
        auto& line = cell.reuse<ColorLabel>();
        // A cell comes back for other rows, and without this the new text would follow the old
        // one. In a win, entry 0 is the name and entry 1 the number of diamonds.
        line.cleanUp();
        line.setScale(0.85f);
        line.pos = {6, rowHeight / 2};
        line.addString(wins_[size_t(row)][0].toText() + " ", StageColor[2], fontSize);
        line.addString(getLanText("ZhaoCaiGot"), StageColor[1], fontSize);
        line.addSprite("IMGUI/Common/diamond.png").setScale(0.7f);
        line.addString(" " + wins_[size_t(row)][1].toText(), StageColor[5], fontSize);
    };
}

void ZhaoRecoder::updateUI() {
    wins_ = the<ZhaoCaiData>().getInfo()["tips"].items();
    list_->reload();
}
