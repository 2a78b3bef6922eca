#pragma once

#include "app/scenes/Fight/Soldier/BaseSoldier.h"
#include "engine/base/Json.h"

// A monster or hero of a wave, or a reinforcement. It may start with anger, never aims at obstacles, and at its death
// drops things and perhaps a crystal.
class Enemy : public BaseSoldier {
public:
    Enemy(std::string unitId, int statisticsTag)
        : BaseSoldier(std::move(unitId), SoldierGroupType::Enemy, statisticsTag) {}

    void initCardInfo(const CardInfo&) override;
    static Owned<Node> makeDropIcon(std::string_view stuffId);
    void setDropData(Json stuffIds) { dropData_ = std::move(stuffIds); }

    // The two ways in for a reinforcement, which starts to fight when it is there. A death on the way is an arrival.
    void appearSide(float dis, Callback<> onArrival);
    void appearDown();

    void startFight(Start = Start::fresh) override;
    BaseSoldier* getAttackTarget(Targets, Reach reach) override { return getSoldierTarget(reach); }
    GreatBlow* greatBlow() const override { return greatBlow_; }

protected:
    void deadEv() override;
    void reviveEv() override;

private:
    void showDrops();

    GreatBlow* greatBlow_ = nullptr;
    Json dropData_;
    Callback<> onArrival_;
    std::optional<Point> entry_;  // where its walk ends, until it is there
};
