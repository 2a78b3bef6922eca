#pragma once

#include "app/Data/Guild/MonsTowerData.h"
#include "app/scenes/Fight/Result/AwardWindow.h"
#include "app/scenes/Fight/TeamSetup/FightChooseLayer.h"

// Team setup for a room of the guild's tower, under the condition that holds there.
class MonsTowerFightChooseLayer final : public FightChooseLayer {
public:
    explicit MonsTowerFightChooseLayer(const MonsTowerData::Room&);

private:
    void cbRequest(Request, const Json& reply) override;
};

// What a fight in the tower has done to the room's guard, and what it has yielded.
class MonsTowerBattleWin final : public AwardWindow {
public:
    struct Wounds {
        int64_t curHp, totalHp, initHp;
    };
    // Shares of the guard's life: of this fight, as far as it counts, and of all that the guild has taken.
    struct Shares {
        double fight, room;
    };
    static Shares sharesOf(Wounds);

    explicit MonsTowerBattleWin(Wounds wounds) : AwardWindow(Of::fight), wounds_(wounds) {}

private:
    void initUI() override;

    Wounds wounds_;
};
