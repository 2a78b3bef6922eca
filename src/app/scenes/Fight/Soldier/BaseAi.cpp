#include "app/scenes/Fight/Soldier/BaseAi.h"

#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"

namespace {

constexpr int middleRow = 2;

BaseSoldier* ifLiving(const Weak<BaseSoldier>& unit) {
    return unit && !unit->getBDead() ? unit.get() : nullptr;
}

// From one column to another, both included.
BaseSoldier* obstacleIn(int row, int column, int otherColumn) {
    const auto [left, right] = std::minmax(column, otherColumn);
    for (BaseSoldier* obstacle : the<FightDirector>().getHinderArr()) {
        const auto cell = obstacle->cell();
        if (!obstacle->getBDead() && cell && cell->y == row && cell->x >= left && cell->x <= right) return obstacle;
    }
    return nullptr;
}

}  // namespace

void BaseAi::startSearch() {
    if (locked()) return;
    if (BaseSoldier* forced = getForcedTarget()) searchingTarget_ = forced;
    BaseSoldier* target = ifLiving(searchingTarget_);
    if (!target)
        target = the<FightDirector>().getCurLineCanAttack(owner_);
    else if (!FightDirector::getTwoBInALine(owner_, *target))
        target = nullptr;
    if (target ? stepAlongRow(*target) : stepAcrossRows()) owner_.doEvent(SoldierEvent::tosearch);
}

bool BaseAi::stepAlongRow(BaseSoldier& target) {
    searchingTarget_ = target;
    rowsTried_ = 0;
    const Cell from = *owner_.cell();
    const Cell to{std::clamp(from.x + (target.pos.x > owner_.pos.x ? 1 : -1), 1, Cell::columns), from.y};
    if (!owner_.isArmy() && obstacleIn(to.y, from.x, to.x)) return wait();
    owner_.setReverse(target.pos);
    addPos(to);
    owner_.moveByVPoint(to, [this] { startSearch(); });
    return true;
}

bool BaseAi::stepAcrossRows() {
    const FightDirector& director = the<FightDirector>();
    const BaseSoldier* forced = getForcedTarget();
    const auto from = owner_.cell(), target = forced ? forced->cell() : director.getVSearchPos(owner_);
    if (!from || !target || from->y == target->y) resetAi();
    if (!from || !target) return wait();

    Cell to{from->x, from->y + std::clamp(target->y - from->y, -1, 1)};
    // The last of a side waits in the middle row, so that two who seek each other don't swap rows for ever.
    const bool last = !forced && director.getAlliesArr(owner_).size() == 1;
    if (last && !(from->y == middleRow && breaksStandstill())) to.y = middleRow;
    if (BaseSoldier* obstacle = obstacleIn(to.y, to.x, to.x)) {
        if (!breaksStandstill()) return wait();
        owner_.underAtker = obstacle;
        owner_.doAttackEvent();
        return false;
    }
    if (letsOthersCome(from->y)) return wait();
    addPos(to);
    const Point centre = FightDirector::getRealPos(to.x, to.y);
    if (owner_.pos == centre) return wait();
    owner_.moveByVPoint(to, [this] {
        resetAi();
        startSearch();
    });
    return true;
}

// Two ranks that walk in step would swap rows for ever: when more rows than there are have proved empty, the
// army's sits one step out.
bool BaseAi::letsOthersCome(int row) {
    rowsTried_ += std::exchange(lastRow_, row) != row;
    if (rowsTried_ <= Cell::rows || !owner_.isArmy()) return false;
    rowsTried_ = 0;
    setAiLockByTime(owner_.walkingTime(FightData::CellDis));
    return true;
}

bool BaseAi::wait() {
    owner_.waitForAttack();
    return false;
}

// When both sides wait for each other, the army makes the first move.
bool BaseAi::breaksStandstill() const {
    return owner_.isArmy() && the<FightDirector>().atStandstill();
}

void BaseAi::setAiLockByTime(double seconds) {
    bLock_ = true;
    resetAi();
    lastLock_ = owner_.after(seconds, [this] { bLock_ = false; });
}

void BaseAi::setForceTarget(BaseSoldier* taunter) {
    forceTarget_ = taunter;
}

BaseSoldier* BaseAi::getForcedTarget() const {
    return ifLiving(forceTarget_);
}

void BaseAi::addSelfPos() {
    claim_ = owner_.cell();
    rowsTried_ = 0;
}
