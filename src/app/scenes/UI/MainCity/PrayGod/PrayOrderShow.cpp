/*
 * Plays the results that BarGachaData holds when the screen opens, so the draw's reply must have
 * been stored there first, and brings the leaving button only when the sequence reports its end.
 */
#include "app/scenes/UI/MainCity/PrayGod/PrayOrderShow.h"

#include "app/Common/Buttons/LateTaps.h"
#include "app/Common/Effects/NodeEffects.h"
#include "app/Common/Toolkit.h"
#include "app/Data/Draws/BarGachaData.h"
#include "app/scenes/UI/MainCity/PrayGod/DrawSequence.h"

void PrayOrderShow::initUI() {
    loadCsbFile("CSB/MainCity/PrayGod/PrayOrderShow.csb");
    ComFunc::shrinkInFlatWindow(ui_.get("controls"));
    ui_.button("surBtnNode", {anniu(2), getLanText("T_sure"), 32}, [this] { dismiss(); });
    leavesBy(ui_.get("surBtnNode"));
    const BarGachaData& store = the<BarGachaData>();
    ui_.get("afterNode")
        .add<DrawSequence>()
        .doFlash({.results = store.getResultInfo(),
                  .extraGift = store.getResultExInfo(),
                  .onPanel = store.getResultInfo().size() == 1,
                  .onEnd = [this] {
                      // The button appears just as the player may still be tapping, so it is
                      // guarded as soon as it is shown.
                      ui_.show("surBtnNode");
                      ignoreLateTaps(ui_, {"surBtnNode"});
                  }});
}
