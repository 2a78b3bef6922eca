#pragma once

#include "engine/scene/Node.h"

struct BestGodWeapon;
class Sprite;

// A god weapon that hovers over the node, as its owner's form shows it.
class FloatingWeapon final : public Node {
public:
    void show(const BestGodWeapon&);

private:
    void init() override;

    Sprite* picture_ = nullptr;
};
