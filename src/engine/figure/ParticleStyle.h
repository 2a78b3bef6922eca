#pragma once

#include <map>
#include <optional>

#include "engine/base/Color.h"
#include "engine/base/Json.h"
#include "engine/base/Random.h"
#include "engine/draw/Picture.h"

// What a particle file holds. The file is JSON, whatever its ending, with the members below under the same names;
// only "count" and "life" must be there:
//
//     {"picture": "Particle/spark.png", "count": 40, "duration": 0, "life": [0.6, 0.2], "angle": [0, 180],
//      "speed": [220, 60], "gravity": [0, -300], "size": [24, 8], "endSize": 4, "color": "#ffd040", "additive": true}
//
// A `Spread` is a number or [value, variance]; a point is [x, y]; a colour is "#rrggbb" or "#rrggbbaa". Times are
// seconds, and angles are clockwise degrees from straight up.
struct ParticleStyle {
    // Each particle draws its own number, up to `variance` away from `value`.
    struct Spread {
        float value = 0, variance = 0;
    };

    std::string pictureFile;  // the file's "picture"
    Picture picture;          // filled in by `ParticleStyles`. None: plain squares
    bool additive = false;
    bool attached = false;  // the particles move with the emitter, instead of staying where they were born

    int count = 0;                  // the most that live at once
    std::optional<float> duration;  // of emitting. None: until it is stopped; 0: all at once
    std::optional<float> rate;      // particles a second. None: `count` in each `life`
    Spread life;
    Point origin;  // moves the whole effect away from the emitter
    Point area;    // they are born up to this far from the emitter
    Spread angle;

    // They fly off at `angle`, and are pulled...
    Spread speed;
    Point gravity;
    Spread radialAcceleration;      // away from the emitter
    Spread tangentialAcceleration;  // clockwise around it
    // ...or, when there is a `radius`, they circle the emitter from `angle` on.
    std::optional<Spread> radius, endRadius;
    Spread orbit;  // degrees a second

    // Each of these goes evenly to its end value over a particle's life; without one it stays.
    Spread size{16};  // the width; the height keeps the picture's shape
    std::optional<Spread> endSize;
    Spread spin;
    std::optional<Spread> endSpin;
    Color color;
    std::optional<Color> endColor;       // but without this one it fades out
    Color colorVariance = Color::clear;  // for each channel; "#rrggbb" leaves the alpha alone
    float fadeIn = 0;                    // the time in which a newborn comes out of nothing

    // A failure starts with `origin` and names the place.
    static Result<ParticleStyle> read(std::string_view text, std::string_view origin);
};

// The particle files, each read once, and the generator that all effects draw from: one of their own, so that what is
// shown never changes the draws of a seeded battle.
class ParticleStyles {
public:
    // A missing or broken file gives a style that emits nothing and ends at once; a broken one is logged.
    ParticleStyle get(std::string_view file);
    void dropAll() { styles_.clear(); }

    Random random{1};

private:
    std::map<std::string, ParticleStyle, std::less<>> styles_;
};
