#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>

#include "app/scenes/Fight/FightCommon/FightData.h"
#include "app/scenes/Fight/Soldier/Soldiers.h"
#include "engine/base/Callback.h"
#include "engine/base/Random.h"
#include "engine/base/Services.h"
#include "engine/base/Weak.h"

class ComCrystalData;
class FightBoard;
class FightHurtRecord;
class FightLayer;
class FightScene;
class Node;

// Who takes part in the running battle, where they stand, and what spans the whole battle. The session owns it, and
// the battle scene renews it when it is made: values for the coming battle are set after that.
class FightDirector {
public:
    FightDirector();
    ~FightDirector();

    // Every draw that decides something in a battle comes from these dice, and no other draw does.
    Random dice;
    int64_t random(int64_t a, int64_t b) { return dice.between(a, b); }

    // ---- Registry (FightDirector.cpp). Each getter answers null while there is none.

    void setFightScene(FightScene&);
    FightScene* getFightScene() const;
    double getFSTime() const;
    void setFightLayer(FightLayer&);  // with new statistics
    FightLayer* getFightLayer() const;
    void setFightUIBoard(FightBoard&);
    FightBoard* getFightUIBoard() const;
    void setFightLeader(BaseSoldier&);
    BaseSoldier* getFightLeader() const;
    FightHurtRecord& getSoldierHurtRecord() const { return *hurtFightRecord_; }

    void setArmyArr(const Soldiers&);
    void setEnemyArr(const Soldiers&);
    void setHinderArr(const Soldiers&);
    void setSoldierInTeam(BaseSoldier&);     // joins its side's list, unless it is there
    void resetArmyArr(BaseSoldier& summon);  // takes it off the field
    void resetEnemyArr(BaseSoldier& faded);  // the same, and forgets all enemies that are dead for good
    void clearAllSoldier();
    static void initSide(const Soldiers&);  // once all of a side are listed: their talents' start

    // With the dead.
    Soldiers getArmyArr() const;
    Soldiers getEnemyArr() const;
    Soldiers getHinderArr() const;
    Soldiers getAllSoldierArr() const;  // army, then enemies
    Soldiers getAllAlliesArr(const BaseSoldier&) const;
    BaseSoldier* getGroupLeader(const BaseSoldier&) const;

    // Who lived at the last refresh: at a registration, death notice, break or revive.
    enum class Obstacles { without, with };
    void setAllLiveArr();
    Soldiers getLiveArmyArr() const;
    Soldiers getLiveEnemyArr(Obstacles = Obstacles::without) const;
    Soldiers getLiveHinderArr() const;
    Soldiers getLiveSoldierArr() const;  // army, then enemies
    // Only the army has obstacles among its opponents. Obstacles and proxies have neither allies nor opponents.
    Soldiers getOpponnetArr(const BaseSoldier&, Obstacles = Obstacles::with) const;
    Soldiers getAlliesArr(const BaseSoldier&) const;

    void setArmyAndEnemyFight();
    void setAllArmyNormalPos();

    // ---- The grid (FightDirectorGrid.cpp). Rectangles overlap: a unit may be in two of them, but has one cell.

    static std::optional<Cell> getFTPos(Point);
    static std::optional<Cell> getSoldierFTPos(const Node&);
    static Point getRealPos(int column, int row);
    static bool getSoldierBInRect(Cell, const Node&);
    static bool getTwoBInALine(const Node&, const Node&);
    static double getTwoSoldierDis(const Node&, const Node&);
    static double getTwoVRealDis(Cell, Cell);
    static std::optional<int> getTwoSoldierVDis(const BaseSoldier&, const BaseSoldier&);  // none across a diagonal

    // The opponent in the lowest column of a row's rectangles.
    BaseSoldier* getLineCanAttack(int line, const BaseSoldier&) const;
    BaseSoldier* getCurLineCanAttack(const BaseSoldier&) const;
    std::optional<Cell> getVSearchPos(const BaseSoldier&) const;
    BaseSoldier* getOppOnVp(const BaseSoldier&, Cell) const;
    Soldiers getOneRectStillArr(Cell, const BaseSoldier* except = nullptr) const;
    Soldiers getOneRectAllSolider(Cell) const;
    Soldiers getOneRectAllOpp(Cell, const BaseSoldier& owner) const;

    enum class Enemies { standing, allDead, bossDead };
    Enemies checkAllEnemyDead() const;
    Cell getAppearDownPos();  // one that no unit has claimed, if there is any
    void resetSoldierTab();   // all cells are free again

    // True when, for a while, nobody has walked or had a foe in reach.
    void noteMotion() { lastMotion_ = getFSTime(); }
    bool atStandstill() const;

    // ---- What spans the battle (FightDirectorControl.cpp)

    void startKongSkill();
    void startShenSkill();
    void startTempleSkill();
    bool getIsFightState() const;

    bool bShift = false;  // a leader is shapeshifted
    bool bAutoFight = false;
    bool countTimeOver = false;
    std::string felledBy;  // the boss whose great blow nobody has broken
    bool bForbidNewHeroTint = false;
    std::optional<enumCrystalType> starTodayCrystal;
    std::optional<SoldierGroupType> biggerFightPowerSide;
    std::array<double, 2> resistHp{};  // the harm that each side's guardian still takes over; the enemy's first

    // The two sides' crystals in the arenas. Elsewhere the army's are `EnergyData`, and the enemy has none.
    std::shared_ptr<ComCrystalData> armyCrystalData, enemyCrystalData;
    ComCrystalData* crystalsOf(const BaseSoldier&) const;
    void removePvpEnergyBySoldier(const BaseSoldier&) const;
    void setPvpLucker() const;

    static void pauseNode(Node&, const Node* except = nullptr);   // the exception goes on, with all below it
    static void resumeNode(Node&, const Node* except = nullptr);  // the exception alone stays as it is
    static void pauseNodeExcept(Node&, const std::vector<const Node*>&);
    static void resumeNodeExcept(Node&, const std::vector<const Node*>&);

    static void setTimeScale(double slowMotion);  // on top of the world's; setting that one ends it
    static bool getCanSetWorldSpeed();
    static std::string speedKey();  // of the player's choice in the settings
    static void setDungeonSpeed();
    static bool getBPvpMode();  // against another player's deck

    void revive();  // the bought one
    static void releaseArmatureRes();

    // The tutorial's controller listens here.
    Callback<NewbieTPointType, BaseSoldier*> fightNewbie;
    void checkNewbie(NewbieTPointType point, BaseSoldier* unit = nullptr) const { fightNewbie(point, unit); }
    static constexpr int noNewbieStep = 1000, crystalTutorialStep = 2;
    int getFightNewbieStep();  // 0 in the scripted first battle, 1 to 6 in the first rooms while they are new

private:
    struct Roster {
        std::vector<Weak<BaseSoldier>> all, live;

        void set(const Soldiers&);
        void refresh();
    };

    const Roster& sideOf(const BaseSoldier&) const;
    const Roster* opponentsOf(const BaseSoldier&) const;

    Weak<FightScene> fightScene_;
    Weak<FightLayer> fightLayer_;
    Weak<FightBoard> fightUIBoard_;
    Weak<BaseSoldier> leader_;
    std::unique_ptr<FightHurtRecord> hurtFightRecord_;
    Roster army_, enemies_, hinders_;
    double lastMotion_ = 0;
    std::optional<int> fightNewbieStep_;
};
