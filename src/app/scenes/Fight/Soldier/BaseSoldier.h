#pragma once

#include "app/scenes/Fight/Buff/BuffList.h"
#include "app/scenes/Fight/Skill/SpecialSkEffect.h"
#include "app/scenes/Fight/Soldier/BaseAi.h"
#include "app/scenes/Fight/Soldier/Flashlight.h"
#include "app/scenes/Fight/Soldier/ShapeShift.h"
#include "app/scenes/Fight/Soldier/Song.h"
#include "engine/base/StateMachine.h"
#include "engine/figure/Figure.h"

class BaseGift;
class BaseSkill;
class BossSkillAi;
class BuffCheck;
class FightFactor;
class FightLayer;
class GreatBlow;
class HeroHead;
class HpBar;
class HpHead;
class Pet;
class ShenSkillAnim;
class SkillRangeFunc;
class SkSoldierShift;
class TempleSkillAnim;
struct CardInfo;

// "stop" is the rest between two actions.
enum class SoldierState {
    idle,
    move,
    search,
    attack,
    skill1,
    skill2,
    skill3,
    skill4,
    skill5,
    skill6,
    win,
    fail,
    stop,
    dead,
    revive
};
enum class SoldierEvent {
    toidle,
    tomove,
    tosearch,
    toattack,
    toskill1,
    toskill2,
    toskill3,
    toskill4,
    toskill5,
    toskill6,
    towin,
    tofail,
    tostop,
    todead,
    torevive
};

// A skill's blow, before the attacker's skill factor and the defence.
struct SkillHit {
    double attack = 0;
    std::optional<AtkType> atkType;  // none: the attacker's own
    double segRate = 1;
    bool squirt = false;  // splashes on the neighbours
    std::string_view skId;
};

enum class SoldierParticle { recover, dropGold, powerDown, powerUp, dead };

// Whatever stands on the grid and can be hit: hero, leader, monster, summon, obstacle. A child of the layer's fight
// node, and listed with the director. Each topic below has a source file of its own.
//
// A death runs inside the hit that caused it, and may end the battle there.
class BaseSoldier : public Node {
public:
    // What a unit with the tag 0 deals isn't counted in the statistics.
    BaseSoldier(std::string unitId, SoldierGroupType, int statisticsTag = 0);
    ~BaseSoldier() override;

    // ---- Who it is (BaseSoldier.cpp)

    const std::string initId;  // "31_card", "a01", "b01"
    const std::string id;      // without "_card": names its figures and skills
    const int dataTag;

    Node* armNode = nullptr;      // carries the figure and effects; its offset is the unit's place in a shared cell
    Figure* armature = nullptr;   // never null, but another after a shapeshift; drawn facing left
    Figure* bottomPar = nullptr;  // the ground in its side's colour, in the modes that mark the sides
    Point bHitPosition, buffPosition, hpBarPosition;  // body, feet and head, in the figure's space
    Point flashPosition;

    double hp = 1, curHp = 1;
    double anger = 0, maxAnger = 0;
    int atkRange = 0;            // in cells
    bool bPetrifaction = false;  // its figure takes no other animation
    bool bCallSoldier = false;
    Weak<BaseSoldier> caller;
    Weak<BaseSoldier> underAtker;  // its target
    Weak<BaseSoldier> curAtker;    // who harmed it last
    BaseAi baseAi{*this};
    BuffList buffList{*this};
    Song song{*this};
    Flashlight flashlight{*this};
    ShapeShift shape{*this};

    // Gives it stats, skills, talents and its bar. Then, once its whole side stands, `FightDirector::initSide`.
    virtual void initCardInfo(const CardInfo&);
    virtual void allInit();
    void retakeMaxHp();  // from the stat sheet; it keeps its share
    void setBLeader();   // with the leader's skill animations and pet

    // Obstacles and proxies have blank ones; a proxy's sheet is its boss's.
    FightFactor& getFightFactor() const { return *(parentBoss_ ? parentBoss_ : this)->fightFactor_; }
    BaseSkill& getBaseSkill() const { return *baseSkill_; }
    BaseGift& getBaseGift() const { return *baseGift_; }
    BuffCheck& getBuffCheck() const { return *buffCheck_; }
    SkillRangeFunc& getSkRangeFunc() const;
    SkSoldierShift& getSkSoldierShift() const { return *skSoldierShift_; }

