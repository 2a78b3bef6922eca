#include "engine/figure/ParticleStyle.h"

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/base/Services.h"
#include "engine/draw/Pictures.h"
#include "engine/figure/Fields.h"

namespace {

using namespace Fields;
using Spread = ParticleStyle::Spread;

constexpr float mostParticles = 10'000;

Spread spread(const Json& json) {
    if (!json.isArray()) return {number(json, 0)};
    const Point both = pair(json, {});
    return {both.x, both.y};
}

float notNegative(const Json& json) {
    return number(json, 0, 0);
}

Color plainColor(const Json& json) {
    return color(json, Color::white);
}

Color variance(const Json& json) {
    const Color channels = color(json, Color::clear);
    return json.toText().size() == std::string_view("#rrggbb").size() ? channels.withAlpha(0) : channels;
}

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
                     "colorVariance"});
    const Spread life = spread(json.need("life"));
    if (life.value < 0.01) json["life"].fail("a life lasts 0.01 seconds at least");
    return {.picture = json["picture"].exists() ? the<Pictures>().get(json["picture"].needText()) : Picture(),
            .additive = flag(json["additive"]),
            .attached = flag(json["attached"]),
            .count = int(number(json.need("count"), 0, 0, mostParticles)),
            .duration = ifThere(json["duration"], notNegative),
            .rate = ifThere(json["rate"], notNegative),
            .life = life,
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
            .colorVariance = variance(json["colorVariance"])};
}

}  // namespace

Result<ParticleStyle> ParticleStyle::read(std::string_view text, std::string_view origin) {
    return readWith(readStyle, text, origin);
}

ParticleStyle ParticleStyles::get(std::string_view file) {
    const ParticleStyle none{.duration = 0, .rate = 0};
    if (const auto found = styles_.find(file); found != styles_.end()) return found->second;
    const auto text = the<Files>().read(file);
    if (!text) return none;
    const auto style = ParticleStyle::read(*text, file);
    if (!style) logError(style.error());
    return styles_[std::string(file)] = style ? *style : none;
}
