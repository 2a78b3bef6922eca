/*
 * Chooses whom a fighter attacks and moves it: walks between cells, sprints, pushes and
 * banishments by skills. A fighter's own place is pos, while armNode->pos shifts just its figure,
 * so that two can share a cell without covering each other. The last target is remembered in
 * underAtker and preferred by later searches. Walks, pushes and the two figure glides are held in
 * separate handles, and a new movement first stops those it would conflict with.
 */
#include "app/Data/Rules/HFunc.h"
#include "app/scenes/Fight/Buff/BuffCheck.h"
#include "app/scenes/Fight/Effects/DoOneEffect.h"
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/Stats/FightFactor.h"
#include "app/scenes/Fight/Skill/BaseSkill.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"
#include "app/scenes/Fight/Talent/BaseGift.h"

namespace {

constexpr Point frontPlace{0, -40}, backPlace{0, 40};  // in a cell that two share
constexpr Point elbowRoom{55, 0};                      // and for two foes, so that their blows meet
constexpr int longestSprint = 5;                       // cells
constexpr double restAfterSprint = 0.2;

// Ranks who stands in front: 1 for an enemy, 2 for an army fighter, 3 for an enemy leader, 4 for
// an army leader.
int getPosWeight(const BaseSoldier& unit) {
    return 1 + unit.isArmy() + 2 * unit.getBLeader();
}

// The floor of 1 avoids a division by zero: 120 units at speed 0 take 120 s.
double travelTime(double distance, double speed) {
    return distance / std::max(speed, 1.0);
}

}  // namespace

// An obstacle from the director's own list is considered when no soldier is found and the caller
// did not ask for soldiers alone.
BaseSoldier* BaseSoldier::getAttackTarget(Targets targets, Reach reach) {
    BaseSoldier* soldier = getSoldierTarget(reach);
    return soldier || targets == Targets::soldiers ? soldier : getHinderTarget();
}

// Tries the forced target, then the last one, then the nearest in its row, and with
// Reach::anywhere the nearest in other rows if its own is empty.
BaseSoldier* BaseSoldier::getSoldierTarget(Reach reach) {
    // A forced target out of reach gives null rather than another choice, so the fighter does not
    // turn to someone else.
    if (BaseSoldier* forced = baseAi.getForcedTarget()) {
        if (!inReach(*forced)) return nullptr;
        underAtker = forced;
        return forced;
    }
    BaseSoldier* last = HFunc::isSoldierValid(underAtker.get()) && inReach(*underAtker) ? underAtker.get() : nullptr;
    if (last && !last->isHinder()) return last;

    using enum FightDirector::Obstacles;
    Soldiers reached = the<FightDirector>().getOpponnetArr(*this, reach == Reach::ownRow ? with : without);
    std::erase_if(reached, [&](const BaseSoldier* unit) { return unit->getBDead() || !inReach(*unit); });
    Soldiers inRow = reached;
    std::erase_if(inRow, [&](const BaseSoldier* unit) { return !FightDirector::getTwoBInALine(*this, *unit); });
    // A wall shields nobody who stands within reach behind it.
    if (!std::ranges::all_of(inRow, &BaseSoldier::isHinder)) std::erase_if(inRow, std::mem_fn(&BaseSoldier::isHinder));
    BaseSoldier* nearest = getNearestTarget(inRow.empty() && reach == Reach::anywhere ? reached : inRow);
    // Past the early return, last can only be a wall. It is kept unless a real soldier was found,
    // so the fighter does not switch from wall to wall.
    underAtker = last && (!nearest || nearest->isHinder()) ? last : nearest;
    return underAtker.get();
}

BaseSoldier* BaseSoldier::getHinderTarget() {
    for (BaseSoldier* obstacle : the<FightDirector>().getHinderArr())
        if (!obstacle->getBDead() && FightDirector::getTwoBInALine(*this, *obstacle) && inReach(*obstacle)) {
            underAtker = obstacle;
            return obstacle;
        }
    return nullptr;
}

