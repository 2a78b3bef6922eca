#pragma once

#include <optional>
#include <vector>

#include "app/scenes/Fight/FightCommon/FightData.h"
#include "app/scenes/Fight/Soldier/Soldiers.h"
#include "engine/base/Geometry.h"

// Whom and where one unit's skills reach, from its side, cell and facing. Lists are in the director's order unless they
// say otherwise, and good until the frame's end. Obstacles are among the opponents while the obstacle flag is set; the
// patterns always count them. Whatever is built around the cell of a unit that is off the grid is empty.
class SkillRangeFunc {
public:
    enum class Obstacles { byFlag, always };
    enum class Among { opponents, allies };
    enum class Arms { near, far };
    static constexpr int wholeRow = 100;

    struct FullestRow {
        Soldiers units;
        int row = 1;
        Point edge;  // that row's cell on the owner's own edge
    };
    struct Banished {
        Soldiers first, rest;  // places 1 to 3 of the opponents, and the others; never a big boss
    };

    explicit SkillRangeFunc(BaseSoldier& owner) : owner_(owner) {}

    void setBContainHinder(bool flag) { bContainHinder_ = flag; }  // each ATTACK sets it from its skill

    // Whole sides.
    Soldiers getAllOPPLiveArr(Obstacles = Obstacles::byFlag) const;
    Soldiers getAllOppEffectiveArr() const { return getEffectiveArr(getAllOPPLiveArr()); }
    Soldiers getAllSelfLiveArr() const;
    static Soldiers getEffectiveArr(Soldiers);  // with a big boss and his proxies as one
    static int getSoldierCntInArr(const Soldiers&);
    Banished getAllOPPAnotherDimension() const;

    // Rows ("lines") and columns.
    Soldiers getAllOPPLiveArrWithMyPosInYLine(int reach = wholeRow, Obstacles = Obstacles::byFlag) const;
    Soldiers getAllOPPLiveArrWithMyPosInYX(int reach, int rows) const;
    Soldiers getFrontAtkArr(int distance) const;  // in the one cell so far ahead
    Soldiers getOppLiveInLine(int row) const;
    Soldiers getOppLiveInSoldierLine() const;
    Soldiers getRowOppArr(int column) const;
    FullestRow getAllOPPLiveArrMaxInLine() const;  // of equals the lowest
    Point getCurLineSidePos() const;               // the owner's row, on its own edge
    void faceOpponents() const;

    // Patterns. A unit that stands where two of their cells overlap is listed twice.
    Soldiers get4DirectionsArr(Arms = Arms::near) const;
    Soldiers getNear3p3Arr(std::optional<Cell> centre = {}) const;
    Soldiers getNear3p3AlliesArr() const;
    Soldiers getNear1RectOppArr(std::optional<Cell> centre = {}) const;
    Soldiers getFrontVShapeArr() const;
    Soldiers getFrontNumLineArr(int num, std::optional<int> row = {}) const;
    Soldiers get23OppArrBySoldier(const BaseSoldier& target) const;  // its column and the one behind it
    Soldiers get23OppArrByVp(Cell) const;                            // that column and the one on the owner's side

    // One unit, or null. Obstacles have no stats, so a pick by a stat passes them over.
    BaseSoldier* getRecentlyOPPPersonInYLine(int reach) const;
    BaseSoldier* getLineNearestSoldier() const;
    BaseSoldier* getLineFarestSoldier() const;
    BaseSoldier* getMinHPOPPPerson() const;  // by the maximum
    BaseSoldier* getMaxHPOPPPerson() const;
    BaseSoldier* getOPPMinCurHpSolder() const;
    BaseSoldier* getMinHPOPPPersonNearby() const;  // by what is left, within the attack range
    BaseSoldier* getSelfMinHpSolder() const;       // by the share
    BaseSoldier* getMaxAttackPerson(Among = Among::opponents) const;
    BaseSoldier* getMinDefendSoldier() const;
    BaseSoldier* getMinMDefendSoldier() const;
    BaseSoldier* getMaxDefendSoldier() const;
    BaseSoldier* getMaxMDefendSoldier() const;
    BaseSoldier* getCanAttackSoldier() const;

    // The first so many by rank.
    Soldiers getMaxAttackOppArr(int num, Among = Among::opponents) const;
    Soldiers getMinHpNumOpp(int num) const;
    Soldiers getMinMDefenceNumOpp(int num) const;
    Soldiers getMinHpNumAllies(int num) const;

    // So many at random, or all when there are no more.
    Soldiers getNumOpp(int num) const;
    Soldiers getRandomNumAllies(int num) const;
    // From one to so many: all of those only when the side has about twice as many.
    Soldiers getRandomNumSoldier(int maxNum) const;
    Soldiers getRadomNumAllies(int maxNum) const;

    // Cells and points.
    std::optional<Cell> ownCell() const;
    int ahead() const;  // the step to the next column in its facing: 1 or -1
    std::vector<Cell> getNear3p3PosArr(std::optional<Cell> centre = {}) const;
    static std::vector<Cell> getRandomPos(int num);  // in columns 1 to 6
    static Cell getRandomPosInX(int min, int max);   // in row 2
    Point getSideBulletOriPos() const;

    // Pulls `first` into the owner's row, two to a cell, where no ally and none of `rest` stands.
    void setSolderInLine(const Soldiers& first, const Soldiers& rest) const;
    static void setDemensionPos(BaseSoldier&, Point);  // unless it can't be displaced

private:
    Soldiers fighters(Among) const;
    Soldiers inPattern(const Soldiers& candidates, std::optional<Cell> centre, const std::vector<Cell>& offsets) const;
    Soldiers twoColumns(int column, int beside) const;

    BaseSoldier& owner_;
    bool bContainHinder_ = false;
};
