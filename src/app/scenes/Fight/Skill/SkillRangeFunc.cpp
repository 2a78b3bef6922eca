/*
 * Answers where a unit's skills land, by narrowing lists that the director supplies for one side
 * or the other. Row and column searches compare the cell a unit reports, while patterns turn
 * offsets into grid cells and ask the director which units overlap them. Picks and rankings then
 * run a measure over such a list, and the random draws take from a copy of it. Facing enters as a
 * step of 1 or -1, so one formula serves both directions. The obstacle flag must be set before a
 * search that obeys it, since it is read at each call.
 */
#include "app/scenes/Fight/Skill/SkillRangeFunc.h"

#include "app/scenes/Fight/FightCommon/FightDirector.h"
#include "app/scenes/Fight/FightCommon/Stats/FightFactor.h"
#include "app/scenes/Fight/Soldier/BaseSoldier.h"

namespace {

using Measure = double (*)(BaseSoldier&);

constexpr int randomColumns = 6;
constexpr float beyondEdge = 100;  // where side bullets start
// The nearby pick leaves out units whose curHp is this much or more.
constexpr double tooSturdy = 1'000'000;

// The order matters, because callers slice it: the first four are the neighbours that share an
// edge, the fifth is the centre, and the corners come last.
const std::vector<Cell> block = {{-1, 0}, {1, 0}, {0, -1}, {0, 1}, {0, 0}, {-1, 1}, {1, 1}, {-1, -1}, {1, -1}};

double fullHp(BaseSoldier& unit) {
    return unit.getFightFactor().getRealHp();
}
double hpLeft(BaseSoldier& unit) {
    return unit.realBody().curHp;
}
double hpShare(BaseSoldier& unit) {
    return unit.getHpPer();
}
double attack(BaseSoldier& unit) {
    return unit.getFightFactor().getRealAttack();
}
double defence(BaseSoldier& unit) {
    return unit.getFightFactor().getRealDefence();
}
double magicDefence(BaseSoldier& unit) {
    return unit.getFightFactor().getRealMDefence();
}

// Works on its own copy and keeps the order, so callers can hand over a list with std::move and
// still rely on the director's order.
template <class Test>
Soldiers where(Soldiers units, Test test) {
    std::erase_if(units, [&](BaseSoldier* unit) { return !test(*unit); });
    return units;
}

// A unit without a cell is dropped before the test sees it, so the tests need no check of their
// own.
template <class Test>
Soldiers inCells(Soldiers units, Test test) {
    return where(std::move(units), [&](const BaseSoldier& unit) {
        const std::optional<Cell> cell = unit.cell();
        return cell && test(*cell);
    });
}

// `beats` decides ties as well: with <= the later of equals wins, with < the earlier.
template <class Beats, class Of>
BaseSoldier* best(const Soldiers& units, Beats beats, Of measure) {
    // Null means that nothing has been accepted yet, so the first unit gets in whatever its value
    // and the 0 in `record` is never compared. An empty list gives null.
    BaseSoldier* found = nullptr;
    double record = 0;
    for (BaseSoldier* unit : units) {
        const double value = measure(*unit);
        if (found && !beats(value, record)) continue;
        found = unit;
        record = value;
    }
    return found;
}

template <class Order>
Soldiers firstBy(Soldiers units, int num, Order order, Measure measure) {
    // Stable, so units of equal value stay in the order they came in and the cut below is
    // predictable.
    std::ranges::stable_sort(units, order, [measure](BaseSoldier* unit) { return measure(*unit); });
    // A negative `num` is raised to 0 first, as it would otherwise become a huge size_t. Asking
    // for 5 out of 3 units gives the 3.
    units.resize(std::min(units.size(), size_t(std::max(num, 0))));
    return units;
}

template <class T>
T takeAny(std::vector<T>& pool) {
    // The pool must not be empty, or the range would end at -1 and there would be nothing to point
    // at.
    const auto drawn = pool.begin() + the<FightDirector>().random(0, std::ssize(pool) - 1);
    // Copied before the erase, which invalidates the iterator.
    const T taken = *drawn;
    pool.erase(drawn);
    return taken;
}

// Each draw leaves the pool, so nothing is drawn twice. A `num` of 0 or less gives an empty list.
template <class T>
std::vector<T> drawFrom(std::vector<T> pool, int num) {
    std::vector<T> drawn;
    while (std::ssize(drawn) < num && !pool.empty()) drawn.push_back(takeAny(pool));
    return drawn;
}

// At most half of them come by chance; the next in the list make up a count that is drawn first.
Soldiers drawWithTopUp(Soldiers pool, int maxNum) {
    const int64_t count = the<FightDirector>().random(1, maxNum);
    // Each draw also shrinks the pool, so the loop stops when the two halves meet. With 4 units
    // and a maxNum of 3, two are drawn; a count of 3 then adds the first unit left over, and a
    // count of 1 still leaves two.
    Soldiers drawn;
    while (std::ssize(drawn) < maxNum && drawn.size() < pool.size()) drawn.push_back(takeAny(pool));
    for (BaseSoldier* unit : pool)
        if (std::ssize(drawn) < count) drawn.push_back(unit);
    return drawn;
}

// Cells that fall off the grid are left out, so a block around the corner {1, 1} has 4 cells
// instead of 9. Without a centre the loop never starts.
std::vector<Cell> around(std::optional<Cell> centre, const std::vector<Cell>& offsets) {
    std::vector<Cell> cells;
    for (size_t i = 0; centre && i < offsets.size(); ++i)
        if (const Cell cell{centre->x + offsets[i].x, centre->y + offsets[i].y}; cell.onGrid()) cells.push_back(cell);
    return cells;
}

// Holds the owner by reference, so the result is for use within the call that makes it.
auto distanceFrom(const BaseSoldier& owner) {
    return [&owner](const BaseSoldier& unit) { return distance(owner.pos, unit.pos); };
}

// Enemies have the last column as their own edge, the other side has column 1.
Point ownEdge(const BaseSoldier& owner, int row) {
    return FightData::getRealPos({owner.getSoldierGroupType() == SoldierGroupType::Enemy ? Cell::columns : 1, row});
}

}  // namespace