// Candidates farther than 2000 are ignored, and of two equally near the later one wins. An empty
// list gives null.
BaseSoldier* BaseSoldier::getNearestTarget(const Soldiers& candidates) const {
    BaseSoldier* nearest = nullptr;
    float best = 2000;
    for (BaseSoldier* candidate : candidates)
        if (const float apart = distance(pos, candidate->pos); apart <= best) {
            best = apart;
            nearest = candidate;
        }
    return nearest;
}

// No distance between the two counts as out of reach.
bool BaseSoldier::inReach(const BaseSoldier& other) const {
    const auto cells = FightDirector::getTwoSoldierVDis(*this, other);
    return cells && *cells <= atkRange;
}

void BaseSoldier::searchTarget() {
    if (bDead_ || searchLock_) return;
    if (getAttackEventBlock() || baseSkill_->getSkillBRunning() || baseAi.locked())
        the<FightDirector>().noteMotion();  // it will walk soon
    else
        baseAi.startSearch();
}

// Figures are drawn facing left, so a negative scale turns them right. The size is kept by abs,
// and a point at the same x turns the figure left.
void BaseSoldier::setReverse(Point faced) {
    armature->scaleX = std::abs(armature->scaleX) * (faced.x > pos.x ? -1.f : 1.f);
}

void BaseSoldier::setReverseByV(Cell faced) {
    setReverse(FightData::getRealPos(faced));
}

SoldierDirection BaseSoldier::getDirection() const {
    return armature->scaleX > 0 ? SoldierDirection::LEFT : SoldierDirection::RIGHT;
}

// The way is measured from where the node stands when the outer function is called. Counting back
// from the goal lands exactly on it: from x 100 to 300, a share of 0.25 gives 300 - 200 * 0.75 =
// 150.
Action BaseSoldier::glide(double seconds, Point to) {
    return tweenFrom(seconds, [to](Node& node) -> Change {
        return [&node, to, way = to - node.pos](double share) { node.pos = to - way * (1 - share); };
    });
}

double BaseSoldier::walkingTime(double distance) const {
    return travelTime(distance, getFightFactor().getRealSpeed());
}

void BaseSoldier::moveByVPoint(Cell cell, Callback<> onArrival) {
    stopMove();
    resetAmaturePos();
    stopAttackTick();
    const Point to = FightData::getRealPos(cell);
    moveAction_ = run(seq(glide(walkingTime(distance(pos, to)), to), call([this, onArrival] {
                              // Clears the finished walk first, so that moveAction_ running
                              // further down can only mean that the calls in between began a new
                              // one.
                              stopMove();
                              stopMoveTick();
                              updateZorder();
                              onArrival();
                              autoAttackNearEnemy();
                              // When it could neither attack nor walk on, only its tick tries again.
                              if (!moveAction_.running() && !bDead_) startAttackTick();
                          })));
    startMoveTick();
    bStill_ = false;
    the<FightDirector>().noteMotion();
}

// Tells whether there was a walk to stop.
bool BaseSoldier::stopMove() {
    const bool walking = moveAction_.running();
    moveAction_.stop();
    return walking;
}

// Brings the figure back to the middle of its fighter at walking speed, unless armNode is locked.
// Both glides are stopped first since they move the same node.
void BaseSoldier::resetAmaturePos() {
    if (armNodeLock_) return;
    adaptAnim_.stop();
    resetAdaptAnim_.stop();
    if (armNode->pos != Point{}) resetAdaptAnim_ = armNode->run(glide(walkingTime(armNode->pos.length()), {}));
}

