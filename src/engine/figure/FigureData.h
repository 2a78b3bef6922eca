#pragma once

#include <map>
#include <optional>

#include "engine/base/Color.h"
#include "engine/base/Json.h"
#include "engine/draw/Picture.h"
#include "engine/scene/Ease.h"

// What a figure file holds; all figures of one file share it. The file is JSON, whatever its ending:
//
//     {"bones": [
//         {"name": "body", "pos": [0, 40], "picture": "Hero/body.png", "anchor": [0.5, 0]},
//         {"name": "arm", "parent": "body", "pos": [12, 50], "z": 1, "displays": ["Hero/arm.png", "Hero/fist.png"]},
//         {"name": "SHOT", "parent": "arm", "pos": [30, 0]}],
//      "animations": {
//         "idle": {"length": 1, "loop": true, "tracks": {"body": {"pos": [[0, 0, 0], [0.5, 0, 4], [1, 0, 0]]}}},
//         "attack": {"length": 0.6, "events": [[0.3, "ATTACK"]],
//                    "tracks": {"arm": {"rotation": [[0, 0, "backIn"], [0.3, 90]], "display": [[0.3, 1]]}}}}}
//
// A bone has a "name" and may have: a "parent" that stands before it; its rest pose in the parent's space, "pos",
// "rotation" (clockwise degrees), "scale" (a number or [x, y]) and "opacity" (0-255), all of which pass on to its
// children, though without shearing them; a "z" among all bones (equal: the later is in front); "displays", of which
// it shows one at a time, and "display", the one shown at rest (counted from 0; -1: none).
//
// A display is a picture's name, or an object: "picture", "anchor" (the middle), "size" (the picture's), "tint" and
// "additive". A bone may carry these five itself: "picture" is then its display 0, ahead of its "displays", and the
// other four hold for all its displays that don't say otherwise.
//
// An animation has a "length" in seconds and may have "loop", "events" ([time, text], in order) and "tracks" by bone.
// A track is a list of keys in order of time, which holds its first value before them and its last after them:
//     "pos"       [time, x, y]                       added to the rest pose
//     "rotation"  [time, degrees]                    added to it
//     "scale"     [time, factor] or [time, x, y]     multiplies it
//     "opacity"   [time, 0-255]                      replaces it
//     "display"   [time, slot]                       replaces it, without blending
// A key may end with the easing of the way to the next: "linear" (the default), "hold", "in", "out", "inOut", "sineIn",
// "sineOut", "sineInOut", "backIn", "backOut", "backInOut", "elasticOut".
struct FigureData {
    struct Pose {
        Point pos;
        float rotation = 0;
        Point scale{1, 1};
        float opacity = 255;
    };
    struct Display {
        std::string file;
        Picture picture;  // filled in by `Figures`
        Point anchor{0.5, 0.5};
        std::optional<Size> size;
        Color tint;
        bool additive = false;
    };
    struct Bone {
        std::string name;
        int parent = -1;
        int z = 0;
        Pose rest;
        std::vector<Display> displays;
        int display = 0;
    };

    struct Key {
        float time = 0;
        Point value;  // one number stands in both x and y
        Ease ease;
        bool holds = false;
    };
    struct Track {
        std::vector<Key> keys;
        Point at(float time, Point withoutKeys) const;
    };
    struct Tracks {
        Track pos, rotation, scale, opacity, display;
        Pose poseAt(float time, const Pose& rest) const;
    };
    struct Event {
        float time = 0;
        std::string text;
    };
    struct Animation {
        float length = 0;
        bool loops = false;
        std::vector<Tracks> tracks;  // one for each bone
        std::vector<Event> events;
    };

    std::vector<Bone> bones;  // parents before their children
    std::map<std::string, Animation, std::less<>> animations;

    // A failure starts with `origin` and names the place. Any thread may read.
    static Result<FigureData> read(std::string_view text, std::string_view origin);
    int boneIndex(std::string_view name) const;  // -1: no such bone
};
