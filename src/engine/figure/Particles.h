#pragma once

#include "engine/figure/ParticleStyle.h"
#include "engine/scene/Node.h"

// An emitter of particles at its `pos`. It starts by itself, and is finished when it has stopped emitting and its last
// particle has died; with a missing file that is at the first frame.
class Particles : public Node {
public:
    explicit Particles(std::string_view file) : file_(file) {}

    ParticleStyle style;  // the file's, for this emitter alone to change at any time
    bool removesWhenFinished = false;

    void stop() { emitting_ = false; }  // those that live go on to their end
    void restart();                     // without those that live
    bool finished() const { return !emitting_ && particles_.empty(); }

    // A particle as it is drawn now, in the emitter's space.
    struct Look {
        Point pos;
        float size, spin;
        Color color;
    };
    std::vector<Look> looks() const;

    void draw(Renderer&, const Paint&) override;

protected:
    void init() override;
    void animate(double dt) override;

private:
    struct Ramp {
        float from = 0, to = 0;
        float at(float share) const { return from + (to - from) * share; }
    };
    struct Particle {
        float age = 0, life = 0;
        Point birthplace;  // where the emitter was, in world space
        Point pos, velocity;
        float radialAcceleration = 0, tangentialAcceleration = 0;
        Ramp radius, angle, size, spin;
        Color color, endColor;
    };

    void emit(double dt);
    Particle newParticle(Point birthplace) const;
    void move(Particle&, float dt) const;
    Look lookOf(const Particle&, const Affine& fromWorld) const;

    std::string file_;
    std::vector<Particle> particles_;
    double elapsed_ = 0;
    double owed_ = 0;  // the share of the next particle that is due already
    bool emitting_ = false;
};
