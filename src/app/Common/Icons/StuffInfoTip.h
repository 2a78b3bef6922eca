#pragma once

#include "app/Data/Rules/StuffInfo.h"
#include "engine/scene/Node.h"

// The card that tells what an icon shows: name, description and how many the player owns. It hangs from its `pos`, the
// middle of its top edge, and its `size` follows the description. It takes no touches; the icon that opened it
// removes it.
class StuffInfoTip final : public Node {
public:
    enum class MyHero { no, yes };  // a portrait's hero, named and coloured by its stage

    // `head` is shown in place of the stuff's icon.
    explicit StuffInfoTip(StuffInfo stuff, MyHero mine = MyHero::no, Owned<Node> head = {})
        : stuff_(std::move(stuff)), mine_(mine), head_(std::move(head)) {}

private:
    void init() override;
    Color titleColor() const;
    bool isCounted() const;

    StuffInfo stuff_;
    MyHero mine_;
    Owned<Node> head_;
};
