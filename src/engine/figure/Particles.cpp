/*
 * Simulates particles and paints them. A step of `animate` moves the living, drops the dead and
 * then emits new ones, which are moved on by their own part of the step. Random values are drawn
 * at birth and stay with the particle, while gravity, fading and blending are read from `style`
 * each time, so that changing them acts on living particles too. `looks` turns this state into
 * places and colours, and `draw` paints those.
 */
#include "engine/figure/Particles.h"

#include <algorithm>
#include <cmath>

#include "engine/base/Services.h"
#include "engine/draw/Renderer.h"

namespace {

float drawn(ParticleStyle::Spread spread) {
    if (spread.variance == 0) return spread.value;
    return spread.value + spread.variance * float(the<ParticleStyles>().random.real(-1, 1));
}

// Clamped before it is narrowed: 250 with a variance of 20 can come to 270, which no byte holds.
Color drawn(Color color, Color variance) {
    const auto channel = [](float value, float by) { return uint8_t(std::clamp(drawn({value, by}), 0.f, 255.f)); };
    return {channel(color.r, variance.r), channel(color.g, variance.g), channel(color.b, variance.b),
            channel(color.a, variance.a)};
}

// Counts clockwise from straight up: 0 gives (0, 1) and 90 gives (1, 0).
Point heading(float degrees) {
    return {std::sin(radians(degrees)), std::cos(radians(degrees))};
}

}  // namespace

void Particles::init() {
    style = the<ParticleStyles>().get(file_);
    restart();
}

void Particles::restart() {
    particles_.clear();
    elapsed_ = owed_ = 0;
    emitting_ = true;
    setAnimating(true);
}

void Particles::animate(double dt) {
    for (Particle& particle : particles_) move(particle, float(dt));
    // Comes before `emit`, which counts the living to see how much room there is.
    std::erase_if(particles_, [](const Particle& particle) { return particle.age >= particle.life; });
    if (emitting_) emit(dt);
    if (!finished()) return;
    setAnimating(false);
    if (removesWhenFinished) remove();
}

void Particles::emit(double dt) {
    // The part of this step in which the emitter is open: with a duration of 1, 0.95 elapsed and a
    // step of 0.1 it is 0.05.
    const double open = style.duration ? std::clamp(*style.duration - elapsed_, 0.0, dt) : dt;
    elapsed_ += dt;
    emitting_ = !style.duration || elapsed_ < *style.duration;
    // The clock has moved on by now, so an emitter without life still finishes. A life of 0 would
    // also divide the rate below.
    if (style.life.value <= 0) return;

    const bool burst = style.duration == 0;
    // A burst owes everything at once, as its `open` is 0. Without a rate, a count of 100 and a
    // life of 2 s make 50 a second, which keeps about 100 alive.
    owed_ += burst ? style.count : open * style.rate.value_or(float(style.count) / style.life.value);
    const double room = std::max<double>(0, style.count - std::ssize(particles_));
    const int births = int(std::clamp(owed_, 0.0, room));
    // Only the fraction is carried over. Whole births that found no room are dropped: with 3.4
    // owed and room for 2, 0.4 stays.
    owed_ -= std::floor(owed_);
    const Point here = toWorld(Point{});
    for (int i = 0; i < births; ++i) {
        // Spread over the step, so that a fast stream doesn't come in clumps.
        const double age = dt - open * (i + 1) / births;
        // The variance can bring a life down to 0 or less. Such a particle is left out, so
        // `lookOf` never divides by 0.
        if (Particle particle = newParticle(here); particle.life > 0) move(particles_.emplace_back(particle), age);
    }
}

Particles::Particle Particles::newParticle(Point birthplace) const {
    const auto ramp = [](ParticleStyle::Spread start, const std::optional<ParticleStyle::Spread>& end) {
        const float from = drawn(start);
        return Ramp{from, end ? drawn(*end) : from};
    };
    // Drawn ahead because both are used twice: the angle sets the velocity and the start of the
    // orbit, the life scales the orbit's end.
    const float life = drawn(style.life), angle = drawn(style.angle);
    const Color color = drawn(style.color, style.colorVariance);
    return {.life = life,
            .birthplace = birthplace,
            .pos = {drawn({0, style.area.x}), drawn({0, style.area.y})},
            .velocity = heading(angle) * drawn(style.speed),
            .radialAcceleration = drawn(style.radialAcceleration),
            .tangentialAcceleration = drawn(style.tangentialAcceleration),
            .radius = ramp(style.radius.value_or(ParticleStyle::Spread{}), style.endRadius),
            .angle = {angle, angle + drawn(style.orbit) * life},
            .size = ramp(style.size, style.endSize),
            .spin = ramp(style.spin, style.endSpin),
            .color = color,
            .endColor = style.endColor ? drawn(*style.endColor, style.colorVariance) : color.withAlpha(0)};
}

void Particles::move(Particle& particle, float dt) const {
    particle.age += dt;
    // With a radius, `lookOf` finds the place from the share of life alone, so only the age counts
    // here.
    if (style.radius) return;
    Point pull = style.gravity;
    // At the very centre there is no direction outwards, and its length of 0 would divide.
    if ((particle.radialAcceleration != 0 || particle.tangentialAcceleration != 0) && particle.pos != Point{}) {
        const Point out = particle.pos / particle.pos.length();
        pull += out * particle.radialAcceleration + Point{out.y, -out.x} * particle.tangentialAcceleration;
    }
    // Exact for a steady pull, however long the step: from rest, a pull of 10 over 1 s gives a way
    // of 5. The velocity must change after the place.
    particle.pos += (particle.velocity + pull * (dt / 2)) * dt;
    particle.velocity += pull * dt;
}

Particles::Look Particles::lookOf(const Particle& particle, const Affine& fromWorld) const {
    // A newborn can be moved past its life and is drawn once before the next step drops it.
    const float share = std::min(1.f, particle.age / particle.life);
    Point place = style.origin + particle.pos;
    if (style.radius) place += heading(particle.angle.at(share)) * particle.radius.at(share);
    // Keeps a particle where it was born in the world although the emitter moves on; attached ones
    // go along with it.
    if (!style.attached) place += fromWorld(particle.birthplace);
    Color color = Color::mix(particle.color, particle.endColor, share);
    if (particle.age < style.fadeIn) color = Color::mix(color.withAlpha(0), color, particle.age / style.fadeIn);
    return {place, std::max(0.f, particle.size.at(share)), particle.spin.at(share), color};
}

std::vector<Particles::Look> Particles::looks() const {
    const Affine back = toWorld().inverse();
    std::vector<Look> all;
    all.reserve(particles_.size());
    for (const Particle& particle : particles_) all.push_back(lookOf(particle, back));
    return all;
}

void Particles::draw(Renderer& renderer, const Paint& paint) {
    const Paint common = paint.blended(style.additive ? Blend::additive : Blend::normal);
    const Size shape = style.picture.size();
    const float height = shape.width > 0 ? shape.height / shape.width : 1;
    // One unit wide and centred, so that scaling by the size gives the width; a picture of 64 by
    // 32 gets a height of 0.5.
    const Rect box{{-0.5, -height / 2}, {1, height}};
    for (const Look& look : looks()) {
        const Point up = heading(look.spin) * look.size;
        const Paint own = common.placed({up.y, -up.x, up.x, up.y, look.pos.x, look.pos.y}).tinted(look.color);
        if (style.picture)
            renderer.draw(own, style.picture, box);
        else
            renderer.fill(own, box);
    }
}
