/*
 * Moves a figure across the field in fixed ticks. `launch` creates the figure and starts the
 * timer, each `update` hands over to the subclass's `tick`, and that can move with `flyAt` or
 * `stepBy`, which tell whether it has arrived. `launch` has to come before `flyAt`, which turns
 * the figure and needs the speed.
 */
#include "app/scenes/Fight/Effects/Projectile.h"

#include <cmath>

#include "app/Data/Rules/HFunc.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"
#include "engine/base/Format.h"

namespace {

constexpr double tickTime = 0.02;
constexpr float closeEnough = 12;

}  // namespace

Projectile::Projectile(BaseSoldier& atker, BaseSoldier* target) : atker_(atker), underAtker_(target) {}

void Projectile::launch(std::string_view animation, float facing, double speed) {
    const std::string id = HFunc::getDefaultLeaderIdByAnimId(atker_->id);
    bulletSp = &add<Figure>(formatText("Img/Fight/armature/Skill/%sskill/%sskill.ExportJson", id, id));
    bulletSp->scaleX = facing;
    bulletSp->play(animation);
    speed_ = speed;
    every(tickTime, [this] { update(); });
}

void Projectile::update() {
    // The weak reference is empty once the shooter is gone; then the projectile goes too.
    atker_ ? tick(*atker_) : remove();
}

double Projectile::stepLength() const {
    return speed_ * tickTime;
}

bool Projectile::flyAt(const BaseSoldier& target, float goalX) {
    const Point way = target.getBShotPos() - pos;
    // A target straight above or below would divide by zero, so the last rotation stays. The slope
    // is the same for opposite directions: left or right comes from `facing` alone.
    if (way.x != 0) bulletSp->rotation = float(-std::atan(way.y / way.x) * 360 / 6.28);
    // One that has met the body has arrived, wherever the body has gone meanwhile.
    if (way.length() <= stepLength()) {
        pos += way;
        return true;
    }
    return stepBy(way * (stepLength() / way.length()), goalX);
}

bool Projectile::stepBy(Point step, float goalX) {
    pos += step;
    const float beyond = pos.x - goalX;
    // The product is positive once the column lies behind in the direction of flight. With the
    // goal at 300 and a step of 10, 292 is near enough, and 315 has passed it.
    return std::abs(beyond) < closeEnough || beyond * step.x > 0;
}
