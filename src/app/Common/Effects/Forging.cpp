#include "app/Common/Effects/Forging.h"

#include "app/Common/Effects/ComUIArmature.h"
#include "app/Common/Toolkit.h"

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
                    .playCb = std::move(done)});
}