    SoldierType getSoldierType() const { return soldierType_; }
    SoldierGroupType getSoldierGroupType() const { return soldierGroupType_; }
    bool isArmy() const { return soldierGroupType_ == SoldierGroupType::Army; }
    bool isHinder() const { return soldierGroupType_ == SoldierGroupType::Hinder; }
    bool getBDead() const { return bDead_; }
    virtual bool getBLeader() const { return bLeader_; }
    bool getBArmyLeader() const { return getBLeader() && isArmy(); }
    bool getBShift() const { return shape.getBShift(); }
    bool getBLeaderShift() const { return getBLeader() && getBShift(); }
    void setBBoss() { bBoss_ = true; }
    bool getBBoss() const { return (parentBoss_ ? parentBoss_ : this)->bBoss_; }  // the wave's boss, whatever its kind
    virtual bool getBBigBoss() const { return false; }
    BaseSoldier* getParentBoss() const { return parentBoss_; }  // of a proxy
    bool getBFake() const { return parentBoss_; }
    BaseSoldier& realBody() { return parentBoss_ ? *parentBoss_ : *this; }
    void setHelp(bool arriving) { help_ = arriving; }
    bool isHelp() const { return help_; }  // a reinforcement on its way in
    void setBLucker(bool lucky) { bLucker_ = lucky; }
    bool getBLucker() const { return bLucker_; }
    void setBChargeHelper(bool lent) { bChargeHelper_ = lent; }  // before `initCardInfo`
    bool getBChargeHelper() const { return bChargeHelper_; }

    enumCrystalType getSuperSkillType() const;
    BaseSoldier* getTogetherHero() const;  // its first partner that lives
    bool getEquipRelated() const { return equipRelated_; }
    bool getBAoyi() const { return getTogetherHero() || equipRelated_; }

    void setFightHead(HeroHead&);
    HeroHead* getFightHead() const;
    void bindLeaderHead(HpHead&);
    HpHead* getLeaderHead() const;
    double getCurMieCDTime() const { return curMieCDTime_; }
    void setCurMieCDTime(double seconds) { curMieCDTime_ = seconds; }
    virtual bool getMieTimeUp() const { return false; }

    Color getDefaultColor() const;
    void setMyColor() { tint = getDefaultColor(); }
    // Points in the fight node.
    virtual Point getBShotPos() const;  // where bullets aim
    Point getFirePos() const;           // where they start
    bool getPointBInSoldier(Point) const;
    std::optional<Cell> cell() const { return FightData::getFTPos(pos); }  // none off the grid

    // Puts another figure in its place, facing the same way. What the old one played never completes.
    void replaceArmature(std::string_view figure);
    virtual void setHeaderArrow();
    void removeLeaderArrow();

    // ---- States and the attack cycle (BaseSoldierCycle.cpp)

    // The dead hear "torevive" only. Attacks, skills, win, fail and death pass through "stop".
    virtual void doEvent(SoldierEvent);
    SoldierState getState() const { return fsm_.state(); }
    void playArmatureAnim(std::string_view animation);  // the one that plays goes on

    enum class Start { fresh, revived };
    virtual void startFight(Start = Start::fresh);
    void startAttackTick();
    void stopAttackTick() { tick_.stop(); }
    void startMoveTick();
    void stopMoveTick() { moveTick_.stop(); }
    // Drops its timers, ticks and moves, and undoes what waited for one of them, such as a flash's pause.
    void cancelActions();

    bool checkAttackCD() const;
    void resetAttackCD() { lastAtkTm_.reset(); }
    void doAttackEvent();                                           // at its target, if it may
    void checkReleaseMie();                                         // its super skill
    void playShenSkillAnim(const std::optional<Soldiers>& oppArr);  // a leader's god weapon is let fly
    void attackOver();                                              // tells the tutorial, and earns its anger
    // Starts its conditional skill when that answers the trigger.
    virtual bool checkKongSkRelease(KongSkillType, double param = 0);
    void waitForAttack(std::optional<double> delayTime = {});
    void stopDo();
    enum class Interrupt { whole, walkOnly };
    virtual void interrupt(Interrupt = Interrupt::whole);
    void setAtkUpdateLock(bool locked) { atkUpdateLock_ = locked; }

    // Its figure's events, and those that a temple god's effect hands on.
    virtual void onFrameEvent(std::string_view text);
    void onAnimationStart(std::string_view animation);
    void onAnimationEnd(std::string_view animation);

    enum class Refresh { ifMoved, always };
    void updateZorder(Refresh = Refresh::ifMoved);
    void setZorderLock(bool);

    // ---- Anger (BaseSoldierAnger.cpp)

    enum class EvenDead { no, yes };
    virtual void addAnger(double points, EvenDead = EvenDead::no);
    void resetAnger(double to = 0);

    // ---- Harm and healing (BaseSoldierHarm.cpp). Those that answer give the harm dealt: 0 when none was.