std::optional<Cell> SkillRangeFunc::ownCell() const {
    return owner_.cell();
}

int SkillRangeFunc::ahead() const {
    return owner_.forward();
}

Soldiers SkillRangeFunc::getAllOPPLiveArr(Obstacles obstacles) const {
    using Counted = FightDirector::Obstacles;
    // `always` overrides the flag, but nothing here can switch obstacles off while the flag is
    // set; `fighters` is the way to do that.
    const bool with = bContainHinder_ || obstacles == Obstacles::always;
    return the<FightDirector>().getOpponnetArr(owner_, with ? Counted::with : Counted::without);
}

Soldiers SkillRangeFunc::getAllSelfLiveArr() const {
    return the<FightDirector>().getAlliesArr(owner_);
}

// Asks for opponents without obstacles outright, whatever the flag says, which lets the measures
// read stats from each unit found.
Soldiers SkillRangeFunc::fighters(Among side) const {
    return side == Among::allies ? getAllSelfLiveArr()
                                 : the<FightDirector>().getOpponnetArr(owner_, FightDirector::Obstacles::without);
}

Soldiers SkillRangeFunc::getEffectiveArr(Soldiers units) {
    bool met = false;
    // Ordinary units pass without touching `met`. The first big boss entry finds it false and sets
    // it, and later ones are dropped: boss, a, proxy becomes boss, a.
    return where(std::move(units), [&](BaseSoldier& unit) { return !unit.getBBigBoss() || !std::exchange(met, true); });
}

// Obstacles in the list don't add to the count.
int SkillRangeFunc::getSoldierCntInArr(const Soldiers& units) {
    return int(std::ranges::count(units, false, &BaseSoldier::isHinder));
}

