#pragma once

#include "app/Common/Screens/Ui.h"
#include "app/Data/Guild/LoongData.h"

class ComHeroArmature;

// A place of the dragon pulse's field, and whoever the store has there. One who is gone dies before the next appears.
class LoongArmature final : public UiNode {
public:
    explicit LoongArmature(int pos) : UiNode("CSB/MainCity/LaborUnion/Loong/LoongMonster.csb"), pos_(pos) {}

    Callback<int /*pos*/> onTap;  // never while he dies

    void updateData();

private:
    void initUI() override;
    const LoongData::Monster* stored() const;
    void show(const LoongData::Monster&);
    void raiseMarks();
    void applyState(const LoongData::Monster&);
    void die();

    const int pos_;
    std::string id_;  // of the one who stands here; empty: nobody
    Weak<ComHeroArmature> figure_;
    bool busy_ = false;  // he dies, or the next one is about to appear
};