    virtual void doNormalBeaten(BaseSoldier& atker, double segRate = 1);
    virtual double underSkAtk(BaseSoldier& atker, const SkillHit&);
    virtual double doBeaten(BaseSoldier& atker, const SkillHit&);  // without the skill factor
    virtual double doSquirtedHurt(double harm, BaseSoldier* atker);
    virtual double doSecKilled(BaseSoldier& atker);
    virtual void underBuffAtk(double harm, BaseSoldier* atker);
    virtual void underSpecialSkAtk(const SpecialSkEffect::Params&);
    virtual void recoverHp(double amount);
    void suckHp(double amount);
    void shiftRecover();
    void addFRecoverRate(double add) { fRecoverAdd_ += add; }
    void setHpDownCallback(Callback<> hook) { hpDownCallback_ = std::move(hook); }
    double getHpPer() const { return hp > 0 ? curHp / hp : 0; }
    double getCurrentHp() const { return curHp; }
    void setCurrentHp(double);  // within its bounds; it shows at the next refresh
    void refreshCurrentHp();
    void showParticle(SoldierParticle);

    // ---- Targets and moves (BaseSoldierMoves.cpp). Who finds a target makes it `underAtker`.

    enum class Targets { soldiers, orObstacles };
    enum class Reach { anywhere, ownRow };
    virtual BaseSoldier* getAttackTarget(Targets = Targets::orObstacles, Reach = Reach::anywhere);
    BaseSoldier* getSoldierTarget(Reach = Reach::anywhere);
    BaseSoldier* getHinderTarget();
    BaseSoldier* getNearestTarget(const Soldiers&) const;
    bool inReach(const BaseSoldier&) const;
    virtual void searchTarget();
    void setSearchLock(bool locked) { searchLock_ = locked; }

    void setReverse(Point faced);
    void setReverseByV(Cell);
    SoldierDirection getDirection() const;
    int forward() const { return armature->scaleX > 0 ? -1 : 1; }  // along the columns

    void moveByVPoint(Cell, Callback<> onArrival);
    bool stopMove();
    double walkingTime(double distance) const;
    bool getBStill() const { return bStill_; }
    void resetAmaturePos();
    void adaptOneRect();
    void setArmNodeLock(bool locked) { armNodeLock_ = locked; }
    bool getArmNodeLock() const { return armNodeLock_; }
    Rect getMyRect() const { return {pos - Point{75, 0}, {150, 150}}; }

    void sprintBySkill(Callback<BaseSoldier&> onMeet, double speed = 800);
    void forceMoveBySkill(Point to, double speed);
    struct Banishment {
        std::string armName, playName;
        double atk = 0;
        Weak<BaseSoldier> atker;
        Callback<> fnc;
    };
    void anotherDimension(Banishment);

    // ---- Coming and going (BaseSoldierLife.cpp)

    void addCallback(Callback<BaseSoldier&> onDeath) { ftCallback_ = std::move(onDeath); }
    void deadCallback(BaseSoldier& dead);
    virtual bool getCanRevive() const;
    void setReviveForbbiden() { bReviveForbbiden_ = true; }
    enum class Revival { earned, bought };  // the first only while the battle is fought
    void revive(double hpRate = 1, Revival = Revival::earned);

    void addCallSoldier(BaseSoldier&);
    void removeCallSoldier(const BaseSoldier&);
    void removeAllCallSoldier();
    Soldiers getCallSoldiers() const;

    void setDestinationPt(Point to) { destinationPt_ = to; }
    Point getDestinationPt() const { return destinationPt_; }
    void setOriAppearPt(Point home) { oriAppearPt_ = home; }
    std::optional<Point> getOriAppearPt() const { return oriAppearPt_; }
    // Walks along its row to its destination, into wave `fightStep` or out of the one before.
    void appearSide(Callback<> onArrival, int fightStep);
    void runAppearMove(Callback<> onArrival, double speed = 300);
    void setNormalPos();  // at its size, facing the other side, and shown unless it is dead
    void kill();          // whatever its hit points

    void addEnergyBySkill(enumCrystalType, enumEnergyAddType);

    // ---- Buffs; the rest is `buffList`'s

    virtual void addBuff(const BuffParams& buff) { buffList.addBuff(buff); }
    virtual GreatBlow* greatBlow() const { return nullptr; }  // of a boss who has one
    bool getAttackEventBlock() const { return buffList.isHeld(); }
    bool getMoveEventBlock() const { return buffList.isHeld(); }
    bool getBInvincible() const { return buffList.getBInvincible(); }
    bool getBSilence() const { return buffList.getBSilence(); }
    bool getImmuneDemension() const;  // to pulls and pushes
    void setTempInvicible() { addBuff({BuffType::Invincible, 1.5}); }

protected:
    void init() override;
    virtual std::string figureFile() const;
    static FightLayer& layer();
    void equip(const CardInfo&);  // its sheet, skills and talents, and no more
    void addHpBar();
    void addGround();
    void showMarks(bool shown);  // its bar and its ground