SkillRangeFunc::Banished SkillRangeFunc::getAllOPPAnotherDimension() const {
    Banished lists;
    // Counts a big boss too, although he goes into neither list. For a, boss, b, c the places are
    // 1 to 4, so `first` gets a and b, and `rest` gets c.
    int place = 0;
    for (BaseSoldier* unit : getAllOPPLiveArr())
        if (++place; !unit->getBBigBoss()) (place <= 3 ? lists.first : lists.rest).push_back(unit);
    return lists;
}

Soldiers SkillRangeFunc::getAllOPPLiveArrWithMyPosInYLine(int reach, Obstacles obstacles) const {
    const std::optional<Cell> own = ownCell();
    return inCells(getAllOPPLiveArr(obstacles), [&](Cell cell) {
        // Multiplying by the facing turns the column difference into a distance forward, and 0
        // keeps the owner's own column. At column 5, facing -1 with a reach of 2, columns 5, 4 and
        // 3 pass.
        return own && cell.y == own->y && (cell.x - own->x) * ahead() >= 0 && std::abs(cell.x - own->x) <= reach;
    });
}

Soldiers SkillRangeFunc::getAllOPPLiveArrWithMyPosInYX(int reach, int rows) const {
    const std::optional<Cell> own = ownCell();
    // The big boss is reduced to one entry after the cell test, so a proxy inside the band still
    // counts when the first entry of the boss stands outside it.
    return getEffectiveArr(inCells(getAllOPPLiveArr(), [&](Cell cell) {
        return own && std::abs(cell.y - own->y) <= rows && (cell.x - own->x) * ahead() >= 0 &&
               std::abs(cell.x - own->x) <= reach;
    }));
}

Soldiers SkillRangeFunc::getFrontAtkArr(int distance) const {
    // The offset follows the facing, and units already marked dead are removed, which the other
    // patterns don't do themselves.
    return where(inPattern(getAllOPPLiveArr(), ownCell(), {{distance * ahead(), 0}}),
                 [](const BaseSoldier& unit) { return !unit.getBDead(); });
}

Soldiers SkillRangeFunc::getOppLiveInLine(int row) const {
    return inCells(getAllOPPLiveArr(), [row](Cell cell) { return cell.y == row; });
}

Soldiers SkillRangeFunc::getOppLiveInSoldierLine() const {
    const std::optional<Cell> own = ownCell();
    return own ? getOppLiveInLine(own->y) : Soldiers();
}

Soldiers SkillRangeFunc::getRowOppArr(int column) const {
    return inCells(getAllOPPLiveArr(), [column](Cell cell) { return cell.x == column; });
}

SkillRangeFunc::FullestRow SkillRangeFunc::getAllOPPLiveArrMaxInLine() const {
    FullestRow fullest;
    for (int row = 1; row <= Cell::rows; ++row) {
        Soldiers units = inCells(fighters(Among::opponents), [row](Cell cell) { return cell.y == row; });
        // Only a strictly larger row replaces the record, which settles ties for the lower number.
        // With no opponents the result stays at row 1 with no units.
        if (units.size() > fullest.units.size()) fullest = {std::move(units), row};
    }
    // Set after the loop, because each new record resets the whole struct, and so that the edge is
    // valid even when no row had units.
    fullest.edge = ownEdge(owner_, fullest.row);
    return fullest;
}

// An owner off the grid gets its present position, so moving there leaves it in place.
Point SkillRangeFunc::getCurLineSidePos() const {
    const std::optional<Cell> own = ownCell();
    return own ? ownEdge(owner_, own->y) : owner_.pos;
}

void SkillRangeFunc::faceOpponents() const {
    // The point is one unit to the side, just enough to give a direction: enemies look towards
    // lower x, the others towards higher x.
    owner_.setReverse(owner_.pos + Point{owner_.getSoldierGroupType() == SoldierGroupType::Enemy ? -1 : 1, 0});
}

