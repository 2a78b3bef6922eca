/*
 * Keeps one companion selected in a grid of faces and hands her to the callback on each redraw.
 * The ids are read once, at opening, while the companions are looked up again by id for each cell,
 * so updateUI() is enough to show a change in one of them.
 */
#include "app/scenes/UI/Companions/HaremBitNode.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Data/Companions/HaremData.h"

void HaremBitNode::initUI() {
    for (const HaremModule* companion : the<HaremData>().getAllUserHarems()) ids_.push_back(companion->harem_);
    if (!ids_.empty()) selected_ = ids_.front();
    list_ = &ui_.grid("faces", {140, 150}, "CSB/MainCity/Harem/HaremBitCell.csb", ids_,
                      [this](const Ui& cell, const std::string& id) { fill(cell, id); });
}

void HaremBitNode::updateUI() {
    list_->refresh();
    // Reports even when the selection is the same, which lets the opener redraw itself along with
    // the column.
    if (const HaremModule* companion = the<HaremData>().getAllUserHaremsById(selected_)) onSelected_(*companion);
}

void HaremBitNode::fill(const Ui& cell, const std::string& id) {
    const HaremData& harem = the<HaremData>();
    const HaremModule& companion = *harem.getAllUserHaremsById(id);
    const bool unlocked = companion.setGetOpenLv();
    ComStuffHead& face = cell.keep<ComStuffHead>("face").updateUI(companion);
    face.name = id;
    face.headSp().grey = unlocked ? Grey::none : Grey::stone;
    face.showLight(id == selected_);
    face.onClick = [this, id] { select(id); };
    UIRedTipEx::extend(cell.get("face"), {50, 50}, unlocked ? harem.getRedTip(id) : harem.getFindBeautiy(id));
}

void HaremBitNode::select(const std::string& id) {
    selected_ = id;
    // The store hears of the look before the redraw, so the marks are drawn from the state after
    // it.
    the<HaremData>().setLookBeautiy(*the<HaremData>().getAllUserHaremsById(id));
    updateUI();
}
