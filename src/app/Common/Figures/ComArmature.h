#pragma once

#include <optional>

#include "engine/figure/Figure.h"

// An effect that plays and then removes itself.
//     field.add<ComArmature>(ArmatureFile::common("bHit")).playAnim("PhysicHit1");
class ComArmature : public Node {
public:
    enum Life { Goes, Stays };  // one that stays is its owner's to remove

    // A file, which is loaded at once where it must be, or the bare name of one that is loaded.
    explicit ComArmature(std::string_view figure, Life life = Goes) : source_(figure), life_(life) {}

    // It goes at the animation's end or, given a time, after so many seconds.
    void playAnim(std::string_view animName, std::optional<double> time = {});
    void addCallback(Callback<> callback) { callback_ = std::move(callback); }  // comes in place of the removal

    Figure& armature() const { return *armature_; }

private:
    void init() override;
    void endAfter(double seconds);

    std::string source_;
    Life life_;
    Figure* armature_ = nullptr;
    Callback<> callback_;
    bool timed_ = false;
};

using ComLoadArmature = ComArmature;