Soldiers SkillRangeFunc::inPattern(const Soldiers& candidates, std::optional<Cell> centre,
                                   const std::vector<Cell>& offsets) const {
    const std::vector<Cell> cells = around(centre, offsets);
    Soldiers found;
    // With candidates outside and cells inside, the result keeps the candidates' order and repeats
    // of one unit are neighbours. There is no break after a match, which is what allows the
    // repeats.
    for (BaseSoldier* unit : candidates)
        for (const Cell cell : cells)
            if (FightDirector::getSoldierBInRect(cell, *unit)) found.push_back(unit);
    return found;
}

Soldiers SkillRangeFunc::get4DirectionsArr(Arms arms) const {
    // The edge neighbours and the centre. Far arms lengthen the cross only along the row, to two
    // columns either way.
    std::vector<Cell> cross(block.begin(), block.begin() + 5);
    if (arms == Arms::far) cross.insert(cross.end(), {{2, 0}, {-2, 0}});
    return inPattern(getAllOPPLiveArr(Obstacles::always), ownCell(), cross);
}

Soldiers SkillRangeFunc::getNear3p3Arr(std::optional<Cell> centre) const {
    // An empty centre means the owner's cell. Passing on the cell of a target that has none
    // therefore searches around the owner, not nowhere.
    return inPattern(getAllOPPLiveArr(Obstacles::always), centre ? centre : ownCell(), block);
}

Soldiers SkillRangeFunc::getNear3p3AlliesArr() const {
    return inPattern(getAllSelfLiveArr(), ownCell(), block);
}

Soldiers SkillRangeFunc::getNear1RectOppArr(std::optional<Cell> centre) const {
    // Four offsets only, so the centre cell itself isn't searched.
    return inPattern(getAllOPPLiveArr(Obstacles::always), centre ? centre : ownCell(),
                     {block.begin(), block.begin() + 4});
}

Soldiers SkillRangeFunc::getFrontVShapeArr() const {
    // The row of the owner reaches two cells ahead, the rows beside it one. From {5, 2} facing -1
    // that is columns 5 to 3 in row 2, and columns 5 and 4 in rows 1 and 3.
    const int step = ahead();
    return inPattern(getAllOPPLiveArr(Obstacles::always), ownCell(),
                     {{0, 0}, {step, 0}, {2 * step, 0}, {0, 1}, {0, -1}, {step, 1}, {step, -1}});
}

Soldiers SkillRangeFunc::getFrontNumLineArr(int num, std::optional<int> row) const {
    std::optional<Cell> start = ownCell();
    // Replaces only the row; the column stays the owner's, and an owner without a cell still gets
    // an empty result.
    if (start && row) start->y = *row;
    std::vector<Cell> line;
    // Starts at 0, so the start cell comes on top of `num`: 2 gives three cells. The cap keeps a
    // large `num` from building offsets that can't be on the grid.
    for (int i = 0; i <= std::min(num, Cell::columns); ++i) line.push_back({i * ahead(), 0});
    return inPattern(getAllOPPLiveArr(Obstacles::always), start, line);
}

// Anchored in row 1, so the offsets 0 to 2 cover rows 1 to 3. A `beside` column off the grid
// simply drops out.
Soldiers SkillRangeFunc::twoColumns(int column, int beside) const {
    return inPattern(getAllOPPLiveArr(Obstacles::always), Cell{column, 1},
                     {{0, 0}, {0, 1}, {0, 2}, {beside, 0}, {beside, 1}, {beside, 2}});
}

Soldiers SkillRangeFunc::get23OppArrBySoldier(const BaseSoldier& target) const {
    const std::optional<Cell> cell = target.cell();
    // The second column lies away from the owner. With the owner to the left of a target in column
    // 4, these are columns 4 and 5.
    return cell ? twoColumns(cell->x, owner_.pos.x <= target.pos.x ? 1 : -1) : Soldiers();
}

