#include "app/Common/Awards/AwardShowNode.h"

#include "app/Common/Awards/PrayGodShowLayer.h"
#include "app/Common/Toolkit.h"

void AwardShowNode::updateUI() {
    if (next_ == awards_.size()) return remove();
    const StuffInfo& award = awards_[next_++];
    if (!isRevealed(award)) {
        QuickAlert::showDlg(getLanText("gxhd") + award.exText());
        after(0.4, [this] { updateUI(); });
        return;
    }
    open<PrayGodShowLayer>(*this, award.id_).onClose = [this, &award](Changed) {
        if (award.exMessage_) QuickAlert::showDlg(getLanText("YHAwardShow1", award.name_, award.name_));
        updateUI();
    };
}
