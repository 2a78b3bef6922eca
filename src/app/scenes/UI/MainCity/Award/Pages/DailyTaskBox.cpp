/*
 * Shows an activity chest as an animated button, and its contents in a dialog. The button
 * remembers its lid between updates, so it can tell a chest claimed just now from one claimed
 * before. The dialog sends no claim: it only closes as changed, and its opener acts on that.
 */
#include "app/scenes/UI/MainCity/Award/Pages/DailyTaskBox.h"

#include "app/Common/Hub/ClaimList.h"
#include "app/Common/Icons/ComStuffHead.h"
#include "app/Common/Toolkit.h"
#include "engine/figure/Figure.h"

void DailyTaskBoxBtn::init() {
    setTouchBox({{-40, -35}, {80, 70}});
    figure_ = &add<Figure>("Img/UiSpine/boxAnimation/boxAnimation.ExportJson");
    figure_->setScale(0.62f);
    figure_->pos = {0, -30};
    // Only the end of the opening leads on to the open chest.
    figure_->onComplete = [this](const std::string&) {
        if (lid_ == opening) play(opened);
    };
    mark_ = &add<Sprite>("IMGUI/MainCityRes/ActivityRes/TimeAwardRes/timeGetText.png");
    mark_->pos = {0, 44};
    mark_->run(forever(seq(scaleTo(0.5, 0.6f), scaleTo(0.3, 0.8f))));
}

void DailyTaskBoxBtn::updateUI(const ClaimRow& chest) {
    mark_->visible = chest.claimable();
    if (!chest.has_got) return play(closed);
    // A chest already claimed when first shown starts open, without sound or burst.
    if (!lid_) return play(opened);
    // A chest that is opening or open stays as it is, so a refresh does not start the burst again.
    if (lid_ != closed) return;
    MusicDirector::playUIAward();
    play(opening);
}

void DailyTaskBoxBtn::play(Lid lid) {
    // Look 3 plays "box1-3" closed, "box2-3" opening and "box3-3" open, so the numbers of Lid are
    // part of the names. The same lid twice does nothing.
    if (std::exchange(lid_, lid) != lid) figure_->play(formatText("box%d-%d", int(lid), look_));
}

void DailyTaskBoxInfo::initUI() {
    loadCsbFile("CSB/MainCity/Award/DailyTaskBoxInfo.csb");
    addCloseButton(ui_.get("btnClose"));
    closeOnTouchOutside(ui_.get("bg_04"));
    for (ComStuffHead* icon : ComFunc::showItem(ui_.get("itemNode"), chest_.awardList, 20))
        icon->showName().showNum().setNumScale(1.25f);
    ui_.show("isHave", chest_.has_got);
    if (chest_.has_got) return;
    ui_.button("btnRecieve", ClaimRows::claimLook(chest_.can_get), [this] {
        if (chest_.can_get) return deleteMe(Changed::yes);
        showToast(getLanText("AwardTip3"));
    });
}