// Acts when exactly two stand still in the cell. An army leader left of a plain enemy gets {0,
// -40} - {55, 0} = {-55, -40} and the enemy {55, 40}; allies are parted in height alone. On equal
// weight the second stands in front.
void BaseSoldier::adaptOneRect() {
    const auto own = cell();
    const Soldiers pair = own ? the<FightDirector>().getOneRectStillArr(*own) : Soldiers();
    if (pair.size() != 2) return;
    const bool firstInFront = getPosWeight(*pair[0]) > getPosWeight(*pair[1]);
    const bool foes = pair[0]->isArmy() != pair[1]->isArmy();
    const Point apart = !foes ? Point{} : pair[0]->pos.x <= pair[1]->pos.x ? elbowRoom : -elbowRoom;
    pair[0]->runAdaptRectAnim((firstInFront ? frontPlace : backPlace) - apart);
    pair[1]->runAdaptRectAnim((firstInFront ? backPlace : frontPlace) + apart);
}

void BaseSoldier::runAdaptRectAnim(Point offset) {
    if (help_) return;
    if (adaptAnim_.running()) return adaptAnim_.stop();
    if (armNodeLock_) return;
    // This glide leads to the middle and would pull against the new one.
    resetAdaptAnim_.stop();
    if (armNode->pos != offset) adaptAnim_ = armNode->run(glide(walkingTime(distance(armNode->pos, offset)), offset));
}

// The direction is read once here and passed along, so turning on the way does not bend the
// sprint.
void BaseSoldier::sprintBySkill(Callback<BaseSoldier&> onMeet, double speed) {
    stopTicks();
    sprintStep(std::move(onMeet), speed, 1, forward());
}

// Each step covers one cell. Starting in column 3 with direction 1 it can reach column 8; the
// sixth step, or a cell off the grid, ends the sprint with a short rest.
void BaseSoldier::sprintStep(Callback<BaseSoldier&> onMeet, double speed, int step, int direction) {
    const auto from = cell();
    if (step > longestSprint || !from || !Cell{from->x + direction, from->y}.onGrid())
        return waitForAttack(restAfterSprint);
    const Cell to{from->x + direction, from->y};
    // Looks in the cell ahead, then in its own, both before and after the glide. It captures by
    // value because the arrival call uses it after this function has returned.
    const auto meets = [=, this] {
        BaseSoldier* opponent = the<FightDirector>().getOppOnVp(*this, to);
        if (!opponent) opponent = the<FightDirector>().getOppOnVp(*this, *from);
        if (!opponent) return false;
        waitForAttack(restAfterSprint);
        onMeet(*opponent);
        return true;
    };
    if (meets()) return;
    const Point centre = FightData::getRealPos(to);
    run(seq(glide(travelTime(distance(pos, centre), speed), centre), call([=, this] {
                if (!meets()) sprintStep(onMeet, speed, step + 1, direction);
            })));
}

bool BaseSoldier::getImmuneDemension() const {
    return baseGift_->getImmuneDemension() || buffCheck_->getImmuneDemension();
}

// The AI is locked for as long as the push lasts, so the fighter cannot walk off meanwhile: 300
// units at speed 600 lock it for 0.5 s.
void BaseSoldier::forceMoveBySkill(Point to, double speed) {
    if (getBFake() || isHinder() || help_ || getImmuneDemension()) return;
    const double seconds = travelTime(distance(pos, to), speed);
    stopMove();
    waitForAttack();
    baseAi.setAiLockByTime(seconds);
    forceMoveAction_.stop();
    forceMoveAction_ = run(seq(glide(seconds, to), call([this] { updateZorder(); })));
}

// The figure stays hidden until the effect calls back. A push still under way is stopped before
// fnc runs, and the damage comes last, if there is any and the attacker still exists.
void BaseSoldier::anotherDimension(Banishment banishment) {
    armature->visible = false;
    auto& effect = add<DoOneEffect>(banishment.armName, banishment.playName, [this, banishment] {
        stopMove();
        waitForAttack();
        baseAi.setAiLockByTime(1);
        armature->visible = true;
        forceMoveAction_.stop();
        banishment.fnc();
        if (banishment.atk > 0 && banishment.atker) underSkAtk(*banishment.atker, {banishment.atk, AtkType::Magic});
    });
    effect.pos = bHitPosition;
    effect.z = 100;
}
