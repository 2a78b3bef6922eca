#pragma once

#include "app/Common/Screens/Ui.h"
#include "app/scenes/Fight/FightCommon/FightHud.h"

class FightLeaderHead;

// The top strip of a battle against the computer: the leader on the left, if he fights, and on the right the last boss
// that has appeared, with a stack of coloured bars.
class NorFightInfoUI : public FightInfoBar {
public:
    void setLeaderHp(double share) override;
    void initBossUI(std::string_view bossId, int hpLine, std::string_view bossName) override;
    void setBossHp(double share) override;

protected:
    void init() override;
    virtual void initMyDeckInfo();

private:
    Node* row_ = nullptr;
    FightLeaderHead* leaderHead = nullptr;
    std::optional<Ui> boss_;
    int bossBloodNum = 1;
};
