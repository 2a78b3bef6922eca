/*
 * Walks through the awards with `next_`. `updateUI` shows either one hero or a run of other
 * awards, and is called again when that is over, until nothing is left.
 */
#include "app/Common/Awards/AwardShowNode.h"

#include "app/Common/Awards/PrayGodShowLayer.h"
#include "app/Common/Toolkit.h"
#include "app/Openers/Toasts.h"

void AwardShowNode::updateUI() {
    if (next_ == awards_.size()) return remove();
    if (isRevealed(awards_[next_])) return reveal(awards_[next_++]);
    std::vector<std::string> lines;
    // Hero, two items, hero makes three steps, the items sharing one.
    for (; next_ < awards_.size() && !isRevealed(awards_[next_]); ++next_)
        lines.push_back(getLanText("gxhd") + awards_[next_].exText());
    after(showToasts(lines), [this] { updateUI(); });
}

void AwardShowNode::reveal(const StuffInfo& hero) {
    // The reference stays good because `awards_` doesn't change while the sequence runs.
    open<PrayGodShowLayer>(*this, hero.id_).onClose = [this, &hero](Changed) {
        if (hero.exMessage_) QuickAlert::showDlg(getLanText("YHAwardShow1", hero.name_, hero.name_));
        updateUI();
    };
}
