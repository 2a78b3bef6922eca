/*
 * Draws a gem hole from up to three sprites and lays out rows of such holes, rebuilt from nothing
 * on each call.
 */
#include "app/scenes/UI/Leader/Gems/GemHoleIcon.h"

#include "app/Data/Rules/StuffInfo.h"
#include "engine/draw/Sprite.h"

void GemHoleIcon::init() {
    const auto show = [this](const std::string& part) {
        add<Sprite>("IMGUI/MainCityRes/GemRes/" + part + ".png").name = part;
    };
    show(hole_.gem.empty() ? "gemBox" : "gemFrame");
    if (hole_.locked) show("gemLock");
    if (hole_.gem.empty()) return;
    auto& gem = add<Sprite>(ComFunc::getStuffInfoById(hole_.gem).picture_);
    gem.name = "gem";
    gem.setScale(0.72f);
}

void showGemHoles(Node& holder, const GemHoles& holes, Point first, Point step, float scale) {
    holder.removeChildren();
    // exchange gives the hole the current place and moves on: from 0 with a step of 50 the holes
    // stand at 0, 50 and 100.
    for (Point place = first; const GemHole& hole : holes) {
        Node& icon = holder.add<GemHoleIcon>(hole);
        icon.pos = std::exchange(place, place + step);
        icon.setScale(scale);
    }
}
