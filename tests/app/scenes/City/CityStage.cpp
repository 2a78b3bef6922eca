/*
 * Swaps in the main scene, runs one frame so that notices can open, removes them and lets the
 * stage settle.
 */
#include "app/scenes/City/CityStage.h"

#include "app/Openers.h"
#include "app/scenes/UI/Notice/NoticeLayer.h"

CityStage::CityStage(const TestAccount& player, const Options& options) : TestStage(player, options) {
    enterCity(*this);
}

void enterCity(TestStage& stage) {
    the<Director>().replace(makeMainScene());
    stage.frame();
    for (NoticeLayer* board : stage.all<NoticeLayer>()) board->remove();
    stage.settle();
}