Soldiers SkillRangeFunc::get23OppArrByVp(Cell cell) const {
    // The comparison is turned round here, so the second column lies towards the owner: with the
    // owner to the left of column 4, columns 4 and 3.
    return twoColumns(cell.x, owner_.pos.x > FightData::getRealPos(cell).x ? 1 : -1);
}

BaseSoldier* SkillRangeFunc::getRecentlyOPPPersonInYLine(int reach) const {
    // At equal distance the later unit wins, whereas the nearest of the whole row below goes to
    // the earlier one.
    return best(getAllOPPLiveArrWithMyPosInYLine(reach), std::less_equal(), distanceFrom(owner_));
}

BaseSoldier* SkillRangeFunc::getLineNearestSoldier() const {
    return best(getOppLiveInSoldierLine(), std::less(), distanceFrom(owner_));
}

BaseSoldier* SkillRangeFunc::getLineFarestSoldier() const {
    BaseSoldier* farthest = best(getOppLiveInSoldierLine(), std::greater(), distanceFrom(owner_));
    // If even the farthest stands exactly on the owner's position, so do all the others in the
    // row, and there is no direction to aim in.
    return farthest && farthest->pos != owner_.pos ? farthest : nullptr;
}

BaseSoldier* SkillRangeFunc::getMinHPOPPPerson() const {
    return best(fighters(Among::opponents), std::less_equal(), fullHp);
}

BaseSoldier* SkillRangeFunc::getMaxHPOPPPerson() const {
    return best(fighters(Among::opponents), std::greater_equal(), fullHp);
}

BaseSoldier* SkillRangeFunc::getOPPMinCurHpSolder() const {
    return best(fighters(Among::opponents), std::less(), hpLeft);
}

BaseSoldier* SkillRangeFunc::getMinHPOPPPersonNearby() const {
    // Starts from the list that obeys the obstacle flag, unlike the picks built on `fighters`.
    const auto isPrey = [&](BaseSoldier& unit) { return owner_.inReach(unit) && unit.curHp < tooSturdy; };
    return best(where(getAllOPPLiveArr(), isPrey), std::less(), hpLeft);
}

BaseSoldier* SkillRangeFunc::getSelfMinHpSolder() const {
    // By share, a unit with 40 of 100 comes before one with 30 of 50.
    return best(getAllSelfLiveArr(), std::less(), hpShare);
}

BaseSoldier* SkillRangeFunc::getMaxAttackPerson(Among side) const {
    return best(fighters(side), std::greater_equal(), attack);
}

BaseSoldier* SkillRangeFunc::getMinDefendSoldier() const {
    return best(fighters(Among::opponents), std::less(), defence);
}

BaseSoldier* SkillRangeFunc::getMinMDefendSoldier() const {
    return best(fighters(Among::opponents), std::less(), magicDefence);
}

BaseSoldier* SkillRangeFunc::getMaxDefendSoldier() const {
    return best(fighters(Among::opponents), std::greater(), defence);
}

BaseSoldier* SkillRangeFunc::getMaxMDefendSoldier() const {
    return best(fighters(Among::opponents), std::greater(), magicDefence);
}

BaseSoldier* SkillRangeFunc::getCanAttackSoldier() const {
    return owner_.getSoldierTarget();
}

Soldiers SkillRangeFunc::getMaxAttackOppArr(int num, Among side) const {
    return firstBy(fighters(side), num, std::greater(), attack);
}

Soldiers SkillRangeFunc::getMinHpNumOpp(int num) const {
    // Obeys the obstacle flag, so obstacles can take places in this ranking while it is set.
    return firstBy(getAllOPPLiveArr(), num, std::less(), hpShare);
}

Soldiers SkillRangeFunc::getMinMDefenceNumOpp(int num) const {
    return firstBy(fighters(Among::opponents), num, std::less(), magicDefence);
}

