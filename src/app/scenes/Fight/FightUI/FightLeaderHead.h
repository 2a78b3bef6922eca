#pragma once

#include "app/Common/Screens/Ui.h"
#include "app/scenes/Fight/FightCommon/FightHud.h"

class BaseSoldier;

// A leader's portrait at the top of the battle, with its level and hit points. The player's own also turns the
// battlefield's low-hit-point warning on and off.
class FightLeaderHead final : public Node, public HpHead {
public:
    struct Params {
        std::string id;  // of the portrait
        int lv = 1;
        std::string name;  // empty: no name plate
        bool bEnemy = false;
    };
    static Params ofPlayer();
    static Params of(const BaseSoldier& leader);

    explicit FightLeaderHead(Params params) : params_(std::move(params)) {}

    void setHpRate(double share) override;
    void setBloodDark();  // for good: the bar is grey and full

private:
    void init() override;

    Params params_;
    Ui ui_;
    bool bBloodDark = false;
};
