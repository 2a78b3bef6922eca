/*
 * Turns the JSON text of a particle file into a `ParticleStyle` in a single pass. Small readers
 * handle one kind of value each, and `ifThere` wraps them for members whose absence means
 * something other than zero. Unknown members are rejected before any value is read.
 */
#include "engine/figure/ParticleStyle.h"

#include "engine/figure/Fields.h"

namespace {

using namespace Fields;
using Spread = ParticleStyle::Spread;

// The upper bound for "count".
constexpr float mostParticles = 10'000;

// A lone number has no variance: 5 gives {5, 0}, while [0.6, 0.2] gives {0.6, 0.2}. A missing
// member gives zero for both.
Spread spread(const Json& json) {
    if (!json.isArray()) return {number(json, 0)};
    const Point both = pair(json, {});
    return {both.x, both.y};
}

float notNegative(const Json& json) {
    return number(json, 0, 0);
}

// Fixes the default, so that the function has the one-argument form that `ifThere` takes.
Color plainColor(const Json& json) {
    return color(json, Color::white);
}

// A colour without alpha digits would otherwise bring an alpha of its own, and the particles'
// opacity would vary. "#102030" has seven characters, so its alpha becomes 0; "#10203040" keeps
// 0x40, which is 64.
Color variance(const Json& json) {
    const Color channels = color(json, Color::clear);
    return json.toText().size() == std::string_view("#rrggbb").size() ? channels.withAlpha(0) : channels;
}

// The reader runs only for a member that exists, so its default never hides an absence.
template <class T>
std::optional<T> ifThere(const Json& json, T (*reader)(const Json&)) {
    return json.exists() ? std::optional(reader(json)) : std::nullopt;
}

ParticleStyle readStyle(const Json& json) {
    allowOnly(json, {"picture",
                     "additive",
                     "attached",
                     "count",
                     "duration",
                     "rate",
                     "life",
                     "origin",
                     "area",
                     "angle",
                     "speed",
                     "gravity",
                     "radialAcceleration",
                     "tangentialAcceleration",
                     "radius",
                     "endRadius",
                     "orbit",
                     "size",
                     "endSize",
                     "spin",
                     "endSpin",
                     "color",
                     "endColor",
                     "colorVariance",
                     "fadeIn"});
    const Spread life = spread(json.need("life"));
    // Without a "rate", `count` particles are born in each life, so a life near zero would mean an
    // endless rate. At 0.01 seconds and the highest count it is already a million a second.
    if (life.value < 0.01) json["life"].fail("a life lasts 0.01 seconds at least");
    // Absent and zero differ for the optional members: no "duration" emits until stopped, while 0
    // emits all at once. "size" falls back to the struct's own default, which keeps that number in
    // one place.
    return {.pictureFile = json["picture"].exists() ? json["picture"].needText() : "",
            .additive = flag(json["additive"]),
            .attached = flag(json["attached"]),
            .count = int(number(json.need("count"), 0, 0, mostParticles)),
            .duration = ifThere(json["duration"], notNegative),
            .rate = ifThere(json["rate"], notNegative),
            .life = life,
            .origin = pair(json["origin"], {}),
            .area = pair(json["area"], {}),
            .angle = spread(json["angle"]),
            .speed = spread(json["speed"]),
            .gravity = pair(json["gravity"], {}),
            .radialAcceleration = spread(json["radialAcceleration"]),
            .tangentialAcceleration = spread(json["tangentialAcceleration"]),
            .radius = ifThere(json["radius"], spread),
            .endRadius = ifThere(json["endRadius"], spread),
            .orbit = spread(json["orbit"]),
            .size = ifThere(json["size"], spread).value_or(ParticleStyle().size),
            .endSize = ifThere(json["endSize"], spread),
            .spin = spread(json["spin"]),
            .endSpin = ifThere(json["endSpin"], spread),
            .color = plainColor(json["color"]),
            .endColor = ifThere(json["endColor"], plainColor),
            .colorVariance = variance(json["colorVariance"]),
            .fadeIn = notNegative(json["fadeIn"])};
}

}  // namespace

Result<ParticleStyle> ParticleStyle::read(std::string_view text, std::string_view origin) {
    return readWith(readStyle, text, origin);
}
