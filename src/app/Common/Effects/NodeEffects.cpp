/*
 * Effects and adjustments for single nodes: delayed removal, pulsing, a note for empty lists and
 * shrinking to fit. The functions hold no state of their own; what lasts is kept by the node as an
 * action, a named child or a callback for every frame.
 */
#include "app/Common/Effects/NodeEffects.h"

#include "engine/draw/Sprite.h"
#include "engine/scene/Director.h"

void ComFunc::delayRemoveMe(Node* node) {
    if (!node) return;
    node->visible = false;
    node->run(seq(delay(0.1), removeSelf()));
}

void ComFunc::runTimeTextAction(Node& node) {
    node.run(forever(seq(scaleTo(0.1, 1.2f), delay(0.4), scaleTo(0.5, 1))));
}

void ComFunc::shwNoTip(Node& node, Point place, size_t count, float scale) {
    constexpr std::string_view name = "nothingTip";
    Node* tip = node.childByName(name);
    if (!tip) tip = &node.add<Sprite>("IMGUI/Common/nothingTip.png");
    tip->name = name;
    tip->z = 123;
    tip->pos = place;
    tip->setScale(scale);
    tip->visible = count == 0;
}

void ComFunc::fitInto(Node& node, float room) {
    // For a room of 200, a width of 400 gives 0.5, while one of 150 gives 1 and is not enlarged.
    node.setScale(node.size.width > room ? room / node.size.width : 1);
}

void ComFunc::shrinkInFlatWindow(Node& node) {
    const auto fit = [&node](double) {
        node.setScale(std::min(the<Director>().visibleSize().height / designSize.height, 1.f));
    };
    fit(0);
    node.everyFrame(fit);
}
