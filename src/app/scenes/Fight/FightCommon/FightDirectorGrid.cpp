/*
 * Answers where units stand and whom they can reach. There are two measures of place: a rectangle
 * test on the real position, by which a unit can be found from two neighbouring cells, and the
 * unit's own cell, which is one or none. Searches along rows and the splash-like queries use
 * rectangles, while distances, claims and exact matches use cells. The geometry itself comes from
 * FightData, the units from the director's lists.
 */
#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"

namespace {

// Longer than two attack ticks, on which a unit with a foe in reach reports so.
constexpr double standstillTime = 1.2;

// The list is taken by value, so the filter works on its own copy.
Soldiers inRect(Cell cell, Soldiers units) {
    std::erase_if(units, [&](const BaseSoldier* unit) { return !FightDirector::getSoldierBInRect(cell, *unit); });
    return units;
}

}  // namespace

std::optional<Cell> FightDirector::getFTPos(Point point) {
    return FightData::getFTPos(point);
}

std::optional<Cell> FightDirector::getSoldierFTPos(const Node& node) {
    return getFTPos(node.pos);
}

Point FightDirector::getRealPos(int column, int row) {
    return FightData::getRealPos({column, row});
}

bool FightDirector::getSoldierBInRect(Cell cell, const Node& node) {
    return FightData::getRect(cell).contains(node.pos);
}

// A node off the grid shares a line with nobody, not even with another one off the grid.
bool FightDirector::getTwoBInALine(const Node& one, const Node& other) {
    const auto a = getSoldierFTPos(one), b = getSoldierFTPos(other);
    return a && b && a->y == b->y;
}

double FightDirector::getTwoSoldierDis(const Node& one, const Node& other) {
    return distance(one.pos, other.pos);
}

double FightDirector::getTwoVRealDis(Cell a, Cell b) {
    return distance(FightData::getRealPos(a), FightData::getRealPos(b));
}

std::optional<int> FightDirector::getTwoSoldierVDis(const BaseSoldier& one, const BaseSoldier& other) {
    const auto a = one.cell(), b = other.cell();
    if (!a || !b) return {};
    const int columns = std::abs(a->x - b->x), rows = std::abs(a->y - b->y);
    // A big boss is measured by columns alone, before the diagonal test, so it can be reached from
    // every row.
    if (one.getBBigBoss() || other.getBBigBoss()) return columns;
    if (columns != 0 && rows != 0) return {};
    const double apart = getTwoSoldierDis(one, other);
    // The real positions can be closer than the cells say: two columns apart, but only 1.3 CellDis
    // between the units, counts as 1.
    if (columns != 0 && apart / FightData::CellDis < 1.4) return 1;
    // The comparison adds 1 when the units stand farther apart than their cells' own positions:
    // two columns then count as 3. In one shared cell the result is 0 only if both stand on the
    // same point, else 1.
    return columns + rows + (apart > getTwoVRealDis(*a, *b));
}

// Columns are tried from 1 upwards for both sides, so the find isn't always the opponent nearest
// to the unit. Within one rectangle the order of the list decides. A unit without opponents gets
// null.
BaseSoldier* FightDirector::getLineCanAttack(int line, const BaseSoldier& unit) const {
    const Roster* opponents = opponentsOf(unit);
    for (int column = 1; opponents && column <= Cell::columns; ++column) {
        const Rect rect = FightData::getRect({column, line});
        for (const auto& opponent : opponents->live)
            if (opponent && rect.contains(opponent->pos)) return opponent.get();
    }
    return nullptr;
}

BaseSoldier* FightDirector::getCurLineCanAttack(const BaseSoldier& unit) const {
    const auto cell = unit.cell();
    return cell ? getLineCanAttack(cell->y, unit) : nullptr;
}

std::optional<Cell> FightDirector::getVSearchPos(const BaseSoldier& unit) const {
    const auto own = unit.cell();
    std::optional<Cell> nearest;
    for (int row = 1; own && row <= Cell::rows; ++row) {
        const BaseSoldier* opponent = getLineCanAttack(row, unit);
        const auto cell = opponent ? opponent->cell() : std::nullopt;
        // Distance is taken from the opponent's own cell, as overlapping rectangles may find it
        // from another row. The strict comparison keeps the earlier find on a tie, thus the one
        // from the lower row number.
        if (cell && (!nearest || std::abs(cell->y - own->y) < std::abs(nearest->y - own->y))) nearest = cell;
    }
    return nearest;
}

BaseSoldier* FightDirector::getOppOnVp(const BaseSoldier& unit, Cell cell) const {
    for (BaseSoldier* opponent : getOpponnetArr(unit))
        if (opponent->cell() == cell) return opponent;
    return nullptr;
}

// This list includes the dead, hence the test for them. It compares cells, not rectangles, so a
// unit is counted for one cell only.
Soldiers FightDirector::getOneRectStillArr(Cell cell, const BaseSoldier* except) const {
    Soldiers units = getAllSoldierArr();
    std::erase_if(units, [&](const BaseSoldier* unit) {
        return !unit->getBStill() || unit->getBDead() || unit == except || unit->cell() != cell;
    });
    return units;
}

Soldiers FightDirector::getOneRectAllSolider(Cell cell) const {
    return inRect(cell, getLiveSoldierArr());
}

Soldiers FightDirector::getOneRectAllOpp(Cell cell, const BaseSoldier& owner) const {
    return inRect(cell, getOpponnetArr(owner, Obstacles::without));
}

// The loop goes on after a standing enemy, because a dead boss further down the list outweighs it.
// A dead unit that can still revive counts as standing, a boss too. An empty list answers allDead.
FightDirector::Enemies FightDirector::checkAllEnemyDead() const {
    Enemies answer = Enemies::allDead;
    for (const BaseSoldier* enemy : getEnemyArr()) {
        if (!enemy->getBDead() || enemy->getCanRevive())
            answer = Enemies::standing;
        else if (enemy->getBBoss())
            return Enemies::bossDead;
    }
    return answer;
}

Cell FightDirector::getAppearDownPos() {
    std::vector<Cell> all;
    for (int row = 1; row <= Cell::rows; ++row)
        for (int column = 1; column <= Cell::columns; ++column) all.push_back({column, row});
    std::vector<Cell> free = all;
    for (const BaseSoldier* unit : getAllSoldierArr())
        if (const auto claim = unit->baseAi.claim()) std::erase(free, *claim);
    // With every cell claimed, the draw is made among all of them, so there is always an answer.
    return dice.pick(free.empty() ? all : free);
}

void FightDirector::resetSoldierTab() {
    for (BaseSoldier* unit : getAllSoldierArr()) unit->baseAi.removePos();
}

bool FightDirector::atStandstill() const {
    return getFSTime() - lastMotion_ > standstillTime + 1e-6;
}