Soldiers SkillRangeFunc::getMinHpNumAllies(int num) const {
    return firstBy(getAllSelfLiveArr(), num, std::less(), hpShare);
}

Soldiers SkillRangeFunc::getNumOpp(int num) const {
    Soldiers all = getAllOPPLiveArr();
    // When everybody fits, the list goes back undrawn in the director's order; the draw for allies
    // shuffles even then.
    return std::ssize(all) <= num ? all : drawFrom(std::move(all), num);
}

Soldiers SkillRangeFunc::getRandomNumAllies(int num) const {
    return drawFrom(getAllSelfLiveArr(), num);
}

Soldiers SkillRangeFunc::getRandomNumSoldier(int maxNum) const {
    return drawWithTopUp(getAllOPPLiveArr(), maxNum);
}

Soldiers SkillRangeFunc::getRadomNumAllies(int maxNum) const {
    return drawWithTopUp(getAllSelfLiveArr(), maxNum);
}

std::vector<Cell> SkillRangeFunc::getNear3p3PosArr(std::optional<Cell> centre) const {
    return around(centre ? centre : ownCell(), block);
}

std::vector<Cell> SkillRangeFunc::getRandomPos(int num) {
    std::vector<Cell> cells;
    for (int row = 1; row <= Cell::rows; ++row)
        for (int column = 1; column <= randomColumns; ++column) cells.push_back({column, row});
    // Drawn from a list of distinct cells, so no cell comes twice, and a `num` above the total
    // gives them all in random order.
    return drawFrom(std::move(cells), num);
}

Cell SkillRangeFunc::getRandomPosInX(int min, int max) {
    return {int(the<FightDirector>().random(min, max)), 2};
}

Point SkillRangeFunc::getSideBulletOriPos() const {
    return owner_.isArmy() ? FightData::getRealPos({1, 2}) - Point{beyondEdge, 0}
                           : FightData::getRealPos({Cell::columns, 2}) + Point{beyondEdge, 0};
}

void SkillRangeFunc::setSolderInLine(const Soldiers& first, const Soldiers& rest) const {
    // Half the distance between two rows, used as the tolerance in both directions. With rows 100
    // apart, a unit 30 off the centre of row 2 still belongs to row 2.
    const float near = (FightData::getRealPos({1, 2}).y - FightData::getRealPos({1, 1}).y) / 2;
    // Stays 1 when the owner is near no row.
    int row = 1;
    for (int y = 1; y <= Cell::rows; ++y)
        if (std::abs(FightData::getRealPos({1, y}).y - owner_.pos.y) < near) row = y;

    // Units of `first` don't block cells merely by being in `first`, since they are about to be
    // moved.
    Soldiers inTheWay = getAllSelfLiveArr();
    inTheWay.insert(inTheWay.end(), rest.begin(), rest.end());
    std::vector<Point> free;
    for (int i = 0; i < Cell::columns; ++i) {
        // Begins at the far end of the field in the owner's facing and comes back, so the first
        // units pulled land farthest ahead.
        const Point centre = FightData::getRealPos({ahead() > 0 ? Cell::columns - i : 1 + i, row});
        const auto standsThere = [&](const BaseSoldier* unit) {
            return std::abs(unit->pos.x - centre.x) < near && std::abs(unit->pos.y - centre.y) < near;
        };
        if (std::ranges::none_of(inTheWay, standsThere)) free.push_back(centre);
    }
    // Five units and two free cells give the cells 0, 0, 1, 1, and the fifth unit stays where it
    // is. A unit that refuses to be displaced still uses up its place.
    for (size_t i = 0; i < std::min(first.size(), free.size() * 2); ++i) setDemensionPos(*first[i], free[i / 2]);
}

void SkillRangeFunc::setDemensionPos(BaseSoldier& unit, Point point) {
    if (!unit.isHelp() && !unit.getImmuneDemension()) unit.pos = point;
}
