/*
 * Compares a hero's two snapshots in a popup, both held as copies, so later changes in the stores
 * don't alter them.
 */
#include "app/scenes/UI/HeroSys/Growth/HeroStepConfirm.h"

#include "app/Common/Icons/ComHeroHead.h"
#include "app/Common/Toolkit.h"
#include "app/Network/Replies.h"
#include "app/Openers.h"

void HeroStepConfirm::initUI() {
    loadCsbFile(layout_);
    closeOnTouchOutside(ui_.root());
    ui_.keep<ComHeroHead>("oldNode", oldData).showName();
    ui_.keep<ComHeroHead>("newNode", newData).showName();
    ui_.text("oldPower", oldData.attributes_.fightPower);
    ui_.text("newPower", newData.attributes_.fightPower);
    ui_.get("rays").run(forever(rotateBy(12, 360)));
    ui_.button("btnConfirm", {anniu(2), getLanText("T_sure"), 35}, [this] { dismiss(); });
}

void HeroStepConfirm::tellOpener() {
    // `takeStep` empties `karmaChangeInfo` before it sends, so bonds changed by an earlier step
    // are not shown again here.
    CLayerBase::tellOpener();
    showKarmaChange(Json(the<Replies>().karmaChangeInfo));
}
