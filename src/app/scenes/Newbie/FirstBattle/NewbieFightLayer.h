#pragma once

#include "app/scenes/Fight/FightCommon/FightLayer.h"

// The field of the first battle, which a new player watches before he has a leader: three brothers fall to a sorceress
// and her champions, two leaders take their place, and she turns into a beast. It has no HUD, sends nothing and is
// never won. `FightNewbie` tells it when to do what.
class NewbieFightLayer final : public FightLayer {
public:
    // Each enters and is introduced; then the tutorial is told.
    void initDiao() { reveal("27_card", {7, 1}); }
    void initLv() { reveal("1_card", {7, 3}); }
    void setToFight() { playReadyAnim(); }

    void initLeader();  // they appear, and only look on
    void setLeaderInArmy();
    void newbieStartFight();
    void leaderReleaseKong();
    void leaderReleaseTemple();

    void doTianAoSkill();
    void initLang() override;
    void showWhiteFade(Callback<> whenWhite);

private:
    void init() override;
    void putDungeonInfo() override {}
    void setCurRoundData() override;
    void initArmy() override;
    void initEnemy() override;
    void startFight() override;
    void checkWin() override;
    void doFailEvent() override;

    BaseSoldier* addUnit(const std::string& id, SoldierGroupType);  // none without a record
    BaseSoldier* initNewbieEnemy(const std::string& id, Cell);
    void reveal(const std::string& id, Cell);
    void introduce(const std::string& id);

    std::vector<Weak<BaseSoldier>> leaderArr;
    Weak<BaseSoldier> tianAo;
    bool leadersFight_ = false;
};