    virtual void stopEv();
    virtual void deadEv();
    virtual void deadAnimEnd();
    virtual void reviveEv();
    virtual void winEv();
    virtual void leaveField();  // when its body has faded
    virtual bool judgeAttackBySkill();
    virtual void checkReleaseAngerSkill();

    // A hit as it is shown.
    struct Harm {
        std::optional<double> amount;  // none: it missed
        AtkType atkType = AtkType::Physics;
        bool bSkill = false, bCritical = false;
        double kezhi = 1;  // the factor of the two countries
    };
    void hpDown(const Harm&);

    // Ends exactly there, whatever else has moved it meanwhile.
    static Action glide(double seconds, Point to);

    SoldierType soldierType_;
    BaseSoldier* parentBoss_ = nullptr;  // a boss takes his proxies off the field with him
    bool bDead_ = false;
    bool bAppearDown_ = false;

private:
    StateMachine<SoldierState, SoldierEvent> makeStateMachine();
    void setArmatureAllThing();
    void checkWeaponChange();
    void showOfficePic();

    void idleEv();
    void moveEv();
    void searchEv();
    void attackEv();
    void skillEv(SkillSlot);
    void failEv();
    void update();
    void autoAttackNearEnemy();
    void setAttackReverse();
    void attackFrameEvent(std::string_view text);
    void shoot(BaseSoldier& target);
    void stopTicks();

    void addAngerByHarm(double harm, BaseSoldier* atker);

    std::optional<double> takeBlow(BaseSoldier& atker, const SkillHit&, HarmType);
    Harm getCurHarm(BaseSoldier& atker, const SkillHit&);
    void addHurtData(double harm, const BaseSoldier* atker);
    double calcuRealHarm(double harm, BaseSoldier* atker, HarmType);
    void doSquirted(double harm, BaseSoldier& atker);
    void heal(double amount);
    void showHp();
    void showBeatenEffect(const Harm&);
    enum class Shake { no, yes };
    void showHurtRedAnim(Shake);
    void showOver(Owned<Node>, Point at);

    void runAdaptRectAnim(Point offset);
    void sprintStep(Callback<BaseSoldier&> onMeet, double speed, int step, int direction);

    void riseOrFade();
    void fade();
    void doAppearSide(Callback<> onArrival, int fightStep);
    void setPetBLock(bool);

    SoldierGroupType soldierGroupType_;
    StateMachine<SoldierState, SoldierEvent> fsm_ = makeStateMachine();
    std::unique_ptr<FightFactor> fightFactor_;
    std::unique_ptr<BaseSkill> baseSkill_;
    std::unique_ptr<BaseGift> baseGift_;
    std::unique_ptr<BuffCheck> buffCheck_;
    std::unique_ptr<SkSoldierShift> skSoldierShift_;
    std::unique_ptr<BossSkillAi> bossSkillAi_;      // of a boss only
    std::unique_ptr<ShenSkillAnim> shenSkillAnim_;  // these two of a leader only
    std::unique_ptr<TempleSkillAnim> templeSkillAnim_;
    std::vector<Weak<BaseSoldier>> togetherHeroes_, callSoldiersArr_;
    bool equipRelated_ = false;
    bool bLeader_ = false, bBoss_ = false, help_ = false, bLucker_ = false, bChargeHelper_ = false;
    double curMieCDTime_ = 15;

    Weak<HpBar> hpBar_;
    Weak<Pet> pet_;
    Weak<HeroHead> fightHead_;
    Weak<HpHead> leaderHead_;
    Weak<Node> leaderArrow_, hitEffect_;

    Handle tick_, moveTick_;
    std::optional<double> lastAtkTm_;  // none: it may attack at once
    int atkSegIdx_ = 0, curAtkStep_ = 1;
    std::optional<float> yy_;  // the height that its drawing order was taken from
    bool windsUp_ = false;     // its attack has not yet come to its first blow
    bool atkUpdateLock_ = false, zOrderLock_ = false;

    double fRecoverAdd_ = 0;
    Callback<> hpDownCallback_;
    Handle hurtAnim_;
    Point shaken_;  // how far the last hit has moved its figure

    Handle moveAction_, forceMoveAction_, adaptAnim_, resetAdaptAnim_;
    bool bStill_ = false, searchLock_ = false, armNodeLock_ = false;

    Callback<BaseSoldier&> ftCallback_;
    Callback<> appearSideFnc_;
    Point destinationPt_;
    std::optional<Point> oriAppearPt_;
    double reviveHpRate_ = 1;
    bool bBuyRevive_ = false, bReviveForbbiden_ = false;
    bool fading_ = false;  // its death is final, unless a revive is bought
};
