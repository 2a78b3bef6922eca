#pragma once

#include "app/Common/Screens/Ui.h"
#include "app/scenes/Fight/Crystals/ComCrystalData.h"
#include "app/scenes/Fight/FightCommon/FightHud.h"

class CrystalBoard;
class ModeBox;
class NorFightHead;
class NorSkBtn;
class PauseLayer;

// The head-up display of a battle: the leader's three skills, the heroes' heads, the crystals, the keys for pause, auto
// fight and speed, and the mode box. It is made once the army stands, and its timers wait for `setTickBPause(false)`.
// Other modes blank out single steps of its building; what isn't built stays null, and is done without.
class NorFightUIBoard : public FightBoard {
public:
    NorSkBtn *huSkBtn = nullptr, *shenSkBtn = nullptr;  // the temple god's skill and the god weapon's
    NorSkBtn* mieSkBtn = nullptr;                       // the anger skill
    Node *pauseBtn = nullptr, *autoBtn = nullptr, *speedBtn = nullptr;
    std::vector<NorFightHead*> headArr;  // from the right
    Node* xiangkeSp = nullptr;           // who restrains whom

    void setTickBPause(bool paused) override;
    void setBtnCanTouch(bool) override;
    void setLeaderBDead(bool) override;
    void setAngerProgress(double share) override;
    void refreshNormalMode(std::string_view waves) override;
    void refreshDefendMode(std::string_view groups) override;
    double getCountTime() const override;
    void resetCountTime() override;
    Node* kongSkBtn() const override;
    bool shenSkReady() const override;

    NorFightHead* getCanReleaseHead() const;
    bool getBAuto() const { return autoTick_.running(); }
    void initInheritEnergy(Crystals);  // what an earlier fight has left
    void closePauseDialog();           // the battle stays as it is

protected:
    void init() override;

    // The steps of building, in their order.
    virtual void init3SkillBtn();
    virtual void initBtns();
    virtual void checkFightType();
    virtual void initMyDeck();
    virtual void initEnergyBoard();  // with the crystal that comes every twelve seconds

    virtual void autoUpdate();
    CrystalBoard& addCrystalBoard();  // beside the heads, which it keeps informed

    Node *topRow_ = nullptr, *bottomRow_ = nullptr;  // they stay in sight in a flat window

private:
    std::vector<NorSkBtn*> skillButtons() const;
    static bool leaderIsFree();  // to begin a skill
    void triggerSkill(NorSkBtn&);
    void initSpeedBtn();
    void toggleAutoFight();
    void setAutoFight(bool on);
    void update();
    void doFail();

    std::optional<Ui> keys_;
    TapControl* autoKey_ = nullptr;
    ModeBox* modeBox_ = nullptr;
    CrystalBoard* crystalBoard_ = nullptr;
    std::vector<NorFightHead*> autoHeadArr;  // the strongest first
    Weak<PauseLayer> pauseLayer_;
    Handle crystalTick_, autoTick_;
    int energyTicks_ = 0;
};
