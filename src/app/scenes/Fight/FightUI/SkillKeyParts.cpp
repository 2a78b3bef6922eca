/*
 * Keeps the arithmetic and the small nodes that show a skill's cooldown and readiness. The owner
 * advances its time with tickedCooldown() and hands the result to cooldownPercent() and
 * CooldownDigits, which keep no clock of their own.
 */
#include "app/scenes/Fight/FightUI/SkillKeyParts.h"

#include <cmath>

#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "engine/device/HostBridge.h"
#include "engine/draw/Pictures.h"
#include "engine/draw/Sprite.h"
#include "engine/figure/Particles.h"

namespace {

constexpr float digitAdvance = 15;
constexpr float orbitRadius = 50;

std::string pictureOf(char digit) {
    return std::string("Img/Fight/countnum/") + digit + ".png";
}

void passTintOn(Node& node) {
    node.passesTint = true;
    for (const auto& child : node.drawOrder()) passTintOn(*child);
}

}  // namespace

double tickedCooldown(double gathered, double whole) {
    // Rounding to thousandths stops drift: three ticks give 0.6, not 0.6000000000000001. Fifty
    // ticks thus meet 10 exactly, and a test for full holds on time.
    return std::min(std::round((gathered + cooldownTick) * 1000) / 1000, whole);
}

double cooldownPercent(double gathered, double whole) {
    // The small subtraction keeps noise from adding a percent: 2.0000000001 stays 2. A cooldown of
    // no length counts as full.
    return whole > 0 ? std::ceil(gathered * 100 / whole - 1e-6) : 100;
}

void CooldownDigits::init() {
    wanted_ = the<FightDirector>().getFightNewbieStep() != FightDirector::crystalTutorialStep;
    visible = false;
    for (char digit = '0'; digit <= '9'; ++digit) the<Pictures>().get(pictureOf(digit));  // now, not in the fight
}

void CooldownDigits::show(double gathered, double whole) {
    visible = wanted_ && gathered < whole;
    // With 0.2 seconds left this gives 1; with exactly 3 left it gives 4.
    const int seconds = int(whole - gathered) + 1;
    // Pictures are rebuilt only when the number changes. While hidden, value_ isn't touched, so it
    // still matches the children.
    if (!visible || std::exchange(value_, seconds) == seconds) return;
    removeChildren();
    const std::string digits = std::to_string(seconds);
    // Centres the row: two digits stand at -7.5 and 7.5, a single one at 0.
    for (float x = -digitAdvance * float(digits.size() - 1) / 2; char digit : digits)
        add<Sprite>(pictureOf(digit)).pos.x = std::exchange(x, x + digitAdvance);
}

// Once, so that its files are read now, not in the fight.
void ReadyGlow::init() {
    setLit(true);
    setLit(false);
}

void ReadyGlow::setLit(bool on) {
    if (on == lit()) return;
    removeChildren();
    if (!on) return;
    if (the<HostBridge>().isAndroid()) {
        add<Sprite>(ringPicture_).run(forever(seq(fadeOut(0.8), fadeIn(0.8))));
        return;
    }
    Node& arm = add<Node>();
    arm.add<Particles>(sparks_).pos.x = -orbitRadius;
    // One turn takes 0.9 seconds.
    arm.run(forever(rotateBy(0.6, 240)));
}

// The flags are set on every call, so children added since the last one are tinted too.
void tintWhole(Node& node, Color color) {
    passTintOn(node);
    node.tint = color;
}
