#pragma once

#include "engine/figure/FigureData.h"
#include "tools/content/figures/Rig.h"

// How all bones of a rig stand at one moment. A pose says where the end of a limb is to be; the posture bends the limb.
class Posture {
public:
    // What a figure file's tracks hold for one bone.
    struct Joint {
        Point shift;
        float turn = 0;
        Point scale{1, 1};
        float opacity = 255;
        int display = 0;
    };

    // Later poses win.
    Posture(const Rig&, const std::vector<Json>& poses);

    const Joint& operator[](size_t bone) const { return bones_[bone].joint; }
    // Has each limb take the short way round from where it was.
    void follow(const Posture& before);

private:
    struct Place {
        Point pos;
        float angle = 0;
    };
    struct Bone {
        Joint joint;
        Place rest;
        int parent = -1;
        float bend = 0;             // of a limb's end: the side to which the limb bends
        int space = 0;              // the bone in whose space `goal` lies
        std::optional<Place> goal;  // where the limb's end is to be
    };

    void take(const Rig&, const std::string& key, const Json& value);
    Place placeOf(int bone) const;
    void reach(Bone& end);

    std::vector<Bone> bones_;
};
