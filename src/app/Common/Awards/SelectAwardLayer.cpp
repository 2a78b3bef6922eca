/*
 * Fills a grid with the awards and keeps the one tick in `m_selectIndex`, from which `fill` draws
 * the cells. The sure button turns that index into an id, and `tellOpener` hands the id on as the
 * layer closes.
 */
#include "app/Common/Awards/SelectAwardLayer.h"

#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Toolkit.h"

void SelectAwardLayer::initUI() {
    loadDialog("CSB/Common/SelectAwardLayer.csb", Outside::never);
    list_ = &ui_.grid("list", {140, 230, Direction::horizontal}, "CSB/Common/SelectAwardCell.csb", entries_,
                      [this](const Ui& cell, const StuffInfo& entry, int index) { fill(cell, entry, index); });
    ui_.button("btnSure", {anniu(5), getLanText("T_sure"), 35, Click::award, 0.85f}, [this] {
        // Without a tick the index is still -1: `confirmed_` stays empty and the layer closes all
        // the same.
        if (m_selectIndex >= 0) confirmed_ = entries_[size_t(m_selectIndex)].myId_;
        deleteMe();
    });
}

void SelectAwardLayer::fill(const Ui& cell, const StuffInfo& entry, int index) {
    auto& icon = cell.put<ComStuffHead>("icon", entry).showNum().showCardAnime();
    icon.addLongCall();
    cell.text("name", entry.fullName(), QualityColor::StageColor[entry.quality_]);
    cell.show("tick", index == m_selectIndex);
    const auto tick = [this, index] {
        MusicDirector::playUIAward();
        m_selectIndex = index;
        list_->refresh();
    };
    icon.onClick = tick;
    // Silent, since `tick` plays the sound itself.
    cell.onTap("check", tick, Click::silent);
}

void SelectAwardLayer::tellOpener() {
    onDone_(confirmed_);
    CLayerBase::tellOpener();
}
