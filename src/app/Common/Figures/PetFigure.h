#pragma once

#include "engine/figure/Figure.h"

// A companion's pet that keeps behind a leader and does as the leader does. It is a child of the leader's node.
class PetFigure : public Node {
public:
    // Answers the owner's figure as it is now, if it has one: its mirroring says where the owner looks.
    using OwnerArmature = std::function<const Node*()>;

    PetFigure(std::string_view petId, OwnerArmature);  // "1_pet" or "1_beauty_pet"

    void followOwner(std::string_view animation);  // the owner has begun this; its attacks are its own
    // Nothing while it plays that one or attacks. What no pet can do becomes "idle".
    void playArmatureAnim(std::string_view name);

    Figure& armature() const { return *armature_; }

protected:
    void init() override;

private:
    void stepBehindOwner();

    std::string initId_;
    OwnerArmature ownerArmature_;
    Figure* armature_ = nullptr;
    Handle moveAction_;
};
