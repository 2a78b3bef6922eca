#pragma once

// What the heroes' heads and the leader's skill buttons have in common.

#include <optional>

#include "engine/scene/Node.h"

// Cooldowns fill in ticks of this many seconds.
inline constexpr double cooldownTick = 0.2;
// One tick further, up to `whole`. It stays exact, however many ticks there have been.
double tickedCooldown(double gathered, double whole);
// A cooldown's circle, in whole percent.
double cooldownPercent(double gathered, double whole);

// The seconds that a cooldown has left, counted up to the next whole one; hidden when it is full.
class CooldownDigits final : public Node {
public:
    void show(double gathered, double whole);
    std::optional<int> value() const { return visible ? value_ : std::nullopt; }

private:
    void init() override;

    std::optional<int> value_;
    bool wanted_ = true;  // the tutorial of the crystals does without
};

// The light of a skill that can be released: a spark that circles it or, on Android, a ring that throbs.
class ReadyGlow final : public Node {
public:
    ReadyGlow(std::string_view ringPicture, std::string_view sparks) : ringPicture_(ringPicture), sparks_(sparks) {}

    void setLit(bool);
    bool lit() const { return !drawOrder().empty(); }

private:
    void init() override;

    std::string ringPicture_, sparks_;
};

// Tints a node and all that it holds.
void tintWhole(Node&, Color);
