#pragma once

#include "engine/scene/Node.h"
#include "engine/widgets/Layout.h"

// A hero's whole figure on a card of 460 by 640 points around the node, with its name and epithet. It is hidden until
// it has a hero.
class ComCardBodyNode final : public Node {
public:
    enum class Look { plain, greyed };  // greyed: a hero that the player lacks, without the card's ground

    void updateUI(std::string_view cid, Look = Look::greyed);  // an unknown hero changes nothing

private:
    void init() override;

    Layout ui_;
};
