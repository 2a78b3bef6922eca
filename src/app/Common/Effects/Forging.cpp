#include "app/Common/Effects/Forging.h"

#include "app/Common/Effects/ComUIArmature.h"
#include "app/Common/Toolkit.h"
#include "engine/scene/Input.h"
#include "engine/scene/TouchOrder.h"

namespace {

// Quick taps go on strengthening. When the first of them skips the anvil, the button beneath would else miss the rest.
// The dialog itself goes on missing them: beside it they would close it.
void leaveTapsToButtonsBeneath() {
    for (const Node* node : touchOrder(the<Input>().lastTouch()))
        if (dynamic_cast<const Control*>(node)) the<Input>().include(*node);
}

}  // namespace

void playForging(CLayerBase& screen, ComUIArmature*& player, Point point, std::string animation, Callback<bool> done,
                 double speed) {
    const auto ring = [] { MusicDirector::playUIEffect("qianghuaEffect"); };
    if (player) {
        ring();
    } else {
        player = &screen.addLBChild(make<ComUIArmature>("Img/UiSpine/duanzaoqianghua/duanzaoqianghua.ExportJson"));
        player->setPosition(point);
        player->loadback = ring;
    }
    player->doPlay({.playerName = std::move(animation),
                    .speed = speed,
                    .plistTab = {{"SHOT", "Img/UiSpine/duanzaoqianghua/zhaxing.plist"}},
                    .canTouch = true,
                    .playCb = [done = std::move(done)](bool tapped) {
                        if (tapped) leaveTapsToButtonsBeneath();
                        done(tapped);
                    }});
}
